// A second source of texts beside the table: a flat JSON object of keys and texts in the folder "Lang".
#pragma once
#include "client/core/lang_system.h"

namespace VelGame {

// The texts that such a file is expected to have; empty where it doesn't.
struct LangText {
  std::string NOT_USE1, EEquipAttriType0, EEquipAttriType1, EEquipAttriType2, EEquipAttriType3,
      EEquipAttriType4, EEquipAttriType5, EEquipAttriType6, EEquipAttriType7, NOT_USE2, LocalAddDef,
      LocalAddAtk, Free, NOT_USE3, TextSkillName1, NOT_USE0, NotDefine;
};

// The texts of one file. A key that is missing shows the text of "NotDefine" and then itself.
class LangJsonTextData {
 public:
  static std::shared_ptr<LangJsonTextData> Create(const std::string& fileName);  // none: no such file

  std::string GetText(const std::string& key) const;
  template <class E>
    requires std::is_enum_v<E>
  std::string GetText(E enumObj) const {
    return GetText(EnumTextKey(enumObj));
  }
  template <class Key, class... A>
  std::string GetFormat(const Key& key, const A&... arg) const {
    return engine::Format(GetText(key), arg...);
  }

  std::string fileName;
  LangText text;

 private:
  std::map<std::string, std::string> jData_;
};

}  // namespace VelGame
