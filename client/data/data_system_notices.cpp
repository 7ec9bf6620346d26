// Mail, merge scrolls, and what the red dots ask.
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/merge_scrolls.h"
#include "client/data/scene_hooks.h"
#include "client/data/text_values.h"
#include "client/net/requests.h"

namespace VelGame {

// --- mail ---

MailPtr DataSystem::GetPlayerMail(int64_t mailID) const {
  // Null when the mail is no longer listed, which can happen between a request and its reply.
  for (auto& mail : memPlayer->mailsRes)
    if (mail->mailid() == mailID) return mail;
  return nullptr;
}

// Only the first reading counts.
static void MarkRead(MemPlayer& player, Msg::PlayerMailEntity& mail) {
  // The floor of 0 keeps the counter, which CheckMailNotReceive reads, from going negative if it
  // disagrees with the list.
  if (mail.readstate() == 0) player.newMailNum = std::max(player.newMailNum - 1, 0);
  mail.set_readstate(1);
}

void DataSystem::ReadMail(MailPtr mail) {
  if (mail->items_size() > 0 || mail->readstate() != 0) return;  // one with items is read by collecting them
  MarkRead(*memPlayer, *mail);
  Msg::NotifyReadMail notice;
  notice.set_mailid(mail->mailid());
  Notify(notice);
}

void DataSystem::GetMailAttach(MailPtr mail) { CollectMails({mail->mailid()}, true); }
void DataSystem::GetMailAttach() {
  std::vector<int64_t> ids;
  for (auto& mail : memPlayer->mailsRes)
    if (mail->items_size() > 0 && mail->readstate() == 0) ids.push_back(mail->mailid());
  // With nothing to collect no request is sent.
  if (!ids.empty()) CollectMails(std::move(ids), false);
}

// The mail list may have been fetched anew until the reply is there: mails are found again by their ids.
void DataSystem::CollectMails(std::vector<int64_t> ids, bool one) {
  Msg::GetMailAttach request;
  request.mutable_mailid()->Assign(ids.begin(), ids.end());
  // No grant: this service outlives every scene.
  Request(request, [](auto&) {}).Then(this, [this, ids = std::move(ids), one](auto reply) {
    // A failed request changes nothing here: the mails stay unread and can be collected again.
    if (!reply) return;
    const auto& results = reply->itemexecret();
    if (one)
      SceneHooks::OpenDlg<AwardDialog>(
          [&](auto& dialog) { dialog.InitData({results.begin(), results.end()}); });
    // The items are booked and the mails marked before the event goes out, so listeners see both.
    // A mail that has left the list meanwhile is skipped.
    ItemSystem::Instance().ExecItems(results);
    for (const int64_t id : ids)
      if (const auto mail = GetPlayerMail(id)) MarkRead(*memPlayer, *mail);
    memPlayer->SendEvent(EEventType::GetMailAttach, reply, ids);
  });
}

void DataSystem::DelReadMail() {
  std::vector<int64_t> ids;
  // Mails with items become read only by being collected, so unclaimed items are not deleted here.
  for (auto& mail : memPlayer->mailsRes)
    if (mail->readstate() == 1) ids.push_back(mail->mailid());
  if (ids.empty()) return;
  Msg::DelMail request;
  request.mutable_mailid()->Assign(ids.begin(), ids.end());
  Request(request).Then(this, [this, ids](auto reply) {
    if (!reply) return;
    // Only what the server confirms is removed. An id no longer listed yields null, which matches
    // no mail. newMailNum needs no change, as these mails were already read.
    for (const int64_t id : reply->mailid()) std::erase(memPlayer->mailsRes, GetPlayerMail(id));
    memPlayer->SendEvent(EEventType::DelReadMail, ids);
  });
}

// --- red dots ---

bool DataSystem::CheckDragonUpgradeState() const {
  // The dot stays dark until the dragon function is open. After that, one owned dragon whose next
  // level the gold can pay for is enough.
  if (!IsUnlockFunc(Msg::EUFDragon)) return false;
  for (auto& [id, owned] : memPlayer->dragons) {
    if (MemDragonMap::IsLitDragon(id) || memPlayer->GetDragonNum(id) < 1) continue;
    const int32_t cost = GetDragonLvCost(id);
    // A cost of -1 means there is no level record; without the first test it would pass as
    // affordable.
    if (cost >= 0 && memPlayer->EnoughRes(EPlayerResType::Gold, cost)) return true;
  }
  return false;
}

bool DataSystem::CheckDragonAddStarState() const {
  // Collected once, as every candidate is checked against the same units.
  const DragonEntities units = memPlayer->GetAllSuperDragonEntity();
  for (auto& [id, owned] : memPlayer->dragons) {
    if (MemDragonMap::IsLitDragon(id)) continue;
    for (auto& entry : owned) {
      const auto next = CfgMgr::FindRecord<Config::supdragon_add_star>(entry->star() + 1);
      // The short tests come first, because CheckAddStarState walks through all the units.
      if (entry->num() > 0 && next && memPlayer->EnoughRes(EPlayerResType::Gold, next->cost_num()) &&
          CheckAddStarState(*entry, units))
        return true;
    }
  }
  return false;
}

// --- the merge scroll ---

std::vector<int32_t> DataSystem::GetMergeScrollParts(int32_t scrollID) {
  const auto parts = [](const auto& record) {
    return record ? std::vector<int32_t>(record->merge_card_param().begin(), record->merge_card_param().end())
                  : std::vector<int32_t>();
  };
  // Scrolls are kept in two tables, split by id: 9 is looked up in merge_scroll, 10 in
  // merger_dragon_scroll.
  if (scrollID < 10) return parts(CfgMgr::FindRecord<Config::merge_scroll>(scrollID));
  return parts(CfgMgr::FindRecord<Config::merger_dragon_scroll>(scrollID));
}

DataSystem::ScrollProgress DataSystem::CheckMergeScrollState() const {
  const int32_t scroll = int32_t(memPlayer->GetRes(EPlayerResType::MergeScroll));
  if (scroll <= 0) return {};
  const std::string& text = memPlayer->mergescrollInfo;
  // The text starts with the scroll itself, followed by the parts fed, so the commas count the
  // parts: "7,101,102" means two.
  return {int32_t(std::count(text.begin(), text.end(), ',')), int32_t(GetMergeScrollParts(scroll).size())};
}

void DataSystem::CheckMergeScroll() {
  const auto table = MemGamePlay::OfPlayScene();
  std::vector<std::string> fed = Split(memPlayer->mergescrollInfo, ',');
  if (fed.empty() || !table) return;
  fed.erase(fed.begin());  // the scroll itself
  for (const int32_t part : GetMergeScrollParts(int32_t(memPlayer->GetRes(EPlayerResType::MergeScroll)))) {
    // Each fed entry covers one needed part and is then struck off, so a part needed twice must be
    // fed twice. With 101, 101, 102 needed and "7,101" noted, the second 101 and the 102 are still
    // looked for on the board.
    if (const auto known = std::find(fed.begin(), fed.end(), std::to_string(part)); known != fed.end()) {
      fed.erase(known);
      continue;
    }
    const auto& dragons = table->playerLitDragonList;
    const auto found = std::find_if(dragons.begin(), dragons.end(), [&](auto& dragon) {
      // Skipping dragons marked toDel keeps one dragon from being fed for two parts.
      return dragon && !dragon->toDel && dragon->stData->id() == part;
    });
    if (found != dragons.end()) FeedMergeScroll(*table, *found);
  }
}

// The dragon is passed by value, so this reference holds it while the table lets go of it. Its
// cell is freed and the event sent before the removal, and toDel is set by then, so
// CheckMergeScroll passes it over.
void DataSystem::FeedMergeScroll(MemGamePlay& table, engine::Ref<MemDragonMap> dragon) {
  MergeScrolls::Collect(table, dragon);
  if (SceneHooks::board) SceneHooks::board->ResetOnePosInGridState(dragon->GridId);
  table.SendEvent(EEventType::RemoveMSLitDragon, dragon);
  dragon->toDel = true;
  table.RemoveMemDataEvent(dragon);
}

void DataSystem::GetMergeScrollDragon() {
  const ScrollProgress progress = CheckMergeScrollState();
  // The first test matters: without a scroll, or with an unknown one, both numbers can be 0 and
  // would look complete.
  if (progress.maxNum > 0 && progress.nowNum >= progress.maxNum) ActiveMergeScrollDragon();
}

void DataSystem::ActiveMergeScrollDragon() {
  if (memPlayer->mergescrollInfo.empty()) return;
  Msg::MergeScroll request;
  // The id must be read before the resource is set to 0 below; it is also what a failed claim
  // restores.
  request.set_id(int32_t(memPlayer->GetRes(EPlayerResType::MergeScroll)));
  // Cleared before the reply: several callers may ask, but a scroll is claimed once.
  const std::string progress = std::exchange(memPlayer->mergescrollInfo, {});
  memPlayer->SetRes(EPlayerResType::MergeScroll, 0);
  const auto claimed = [](const Msg::MergeScrollResponse& reply) {
    ItemSystem::Instance().ExecItems(reply.execret());
  };
  Request(request, claimed).Then(this, [this, progress, id = request.id()](auto reply) {
    // Restored only while the progress is still empty, so a scroll begun during the wait is not
    // overwritten by the old one.
    if (!reply && memPlayer->mergescrollInfo.empty()) {  // the player still has it, and may try again
      memPlayer->mergescrollInfo = progress;
      memPlayer->SetRes(EPlayerResType::MergeScroll, id);
    }
    // The scene is looked up when the reply arrives, since it may have changed during the wait.
    if (const auto table = MemGamePlay::OfPlayScene(); table && reply)
      table->SendEvent(EEventType::MergeScrollNewSupDragon, reply);
  });
}

// --- more automatic merges ---

void DataSystem::AddFullAutoMergeNum(int32_t addType) {
  // Merging rests while the request is under way; IE_AddAutoMerge starts it again.
  if (SceneHooks::board) SceneHooks::board->StopMerge();
  memPlayer->Start(IE_AddAutoMerge(addType));
}
engine::Routine DataSystem::IE_AddAutoMerge(int32_t addType) {
  Msg::AddAutoMergeNum request;
  request.set_addtype(addType);
  co_await Request(request, [](auto& reply) { ItemSystem::Instance().ExecItems(reply.execret()); });
  // The board is tested afresh after the wait, as it may have gone in the meantime.
  if (SceneHooks::board) SceneHooks::board->BeginMerge();  // also after a refusal
}

}  // namespace VelGame
