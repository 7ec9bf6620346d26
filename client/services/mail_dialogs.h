// The mailbox. Its mails lie in the player's table; the rules collect and delete them.
#pragma once
#include "client/core/mem_table.h"
#include "client/data/records.h"
#include "client/ui/dialog.h"

namespace VelGame {

using MailItems = google::protobuf::RepeatedPtrField<Msg::ItemEntity>;

// One mail's row: its title, date and attachments, and whether it was read. The list opens it.
class MailListItem : public engine::Component {
  COMPONENT(MailListItem)
 public:
  engine::Ref<engine::Text> titleText, timeText;
  engine::Ref<engine::Object> newMailIco, readMailIco;
  engine::Ref<engine::Object> bg1, bg2;                   // read, unread
  engine::Ref<engine::Object> UIItemGrid, UIItemContent;  // template and parent of the attachments
  int64_t mailID = 0;

  void InitView(int64_t id, const std::string& mailTitle, int32_t createTime, int32_t readState,
                const MailItems& items);
  void SetReadState(int32_t readState);
  static engine::Vec3 getItemPosition(int32_t itemsCount, int32_t index);
  static void setItemImage(engine::Ref<engine::Image> image, int32_t itemId);
};

// Fetches the mails at each opening: the unread ones first, the youngest on top.
class DlgMailList : public Dialog {
  COMPONENT(DlgMailList)
 public:
  static constexpr std::string_view DlgName = "DlgMailList";
  engine::Ref<engine::Object> scrollviewContent, scrollviewItem;
  engine::Ref<engine::Object> delAllBtn, receiceAllBtn;
  engine::Ref<engine::Object> emptyNote;

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  engine::Routine GetMailList();
  void OnReadStateChange();
  void SetListviewData(std::vector<MailPtr> mails);
  static void ShowMailInfo(MailPtr mail);
};

// One mail, with the first three of its attachments.
class DlgMailInfo : public Dialog {
  COMPONENT(DlgMailInfo)
 public:
  static constexpr std::string_view DlgName = "DlgMailInfo";
  engine::Ref<engine::Text> mailTitleText, timeText, mailInfoText;
  engine::Ref<engine::ScrollView> textView;
  std::vector<float> textHeights;  // of that view: without attachments, with them
  engine::Ref<engine::Object> itemsObj;
  std::vector<engine::Ref<engine::Object>> itemList;  // each: a ground, an icon, a count
  engine::Ref<engine::Object> receiveBtn;
  engine::Ref<engine::Object> darkImg;  // over what was collected
  engine::Ref<engine::Object> runCoinObj;

  void InitMailInfo(MailPtr mail);
  void UpdateState(int32_t readState);
  void ShowCoinFlyEffect(const Msg::PlayerMailEntity& mail);

 protected:
  void OnCreated() override;

 private:
  void Receive();
  void OnGameEvent(EEventType type, const GEventArg& arg);
  MailPtr entity_;
};

}  // namespace VelGame
