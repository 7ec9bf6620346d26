// What a lesson does besides pointing. These sit on its mask. None reaches for a play scene that has gone.
#pragma once
#include "client/proto/msg.pb.h"
#include "engine/objects/routine.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// Opens a function without a word: when the mask beside it ends or, without one, when its object is hidden.
class GuideOverUnlockFunc : public engine::Component {
  COMPONENT(GuideOverUnlockFunc)
 public:
  Msg::EUnlockFuncType funType = Msg::EUFRetrun;
  bool isDisableOver = false;
  void GuideOver();

 protected:
  void OnStarted() override;
  void OnDisabled() override;
};

// Opens a function and announces it while nothing can be touched. Then the lesson on it follows, if it has
// one.
class GuideUnlockController : public engine::Component {
  COMPONENT(GuideUnlockController)
 public:
  Msg::EUnlockFuncType funcType = Msg::EUFRetrun;
  engine::Ref<engine::Object> guide;  // shown afterwards
  bool isShowAndOver = false;         // false: that one ends the tutorial's step, and this waits for it
  bool isAutoFinish = true;
  bool UpdateClose = false;  // it waits

  void Play() { Start(IE_PlayUI()); }
  void GuideOver();

 protected:
  void OnEnabled() override { Play(); }
  void OnLateFrame() override;
  void OnDisabled() override { AllowTouch(); }

 private:
  engine::Routine IE_PlayUI();
  void AllowTouch();
  bool holdsTouch_ = false;
};

// Afterwards, offers the gift of the day, if there is one.
class GuideSevenDay : public engine::Component {
  COMPONENT(GuideSevenDay)
 protected:
  void OnDisabled() override;
};

// Shows objects with the mask, and leaves them shown.
class GuideShowObject : public engine::Component {
  COMPONENT(GuideShowObject)
 public:
  std::vector<engine::Ref<engine::Object>> showObject;

 protected:
  void OnEnabled() override;
};

// Shows an object after the mask.
class GuideShowObjectByDis : public engine::Component {
  COMPONENT(GuideShowObjectByDis)
 public:
  engine::Ref<engine::Object> showObject;

 protected:
  void OnDisabled() override;
};

// On the layer of all masks. A scroll may fill by itself in the middle of a lesson: the masks are out of the
// way until the dialog of its dragon, which covers all that they point at, has been tapped away.
class GuideMakeWayForNewDragon : public engine::Component {
  COMPONENT(GuideMakeWayForNewDragon)
 protected:
  void OnLateFrame() override;
};

// Lets a dragon's new level end the mask.
class GuideInitDlgMapDragon : public engine::Component {
  COMPONENT(GuideInitDlgMapDragon)
 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

// Neither the drawer nor the board merges by itself while this is shown.
class GuideAutoMergeStop : public engine::Component {
  COMPONENT(GuideAutoMergeStop)
 public:
  static void PauseWhileEnabled(engine::Component& owner);

 protected:
  void OnEnabled() override { PauseWhileEnabled(*this); }
};

// Opens the drawer, with the time until the next egg.
class GuideEggTimeController : public engine::Component {
  COMPONENT(GuideEggTimeController)
 protected:
  void OnStarted() override;
};

// Keeps the hint counting the hatched dragons. Afterwards the idle finger shows at once how to merge them.
class GuideEggTextUpdate : public engine::Component {
  COMPONENT(GuideEggTextUpdate)
 public:
  engine::Ref<engine::Text> text;
  int32_t maxNum = 0;
  std::string strText;  // {0} of {1}

 protected:
  void OnStarted() override;
  void OnLateFrame() override;
  void OnDisabled() override;
};

// Keeps the hint counting little and gold dragons.
class GuideGoldEggTextUpdate : public engine::Component {
  COMPONENT(GuideGoldEggTextUpdate)
 public:
  engine::Ref<engine::Text> text;
  int32_t maxNum = 0;
  std::string strText;  // {0} of {1}

 protected:
  void OnLateFrame() override;
};

// Closes the menu.
class GuideMergeViewController : public engine::Component {
  COMPONENT(GuideMergeViewController)
 protected:
  void OnEnabled() override;
};

}  // namespace VelGame
