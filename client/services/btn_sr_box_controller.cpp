/*
 * Keeps a 3D box in line with its button on screen, lets coins fly when the box's gold arrives,
 * and switches the box between its filling and full looks. A tap runs BeginTime, whose countdown
 * belongs to the play scene and ends in SetShown; Show cuts it short. InitGoldPath prepares the
 * curves in paths_ that OnGameEvent later hands to FlyAlong. UISaveRewardBoxController works on
 * its own, from the player's data.
 */
#include "client/services/btn_sr_box_controller.h"

#include "client/board/scene/game_play_scene.h"
#include "client/core/common_utils.h"
#include "client/data/data_system.h"
#include "client/data/mem_item.h"
#include "client/net/requests.h"
#include "client/services/award_dialogs.h"
#include "client/services/dlg_save_reward_box.h"
#include "client/tutorial/guide_system.h"

namespace VelGame {

// --- the button ---

void BtnSRBoxController::OnStarted() {
  InitBoxPos();
  InitGoldPath();
  OnTap(object(), this, [this] {
    OpenDlg<DlgSaveRewardBox>();
    BeginTime();
  });
  // During a guide step the tutorial decides whether the button shows; otherwise its state is left
  // alone here.
  if (const auto& tutorial = GuideSystem::Instance(); tutorial.IsGuideStep())
    SetShown(tutorial.IsCanShowSRBox());
}
void BtnSRBoxController::OnEnabled() { Player().ListenWhileEnabled(this, &BtnSRBoxController::OnGameEvent); }
void BtnSRBoxController::OnLateFrame() {
  InitBoxPos();
  if (isResetPath) InitGoldPath();
}

void BtnSRBoxController::BeginTime() {
  // Without this stop an older countdown would bring the button back too early: after calls at 0 s
  // and 100 s it returns at 400 s, not at 300 s.
  co_showBox_.Stop();
  co_showBox_ = GamePlayScene::Instance->Start(IE_Show(this));
}
void BtnSRBoxController::Show() {
  co_showBox_.Stop();
  SetShown(true);
}
void BtnSRBoxController::SetShown(bool on) {
  object().SetActive(on);
  box->SetActive(on);
}
// Neither started on the button nor a member of it: both would end when it hides.
engine::Routine BtnSRBoxController::IE_Show(engine::Ref<BtnSRBoxController> button) {
  button->SetShown(false);
  co_await engine::Seconds(300);
  button->SetShown(true);
}

void BtnSRBoxController::InitBoxPos() {
  const auto camera = GamePlayScene::Instance ? GamePlayScene::Instance->camera3DUI : nullptr;
  if (!camera) return;
  // The button's own position serves as screen coordinates. The depth is the camera's distance
  // from z = 0: a camera at z = -10 gives 10.
  box->SetWorldPosition(
      camera->ScreenToWorld({engine::Vec2(object().WorldPosition()), -camera->object().WorldPosition().z}));
}

void BtnSRBoxController::InitGoldPath() {
  isResetPath = false;
  paths_.clear();
  const auto counter = GamePlayScene::Instance ? GamePlayScene::Instance->GetMainUIGold() : nullptr;
  const auto within = [](engine::Vec2 range) {
    return engine::Random::Shared().Int(int32_t(range.x), int32_t(range.y));
  };
  const engine::Vec3 from = imageGold->WorldPosition();
  // Without a counter paths_ stays empty, and FlyAlong then sends no coin.
  for (int i = 0; counter && i < 10; ++i) {
    // The offsets are in the button's own units: a draw of 200 at a scale of 0.01 bends the curve
    // by 2 in the world.
    const engine::Vec3 bend =
        engine::Vec3{within(offsetPosX), within(offsetPosY), 0} * object().WorldScale().x;
    paths_.push_back(BezierUtils::GetBeizerList(from, from + bend, counter->WorldPosition(), 10));
  }
}

void BtnSRBoxController::OnGameEvent(EEventType type, const GEventArg& arg) {
  const auto* item = arg.Get<engine::Ref<MemItem>>(0);
  // Items other than gold let no coins fly. For 12000 gold CoinCount gives 15.
  if (type == EEventType::GetSaveRewardBox && item && (*item)->id == GameCfg::ItemGoldID)
    FlyAlong(paths_, *imageGold, object(), CoinCount((*item)->num), 0);
}

// --- the box ---

void UISaveRewardBoxController::OnStarted() {
  OnPush<Msg::NotifySRBoxNewMark>(this, [](auto) { Player().isSRBoxNewMark = true; });
}
void UISaveRewardBoxController::OnLateFrame() {
  const auto& info = Player().extInfo;
  // Without box data both models stay as they are.
  if (!info.has_srbox()) return;
  const bool full = DataSystem::GetNowTimeStamp() >= info.srbox().maxsavetime();
  boxFBX.at(1)->SetActive(!full);
  boxFBX.at(2)->SetActive(full);
}

FIELDS(BtnSRBoxController, box, imageGold, offsetPosX, offsetPosY, isResetPath)
FIELDS(UISaveRewardBoxController, boxFBX)

}  // namespace VelGame
