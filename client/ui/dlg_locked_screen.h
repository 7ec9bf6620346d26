// The wait screen.
#pragma once
#include "client/core/mem_table.h"
#include "client/proto/msg_type.pb.h"
#include "engine/objects/routine.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// Covers the screen while a reply is awaited; after two seconds with a spinner. The network's events open and
// close it; whoever runs a longer job holds it open with OpenCount() and must pair that with one
// CloseCount().
class DlgLockedScreen : public engine::Component {
  COMPONENT(DlgLockedScreen)
 public:
  static constexpr std::string_view DlgName = "DlgLockedScreen";
  static inline bool isShowLock = true;  // false: requests pass without it

  std::vector<engine::Ref<engine::Text>> textLoading;
  engine::Ref<engine::Image> imageLoading;   // the spinner
  engine::Ref<engine::Object> panelMsgInfo;  // a line for each kind of reply, to see what is missing
  engine::Ref<engine::Text> textMsg;         // the template of such a line

  void OnGameEvent(EEventType type, const GEventArg& arg);
  void RequestMsg(Msg::MsgType request);
  void ResponseMsg(Msg::MsgType response);
  // Answers how many replies of that kind are awaited now.
  int32_t UpdateMsgNum(Msg::MsgType response, int32_t addNum) { return msgCount_[response] += addNum; }
  void UpdateMsgText(Msg::MsgType response);
  void OpenCount();
  void CloseCount();
  void Clear();

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  void OnClosed();
  engine::Routine IE_Spinner();

  std::map<Msg::MsgType, int32_t> msgCount_;
  std::map<Msg::MsgType, engine::Ref<engine::Text>> dicTextMsg_;
  engine::Sequence textSeq_;
};

}  // namespace VelGame
