// Panels that change the running game. The server is told nothing, and may refuse what follows from it.
#pragma once
#include "client/ui/touch_controller.h"
#include "engine/objects/routine.h"
#include "engine/ui/controls.h"

namespace VelGame {

// Beside the play scene's menu. Adds an entry for the debug dialog, but only when it is told to.
class DebugMenu : public engine::Component {
  COMPONENT(DebugMenu)
 public:
  engine::Ref<engine::Object> item;  // template with a MenuItemController
  engine::Ref<engine::Object> dlg;

  void InitData();
};

// A row of tabs over pages.
class DlgDebug : public engine::Component {
  COMPONENT(DlgDebug)
 public:
  // A tab has a TouchController. Its second image is seen while it isn't selected, its third while it is.
  std::vector<engine::Ref<engine::Object>> tabList, objList;
  engine::Ref<TouchController> btn;  // closes it
  int32_t actindex = -1;

  void ActionIndex(int32_t index);

 protected:
  void OnEnabled() override { ActionIndex(0); }
  void OnStarted() override;

 private:
  void ShowSelected(int32_t index, bool isSelected);
};

// Begins a stage of one's choice, with a team of one's choice.
class DebugChapterStage : public engine::Component {
  COMPONENT(DebugChapterStage)
 public:
  struct SupDragonData : engine::Asset {
    ASSET(SupDragonData)
    int32_t dragonID = 0, level = 0;
    int32_t start = 0;  // its star
  };

  int32_t levelNum = 1;  // as shown
  std::vector<SupDragonData> testDragons;

  void OnBtnBegin();  // nothing while it is at work
  engine::Routine IE_InitData();

 private:
  engine::Running co_btnBegin_;
};

// Says what the scene's egg button hatches.
class DebugHattchEgg : public engine::Component {
  COMPONENT(DebugHattchEgg)
 public:
  engine::Ref<engine::InputField> dragonID, dragonLevel, dragonStar;
  engine::Ref<engine::Toggle> debug;
  engine::Ref<TouchController> btn;

 protected:
  void OnStarted() override { btn->onClick.Add(this, &DebugHattchEgg::Apply); }

 private:
  void Apply();
};

// Sets the player's eggs, hatches and their refills, and the highest step that merging reaches.
class PanelDebugEggController : public engine::Component {
  COMPONENT(PanelDebugEggController)
 public:
  enum class EInputType : int32_t { NowEgg, MaxEgg, EggCD, NowHatchEgg, MaxHatchEgg, HatchEggCD, Count };

  std::vector<engine::Ref<engine::InputField>> inputs;  // by EInputType; the refills in seconds
  engine::Ref<engine::Button> btnOk;
  engine::Ref<engine::InputField> inputDragonID;

  void OnClickOK();  // empty inputs change nothing
  void SetData(int32_t type, int32_t num);
  void Clear();

 protected:
  void OnStarted() override { btnOk->clicked.Add(this, &PanelDebugEggController::OnClickOK); }
};

}  // namespace VelGame
