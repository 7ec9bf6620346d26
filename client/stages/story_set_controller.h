// The story's script.
#pragma once
#include "client/board/scenery/scene_effects.h"
#include "client/ui/touch_controller.h"
#include "engine/objects/routine.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// A speech bubble. Its text appears letter by letter; after a while it hides itself.
class UIStorySetConversationController : public engine::Component {
  COMPONENT(UIStorySetConversationController)
 public:
  engine::Ref<engine::Text> dragonName, content;
  std::vector<engine::Ref<engine::Image>> playerHeadList;  // who speaks; an enemy's has none
  float AutoHideTime = 4;

  void ChangeHead(int32_t id);
  void SetContent(const std::string& str, int32_t dragonID);
  void Hide() { object().Hide(); }

 private:
  engine::Routine IE_AutoHide();
  engine::Running co_AutoHide_;
  engine::Tween txtAnim_;
};

// Tells the story in three shots, on the root of its scene: the curtain with the raid's lines, the fight with
// its six bubbles, the curtain with how it went on. Lines wait for a tap, bubbles don't.
class StorySetController : public engine::Component {
  COMPONENT(StorySetController)
 public:
  engine::Ref<PanelBlockSceneController> blockSceneController;  // the curtain
  engine::Ref<TouchController> blockSceneTouchController;       // over everything but the skip control
  engine::Ref<engine::Text> conversationTxt;                    // on the curtain
  std::vector<engine::Ref<engine::Object>> pictures;            // one for each line that is told
  engine::Ref<UIStorySetConversationController> playerCvsController, enemyCvsController;

  void Init();  // from the first line
  void BattleFinish() { battleFinishTag_ = true; }

 private:
  engine::Routine IE_Story();
  engine::Routine IE_Tell(int32_t part);  // 1 or 2, three lines each
  engine::Routine IE_Fight();
  engine::Routine IE_Say(int32_t index);
  engine::Routine IE_DragonFly();
  void StartLoadEnemy();
  void OpenAllFirePoint();
  void OnTap();

  int32_t taps_ = 0;
  bool battleFinishTag_ = false;
};

}  // namespace VelGame
