// Whatever the server sends is a message or an error, never a crash. ./check tries for a minute; for longer:
//   build/checked/test_fuzz -max_total_time=3600
#include <google/protobuf/stubs/logging.h>

#include <cstdlib>
#include <iostream>

#include "client/proto/packer.h"

using google::protobuf::Message;
using VelGame::Packer;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  google::protobuf::SetLogHandler(nullptr);  // it would report every damaged text
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size) {
  const std::string body(reinterpret_cast<const char*>(bytes), size);
  try {
    const Msg::MsgType type = Packer::UnpackMsgType(body);
    const auto& schema = *Msg::Ping::descriptor()->file();
    if (type >= schema.message_type_count()) return -1;
    auto* factory = google::protobuf::MessageFactory::generated_factory();
    const std::unique_ptr<Message> msg(factory->GetPrototype(schema.message_type(type))->New());
    Packer::UnpackMsg(body, *msg);

    // What was understood once is understood again, and says the same.
    const std::unique_ptr<Message> again(msg->New());
    const std::string packed = Packer::PackMsg(*msg, type);
    Packer::UnpackMsg(packed, *again);
    if (Packer::PackMsg(*again, type) != packed) {
      std::cerr << "changed on the way: " << msg->ShortDebugString() << "\n";
      std::abort();
    }
  } catch (const std::runtime_error&) {
  }
  return 0;
}
