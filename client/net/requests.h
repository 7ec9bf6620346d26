// How the game talks to its server. A message's id and the type of its reply follow from its own type.
#pragma once
#include "client/net/client_system.h"
#include "client/proto/replies.h"
#include "engine/objects/routine.h"

namespace VelGame {

template <class M>
concept HasReply = requires(const M& message) { ReplyTo(message); };
template <HasReply M>
using ReplyOf = decltype(ReplyTo(std::declval<M>()));
// The schema has three names for a reply's item results.
template <class Reply>
concept CarriesItems = requires(Reply reply) { reply.itemret(); } || requires(Reply reply) {
  reply.execret();
} || requires(Reply reply) { reply.itemexecret(); };

// A request that is on its way. It always ends: with its reply, or with none when the server refused, the
// reply could not be read or the connection was lost. The scene tells the player of these; the asker only
// tidies up.
template <class Reply>
class Pending {
 public:
  // In a routine, which ends with its host: a dialog that was closed never goes on behind the co_await.
  engine::Answer<Reply> operator co_await() const { return state_->answer; }

  // Outside one: done(std::shared_ptr<Reply>) is called once, unless the owner is destroyed by then.
  template <class F>
  void Then(engine::Ref<engine::Entity> owner, F done) const {
    state_->then = [owner, done](std::shared_ptr<Reply> reply) {
      if (owner) done(std::move(reply));
    };
  }

  template <class Grant>
  Pending(const google::protobuf::Message& request, Grant grant) {
    // The handler goes with its request, however that ends: a waiting routine goes on in that very frame.
    const std::shared_ptr<void> ending(nullptr, [answer = state_->answer](void*) { answer.Lose(); });
    const auto onReply = [state = state_, grant, ending](std::string_view body) {
      const auto reply = std::make_shared<Reply>();
      Packer::UnpackMsg(body, *reply);
      grant(std::as_const(*reply));
      state->End(reply);
    };
    ClientSystem::Instance().RequestMsg(Packer::TypeOf(request), request, onReply,
                                        [state = state_] { state->End(nullptr); });
  }

 private:
  struct State {
    engine::Answer<Reply> answer;
    std::function<void(std::shared_ptr<Reply>)> then;
    void End(std::shared_ptr<Reply> reply) {
      answer.Arrive(reply);
      if (const auto call = std::exchange(then, nullptr)) call(std::move(reply));
    }
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
};

// For a reply that is only shown.
//   if (const auto reply = co_await Request(Msg::PlayerAchievement())) Show(reply->records());
template <HasReply M>
Pending<ReplyOf<M>> Request(const M& request) {
  static_assert(!CarriesItems<ReplyOf<M>>,
                "items would be lost with their asker: apply them in a grant, Request(request, grant)");
  return {request, [](auto&) {}};
}

// For a reply that changes what the player has. grant(reply) or grant(reply, request) runs as soon as it is
// there, whatever has become of the asker: so it captures nothing.
//   co_await Request(claim, [](auto& reply) { ItemSystem::Instance().ExecItems(reply.itemexecret()); });
template <HasReply M, class Grant>
Pending<ReplyOf<M>> Request(const M& request, Grant grant) {
  static_assert(std::is_empty_v<Grant> || std::is_pointer_v<Grant>,
                "a grant outlives its asker and captures nothing: take (reply, request), or use Then()");
  if constexpr (std::invocable<Grant, const ReplyOf<M>&>)
    return {request, grant};
  else
    return {request, [grant, request](auto& reply) { grant(reply, request); }};
}

// A message that has no reply.
template <class M>
  requires(!HasReply<M>)
void Notify(const M& notice) {
  ClientSystem::Instance().NotifyMsg(Packer::TypeOf(notice), notice);
}

// A message that the server sends unasked goes to heard(std::shared_ptr<M>), in place of whoever had it
// before, until the owner or the connection is gone.
template <class M, class F>
void OnPush(engine::Ref<engine::Entity> owner, F heard) {
  const auto type = Packer::TypeOf(M::default_instance());
  ClientSystem::Instance().UnregisterMessage(type);
  ClientSystem::Instance().RegisterMessage(type, ClientSystem::Decode<M>(owner, heard));
}

}  // namespace VelGame
