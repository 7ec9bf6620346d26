/*
 * Keeps the wait screen up while replies are outstanding, driven by network events. A request is
 * translated to its reply's type, counted under it and opens the dialog once more; the reply takes
 * one off both counts. A lost connection or a refused operation skips the counting and resets
 * everything at once.
 */
#include "client/ui/dlg_locked_screen.h"

#include "client/proto/packer.h"
#include "client/ui/dialog_common.h"

namespace VelGame {

void DlgLockedScreen::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::NetDisConnet) return Clear();
  if (type == EEventType::NetMsgFail) {
    if (arg.Get<std::shared_ptr<Msg::OprateFailed>>(0) && object().IsActive()) Clear();
    return;
  }
  const auto* message = arg.Get<Msg::MsgType>(0);
  if (message && type == EEventType::NetRequest) RequestMsg(*message);
  if (message && type == EEventType::NetResponse) ResponseMsg(*message);
}

void DlgLockedScreen::OpenCount() { object().Find<DialogCommon>()->Open(); }
void DlgLockedScreen::CloseCount() { object().Find<DialogCommon>()->Close(); }

void DlgLockedScreen::RequestMsg(Msg::MsgType request) {
  Msg::MsgType response;
  // A type without a reply is logged and leaves the screen alone.
  if (!Packer::Req2ResMsgType(request, response))
    return engine::Log::Warning("DlgLockedScreen Error:msg type not req! " + Msg::MsgType_Name(request));
  if (!isShowLock) return;
  OpenCount();
  UpdateMsgNum(response, 1);
  UpdateMsgText(response);
}
void DlgLockedScreen::ResponseMsg(Msg::MsgType response) {
  if (!isShowLock) return;
  // Both updates come before CloseCount(), because a close that goes through runs OnClosed(),
  // which empties the maps; afterwards they would leave a stray -1 there.
  UpdateMsgNum(response, -1);
  UpdateMsgText(response);
  CloseCount();
}
void DlgLockedScreen::UpdateMsgText(Msg::MsgType response) {
  const int32_t count = msgCount_[response];
  if (!textMsg || !panelMsgInfo) return;
  auto& line = dicTextMsg_[response];
  if (!line) {
    line = engine::Clone(textMsg, *panelMsgInfo);
    line->object().Show();
  }
  const auto& name = Msg::MsgType_Name(response);
  line->text = count ? "[Wait " + std::to_string(count) + "]:" + name : "[OK]:" + name;
  line->colour = count ? engine::Colour{0, 0, 0, 1} : engine::Colour{0, 1, 0, 1};
}

// Hides the object directly, so dlgClose does not fire and OnClosed() does not run; the maps and
// the open count must be reset here.
void DlgLockedScreen::Clear() {
  if (panelMsgInfo) engine::DestroyChildren(*panelMsgInfo);
  object().Hide();
  msgCount_.clear();
  dicTextMsg_.clear();
  object().Find<DialogCommon>()->ClearCount();
}
void DlgLockedScreen::OnClosed() {
  msgCount_.clear();
  dicTextMsg_.clear();
  // Up to four children stay in the panel after closing; with five or more it is emptied.
  if (panelMsgInfo && panelMsgInfo->ChildCount() > 4) engine::DestroyChildren(*panelMsgInfo);
  textSeq_.Restart();
}

void DlgLockedScreen::OnEnabled() { Start(IE_Spinner()); }
engine::Routine DlgLockedScreen::IE_Spinner() {  // ends with being hidden: each wait begins without it
  if (!imageLoading) co_return;
  imageLoading->object().Hide();
  co_await engine::Seconds(2);
  imageLoading->object().Show();
}
void DlgLockedScreen::OnDisabled() {
  if (imageLoading) imageLoading->object().Hide();
}

void DlgLockedScreen::OnStarted() {
  object().Find<DialogCommon>()->dlgClose.Add(this, &DlgLockedScreen::OnClosed);
  textSeq_ = engine::Sequence(this);  // the letters sink and rise, one after the other
  textSeq_.Interval(1);
  for (size_t i = 0; i < textLoading.size(); ++i) {
    const engine::Ref<engine::Object> letter = textLoading[i]->object();
    const engine::Vec2 size = letter->rect()->Size();
    // Letter 2 begins to sink at 0.9 and to rise at 1.1, before the sinking ends. Its size was
    // read beforehand, so the rise still aims at the full height.
    textSeq_.Insert(0.5f + 0.2f * float(i), engine::SizeTo(letter, size - engine::Vec2(0, 100), 1));
    textSeq_.Insert(0.7f + 0.2f * float(i), engine::SizeTo(letter, size, 1));
  }
  textSeq_.Loops(-1);
}

FIELDS(DlgLockedScreen, textLoading, imageLoading, panelMsgInfo, textMsg)

}  // namespace VelGame
