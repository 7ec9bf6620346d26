/*
 * Checks the wire format that client and server share: two bytes for the message type, low byte
 * first, then the protobuf fields. The generated schema supplies the messages, so the broad tests
 * walk through all of them by id, while others compare single bodies with written-out bytes.
 * Encoded and Decoded leave the type aside for tests of the fields alone.
 */
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <cmath>

#include "client/proto/packer.h"

using VelGame::Packer;

namespace {

const google::protobuf::FileDescriptor& Schema() { return *Msg::Ping::descriptor()->file(); }

// Makes an empty message by its place in the schema, which is also its type id. The caller owns
// it.
std::unique_ptr<google::protobuf::Message> NewMsg(int id) {
  auto* factory = google::protobuf::MessageFactory::generated_factory();
  return std::unique_ptr<google::protobuf::Message>(factory->GetPrototype(Schema().message_type(id))->New());
}

// Drops the two type bytes, so it doesn't matter that Ping's type is used for other messages.
std::string Encoded(const google::protobuf::Message& msg) {
  return Packer::PackMsg(msg, Msg::ThePing).substr(2);
}

template <class T>
T Decoded(std::string_view encoding) {
  T msg;
  // These two bytes read as 513, beyond the 266 types: UnpackMsg has to skip them without
  // checking.
  Packer::UnpackMsg("\1\2" + std::string(encoding), msg);
  return msg;
}

// Gives every field a value that depends on its number, three levels deep.
void Fill(google::protobuf::Message& msg, int depth = 0) {
  using Field = google::protobuf::FieldDescriptor;
  const auto& fields = *msg.GetReflection();
  for (int i = 0; i < msg.GetDescriptor()->field_count(); ++i) {
    const Field* field = msg.GetDescriptor()->field(i);
    // Fields at odd places get negative numbers: number 2 at index 1 becomes -2000. A field that
    // is swapped with another would so be noticed.
    const int value = field->number() * (i % 2 ? -1000 : 1);
    const std::string text = "Drache 龙 " + std::to_string(value);
    // Repeated fields get two entries, so that losing or merging one shows.
    for (int k = 0; k < (field->is_repeated() ? 2 : 1); ++k) switch (field->cpp_type()) {
#define SET(kind, v) \
  field->is_repeated() ? fields.Add##kind(&msg, field, v) : fields.Set##kind(&msg, field, v)
        case Field::CPPTYPE_INT32:
          SET(Int32, value);
          break;
        case Field::CPPTYPE_INT64:
          // Needs more than 32 bits, so a value cut to an int would come back changed.
          SET(Int64, value * 10'000'000'000);
          break;
        case Field::CPPTYPE_FLOAT:
          // Eighths are exact in binary, so no rounding disturbs the comparison.
          SET(Float, value / 8.f);
          break;
        case Field::CPPTYPE_BOOL:
          SET(Bool, true);
          break;
        case Field::CPPTYPE_STRING:
          SET(String, text);
          break;
        case Field::CPPTYPE_ENUM:
          SET(EnumValue, 77);
          break;  // a value without a name survives
        case Field::CPPTYPE_MESSAGE:
          // The limit also ends the recursion for a message that can contain itself; at the
          // deepest level such fields stay unset.
          if (depth < 3)
            Fill(field->is_repeated() ? *fields.AddMessage(&msg, field) : *fields.MutableMessage(&msg, field),
                 depth + 1);
          break;
        default:
          FAIL() << "the protocol has no fields of the type of " << field->full_name();
#undef SET
      }
  }
}

}  // namespace

// The enum must list "The" plus the message name in the order of the schema. A message inserted in
// one place alone would shift the ids after it.
TEST(Protocol, IdsFollowTheSchema) {
  ASSERT_EQ(Schema().message_type_count(), 266);
  ASSERT_EQ(Msg::MsgType_ARRAYSIZE, 266);
  for (int i = 0; i < 266; ++i)
    EXPECT_EQ("The" + Schema().message_type(i)->name(), Msg::MsgType_Name(Msg::MsgType(i)));
}

// Sends each message through the packer and back. Packing the received one again must give the
// same bytes, which also fixes the order of the fields.
TEST(Protocol, EveryMessageSurvivesTheWire) {
  for (int id = 0; id < Schema().message_type_count(); ++id) {
    auto sent = NewMsg(id), received = NewMsg(id);
    Fill(*sent);
    const std::string body = Packer::PackMsg(*sent, Msg::MsgType(id));
    EXPECT_EQ(Packer::UnpackMsgType(body), id);
    Packer::UnpackMsg(body, *received);
    EXPECT_TRUE(Packer::Equals(*sent, *received)) << sent->GetTypeName();
    EXPECT_EQ(Packer::PackMsg(*received, Msg::MsgType(id)), body) << sent->GetTypeName();
  }
}

// Expected bytes for chosen messages. 27 00 is type 39 and 06 01 is 262, low byte first; E9 07 is
// 1001; -1 takes ten bytes because negative numbers are extended to 64 bits.
TEST(Protocol, BodiesHaveTheBytesThatTheServerExpects) {
  const struct {
    const char *name, *fields, *bytes;
  } cases[] = {
      {"Ping", "", "20 00"},
      {"Ping", "sendTime: 1", "20 00 08 01"},
      {"GlobalVersionCheck", "minor: 10 build: 2", "00 00 10 0A 18 02"},
      {"GlobalOneDeviceUser", "playerId: -1", "09 00 10 FF FF FF FF FF FF FF FF FF 01"},
      {"DeviceLogin", "deviceId: 'a-b_c' channelType: 1 channelAccount: 'g1'",
       "27 00 0A 05 61 2D 62 5F 63 18 01 22 02 67 31"},
      {"DeviceLoginResponse", "playerId: 1001 channelRet: 1", "28 00 10 E9 07 18 01"},
      {"SiginfbResponse", "FBAccountName: '12345' FBCount: 1", "65 00 12 05 31 32 33 34 35 18 01"},
      {"TableVersionResponse", "tableData {}", "D5 00 12 00"},  // the first field has the number 2
      {"PlayerLogin2Response", "unlockFuncTypes: [1, 26]", "2C 00 CA 01 02 01 1A"},
      {"HotfixPatchVersion", "minorVersion: 10 buildVersion: 2", "06 01 10 0A 18 02"},
  };
  // The texts are parsed by field name, so a renamed field fails here with the message's name.
  for (const auto& [name, fields, bytes] : cases) {
    const auto* type = Schema().FindMessageTypeByName(name);
    ASSERT_TRUE(type) << name;
    const auto msg = NewMsg(type->index());
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, msg.get())) << name;
    const char* const digits = "0123456789ABCDEF";
    std::string hex;
    // Unsigned, so that bytes from 80 on give a valid index after the shift. Each byte adds a
    // space, which is why the expected text gets one more at its end.
    for (unsigned char byte : Packer::PackMsg(*msg, Msg::MsgType(type->index())))
      hex += {digits[byte >> 4], digits[byte & 15], ' '};
    EXPECT_EQ(hex, std::string(bytes) + " ") << name;
  }
}

