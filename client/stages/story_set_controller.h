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
  enum class ConversationType : int { Enemy, Player };

  ConversationType conversationType = ConversationType::Enemy;
  engine::Ref<engine::Text> dragonName, content;
  std::vector<engine::Ref<engine::Image>> playerHeadList;  // who speaks; an enemy's has none
  float AutoHideTime = 4;

  void ChangeHead(int32_t id);  // on the player's bubble only
  void SetContent(const std::string& str, int32_t dragongId, bool autoHide);
  void SetVisiabel(bool b) { object().SetActive(b); }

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

  void Init();           // from the first line
  void StartNextShot();  // the one that the story's table names; after the last one the game is loaded
  void StartShot1();
  void StartShot2();
  void StartShot3();
  void StopCurrShot(int32_t currShotID);  // and on to the one after it

  void ShowConversationLabel(const std::string& text);
  void HideConversationLabel() { conversationTxt->object().Hide(); }
  bool PlayerConvDiglogAllClose() const;  // no bubble is seen

  void StartLoadEnemy();  // they come, but nobody fires yet
  void CloseAllFirePoint() { dragonsFireState_ = false; }
  void OpenAllFirePoint();
  void BattleFinish(bool, bool) { battleFinishTag_ = true; }  // whichever side fell, the story goes on

  engine::Routine IE_DragonFly();
  void PlayMapAnimation();  // the map rushes by

 protected:
  void OnFrame() override;

 private:
  engine::Routine IE_Shot1();
  engine::Routine IE_Shot2();
  engine::Routine IE_Shot3();
  engine::Routine IE_Tell(int32_t part);  // 1 or 2, three lines each
  engine::Routine IE_Say(int32_t index);
  void OnTap();

  engine::Running co_currShot_;
  engine::Tween textSeq_;
  int32_t taps_ = 0;
  bool dragonsFireState_ = true, battleFinishTag_ = false;
};

}  // namespace VelGame
