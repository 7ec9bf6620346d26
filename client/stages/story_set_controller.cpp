#include "client/stages/story_set_controller.h"

#include "client/battle/scenes/npc_controller.h"
#include "client/battle/ui/carmera_shock_controllr.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/board/scenery/camera_controller.h"
#include "client/board/scenery/map_block_move_controller.h"
#include "client/core/lang_system.h"
#include "client/stages/stage_system.h"
#include "client/stages/story_set_scene.h"
#include "client/stages/story_set_system.h"
#include "engine/scene/camera.h"

namespace VelGame {

using engine::Seconds;

// --- a bubble ---

void UIStorySetConversationController::ChangeHead(int32_t id) {
  for (size_t i = 0; i < playerHeadList.size(); ++i) playerHeadList[i]->object().SetActive(int32_t(i) == id);
}
void UIStorySetConversationController::SetContent(const std::string& str, int32_t dragonID) {
  object().Show();
  dragonName->text = TableText(CfgMgr::GetRecordById<Config::dragon_map>(dragonID)->name());
  content->text = "";
  txtAnim_.Kill();
  txtAnim_ = engine::Typewrite(content, str, 1);
  co_AutoHide_.Stop();
  co_AutoHide_ = Start(IE_AutoHide());
}
engine::Routine UIStorySetConversationController::IE_AutoHide() {
  co_await Seconds(AutoHideTime);
  Hide();
}

// --- the script ---

void StorySetController::Init() {
  blockSceneTouchController->onClick.Add(this, &StorySetController::OnTap);
  blockSceneController->ShowBlockScene();
  Start(IE_Story());
}
void StorySetController::OnTap() {
  ++taps_;
  playerCvsController->Hide();
  enemyCvsController->Hide();
}

engine::Routine StorySetController::IE_Story() {
  StorySetSystem::Instance().memStorySet->shotId = 1;
  co_await IE_Tell(1);
  StartLoadEnemy();
  co_await Seconds(blockSceneController->AnimHideBlockScene() + 1);

  StorySetSystem::Instance().memStorySet->shotId = 2;
  co_await IE_Fight();
  co_await Seconds(blockSceneController->AnimShowBlockScene() + 1);

  StorySetSystem::Instance().memStorySet->shotId = 3;
  co_await IE_Tell(2);
  StorySetSystem::Instance().memStorySet->shotId = 4;
  StorySetScene::Instance->JumpToLoadingScene();
}

engine::Routine StorySetController::IE_Tell(int32_t part) {
  conversationTxt->object().Show();
  for (int32_t line = 1; line <= 3; ++line) {
    const engine::Ref<engine::Object> picture = pictures.at(size_t(part * 3 + line - 4));
    picture->Show();
    conversationTxt->text = TableText("TEXT_STORY_SET_" + std::to_string(part) + "_" + std::to_string(line));
    for (auto* shown : {picture.Get(), &conversationTxt->object()}) {
      shown->Need<engine::CanvasGroup>().alpha = 0;
      engine::Fade(engine::Ref<engine::Object>(shown), 1, 2);
    }
    co_await engine::Until([this, seen = taps_] { return taps_ > seen; });
    engine::KillTweens(picture);
    engine::KillTweens(conversationTxt->object());
    picture->Hide();
  }
  conversationTxt->object().Hide();
}

engine::Routine StorySetController::IE_Say(int32_t index) {
  struct Line {
    int32_t head, dragon;
  };
  static constexpr Line lines[] = {{-1, 1999}, {0, 25}, {1, 50}, {2, 32}, {1, 50}, {0, 25}};
  const auto [head, dragon] = lines[index];
  const auto bubble = head < 0 ? enemyCvsController : playerCvsController;
  bubble->ChangeHead(head);
  bubble->SetContent(TableText("TEXT_STORY_SET_CON_" + std::to_string(index + 1)), dragon);
  co_await engine::Until([bubble] { return !bubble || !bubble->object().IsActive(); });
}

engine::Routine StorySetController::IE_Fight() {
  const auto scene = StorySetScene::Instance;
  co_await engine::Until([] { return StageSystem::Instance().StageDragonLoadFinish(); });
  co_await Seconds(7);
  co_await IE_Say(0);
  co_await scene->InitPlayerMainDragon();
  co_await IE_Say(1);
  OpenAllFirePoint();
  co_await Seconds(6);
  co_await IE_Say(2);
  co_await Seconds(0.2f);
  co_await IE_Say(3);
  co_await scene->InitPlayerOtherDragon();
  co_await engine::Until([this] { return battleFinishTag_; });
  co_await Seconds(2);
  co_await IE_Say(4);
  co_await Seconds(0.2f);
  co_await IE_Say(5);
  co_await IE_DragonFly();
}

// Enemies come, but nobody fires yet.
void StorySetController::StartLoadEnemy() {
  StorySetScene::Instance->Dragon->SetDragonFire(false);
  NPCController::playNPCWave = true;
  StageSystem::Instance().npcController->InitCurrGroup();
}
void StorySetController::OpenAllFirePoint() { StorySetScene::Instance->Dragon->SetDragonFire(true); }

engine::Routine StorySetController::IE_DragonFly() {
  const auto scene = StorySetScene::Instance;
  float wait = 0;
  for (auto& dragon : scene->memData->playerDragonList) {
    if (const auto overlay = scene->Dragon->GetDragonUI(dragon)) overlay->SetEnabled(false);
    if (const auto map = scene->Dragon->GetDragonMap(dragon)) map->PlayFlyBack(wait);
    wait += 0.2f;
  }
  if (const auto map = CameraController::mapSceneController) map->targetSpeed = map->moveSpeed * 2.f;
  const auto shock = engine::Camera::Main()->object().Find<CarmeraShockControllr>();
  if (shock) shock->ReturnBackShockLoop();
  co_await Seconds(7);
  if (shock) shock->StopShock();
}

FIELDS(UIStorySetConversationController, dragonName, content, playerHeadList, AutoHideTime)
FIELDS(StorySetController, blockSceneController, blockSceneTouchController, conversationTxt, pictures,
       playerCvsController, enemyCvsController)

}  // namespace VelGame
