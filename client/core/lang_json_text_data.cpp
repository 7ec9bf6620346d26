/*
 * Turns a file of quoted keys and texts into a lookup map. Create cuts the file into runs with
 * Quoted, stores neighbours as pairs in jData_ and copies a fixed set of them into text, whose
 * NotDefine GetText uses for missing keys.
 */
#include "client/core/lang_json_text_data.h"

#include "engine/system/resources.h"

namespace VelGame {

// All that stands between double quotes, in its order.
static std::vector<std::string> Quoted(const std::string& file) {
  std::vector<std::string> runs;
  for (size_t open = file.find('"'), close; open != file.npos; open = file.find('"', close + 1)) {
    close = file.find('"', open + 1);
    // A quote without a partner ends the scan; what follows it is dropped.
    if (close == file.npos) break;
    runs.push_back(file.substr(open + 1, close - open - 1));
  }
  return runs;
}

std::shared_ptr<LangJsonTextData> LangJsonTextData::Create(const std::string& fileName) {
  const auto file = engine::Resources::Text("Lang/" + fileName);
  if (!file) return nullptr;
  auto data = std::make_shared<LangJsonTextData>();
  data->fileName = fileName;
  const auto runs = Quoted(*file);
  // Runs alternate between key and text. A last key without a text is left out, and of equal keys
  // the first wins.
  for (size_t i = 0; i + 1 < runs.size(); i += 2) data->jData_.emplace(runs[i], runs[i + 1]);

  const auto at = [&](const char* key) { return data->jData_.contains(key) ? data->jData_.at(key) : ""; };
  // Filled by position, so this order has to match the members of LangText.
  data->text = {at("NOT_USE1"),
                at("EEquipAttriType0"),
                at("EEquipAttriType1"),
                at("EEquipAttriType2"),
                at("EEquipAttriType3"),
                at("EEquipAttriType4"),
                at("EEquipAttriType5"),
                at("EEquipAttriType6"),
                at("EEquipAttriType7"),
                at("NOT_USE2"),
                at("LocalAddDef"),
                at("LocalAddAtk"),
                at("Free"),
                at("NOT_USE3"),
                at("TextSkillName1"),
                at("NOT_USE0"),
                at("NotDefine")};
  return data;
}

std::string LangJsonTextData::GetText(const std::string& key) const {
  const auto found = jData_.find(key);
  // An empty key counts as missing even if the file has one.
  return found == jData_.end() || key.empty() ? text.NotDefine + key : found->second;
}

}  // namespace VelGame
