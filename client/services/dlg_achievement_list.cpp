/*
 * Builds the achievement list from the server's reply and plays out a claim. GetAchievements
 * fetches; SetListviewData sorts the goals into rows and updates the red dot. A tap flashes the
 * row, then ReceiveRewards sends the claim, applies the items, lets gems fly and, as a rule,
 * fetches again. achievements_ leads from a goal's id to its reward object, so that the flight
 * finds its start after the wait; it must be rebuilt together with the rows.
 */
#include "client/services/dlg_achievement_list.h"

#include "client/board/hud/show_loot_item_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"
#include "client/services/award_dialogs.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

using engine::Ref;

// --- a row ---

void AchievementListItem::InitView(int32_t id, int32_t stage, int32_t num, int32_t needNum, int32_t status,
                                   const Msg::ItemEntity& item) {
  const bool claimed = status == goalClaimed;
  SetShown(icon1, !claimed);
  SetShown(icon2, claimed);
  SetShown(itemsObj, !claimed);
  SetShown(rewardObj, status == goalRunning);
  SetShown(receiveObj, status == goalClaimable);
  SetShown(completeObj, claimed);
  // A claimed row gets no stage, icon or amount; these keep what the template holds.
  if (!claimed) {
    Level->text = std::to_string(stage);
    setItemImage(itemImg, item.id());
    itemNum->text = engine::Format("x{0:N0}", item.num());
  }
  ShowGoal("TEXT_ACHIEVEMENT_" + std::to_string(id), num, needNum);
}
void AchievementListItem::setItemImage(Ref<engine::Image> image, int32_t itemId) {
  ShowItemIcon(image, itemId);
}

void AchievementListItem::ShowUpdateEffect() {
  const Ref<engine::Graphic> blink = uiBlinkImg;
  SetShown(blink, true);
  // The sequence is kept in a member so that the dialog can append to it: the claim goes there and
  // thus runs after the flash, 0.4 s in.
  seq = engine::Sequence(this);
  seq.Append(engine::Fade(blink, 1, 0.2f)).Append(engine::Fade(blink, 0, 0.2f)).Call([blink] {
    SetShown(blink, false);
  });
}

// --- the list ---

static void ShowRedDot(int32_t claimable) {
  auto& player = Player();
  if (claimable == 0) {
    if (const auto popups = UISystem::Instance().uiPopupWindows)
      popups->RemvePopupWindows(UIPopupItem::UIPopupEnum::Achievement);
    player.hasAchievementRewards = false;
  }
  // -1 stands for none: 3 claimable goals give 3, 0 give -1. The event goes out last, so that its
  // listeners read the new values.
  player.achievementRewardsNum = claimable ? claimable : -1;
  player.SendEvent(EEventType::CheckAchievementMenu);
}

engine::Routine DlgAchievementList::GetAchievements() {
  // Without a reply the old rows and the red dot stay.
  if (const auto reply = co_await Request(Msg::PlayerAchievement())) SetListviewData(reply->records());
}

void DlgAchievementList::SetListviewData(
    const google::protobuf::RepeatedPtrField<Msg::AchievementEntity>& records) {
  auto claimable = GoalsOfStatus(records, goalClaimable), running = GoalsOfStatus(records, goalRunning),
       claimed = GoalsOfStatus(records, goalClaimed);
  ShowRedDot(int32_t(claimable.size()));
  // Ranks by how many whole times a goal is met: 25 of 10 gives 2 and comes before 19 of 10, which
  // gives 1. A goal that needs 0 counts as 1, which avoids a division by zero.
  std::ranges::sort(claimable, std::greater(),
                    [](auto& goal) { return goal.neednum() ? int64_t(goal.num()) / goal.neednum() : 1; });
  std::ranges::sort(running, std::greater(),
                    [](auto& goal) { return GoalProgress(goal.num(), goal.neednum()); });

  ClearRows(scrollviewContent);
  achievements_.clear();
  for (const auto* group : {&claimable, &running, &claimed})
    for (auto& goal : *group) {
      // The map has one place for an id, so the first entry wins. By the order of the groups a
      // claimable entry beats a running one, and a running one beats a claimed one.
      if (achievements_.contains(goal.id())) {
        engine::Log::Warning(engine::Format("The server lists achievement {0} twice", goal.id()));
        continue;
      }
      auto& row = *AddRow(scrollviewContent, scrollviewItem).Find<AchievementListItem>();
      row.InitView(goal.id(), goal.stage(), goal.num(), goal.neednum(), goal.status(), goal.items());
      achievements_[goal.id()] = row.itemsObj;
      // The tap is bound for all three groups, but the button answers in claimable rows alone.
      row.rightObj->Find<TouchController>()->interactable = group == &claimable;
      OnTap(row.rightObj, this, [this, &row, id = goal.id()] { ShowUpdateEffect(row, id); });
    }
}

