/*
 * Fills the dialogs that end a stage and decides how long they stay. A win shows its loot in slots
 * by kind of item and then sends the icons flying, a new record shows its time, and the plain
 * failure dialog gives a reason; these leave by themselves. DlgFailureStage waits for one of five
 * buttons instead, four of which are enabled by checks on what the player can do, and hides itself
 * before the next dialog opens.
 */
#include "client/stages/stage_result_dialogs.h"

#include "client/board/hud/show_loot_item_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/common_utils.h"
#include "client/core/lang_system.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/services/award_dialogs.h"
#include "client/stages/dlg_affirm_back.h"
#include "client/team/dlg_add_star.h"
#include "client/team/dlg_team_info.h"
#include "client/ui/ui_system.h"

namespace VelGame {

// --- won ---

void DlgPassStage::OnEnabled() {
  SoundEffectController::PlaySound(showClip);
  ShowForAWhile(2);
}

// Both forms of AddReward begin with this. Otherwise slots shown for an earlier win would stay
// visible when the new loot has nothing for them.
void DlgPassStage::HideLoot() {
  for (auto* slots : {&winLootObj, &firstLootObj})
    for (auto& slot : *slots) slot->Hide();
  firstPassObj->Hide();
}

void DlgPassStage::AddReward(const Msg::LootEntity& winLoot, const Msg::LootEntity* firstLoot) {
  HideLoot();
  object().Show();
  firstPassObj->SetActive(firstLoot && firstLoot->items_size() > 0);

  // Twice through: the icons fly only when all slots have their places in the row.
  const auto forEach = [&](auto visit) {
    // Gold goes to slot 0, eggs to 1 and graduate coins to 2; other items are skipped. Dragon
    // experience counts only in the loot of a first win, where it shares slot 0 with gold, so
    // whichever comes last in the list sets the text and the icon.
    const auto each = [&](const Msg::LootEntity& loot, bool isFirst) {
      for (auto& item : loot.items())
        if (item.id() == GameCfg::ItemGoldID || (isFirst && item.id() == GameCfg::ItemDragonLvExp))
          visit(item, isFirst, 0u);
        else if (item.id() == GameCfg::ItemEggID || item.id() == GameCfg::ItemGraduateCoin)
          visit(item, isFirst, item.id() == GameCfg::ItemEggID ? 1u : 2u);
    };
    each(winLoot, false);
    if (firstLoot) each(*firstLoot, true);
  };
  forEach([&](const Msg::ItemEntity& item, bool isFirst, size_t slot) {
    (isFirst ? firstLootObj : winLootObj).at(slot)->Show();
    (isFirst ? firstLootText : winLootText).at(slot)->text = std::to_string(item.num());
  });
  forEach([&](const Msg::ItemEntity& item, bool isFirst, size_t slot) {
    const auto icon = (isFirst ? firstLootImage : winLootImage).at(slot);
    const bool isEgg = item.id() == GameCfg::ItemEggID;
    icon->sprite = UISystem::GetItemIcon(item.id());
    if (isEgg) icon->object().SetScale(3);  // its copies end that large
    FlyReward(item.id(), icon->object(), isFirst && item.id() == GameCfg::ItemGoldID ? 10 : 5, 1, isEgg,
              flights);
    // The larger scale is meant for FlyReward alone; the icon in the row goes back to its normal
    // size.
    icon->object().SetScale(1);
  });
}

void DlgPassStage::AddReward(int32_t value, int32_t, int32_t firstPassReward) {
  HideLoot();
  // With 0 or less the part for the first win stays hidden, as HideLoot left it.
  if (firstPassReward > 0) AddFirstReward(firstPassReward);
  winLootObj.at(0)->Show();
  textCoin->text = CommonUtils::SplitStringWithComma(int64_t(value));
  ShowForAWhile(1);
}
void DlgPassStage::AddFirstReward(int32_t value) {
  firstPassObj->Show();
  firstLootObj.at(0)->Show();
  firstLootImage.at(0)->sprite = UISystem::GetItemIcon(GameCfg::ItemGoldID);
  firstTextCoin->text = CommonUtils::SplitStringWithComma(int64_t(value));
}

void DlgNewRecord::ShowNewRecord(float seconds) {
  timeText->text = FormatTime(seconds);
  ShowForAWhile(1);
}
std::string DlgNewRecord::FormatTime(float seconds) {
  // Everything is cut, not rounded, so 59.99 gives "00:59.9" and the seconds can't reach 60.
  // Minutes run on past an hour: 3725 gives "62:05.0".
  const int32_t whole = int32_t(seconds);
  return engine::Format("{0:D2}:{1:D2}.{2}", whole / 60, whole % 60, int32_t((seconds - float(whole)) * 10));
}

// --- lost ---

void DlgFailureStage::OnCreated() {
  // The handler keeps only a view of the dialog's name, so the name has to outlive the button.
  // Literals and static constants do.
  const auto leads = [this](engine::Ref<engine::Button> button, std::string_view dialog) {
    OnTap(button, this, [this, button, dialog] { Leave(button, dialog); });
  };
  // An empty name means that the button just hides this dialog, as for SynthesisBtn below.
  leads(ContinueBtn, "");
  leads(UpgradeBtn, DlgTeamInfo::DlgName);
  leads(AdvanceBtn, DlgAddStar::DlgName);
  leads(ReturnBtn, DlgAffirmBack::DlgName);
  leads(SynthesisBtn, "");
  Show();
}
void DlgFailureStage::OnEnabled() {
  SoundEffectController::PlaySound(showClip);
  if (GamePlayScene::Guide && GamePlayScene::Guide->HasGuideActive()) object().Hide();
}

static void Allow(engine::Ref<engine::Button> button, bool on) {
  button->SetInteractable(on);
  // Either child may be absent. Those that exist are dimmed to half while the button is off.
  for (const char* part : {"Image", "Text"})
    if (const auto child = button->object().Child(part))
      child->Find<engine::Graphic>()->SetAlpha(on ? 1 : 0.5f);
}

void DlgFailureStage::ProhibitBtn(engine::Ref<engine::Button> button) { Allow(button, false); }
void DlgFailureStage::EnableBtn(engine::Ref<engine::Button> button) { Allow(button, true); }

// Works out four of the buttons anew, which also frees one that Leave has switched off, provided
// its check passes. ContinueBtn isn't touched, so the player can get out whatever the checks say.
void DlgFailureStage::Show() {
  const auto& rules = DataSystem::Instance();
  Allow(UpgradeBtn, rules.CheckDragonUpgradeState());
  Allow(AdvanceBtn, rules.CheckDragonAddStarState());
  Allow(ReturnBtn, rules.IsUnlockFunc(Msg::EUFRetrun));
  Allow(SynthesisBtn, rules.CheckEggNumState());
}

void DlgFailureStage::Leave(engine::Ref<engine::Button> button, std::string_view dialog) {
  if (!(button == ContinueBtn)) ProhibitBtn(button);  // until the next loss
  object().Hide();                                    // it gives way to the next one and is not heard closing
  if (!dialog.empty()) UISystem::Instance().OpenDlg(dialog);
}

void DlgFailStage::OnEnabled() { SoundEffectController::PlaySound(showClip); }
void DlgFailStage::Show(EStageLostType lostType) {
  static constexpr const char* reasons[] = {"TEXT_STAGE_STOP", "TEXT_STAGE_RESTAR", "TEXT_BACK_FIVE_STEP"};
  // The enum's value is the index, so 2 gives "TEXT_BACK_FIVE_STEP". A value outside the list,
  // negative ones included since the cast makes them huge, keeps the previous text, and the dialog
  // still shows.
  if (size_t(lostType) < std::size(reasons)) infoText->text = TableText(reasons[size_t(lostType)]);
  ShowForAWhile(2);
}

FIELDS(DlgPassStage, showClip, winLootObj, firstLootObj, winLootText, firstLootText, winLootImage,
       firstLootImage, firstPassObj, textCoin, firstTextCoin, flights)
FIELDS(DlgNewRecord, timeText)
FIELDS(DlgFailureStage, showClip, ContinueBtn, UpgradeBtn, AdvanceBtn, ReturnBtn, SynthesisBtn)
FIELDS(DlgFailStage, showClip, infoText)

}  // namespace VelGame
