#include "client/core/lang_system.h"

#include "engine/system/device.h"
#include "engine/system/preferences.h"

namespace VelGame {

LangTableTextData::LangTableTextData(std::string lang)
    : nowLang(std::move(lang)), table_(CfgMgr::GetTable<Config::string_resource>()) {
  textData_.reserve(size_t(table_->records_size()));
  for (auto& record : table_->records())
    if (!textData_.emplace(record.name(), &record).second)
      engine::Log::Warning("Lang Name Repeat!" + record.name() + ":" + record.chinese());
}

std::string LangTableTextData::GetText(const std::string& name, const std::string& lang) const {
  const auto found = textData_.find(name);
  if (found == textData_.end()) return name;
  const auto& record = *found->second;
  if (lang == "Chinese") return record.chinese();
  if (lang == "ChineseTraditional") return record.chinesetraditional();
  return record.english();  // also for a language without a column, such as a device's at the first start
}

const std::vector<std::string> LangSystem::supportLangList = {defaultLang};

void LangSystem::Init() {
  nowLang = engine::Preferences::GetText("Lang", defaultLang);
  txtData = std::make_shared<LangTableTextData>(nowLang);
}

void LangSystem::ResetTableLang(const std::string& langName) {
  const bool known =
      std::find(supportLangList.begin(), supportLangList.end(), langName) != supportLangList.end();
  nowLang = known ? langName : defaultLang;
  txtData->nowLang = nowLang;  // for those who still hold the old texts
  txtData = std::make_shared<LangTableTextData>(nowLang);
}

std::string LangSystem::GetSysLang() { return engine::Device::Get().language; }

std::string TableText(const std::string& key) { return LangSystem::Instance().txtData->GetText(key); }

void LangTextController::OnStarted() {
  if (!langKey.empty()) InitText(LangSystem::Instance().nowLang);
}
void LangTextController::InitText(const std::string& lang) {
  nowLang = lang;
  if (auto text = object().Find<engine::Text>())
    text->text = LangSystem::Instance().txtData->GetText(langKey, lang);
}

FIELDS(LangTextController, langKey)

}  // namespace VelGame
