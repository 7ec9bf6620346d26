#pragma once
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

namespace VelGame {

// A message from its text form.
template <class M>
M Parse(const std::string& text) {
  M message;
  EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
  return message;
}

}  // namespace VelGame