TEST(Protocol, UnknownFieldsAreDropped) {
  // Field 3 does not exist in a DragonEntity, which has 1, 5 and 6.
  const auto dragon = Decoded<Msg::DragonEntity>("\x08\x07\x18\x09");
  // 18 09 is field 3 with the value 9; it must not come back when the message is packed again.
  EXPECT_EQ(Encoded(dragon), "\x08\x07");
}

TEST(Protocol, ABrokenLetterCostsNoMore) {
  // Two players; the first one's name was cut within its last letter. In front, a group that nobody knows.
  const auto ranking =
      Decoded<Msg::RankRecordsResponse>("\x1b\x1c\x0a\x08\x12\x06\xe9\xbe\x99!\xe9\xbe\x0a\x04\x12\x02Jo");
  ASSERT_EQ(ranking.records_size(), 2);
  // The name holds 6 bytes: a whole letter of three, "!", and two bytes of a cut one. Each of
  // those two becomes a question mark, and the next record is read as usual.
  EXPECT_EQ(ranking.records(0).name(), "龙!??");
  EXPECT_EQ(ranking.records(1).name(), "Jo");
}

// Field 2 comes as a single 1, then as a packed pair 2 and 3, then as a single 4. They must join
// in this order, as a protobuf sender may mix both forms.
TEST(Protocol, NumberListsAreReadPackedAndUnpacked) {
  const auto response = Decoded<Msg::StageChapterMaxRecordsResponse>(
      std::string("\x15\0\0\x80\x3f\x12\x08\0\0\0\x40\0\0\x40\x40\x15\0\0\x80\x40", 20));
  EXPECT_EQ(std::vector<float>(response.dragonlvexp().begin(), response.dragonlvexp().end()),
            (std::vector<float>{1, 2, 3, 4}));
}

// Negative zero equals zero, so it counts as unset and isn't written. NaN equals nothing: it is
// written, as one tag byte and four of the float.
TEST(Protocol, FloatsCountByValue) {
  Msg::IAPInfoResponse zero, negativeZero;
  zero.add_products();
  negativeZero.add_products()->set_price(-0.f);
  EXPECT_EQ(Encoded(negativeZero), Encoded(zero));
  EXPECT_TRUE(Packer::Equals(negativeZero, zero));

  Msg::IAPProductEntity noNumber;
  noNumber.set_price(NAN);
  EXPECT_EQ(Encoded(noNumber).size(), 5u);
  // The same object is equal to itself even with NaN inside, but a copy of it is not, since there
  // the values are compared.
  EXPECT_TRUE(Packer::Equals(noNumber, noNumber));
  EXPECT_FALSE(Packer::Equals(noNumber, Msg::IAPProductEntity(noNumber)));
}

// Bodies too short for the two type bytes, and a number that ends although its last byte, FF,
// announces another.
TEST(Protocol, DamagedBodiesAreErrors) {
  Msg::Ping ping;
  EXPECT_THROW(Packer::UnpackMsgType("\x20"), std::runtime_error);
  EXPECT_THROW(Packer::UnpackMsg("", ping), std::runtime_error);
  EXPECT_THROW(Packer::UnpackMsg(std::string("\x20\0\x08\xff", 4), ping), std::runtime_error);
}

// A request and its reply belong together by name, with "Response" at the end. Messages without a
// reply and ids outside the enum give false.
TEST(Protocol, RepliesAreFoundByName) {
  Msg::MsgType reply;
  ASSERT_TRUE(Packer::Req2ResMsgType(Msg::TheDeviceLogin, reply));
  EXPECT_EQ(reply, Msg::TheDeviceLoginResponse);
  EXPECT_FALSE(Packer::Req2ResMsgType(Msg::TheNotifyDisconnected, reply));
  EXPECT_FALSE(Packer::Req2ResMsgType(Msg::MsgType(9999), reply));
  // Wherever a reply exists, it must directly follow its request, as 40 follows 39 for
  // DeviceLogin.
  for (int id = 0; id < Msg::MsgType_ARRAYSIZE; ++id)
    if (Packer::Req2ResMsgType(Msg::MsgType(id), reply)) EXPECT_EQ(reply, id + 1);
}
