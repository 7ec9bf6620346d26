// Message bodies as they travel between the game and its server.
#pragma once
#include <google/protobuf/message.h>

#include <string>
#include <string_view>

#include "client/proto/msg.pb.h"
#include "client/proto/msg_type.pb.h"

namespace VelGame {

// Makes and reads message bodies: the id of the message in two bytes, low byte first, then its encoding. A
// body that can't be read is reported by an exception, never by a crash.
class Packer {
 public:
  static std::string PackMsg(const google::protobuf::Message& msg, Msg::MsgType type);
  static Msg::MsgType UnpackMsgType(std::string_view body);
  // Replaces what msg holds. Fields that the schema doesn't know are dropped; broken letters become "?".
  static void UnpackMsg(std::string_view body, google::protobuf::Message& msg);

  // The id of a message bears its name with "The" in front.
  static Msg::MsgType TypeOf(const google::protobuf::Message& msg);
  // The reply to a request bears its name with "Response" appended. False: the message has no reply.
  static bool Req2ResMsgType(Msg::MsgType request, Msg::MsgType& response);

  // Floats compare by value: 0 equals -0, and what is not a number equals nothing.
  static bool Equals(const google::protobuf::Message& a, const google::protobuf::Message& b);
};

}  // namespace VelGame
