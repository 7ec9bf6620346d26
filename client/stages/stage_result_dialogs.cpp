#include "client/stages/stage_result_dialogs.h"

#include "client/board/hud/show_loot_item_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/services/award_dialogs.h"
#include "client/ui/dt_tweens.h"
#include "client/ui/ui_system.h"

namespace VelGame {

// Fades in, stays, fades out and closes.
static void ShowForAWhile(engine::Component& dialog) {
  dialog.object().Show();
  dialog.object().Find<DTFade>()->PlayTween().Call([&object = dialog.object()] { object.Hide(); });
}

// --- won ---

void DlgPassStage::OnEnabled() {
  SoundEffectController::PlaySound(showClip);
  ShowForAWhile(*this);
}

void DlgPassStage::AddReward(const Msg::LootEntity& winLoot, const Msg::LootEntity* firstLoot) {
  for (auto* slots : {&winLootObj, &firstLootObj})
    for (auto& slot : *slots) slot->Hide();
  firstPassObj->SetActive(firstLoot && firstLoot->items_size() > 0);

  const auto show = [&](const Msg::ItemEntity& item, auto& objects, auto& texts, auto& images) {
    const bool isFirst = &objects == &firstLootObj, isGold = item.id() == GameCfg::ItemGoldID;
    size_t slot = 0;
    if (item.id() == GameCfg::ItemEggID)
      slot = 1;
    else if (item.id() == GameCfg::ItemGraduateCoin)
      slot = 2;
    else if (!isGold && !(isFirst && item.id() == GameCfg::ItemDragonLvExp))
      return;
    objects.at(slot)->Show();
    texts.at(slot)->text = std::to_string(item.num());
    images.at(slot)->sprite = UISystem::Instance().GetItemIcon(item.id());
    // Gold may have to leave its second slot to dragon experience, so all of it flies from the first one.
    FlyReward(item.id(), (isGold ? winLootImage : images)[slot]->object(), isFirst && isGold ? 10 : 5, 1,
              item.id() == GameCfg::ItemEggID);
  };
  for (auto& item : winLoot.items()) show(item, winLootObj, winLootText, winLootImage);
  if (firstLoot)
    for (auto& item : firstLoot->items()) show(item, firstLootObj, firstLootText, firstLootImage);
}

void DlgNewRecord::ShowNewRecord(float seconds) {
  timeText->text = FormatTime(seconds);
  ShowForAWhile(*this);
}
std::string DlgNewRecord::FormatTime(float seconds) {
  const int32_t whole = int32_t(seconds);
  return engine::Format("{0:D2}:{1:D2}.{2}", whole / 60, whole % 60, int32_t((seconds - float(whole)) * 10));
}

// --- lost ---

void DlgFailureStage::OnCreated() {
  const auto leads = [this](engine::Ref<engine::Button> button, const char* dialog) {
    button->clicked.Add(this, [this, button, dialog] { Leave(button, dialog); });
  };
  leads(ContinueBtn, "");
  leads(UpgradeBtn, "DlgTeamInfo");
  leads(AdvanceBtn, "DlgAddStar");
  leads(ReturnBtn, "DlgAffirmBack");
  leads(SynthesisBtn, "");
}
void DlgFailureStage::OnEnabled() {
  SoundEffectController::PlaySound(showClip);
  if (GamePlayScene::Guide && GamePlayScene::Guide->HasGuideActive()) object().Hide();
}

static void Allow(engine::Ref<engine::Button> button, bool on) {
  button->SetInteractable(on);
  for (const char* part : {"Image", "Text"})
    if (const auto child = button->object().Child(part))
      child->Find<engine::Graphic>()->SetAlpha(on ? 1 : 0.5f);
}

void DlgFailureStage::Show() {
  const auto& rules = DataSystem::Instance();
  const auto has = [](const char* dialog) { return UISystem::Instance().HasDlg(dialog); };
  Allow(UpgradeBtn, rules.CheckDragonUpgradeState() && has("DlgTeamInfo"));
  Allow(AdvanceBtn, rules.CheckDragonAddStarState() && has("DlgAddStar"));
  Allow(ReturnBtn, rules.IsUnlockFunc(Msg::EUFRetrun) && has("DlgAffirmBack"));
  Allow(SynthesisBtn, rules.CheckEggNumState());
}

void DlgFailureStage::Leave(engine::Ref<engine::Button> button, const std::string& dialog) {
  if (!(button == ContinueBtn)) Allow(button, false);  // until the next loss
  object().Hide();
  if (!dialog.empty()) UISystem::Instance().OpenDlg(dialog);
}

void DlgFailStage::Show(EStageLostType lostType) {
  SoundEffectController::PlaySound(showClip);
  static constexpr const char* reasons[] = {"TEXT_STAGE_STOP", "TEXT_STAGE_RESTAR", "TEXT_BACK_FIVE_STEP"};
  infoText->text = TableText(reasons[size_t(lostType)]);
  ShowForAWhile(*this);
}

FIELDS(DlgPassStage, showClip, winLootObj, firstLootObj, winLootText, firstLootText, winLootImage,
       firstLootImage, firstPassObj)
FIELDS(DlgNewRecord, timeText)
FIELDS(DlgFailureStage, showClip, ContinueBtn, UpgradeBtn, AdvanceBtn, ReturnBtn, SynthesisBtn)
FIELDS(DlgFailStage, showClip, infoText)

}  // namespace VelGame
