#include "client/services/dlg_save_reward_box.h"

#include "client/board/scene/game_play_scene.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"
#include "client/services/award_dialogs.h"
#include "client/services/btn_sr_box_controller.h"
#include "client/startup/game_loading_scene.h"
#include "client/startup/game_system.h"
#include "client/ui/dt_tweens.h"

namespace VelGame {

void DlgSaveRewardBox::OnCreated() {
  OnTap(btnReward, this, &DlgSaveRewardBox::OnReward);
  Common().dlgClose.Add(this, &DlgSaveRewardBox::OnReward);
}

void DlgSaveRewardBox::OnEnabled() {
  if (std::exchange(GameSystem::Instance().isPlayOfflineReward, false)) return InitOfflineRewardTween();
  ClearData();
  Request(Msg::SRBoxInfo()).Then(this, [this](auto reply) {
    if (!reply) return;
    res = reply->srbox();
    InitData();
  });
  if (!openAudioClip.empty()) SoundEffectController::PlaySound(openAudioClip);
}
void DlgSaveRewardBox::OnDisabled() {
  if (const auto scene = GamePlayScene::Instance; scene && scene->btnSRBox) scene->btnSRBox->BeginTime();
}

// --- what it shows ---

void DlgSaveRewardBox::ClearData() {
  ClearRows(content);
  SetShown(emptyNote, false);
  textTime->text = "??:??:??";
  for (auto& text : textStageNum) text->text = "??";
  textDragonLvExpNum->text = R"(???/s)";
  Player().isSRBoxNewMark = false;
}

void DlgSaveRewardBox::InitData() {
  if (!res) return;
  uiItemGrid_ = ShowItems(content, itemGrid, res->items());
  SetShown(emptyNote, uiItemGrid_.empty());
  LateUpdateTime();
  LateUpdateStageNum();
  *Player().extInfo.mutable_srbox() = *res;
  textDragonLvExpNum->text = engine::Format("{0}/m", res->adddragonexp() * 60);
}

void DlgSaveRewardBox::LateUpdateTime() {
  if (!res) return;
  const int64_t now = DataSystem::GetNowTimeStamp();
  const int64_t end = std::clamp<int64_t>(res->maxsavetime(), 0, now);
  textTime->colour =
      now < res->maxsavetime() ? engine::Colour{1, 1, 1, 1} : engine::Colour{1, 0.42f, 0.42f, 1};
  textTime->text = engine::TimeText(end - std::clamp<int64_t>(res->getawardtime(), 0, end));
}
void DlgSaveRewardBox::LateUpdateStageNum() {
  if (!res) return;
  textStageNum.at(0)->text = std::to_string(int64_t(res->beginstagenum()) + 1);
  textStageNum.at(1)->text = std::to_string(int64_t(res->endstagenum()) + 1);
}

void DlgSaveRewardBox::InitOfflineRewardTween() {
  const auto login = GameLoadingScene::LoadData;
  if (!login || !login->loginRes2) return;
  res = Player().extInfo.srbox();
  InitData();
  constexpr float opening = 0.85f;
  for (size_t i = 0; i < uiItemGrid_.size(); ++i) uiItemGrid_[i]->ShowTween(opening + 0.2f * float(i));

  const auto& away = login->loginRes2->offlinereward();
  const int64_t from = int64_t(away.offstagenum()) + 1, to = int64_t(away.nowstagenum()) + 1;
  for (auto& text : textStageNum) text->text = std::to_string(from);
  engine::Sequence(this).Interval(opening).Call(
      [this, from, to] { textStageNum.at(1)->object().Find<DTScrollNum>()->SetNum(float(from), float(to)); });
}

// --- claiming ---

void DlgSaveRewardBox::TakeBox(const Msg::ReceiveSRBoxResponse& reply) {
  auto& items = ItemSystem::Instance();
  for (auto& result : reply.itemret())
    engine::Guarded("item result", [&] {
      if (result.ret() != Msg::Err) {
        const auto item = items.CreateItem(result);
        Player().SendEvent(EEventType::GetSaveRewardBox, item);
        item->Delete();
      }
      items.ExecItem(result);  // a refusal becomes an alert
    });
  *Player().extInfo.mutable_srbox() = reply.srbox();
}

void DlgSaveRewardBox::OnReward() {
  Request(Msg::ReceiveSRBox(), TakeBox).Then(this, [this](auto reply) {
    if (!reply) return;
    for (auto& result : reply->itemret())
      if (result.ret() != Msg::Err) Fly(result);
    object().Hide();  // closing would claim again
  });
}

void DlgSaveRewardBox::Fly(const Msg::ItemExecRet& result) {
  constexpr int32_t flying[] = {GameCfg::ItemGoldID,      GameCfg::ItemGemID,
                                GameCfg::ItemEggID,       GameCfg::ItemDragonBreakStone,
                                GameCfg::ItemDragonLvExp, GameCfg::ItemGraduateCoin};
  const int32_t id = result.staticid();
  const auto cell = std::ranges::find_if(uiItemGrid_, [id](auto& one) { return one && one->itemID == id; });
  if (!std::ranges::count(flying, id) || cell == uiItemGrid_.end()) return;
  (*cell)->imageIco->rect().SetSize(engine::Vec2(60));
  FlyReward(id, (*cell)->imageIco->object(), GetShowLootNum(result.num()), 0);
}

FIELDS(DlgSaveRewardBox, textTime, textDragonLvExpNum, textStageNum, content, itemGrid, emptyNote, btnReward,
       openAudioClip)

}  // namespace VelGame
