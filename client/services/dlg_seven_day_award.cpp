/*
 * Shows the seven daily awards and claims the one that is due. InitItem draws the days from the
 * player's login record, and both the button and closing the dialog lead to GetAward. BookAward
 * enters the server's new index and time in that record, which is what IsCanGetAward goes by the
 * next time.
 */
#include "client/services/dlg_seven_day_award.h"

#include <span>

#include "client/core/time_system.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"
#include "client/services/award_dialogs.h"
#include "client/ui/ui_system.h"

namespace VelGame {

bool DlgSevenDayAward::IsCanShowByGuide() {
  const auto& award = Player().loginRewardRes;
  // The index counts from 0: 6 is the seventh day, and 7 means that all have been claimed.
  return award && award->firstsevenrewardindex() <= 6 && TimeSystem::NowNewDay(award->firstsevenrewardtime());
}
bool DlgSevenDayAward::IsCanGetAward() {
  return DataSystem::Instance().IsUnlockFunc(Msg::EUFLoginAward) && IsCanShowByGuide();
}

void DlgSevenDayAward::OnCreated() {
  Common().dlgClose.Add(this, &DlgSevenDayAward::GetAward);
  OnTap(touchGet, this, [this] {
    GetAward();
    object().Hide();  // closing would claim again
  });
}

void DlgSevenDayAward::InitItem() {
  using EState = DlgSevenDayAwardItem::EState;
  const auto& award = Player().loginRewardRes;
  // Without a record, -1 matches no day: all are drawn open, and the test below never gets as far
  // as reading award.
  const int32_t next = award ? award->firstsevenrewardindex() : -1;
  for (size_t i = 0; i < items.size(); ++i) {
    const int32_t day = int32_t(i);
    // With next at 2 and a claim already made today, days 0 to 2 are closed and the rest open.
    // Once a new day begins, day 2 opens.
    const bool closed = day < next || (day == next && !TimeSystem::NowNewDay(award->firstsevenrewardtime()));
    items[i]->ItemState(closed ? EState::Close : EState::Open);
    SetShown(items[i]->panelBlack->object().Child(0), day < next);  // no tick on tomorrow
    // itemDataList needs an entry for each of items, or at() throws.
    items[i]->SetItem(itemDataList.at(i).id, itemDataList.at(i).num);
  }
  if (!award) return;
  InitSelected(next);
  const size_t look = IsCanGetAward() ? 0 : 1;
  imageBtn->sprite = sprBtnBg.at(look);
  btnText->colour = UISystem::Instance().uiCfg->BtnTextColor.at(look);
}
void DlgSevenDayAward::InitSelected(int32_t index) {
  for (size_t i = 0; i < items.size(); ++i) items[i]->SetSelected(int32_t(i) == index);
}

static void BookAward(const Msg::GetFirstSevenRewardResponse& reply) {
  // A refused claim leaves index and time untouched, so the day stays claimable.
  if (auto& award = Player().loginRewardRes; award && reply.itemret().ret() != Msg::Err) {
    award->set_firstsevenrewardindex(reply.firstsevenrewardindex());
    award->set_firstsevenrewardtime(reply.firstsevenrewardtime());
  }
  ItemSystem::Instance().ExecItems(std::span(&reply.itemret(), 1));  // a refusal becomes an alert
}

void DlgSevenDayAward::GetAward() {
  if (!IsCanGetAward()) return;
  Request(Msg::GetFirstSevenReward(), BookAward).Then(this, [](auto reply) {
    if (reply && reply->itemret().ret() != Msg::Err) ShowUnlessDragon({reply->itemret()});
  });
}

FIELDS(DlgSevenDayAward, items, itemDataList, touchGet, imageBtn, btnText, sprBtnBg)

}  // namespace VelGame
