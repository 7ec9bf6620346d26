/*
 * Runs the story as a chain of routines. Init starts shot 1, and each shot ends in StopCurrShot,
 * which writes the next number into the story's table and starts that shot; number 4 leads out to
 * the loading scene. Shots 1 and 3 tell lines that wait on the tap count, while shot 2 waits on
 * waves, entrances, bubbles and the end of the fight. One flag keeps the dragons from firing until
 * the script allows it: OnFrame reads it, StartLoadEnemy clears it and OpenAllFirePoint sets it.
 */
#include "client/stages/story_set_controller.h"

#include "client/battle/scenes/npc_controller.h"
#include "client/battle/scenes/quick_battle_effect_controller.h"
#include "client/battle/ui/carmera_shock_controllr.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/lang_system.h"
#include "client/stages/stage_system.h"
#include "client/stages/story_set_scene.h"
#include "client/stages/story_set_system.h"

namespace VelGame {

using engine::Seconds;

// --- a bubble ---

void UIStorySetConversationController::ChangeHead(int32_t id) {
  if (conversationType != ConversationType::Player) return;
  // The id is a place in the list: 1 shows the second head, and -1 would hide them all.
  for (size_t i = 0; i < playerHeadList.size(); ++i) playerHeadList[i]->object().SetActive(int32_t(i) == id);
}
// dragongId must have a row in the dragon_map table, as the name is read straight from it. A new
// line may come while the old one is still being typed or timed, so both are stopped; the old
// timer would otherwise hide the new line too early.
void UIStorySetConversationController::SetContent(const std::string& str, int32_t dragongId, bool autoHide) {
  SetVisiabel(true);
  dragonName->text = TableText(CfgMgr::GetRecordById<Config::dragon_map>(dragongId)->name());
  content->text = "";
  txtAnim_.Kill();
  txtAnim_ = engine::Typewrite(content, str, 1);
  co_AutoHide_.Stop();
  if (autoHide) co_AutoHide_ = Start(IE_AutoHide());
}
engine::Routine UIStorySetConversationController::IE_AutoHide() {
  co_await Seconds(AutoHideTime);
  SetVisiabel(false);
}

// --- the script ---

void StorySetController::Init() {
  blockSceneTouchController->onClick.Add(this, &StorySetController::OnTap);
  blockSceneController->ShowBlockScene();
  // The table belongs to the system and outlives the scene, so a story cut short may have left a
  // later number in it.
  StorySetSystem::Instance().memStorySet->shotId = 1;
  StartNextShot();
}
void StorySetController::OnTap() {
  // A count and not a flag, so that a wait can remember where it began. Hiding the bubbles below
  // also ends the wait in IE_Say early.
  ++taps_;
  playerCvsController->SetVisiabel(false);
  enemyCvsController->SetVisiabel(false);
}

void StorySetController::StartNextShot() {
  switch (StorySetSystem::Instance().memStorySet->shotId) {
    case 1:
      return StartShot1();
    case 2:
      return StartShot2();
    case 3:
      return StartShot3();
    default:
      return StorySetScene::Instance->JumpToLoadingScene();
  }
}
void StorySetController::StartShot1() { co_currShot_ = Start(IE_Shot1()); }
void StorySetController::StartShot2() { co_currShot_ = Start(IE_Shot2()); }
void StorySetController::StartShot3() { co_currShot_ = Start(IE_Shot3()); }
void StorySetController::StopCurrShot(int32_t currShotID) {
  // A shot calls this as its last step, so it is the caller's own routine that stops here. Put
  // nothing after that call in a shot.
  co_currShot_.Stop();
  StorySetSystem::Instance().memStorySet->shotId = currShotID + 1;
  StartNextShot();
}

engine::Routine StorySetController::IE_Shot1() {
  co_await IE_Tell(1);
  // The enemies are called while the curtain still covers the board; the shot then lasts for the
  // curtain's animation and one second more.
  StartLoadEnemy();
  co_await Seconds(blockSceneController->AnimHideBlockScene() + 1);
  StopCurrShot(1);
}
engine::Routine StorySetController::IE_Shot3() {
  co_await IE_Tell(2);
  StopCurrShot(3);
}

static engine::Tween FadeIn(engine::Object& object) {
  object.Show();
  // Without this a second showing would start from the full alpha that the last fade left.
  object.Need<engine::CanvasGroup>().alpha = 0;
  return engine::Fade(engine::Ref<engine::Object>(object), 1, 2);
}
void StorySetController::ShowConversationLabel(const std::string& text) {
  conversationTxt->text = text;
  // The old fade goes first, or two of them would pull at the same alpha.
  textSeq_.Kill();
  textSeq_ = FadeIn(conversationTxt->object());
}

engine::Routine StorySetController::IE_Tell(int32_t part) {
  for (int32_t line = 1; line <= 3; ++line) {
    const engine::Ref<engine::Object> picture = pictures.at(size_t(part * 3 + line - 4));
    FadeIn(*picture);
    ShowConversationLabel(TableText("TEXT_STORY_SET_" + std::to_string(part) + "_" + std::to_string(line)));
    // seen is copied when the wait begins, so earlier taps don't skip this line.
    co_await engine::Until([this, seen = taps_] { return taps_ > seen; });
    picture->Hide();
  }
  HideConversationLabel();
}

bool StorySetController::PlayerConvDiglogAllClose() const {
  return !playerCvsController->object().IsActive() && !enemyCvsController->object().IsActive();
}
engine::Routine StorySetController::IE_Say(int32_t index) {
  struct Line {
    int32_t head, dragon;
  };
  // The head is a place in playerHeadList, and -1 picks the enemy's bubble. Index 2 gives head 1,
  // dragon 50 and the text TEXT_STORY_SET_CON_3, since the text keys count from one.
  static constexpr Line lines[] = {{-1, 1999}, {0, 25}, {1, 50}, {2, 32}, {1, 50}, {0, 25}};
  const auto [head, dragon] = lines[index];
  const auto bubble = head < 0 ? enemyCvsController : playerCvsController;
  bubble->ChangeHead(head);
  bubble->SetContent(TableText("TEXT_STORY_SET_CON_" + std::to_string(index + 1)), dragon, true);
  co_await engine::Until([this] { return PlayerConvDiglogAllClose(); });
}

engine::Routine StorySetController::IE_Shot2() {
  const auto scene = StorySetScene::Instance;
  co_await engine::Until([] { return StageSystem::Instance().StageDragonLoadFinish(); });
  co_await Seconds(7);
  co_await IE_Say(0);
  // Awaited, so that the dragon doesn't speak before it has arrived.
  co_await scene->InitPlayerMainDragon();
  co_await IE_Say(1);
  OpenAllFirePoint();
  co_await Seconds(6);
  co_await IE_Say(2);
  co_await Seconds(0.2f);
  co_await IE_Say(3);
  co_await scene->InitPlayerOtherDragon();
  // The tag is never taken back: if the fight ends while the others are still flying in, this wait
  // passes at once.
  co_await engine::Until([this] { return battleFinishTag_; });
  co_await Seconds(2);
  co_await IE_Say(4);
  co_await Seconds(0.2f);
  co_await IE_Say(5);
  co_await IE_DragonFly();
  co_await Seconds(blockSceneController->AnimShowBlockScene() + 1);
  StopCurrShot(2);
}

void StorySetController::StartLoadEnemy() {
  // StorySetScene::InitData holds the waves back with this flag, so it is lifted before the group
  // is set up.
  NPCController::playNPCWave = true;
  StageSystem::Instance().npcController->InitCurrGroup();
  CloseAllFirePoint();
}
void StorySetController::OpenAllFirePoint() {
  // Without the flag OnFrame would stop the fire again in the next frame.
  dragonsFireState_ = true;
  StorySetScene::Instance->Dragon->SetDragonFire(true);
}
// In every frame: whoever has just come would fire.
void StorySetController::OnFrame() {
  if (!dragonsFireState_) StorySetScene::Instance->Dragon->SetDragonFire(false);
}

void StorySetController::PlayMapAnimation() { QuickBattleEffectController::RushMap(); }

engine::Routine StorySetController::IE_DragonFly() {
  const auto scene = StorySetScene::Instance;
  // Grows by 0.2 for each dragon, so three of them set off at 0, 0.2 and 0.4.
  float wait = 0;
  for (auto& dragon : scene->memData->playerDragonList) {
    if (const auto overlay = scene->Dragon->GetDragonUI(dragon)) overlay->SetEnabled(false);
    if (const auto map = scene->Dragon->GetDragonMap(dragon)) map->PlayFlyBack(wait);
    wait += 0.2f;
  }
  PlayMapAnimation();
  co_await Seconds(7);
  if (const auto shock = CarmeraShockControllr::OfMain()) shock->StopShock();
}

FIELDS(UIStorySetConversationController, conversationType, dragonName, content, playerHeadList, AutoHideTime)
FIELDS(StorySetController, blockSceneController, blockSceneTouchController, conversationTxt, pictures,
       playerCvsController, enemyCvsController)

}  // namespace VelGame
