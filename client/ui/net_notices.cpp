#include "client/ui/net_notices.h"

#include "client/core/lang_system.h"
#include "client/net/client_system.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"

namespace VelGame {

// Of the scenes that one frame asks for, the last one stays. Any other would go on without a connection.
static engine::Routine IE_GoToTitle() {
  co_await engine::EndOfFrame();
  engine::Scenes::Get().Load("GameMainScene");
}

void AnswerNetEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::NetDisConnet) {
    ClientSystem::Instance().Init();
    ClientSystem::Instance().memData->Start(IE_GoToTitle());
  } else if (type == EEventType::NetMsgFail) {
    if (const auto* refused = arg.Get<std::shared_ptr<Msg::OprateFailed>>(0))
      UISystem::Instance().ShowAlterText(TableFormat("TEXT_NET_ERROR", (*refused)->errcode()));
  }
}

void ShowCloseServerNote(EEventType type, const GEventArg& arg) {
  const auto* closing = arg.Get<std::shared_ptr<Msg::NotifyCloseServer>>(0);
  if (type == EEventType::NetCloseServer && closing)
    UISystem::Instance().OpenDlgNote((*closing)->closetime(), (*closing)->notetext());
}

}  // namespace VelGame
