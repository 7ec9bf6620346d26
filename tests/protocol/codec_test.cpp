#include <gtest/gtest.h>

#include "client/proto/msg.pb.h"
#include "client/proto/msg_type.pb.h"

TEST(Protocol, IdsFollowTheSchema) {
  const auto* file = Msg::GlobalVersionCheck::descriptor()->file();
  ASSERT_EQ(file->message_type_count(), Msg::MsgType_ARRAYSIZE);
  for (int i = 0; i < file->message_type_count(); ++i)
    EXPECT_EQ("The" + file->message_type(i)->name(), Msg::MsgType_Name(Msg::MsgType(i)));
}
