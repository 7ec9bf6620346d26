// The notice that a function of the game has opened.
#pragma once
#include "client/data/scene_hooks.h"
#include "client/ui/dialog.h"

namespace VelGame {

// Shows a function's icon for three seconds, then lets it fly into the menu. It unlocks nothing: its caller
// has.
class DlgFunctionUnlock : public Dialog, public FunctionUnlockDialog {
  COMPONENT(DlgFunctionUnlock)
 public:
  static constexpr std::string_view DlgName = "DlgFunctionUnlock";

  class UnlockData : public engine::Asset {
    ASSET(UnlockData)
   public:
    engine::PictureName spr;
    std::string name;  // a text key
  };

  engine::Ref<engine::Image> imgLight, imgIco;
  engine::Ref<engine::Text> txtName;
  std::vector<UnlockData> dataList;  // by GetIdx

  // The caller shows the first of them; each of the others follows the one before it.
  void SetShowFuncs(const std::vector<Msg::EUnlockFuncType>& functions) override;
  void Show(Msg::EUnlockFuncType lockType) override;
  static int32_t GetIdx(Msg::EUnlockFuncType lockType);
  static void UpdateBtn(Msg::EUnlockFuncType lockType);
  static void RemoveIcoToMenu(engine::Object& icon);

 protected:
  void OnDisabled() override;

 private:
  void Begin(Msg::EUnlockFuncType lockType);
  void End(Msg::EUnlockFuncType lockType);

  engine::Sequence seq_;
  std::vector<Msg::EUnlockFuncType> showFuncs_;
  int32_t nowShowFuncIndex_ = -1;  // of the next one
};

}  // namespace VelGame
