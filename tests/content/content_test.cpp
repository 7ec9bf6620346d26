#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/scene/check_content.h"
#include "engine/system/resources.h"

using testing::ElementsAre;
using testing::HasSubstr;

TEST(Content, IsInOrder) { EXPECT_THAT(engine::CheckContent(), testing::IsEmpty()); }

TEST(ContentChecker, NamesFileAndLine) {
  const std::string folder = testing::TempDir() + "wrong_content";
  std::filesystem::create_directories(folder + "/scenes");
  std::ofstream(folder + "/scenes/Wrong.json") << R"({ "children": {
    "a": { "Image": "no/such" },
    "b": { "layer": "Nowhere" },
    "c": { "template": "no/such" },
    "d": { "Button": "Shop.Close" } } })";
  std::ofstream(folder + "/scenes/Torn.json") << "{\n\n\"a\" }";
  engine::Resources::AddRoot(folder);
  EXPECT_THAT(
      engine::CheckContent(),
      ElementsAre(HasSubstr("scenes/Torn.json:3: "), HasSubstr("Wrong.json:3: there is no layer"),
                  HasSubstr("templates/no/such.json"), HasSubstr("Wrong.json:4: there is no template"),
                  HasSubstr("Wrong.json:2: there is no picture"), HasSubstr("Wrong.json:5: ")));
}
