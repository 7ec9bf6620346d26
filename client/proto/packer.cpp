#include "client/proto/packer.h"

#include <google/protobuf/util/message_differencer.h>

#include <memory>
#include <stdexcept>
#include <vector>

namespace VelGame {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// A float of -0 counts as unset, while the generated classes would write it.
void ClearNegativeZeros(Message& msg) {
  const auto& fields = *msg.GetReflection();
  std::vector<const FieldDescriptor*> set;
  fields.ListFields(msg, &set);
  for (const FieldDescriptor* field : set) {
    const bool isMessage = field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
    if (isMessage && field->is_repeated()) {
      for (int i = 0; i < fields.FieldSize(msg, field); ++i)
        ClearNegativeZeros(*fields.MutableRepeatedMessage(&msg, field, i));
    } else if (isMessage) {
      ClearNegativeZeros(*fields.MutableMessage(&msg, field));
    } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_FLOAT && !field->is_repeated()) {
      if (fields.GetFloat(msg, field) == 0) fields.ClearField(&msg, field);
    }
  }
}

std::unique_ptr<Message> WithoutNegativeZeros(const Message& msg) {
  std::unique_ptr<Message> copy(msg.New());
  copy->CopyFrom(msg);
  ClearNegativeZeros(*copy);
  return copy;
}

}  // namespace

std::string Packer::PackMsg(const Message& msg, Msg::MsgType type) {
  std::string body{char(type & 0xff), char(type >> 8)};
  if (!WithoutNegativeZeros(msg)->AppendToString(&body))
    throw std::runtime_error("the message " + msg.GetTypeName() + " can't be encoded");
  return body;
}

Msg::MsgType Packer::UnpackMsgType(std::string_view body) {
  if (body.size() < 2) throw std::runtime_error("a message body has no id");
  return Msg::MsgType((unsigned char)(body[0]) | (unsigned char)(body[1]) << 8);
}

void Packer::UnpackMsg(std::string_view body, Message& msg) {
  if (body.size() < 2 || !msg.MergeFromString(std::string(body.substr(2))))
    throw std::runtime_error("the body of a " + msg.GetTypeName() + " is damaged");
  msg.DiscardUnknownFields();
}

Msg::MsgType Packer::TypeOf(const Message& msg) {
  Msg::MsgType type;
  if (!Msg::MsgType_Parse("The" + msg.GetDescriptor()->name(), &type))
    throw std::runtime_error(msg.GetTypeName() + " has no id: give it one in msg_type.proto");
  return type;
}

bool Packer::Req2ResMsgType(Msg::MsgType request, Msg::MsgType& response) {
  return Msg::MsgType_Parse(Msg::MsgType_Name(request) + "Response", &response);
}

bool Packer::Equals(const Message& a, const Message& b) {
  if (&a == &b) return true;
  if (a.GetDescriptor() != b.GetDescriptor()) return false;
  return google::protobuf::util::MessageDifferencer::Equals(*WithoutNegativeZeros(a),
                                                            *WithoutNegativeZeros(b));
}

}  // namespace VelGame
