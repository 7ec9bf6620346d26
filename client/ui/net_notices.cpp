#include "client/ui/net_notices.h"

#include "client/core/lang_system.h"
#include "client/net/client_system.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"

namespace VelGame {

void AnswerNetEvent(EEventType type, const GEventArg& arg) {
  auto& ui = UISystem::Instance();
  if (type == EEventType::NetDisConnet) {
    ClientSystem::Instance().Init();
    engine::Scenes::Get().Load("GameMainScene");
  } else if (type == EEventType::NetMsgFail) {
    if (const auto* refused = arg.Get<std::shared_ptr<Msg::OprateFailed>>(0))
      ui.ShowAlterText(TableFormat("TEXT_NET_ERROR", (*refused)->errcode()));
    else if (const auto* text = arg.Get<std::string>(0))
      ui.ShowAlterText(*text);
  } else if (type == EEventType::NetCloseServer) {
    if (const auto* closing = arg.Get<std::shared_ptr<Msg::NotifyCloseServer>>(0))
      ui.OpenDlgNote((*closing)->closetime(), (*closing)->notetext());
  }
}

}  // namespace VelGame
