/*
 * Turns protobuf messages into bodies, a 2-byte id and the encoding, and back, and finds ids by
 * the names of message types. Packing and comparing both work on copies without zero floats, so
 * messages that differ only in the sign of a zero are equal and encode alike. Reading mends broken
 * letters, but only after a first parse has failed.
 */
#include "client/proto/packer.h"

#include <google/protobuf/unknown_field_set.h>
#include <google/protobuf/util/message_differencer.h>

#include <memory>
#include <stdexcept>
#include <vector>

#include "engine/system/utf8.h"

namespace VelGame {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// A float of -0 counts as unset, while the generated classes would write it.
void ClearNegativeZeros(Message& msg) {
  const auto& fields = *msg.GetReflection();
  std::vector<const FieldDescriptor*> set;
  fields.ListFields(msg, &set);
  // The list holds only fields that are set, so MutableMessage creates no absent submessage, and
  // it was filled beforehand, so clearing a field doesn't disturb the loop.
  for (const FieldDescriptor* field : set) {
    const bool isMessage = field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
    if (isMessage && field->is_repeated()) {
      for (int i = 0; i < fields.FieldSize(msg, field); ++i)
        ClearNegativeZeros(*fields.MutableRepeatedMessage(&msg, field, i));
    } else if (isMessage) {
      ClearNegativeZeros(*fields.MutableMessage(&msg, field));
    } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_FLOAT && !field->is_repeated()) {
      // -0 == 0 holds, so this catches both. Repeated floats are left alone: removing one would
      // shift those behind it.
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

// A "?" for each byte that is no part of a letter.
void MendLetters(std::string& text) {
  for (std::string_view rest = text; !rest.empty();) {
    const size_t left = rest.size();
    // A genuine U+FFFD takes three bytes, so one byte used means a broken one. In "a", 0xFF, "b"
    // the second step starts with 2 bytes left of 3: index 1 becomes "?". The length stays, which
    // keeps the view valid.
    if (engine::Utf8::Next(rest) == 0xFFFD && left - rest.size() == 1) text[text.size() - left] = '?';
  }
}

// Mends all texts of an encoded message. What is damaged in another way stays so.
void MendTexts(std::string& encoding, const google::protobuf::Descriptor& type) {
  google::protobuf::UnknownFieldSet fields;  // reads whatever is well formed, and takes texts for mere bytes
  if (!fields.ParseFromString(encoding)) return;
  for (int i = 0; i < fields.field_count(); ++i) {
    auto& field = *fields.mutable_field(i);
    const FieldDescriptor* known = type.FindFieldByNumber(field.number());
    // The wire type comes from the sender and may not match the schema; only a length-delimited
    // field has bytes to mend.
    if (!known || field.type() != google::protobuf::UnknownField::TYPE_LENGTH_DELIMITED) continue;
    if (known->type() == FieldDescriptor::TYPE_STRING) MendLetters(*field.mutable_length_delimited());
    if (known->type() == FieldDescriptor::TYPE_MESSAGE)
      MendTexts(*field.mutable_length_delimited(), *known->message_type());
  }
  fields.SerializeToString(&encoding);
}

}  // namespace

std::string Packer::PackMsg(const Message& msg, Msg::MsgType type) {
  // Low byte first: id 300 gives the bytes 44 and 1. The encoding is appended, as serializing into
  // the string would replace them.
  std::string body{char(type & 0xff), char(type >> 8)};
  if (!WithoutNegativeZeros(msg)->AppendToString(&body))
    throw std::runtime_error("the message " + msg.GetTypeName() + " can't be encoded");
  return body;
}

Msg::MsgType Packer::UnpackMsgType(std::string_view body) {
  if (body.size() < 2) throw std::runtime_error("a message body has no id");
  // Without the casts a signed char would turn 200 into -56. The bytes 200 and 1 give 456.
  return Msg::MsgType((unsigned char)(body[0]) | (unsigned char)(body[1]) << 8);
}

void Packer::UnpackMsg(std::string_view body, Message& msg) {
  UnpackMsgType(body);  // there must be one
  std::string encoding(body.substr(2));
  if (!msg.ParseFromString(encoding)) {  // one broken letter is enough
    MendTexts(encoding, *msg.GetDescriptor());
    // Parsing clears the message first, so nothing is left of the failed attempt.
    if (!msg.ParseFromString(encoding))
      throw std::runtime_error("the body of a " + msg.GetTypeName() + " is damaged");
  }
  // Fields that the schema lacks would otherwise be written again by PackMsg and count in Equals.
  msg.DiscardUnknownFields();
}

Msg::MsgType Packer::TypeOf(const Message& msg) {
  // The name is taken without its package: PlayerAchievement is looked up as ThePlayerAchievement.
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
  // The comparison below expects two messages of one type.
  if (a.GetDescriptor() != b.GetDescriptor()) return false;
  return google::protobuf::util::MessageDifferencer::Equals(*WithoutNegativeZeros(a),
                                                            *WithoutNegativeZeros(b));
}

}  // namespace VelGame
