// Every text that the player reads, by key and language.
#pragma once
#include "client/config/cfg_mgr.h"
#include "client/core/singleton.h"
#include "engine/system/text_format.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// The text key of an enumeration's value: the enumeration's name within its class and the value's number, as
// in "ETestStr0". Empty for an enumeration that stands in no class.
std::string EnumTextKey(const std::type_info& type, int64_t number);
template <class E>
  requires std::is_enum_v<E>
std::string EnumTextKey(E value) {
  return EnumTextKey(typeid(E), int64_t(value));
}

// The texts of one moment: built from the table string_resource, whose columns bear the languages' names. A
// key that is missing shows itself.
class LangTableTextData {
 public:
  static std::shared_ptr<LangTableTextData> Create(const std::string& langName);
  void Init(const std::string& langName);

  std::string GetText(const std::string& name) const;
  template <class E>
    requires std::is_enum_v<E>
  std::string GetText(E enumObj) const {
    return GetText(EnumTextKey(enumObj));
  }
  std::string GetText(const std::string& name, const std::string& lang) const;
  template <class... A>
  std::string GetFormat(const std::string& name, const A&... arg) const {
    return engine::Format(GetText(name), arg...);
  }

  std::string nowLang;

 private:
  TablePtr<Config::string_resource> table_;
  std::unordered_map<std::string_view, const Config::string_resource::Record*> textData_;
};

// Holds the current language and its texts. It speaks the languages of supportLangList; any other becomes the
// default.
class LangSystem : public Singleton<LangSystem> {
 public:
  static const std::vector<std::string> supportLangList;
  static constexpr const char* defaultLang = "English";

  void Init() override;
  // Also takes in texts that were downloaded since.
  void ResetTableLang(const std::string& langName);
  static std::string GetSysLang();

  enum class ETestStr { Test0 };
  void Test();  // writes some texts to the log, before and after a change to the second language

  std::string nowLang = defaultLang;
  std::shared_ptr<LangTableTextData> txtData;
};

// Shorthand for the screens: the text of a key in the current language.
std::string TableText(const std::string& key);
template <class... A>
std::string TableFormat(const std::string& key, const A&... arg) {
  return LangSystem::Instance().txtData->GetFormat(key, arg...);
}

// Shows the text of one key on the text element beside it.
class LangTextController : public engine::Component {
  COMPONENT(LangTextController)
 public:
  std::string langKey, nowLang;
  void InitText(const std::string& lang);

 protected:
  void OnStarted() override;
};

}  // namespace VelGame
