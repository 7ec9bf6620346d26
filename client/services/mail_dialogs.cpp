/*
 * Shows the player's mails as a list and one by one, and leaves collecting, reading and deleting
 * to DataSystem. Enabling the list fetches the mails into the player's data, from which
 * SetListviewData builds the rows, and a tap on a row opens DlgMailInfo with that mail. Changes
 * come back as events: the list then rebuilds its rows from the player's data, and the open mail
 * updates its button.
 */
#include "client/services/mail_dialogs.h"

#include "client/board/hud/show_loot_item_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/common_utils.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/net/requests.h"
#include "client/services/award_dialogs.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"
#include "engine/ui/plain_text.h"

namespace VelGame {

static constexpr int32_t stateUnread = 0, stateRead = 1;
static constexpr size_t longestTitle = 40;

// The server tells a mail's age in seconds.
static std::string DateOf(int32_t age) {
  // The age is counted back from the moment the list was fetched, not from now, so a date doesn't
  // drift while the list stays open. Fetched at 1000000 with an age of 3600, a mail dates from
  // 996400.
  return DataSystem::UnixTimeStampToDateTime(double(Player().mailsTime - age)).Text();
}

// --- a row ---

void MailListItem::InitView(int64_t id, const std::string& mailTitle, int32_t createTime, int32_t readState,
                            const MailItems& items) {
  SetReadState(readState);
  titleText->text = engine::PlainLine(mailTitle, longestTitle);
  timeText->text = DateOf(createTime);
  mailID = id;
  const auto cells = ShowItems(UIItemContent, UIItemGrid, items);
  for (size_t i = 0; i < cells.size(); ++i)
    cells[i]->object().SetPosition(getItemPosition(int32_t(cells.size()), int32_t(i)));
}
void MailListItem::SetReadState(int32_t readState) {
  for (auto& part : {readMailIco, bg1}) SetShown(part, readState != stateUnread);
  for (auto& part : {newMailIco, bg2}) SetShown(part, readState == stateUnread);
}
engine::Vec3 MailListItem::getItemPosition(int32_t itemsCount, int32_t index) {
  // Centres the cells: three stand at -155, 0 and 155, two at -80 and 80, and a single one at 0.
  return {itemsCount == 3 ? 155 * (index - 1) : itemsCount == 2 ? 160 * index - 80 : 0, 0, 0};
}
void MailListItem::setItemImage(engine::Ref<engine::Image> image, int32_t itemId) {
  ShowItemIcon(image, itemId);
}

// --- the list ---

void DlgMailList::OnCreated() {
  OnTap(delAllBtn, this, [] {
    engine::Log::Info(">>>Del All");
    DataSystem::Instance().DelReadMail();
  });
  OnTap(receiceAllBtn, this, [] {
    engine::Log::Info(">>>Receive All");
    DataSystem::Instance().GetMailAttach();
  });
}

void DlgMailList::OnEnabled() {
  Player().ListenWhileEnabled(this, &DlgMailList::OnReadStateChange,
                              {EEventType::GetMailAttach, EEventType::DelReadMail});
  Start(GetMailList());
  if (const auto popups = UISystem::Instance().uiPopupWindows)
    popups->RemvePopupWindows(UIPopupItem::UIPopupEnum::Email);
}

engine::Routine DlgMailList::GetMailList() {
  // Lives as long as the routine, so it lasts through the wait for the server and ends on a failed
  // request too.
  const WaitScreen wait;
  Msg::MailList request;
  request.set_langname(LangSystem::Instance().nowLang);
  const auto reply = co_await Request(request, [](auto& list) {
    Player().mailsRes = Share(list.mails());
    // Stored together with the mails, because DateOf needs the time that their ages refer to.
    Player().mailsTime = DataSystem::GetNowTimeStamp();
  });
  // Without a reply the rows stay as they were.
  if (reply) SetListviewData(Player().mailsRes);
}
void DlgMailList::OnReadStateChange() { SetListviewData(Player().mailsRes); }

// Takes the list by value: filtering and sorting must not change the player's own.
void DlgMailList::SetListviewData(std::vector<MailPtr> mails) {
  std::erase_if(
      mails, [](auto& mail) { return mail->readstate() != stateUnread && mail->readstate() != stateRead; });
  // Unread mails come first, and within each state the newest, since createtime is an age. An
  // unread mail of age 10 precedes an unread one of 900, and a read one of 50 comes last.
  std::ranges::sort(mails, {}, [](auto& mail) { return std::pair(mail->readstate(), mail->createtime()); });
  // Relies on the sorting: if any mail is unread the first one is, and if any is read the last one
  // is. The test for an empty list must come before front() and back().
  SetUsable(receiceAllBtn, !mails.empty() && mails.front()->readstate() == stateUnread);
  SetUsable(delAllBtn, !mails.empty() && mails.back()->readstate() == stateRead);
  SetShown(emptyNote, mails.empty());
  FillRows<MailListItem>(
      scrollviewContent, scrollviewItem, mails, [this](MailListItem& row, const MailPtr& mail) {
        engine::Log::Info(engine::Format("---finish---{0}", mail->mailid()));
        OnTap(row.object(), this, [mail] { ShowMailInfo(mail); });
        row.InitView(mail->mailid(), mail->mailtitle(), mail->createtime(), mail->readstate(), mail->items());
      });
}

void DlgMailList::ShowMailInfo(MailPtr mail) {
  if (const auto info = OpenDlg<DlgMailInfo>()) info->InitMailInfo(mail);
  // A mail with items stays unread until they are collected, however often it is opened.
  if (mail->items_size() > 0 || mail->readstate() != stateUnread) return;
  // With nothing to collect, opening is what reads it. The list and the red dot follow as after collecting.
  DataSystem::Instance().ReadMail(mail);
  // Carries no reply, so the list redraws while DlgMailInfo::OnGameEvent, which acts only on a
  // reply, leaves its button alone.
  Player().SendEvent(EEventType::GetMailAttach);
}

// --- one mail ---

void DlgMailInfo::OnCreated() {
  OnTap(receiveBtn, this, &DlgMailInfo::Receive);
  Player().AddListener(this, &DlgMailInfo::OnGameEvent);
}

static std::string WithLineBreaks(std::string text) {
  // Turns each backslash followed by an n, two characters in the text, into one real line break.
  // The search resumes at the replaced spot, which can't match again.
  for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
  return text;
}

void DlgMailInfo::InitMailInfo(MailPtr mail) {
  entity_ = mail;
  mailTitleText->text = engine::PlainLine(mail->mailtitle(), longestTitle);
  timeText->text = DateOf(mail->createtime());
  mailInfoText->text = engine::PlainText(WithLineBreaks(mail->mailtext()));
  const bool hasItems = mail->items_size() > 0;
  const auto view = textView->object().rect();
  // hasItems serves as the index: textHeights holds the height without items first, then the one
  // with them.
  view->SetSize({view->Size().x, textHeights.at(hasItems)});
  // Otherwise the text would open where the previous mail was left.
  textView->ScrollTo(engine::Vec2(0));
  SetShown(receiveBtn, hasItems);
  SetShown(itemsObj, hasItems);
  for (int i = 0; i < int(itemList.size()); ++i) {
    const auto slot = itemList[size_t(i)];
    // The count is tested first, so items(i) is never read past the end. Slots without an item, or
    // whose icon can't be shown, are hidden, and items beyond the last slot aren't displayed.
    const bool shown =
        i < mail->items_size() && ShowItemIcon(slot->Child(1)->Find<engine::Image>(), mail->items(i).id());
    SetShown(slot, shown);
    if (shown)
      slot->FindBelow<engine::Text>(true)->text =
          CommonUtils::AbbreviateNumber1(int64_t(mail->items(i).num()));
  }
  UpdateState(mail->readstate());
}
void DlgMailInfo::UpdateState(int32_t readState) {
  SetShown(darkImg, readState != stateUnread);
  SetUsable(receiveBtn, readState == stateUnread);
}

void DlgMailInfo::Receive() {
  // Closes without waiting for the answer, which arrives later as a GetMailAttach event.
  if (entity_) DataSystem::Instance().GetMailAttach(entity_);
  Close();
}
void DlgMailInfo::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::GetMailAttach && arg.Get<std::shared_ptr<Msg::GetMailAttachResponse>>(0))
    UpdateState(stateRead);
}

void DlgMailInfo::ShowCoinFlyEffect(const Msg::PlayerMailEntity& mail) {
  const auto scene = GamePlayScene::Instance;
  if (scene && scene->showUILoot &&
      std::ranges::count(mail.items(), GameCfg::ItemGoldID, &Msg::ItemEntity::id))
    scene->showUILoot->CreateObject(itemList.at(0), scene->GetMainUIGold(), runCoinObj, 5, 1);
}

FIELDS(MailListItem, titleText, timeText, newMailIco, readMailIco, bg1, bg2, UIItemGrid, UIItemContent)
FIELDS(DlgMailList, scrollviewContent, scrollviewItem, delAllBtn, receiceAllBtn, emptyNote)
FIELDS(DlgMailInfo, mailTitleText, timeText, mailInfoText, textView, textHeights, itemsObj, itemList,
       receiveBtn, darkImg, runCoinObj)

}  // namespace VelGame
