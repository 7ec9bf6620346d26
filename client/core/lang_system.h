// Every text that the player reads, by key and language.
#pragma once
#include "client/config/cfg_mgr.h"
#include "client/core/singleton.h"
#include "engine/system/text_format.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// The texts of one moment: built from the table string_resource, whose columns bear the languages' names. A
// key that is missing shows itself.
class LangTableTextData {
 public:
  explicit LangTableTextData(std::string lang);

  std::string GetText(const std::string& name) const { return GetText(name, nowLang); }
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
