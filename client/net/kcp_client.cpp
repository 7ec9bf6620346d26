/*
 * Carries bodies over a KCP connection between the main thread and one background thread. Bodies
 * to send wait in a queue until the background loop cuts them into framed pieces; arriving pieces
 * are joined there and queued for Update, which hands them to the callbacks. The background thread
 * only reads the state: it queues functions for the main thread, which change it.
 */
#include "client/net/kcp_client.h"

#include <chrono>
#include <stdexcept>

#include "engine/objects/scene.h"

namespace VelGame {

static constexpr size_t pieceBytes = 1024;

std::vector<std::string> KcpFraming::Pieces(std::string_view body) {
  std::string frame{char(body.size()), char(body.size() >> 8)};
  frame += body;
  std::vector<std::string> pieces;
  // An empty body still gives one piece, the bare length. The largest, 65535 bytes, makes a frame
  // of 65537: 64 full pieces and one of a single byte.
  for (size_t begin = 0; begin < frame.size(); begin += pieceBytes)
    pieces.push_back(frame.substr(begin, pieceBytes));
  return pieces;
}

std::optional<std::string> KcpFraming::Join(std::string_view piece) {
  if (broken_) return {};
  recvBuf_ += piece;
  size_t framed = KCPClient::pakLenSize;
  if (recvBuf_.size() >= framed) framed += size_t(uint8_t(recvBuf_[0]) | uint8_t(recvBuf_[1]) << 8);
  if (recvBuf_.size() == framed) return std::exchange(recvBuf_, {}).substr(KCPClient::pakLenSize);
  // An incomplete frame is broken when it should have fitted into one piece. A body of 1500 makes
  // a frame of 1502: after 1024 bytes the buffer waits, and the next 478 complete it.
  broken_ = recvBuf_.size() > framed || framed <= pieceBytes;
  return {};
}

void KCPClient::BeginConnect(const std::string& address, int port) {
  if (clientState_ != E_State::Stoped) {
    rlt_ = -1;
    return;
  }
  if (!destroyListenner)
    destroyListenner = engine::Scenes::Get().Kept().AddChild("destroyListenner").Add<DestroyListenner>();
  destroyListenner->destroyed.Remove(this, &KCPClient::OnDestroyed);
  destroyListenner->destroyed.Add(this, &KCPClient::OnDestroyed);

  // The old thread is done with all this: queuing the change to Stoped was its last act.
  rlt_ = 0;
  dur_ = 0;
  recvQueue_.Clear();
  sendQueue_.Clear();
  framing_ = {};
  clientState_ = E_State::Connecting;
  background_ = std::jthread([this, address, port] {
    client_.emplace([this](std::string_view data) { Recv(data); });
    if (port > 0 && port <= UINT16_MAX && client_->Connect(address, uint16_t(port)))
      return forMainThread_.Push([this] { CompleteConnect(); });
    forMainThread_.Push([this] {
      rlt_ = -1;
      clientState_ = E_State::Stoped;
    });
  });
}

void KCPClient::CompleteConnect() {
  if (clientState_ == E_State::Connecting) {
    clientState_ = E_State::Running;
    rlt_ = 1;
    background_ = std::jthread([this] { Loop(); });
  } else if (clientState_ == E_State::Stopping) {
    // Disconnect() came during the connecting. No loop runs that could report the end, so it is
    // done here.
    client_->Close();
    Stopped();
  }
}

void KCPClient::Stopped() {
  clientState_ = E_State::Stoped;
  if (const auto tell = OnDisconnected) tell();  // a copy: a callback may replace itself
}

void KCPClient::Loop() {
  while (client_->Connected()) {
    SendQueued();
    client_->Pump();
    std::this_thread::sleep_for(std::chrono::milliseconds(8));
    if (clientState_ != E_State::Running) break;
  }
  client_->Close();
  forMainThread_.Push([this] { Stopped(); });
}

void KCPClient::SendQueued() {
  // Without a refused piece the other end could not join the frame, so the connection ends.
  for (sendQueue_.Switch(); !sendQueue_.Empty();)
    for (const auto& piece : KcpFraming::Pieces(sendQueue_.Pop()))
      if (!client_->Send(piece)) return client_->Close();
}

void KCPClient::Recv(std::string_view data) {
  if (auto body = framing_.Join(data)) recvQueue_.Push(std::move(*body));
  // Pump may go on delivering after the Close below. Join then returns nothing, and the test of
  // Connected() keeps the error from being logged again.
  if (!framing_.IsBroken() || !client_->Connected()) return;
  client_->Close();
  forMainThread_.Push([] { engine::Log::Error("the server sent a broken frame: closing the connection"); });
}

void KCPClient::Update(float delta) {
  // Taken first and run last, so that the bodies that arrived before an end are delivered before it.
  if (forMainThread_.Empty()) forMainThread_.Switch();
  if (const int result = std::exchange(rlt_, 0))
    if (const auto tell = OnResult) tell(result > 0);
  if (Connected()) Deliver(delta);
  while (!forMainThread_.Empty()) forMainThread_.Pop()();
}

void KCPClient::Deliver(float delta) {
  recvQueue_.Switch();
  dur_ = recvQueue_.Empty() ? dur_ + delta : 0;
  if (dur_ >= timeOut) Disconnect();
  while (!recvQueue_.Empty()) {
    std::string body = recvQueue_.Pop();
    const auto tell = OnMsgReceived;
    if (!tell || engine::Guarded("network", [&] { tell(std::move(body)); })) continue;
    recvQueue_.Clear();
    Disconnect();
  }
}

void KCPClient::Send(std::string_view body) {
  if (body.size() > pakSize)
    throw std::length_error("消息大小超限：" + std::to_string(body.size()) + "/" + std::to_string(pakSize));
  if (Connected()) sendQueue_.Push(std::string(body));
}

void KCPClient::Disconnect() {
  // This only asks: the loop sees it after its sleep, and a later Update reports the end. Stoped
  // must stay, as no thread would be there to end a Stopping.
  if (clientState_ != E_State::Stoped) clientState_ = E_State::Stopping;
  if (destroyListenner) destroyListenner->destroyed.Remove(this, &KCPClient::OnDestroyed);
}

using DestroyListenner = KCPClient::DestroyListenner;
FIELDS(DestroyListenner)

}  // namespace VelGame
