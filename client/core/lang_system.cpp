/*
 * Finds display texts by key and language. LangSystem takes the saved language and builds a
 * LangTableTextData, an index over the config table, through which TableText() and
 * LangTextController then read. A change of language replaces that object instead of rebuilding it
 * in place. Singleton runs Init() on first use, so txtData is set before anyone reaches it through
 * Instance().
 */
#include "client/core/lang_system.h"

#include "client/data/text_values.h"
#include "engine/system/device.h"
#include "engine/system/preferences.h"

namespace VelGame {

std::string EnumTextKey(const std::type_info& type, int64_t number) {
  const auto names = Split(engine::ClassNameOf(type), ':');  // its namespace, its class, then the key
  std::string key;
  for (size_t i = 2; i < names.size(); ++i) key += names[i];
  // VelGame, LangSystem and ETestStr with the value 0 give "ETestStr0". With fewer than three
  // parts the key stays empty and gets no number, so callers don't receive a bare "0".
  return key.empty() ? key : key + std::to_string(number);
}

std::shared_ptr<LangTableTextData> LangTableTextData::Create(const std::string& langName) {
  auto texts = std::make_shared<LangTableTextData>();
  texts->Init(langName);
  return texts;
}
void LangTableTextData::Init(const std::string& langName) {
  nowLang = langName;
  textData_.clear();
  table_ = CfgMgr::GetTable<Config::string_resource>();
  // The index holds views of the names and pointers to the records, not copies, so table_ has to
  // be kept for as long as the index is used.
  textData_.reserve(size_t(table_->records_size()));
  // emplace() leaves an existing entry alone: of two records with one name the first counts, and
  // the later is only logged.
  for (auto& record : table_->records())
    if (!textData_.emplace(record.name(), &record).second)
      engine::Log::Warning("Lang Name Repeat!" + record.name() + ":" + record.chinese());
}

std::string LangTableTextData::GetText(const std::string& name) const {
  if (!nowLang.empty()) return GetText(name, nowLang);
  engine::Log::Warning("Lang Text Not Init!");
  return "";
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
  txtData = LangTableTextData::Create(nowLang);
}

// The new language isn't written to the preferences here, and an unsupported name silently becomes
// the default.
void LangSystem::ResetTableLang(const std::string& langName) {
  const bool known =
      std::find(supportLangList.begin(), supportLangList.end(), langName) != supportLangList.end();
  nowLang = known ? langName : defaultLang;
  // GetText() reads nowLang at each call, so the old object answers in the new language at once,
  // though still from its old table.
  txtData->nowLang = nowLang;  // for those who still hold the old texts
  txtData = LangTableTextData::Create(nowLang);
}

std::string LangSystem::GetSysLang() { return engine::Device::Get().language; }

void LangSystem::Test() {
  engine::Log::Info("EnumTest0:" + txtData->GetText(ETestStr::Test0));
  engine::Log::Info("Get TEXT_1:" + txtData->GetText("TEXT_1"));
  // Entry 1 is used below, so a list with a single language ends the test here.
  if (supportLangList.size() < 2) return;
  ResetTableLang(supportLangList[1]);
  engine::Log::Info("Change lang:" + supportLangList[1]);
  engine::Log::Info("Get TEXT_1:" + txtData->GetText("TEXT_1"));
}

std::string TableText(const std::string& key) { return LangSystem::Instance().txtData->GetText(key); }

void LangTextController::OnStarted() {
  // Whoever has chosen a language for it by now has the last word.
  if (!langKey.empty() && nowLang.empty()) InitText(LangSystem::Instance().nowLang);
}
// nowLang is set even where no text element is found, which also keeps OnStarted() from choosing
// again.
void LangTextController::InitText(const std::string& lang) {
  nowLang = lang;
  if (auto text = object().Find<engine::Text>())
    text->text = LangSystem::Instance().txtData->GetText(langKey, lang);
}

FIELDS(LangTextController, langKey)

}  // namespace VelGame