// --- claiming ---

void DlgAchievementList::ShowUpdateEffect(AchievementListItem& row, int32_t id) {
  row.rightObj->Find<TouchController>()->interactable = false;  // one claim: the list is built anew after it
  row.ShowUpdateEffect();
  // Has to follow row.ShowUpdateEffect, which begins seq. If the dialog closes during the flash,
  // no claim is sent.
  row.seq.Call([this, id] {
    if (IsOpen()) Start(ReceiveRewards(id));
  });
  engine::Sequence(&row)
      .Append(engine::FillTo(row.ImageBar, 1, 0.2f))
      .Append(engine::FillTo(row.ImageBar, 0, 0.2f));
}

// Takes the id and not the row, because another claim may rebuild the list during the wait. A
// failed claim is followed by a new fetch too, which gives a row whose button was switched off its
// true state back.
engine::Routine DlgAchievementList::ReceiveRewards(int32_t achievementId) {
  Msg::GetAchievementRewards claim;
  claim.set_id(achievementId);
  const auto reply =
      co_await Request(claim, [](auto& got) { ItemSystem::Instance().ExecItems(got.itemexecret()); });
  if (const auto place = achievements_.find(achievementId); reply && place != achievements_.end())
    for (auto& result : reply->itemexecret())
      if (result.staticid() == GameCfg::ItemGemID) FlyGems(place->second, GetShowLootNum(result.num()));
  // A row that still flashes has yet to send its claim, and would lose it with the list. It asks after that.
  const auto rows = scrollviewContent->FindAllBelow<AchievementListItem>();
  if (std::ranges::none_of(rows, [](auto& row) { return row->seq.IsPlaying(); })) co_await GetAchievements();
}

void DlgAchievementList::FlyGems(Ref<engine::Object> from, int32_t num) {
  if (!from || !GamePlayScene::Instance) return;
  // A passing template: it stays hidden, FlyAlong copies it within this call, and it is destroyed
  // right after. It takes no hits, so that the flying copies don't catch taps meant for the rows.
  engine::Object& gem = object().AddChild("TmpGenmObj");
  auto& image = gem.Add<engine::Image>();
  image.sprite = UISystem::GetItemIcon(GameCfg::ItemGemID);
  image.takesHits = false;
  image.rect().SetSize(engine::Vec2(61));
  gem.SetWorldPosition(from->WorldPosition());
  gem.Hide();
  CreateObject(gem, GamePlayScene::Instance->GetMainUIGem(), num, 0);
  engine::Destroy(gem);
}
void DlgAchievementList::CreateObject(engine::Object& source, Ref<engine::Object> target, int32_t num,
                                      float delayTime) {
  // The scene isn't tested here; FlyGems has done so before the call.
  const auto flights = GamePlayScene::Instance->showUILoot;
  if (flights && target) FlyAlong(flights->CreatePath(source, target), source, object(), num, delayTime);
}

FIELDS(AchievementListItem, icon1, icon2, Level, rewardObj, itemsObj, itemImg, itemNum, uiBlinkImg, ImageBar)
FIELDS(DlgAchievementList, scrollviewContent, scrollviewItem)
FIELDS(DlgFinishAchievement)

}  // namespace VelGame
