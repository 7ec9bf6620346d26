/*
 * Tests the two checkers of the content and the way a scene is put together from templates,
 * additions and variants. The game's own content must pass both checkers without a message. The
 * other tests write a few small files into a temporary folder and compare the result exactly,
 * order included. `engine::CheckContent` and the scenes find that folder through
 * `Resources::AddRoot`, which has to come first, while `content::CheckNames` is given the folder
 * itself.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/objects/scene.h"
#include "engine/scene/check_content.h"
#include "engine/system/resources.h"
#include "tests/support/log_watch.h"
#include "tests/support/temp_folder.h"
#include "tools/content/names.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Files by their path and text, in a folder of their own that goes with them.
struct Files {
  // The members below are initialised before this body runs, so the folder is already there when
  // the first file is written.
  Files(std::initializer_list<std::pair<std::string, std::string>> files) {
    for (const auto& [name, text] : files) {
      const std::filesystem::path path = folder + "/" + name;
      std::filesystem::create_directories(path.parent_path());
      // The stream lives for this statement only, so the file is closed and complete before
      // anything reads it.
      std::ofstream(path) << text;
    }
  }

  // Must stand before `folder`, which takes its path from it.
  const VelGame::TempFolder temp = {};
  const std::string folder = temp.Path();
};

}  // namespace

TEST(Content, IsInOrder) {
  EXPECT_THAT(engine::CheckContent(), testing::IsEmpty());
  // The names are checked from the folder above, as code and tables are compared with each other.
  EXPECT_THAT(content::CheckNames(CONTENT_FOLDER "/.."), testing::IsEmpty());
}

TEST(Content, AVariantIsReadOnTopOfItsSceneAndBearsItsName) {
  const Files files{
      {"templates/one.json", R"({ "children": { "a": {} } })"},
      {"templates/two.json", R"({ "children": { "b": { "tag": "template" } } })"},
      {"scenes/Plain.json", R"({ "template": ["one", "two"] })"},
      {"scenes/Plain/more.json",
       R"({ "children": { "c": { "tag": "addition" }, "b": { "tag": "addition" } } })"},
      {"scenes/Fancy.json", R"({ "variantOf": "Plain", "children": { "c": { "tag": "variant" } } })"}};
  engine::Resources::AddRoot(files.folder);
  engine::World world;
  auto& scenes = engine::Scenes::Get();
  // Plain is asked for and Fancy is read, yet the scene must go by the name Plain. The templates
  // give a and b, the addition brings c and tags b anew, and the variant has the last word on c.
  scenes.Redirect("Plain", "Fancy");
  scenes.Load("Plain");
  scenes.AfterFrame();

  EXPECT_EQ(scenes.ActiveName(), "Plain");
  const auto scene = scenes.Find("Plain");
  ASSERT_EQ(scene->ChildCount(), 3u);
  EXPECT_EQ(scene->Child(size_t(0))->name, "a");
  EXPECT_EQ(scene->Child(1)->tag, "addition");
  EXPECT_EQ(scene->Child(2)->tag, "variant");
}

TEST(ContentChecker, KnowsTextsAndDialogs) {
  const std::string list = R"("DlgNote": { "template": "ui/dlg_note" })";
  const Files files{{"content/tables/string_resource/a.tsv", "name\tEnglish\nTEXT_TIP_1\tMerge!\n"},
                    {"content/tables/item.tsv", "id\tname\n1\tTEXT_TIP_2\n"},
                    {"content/templates/a/dialogs.json", list},
                    {"content/templates/b/dialogs.json", list},
                    {"client/a.cpp", R"(Show("TEXT_TIP_1", "TEXT_TIP_" + n, "TEXT_TIP_{0}", "DlgNote");
                                        Show("TEXT_TIP", "TEXT_TAP_" + n, "DlgNose");)"}};
  EXPECT_THAT(
      content::CheckNames(files.folder),
      ElementsAre(HasSubstr("client/a.cpp:2: there is no text 'TEXT_TIP'"),
                  HasSubstr("client/a.cpp:2: there is no text 'TEXT_TAP_...'"),
                  HasSubstr("client/a.cpp:2: no scene has a dialog 'DlgNose'"),
                  HasSubstr("item.tsv:2: there is no text 'TEXT_TIP_2'"),
                  HasSubstr("b/dialogs.json:1: DlgNote stands in content/templates/a/dialogs.json:1")));
}

TEST(ContentChecker, NamesFileAndLine) {
  // Announced before the checker runs, as the faults below are meant to be there.
  VelGame::ExpectError(".json:");
  const Files files{{"scenes/Circle.json", R"({ "variantOf": "Circle" })"},
                    {"scenes/Torn.json", "{\n\n\"a\" }"},
                    {"scenes/Twice.json", "{ \"tag\": \"a\",\n\"tag\": \"b\" }"},
                    {"scenes/Wrong.json", R"({ "children": {
    "a": { "Image": "no/such" },
    "b": { "layer": "Nowhere" },
    "c": { "template": "no/such" },
    "d": { "Button": "Shop.Close" } } })"}};
  engine::Resources::AddRoot(files.folder);
  EXPECT_THAT(
      engine::CheckContent(),
      ElementsAre(HasSubstr("Circle.json:1: it can't be a variant"), HasSubstr("scenes/Torn.json:3: "),
                  HasSubstr("Twice.json:2: 'tag' stands in line 1"),
                  HasSubstr("Wrong.json:3: there is no layer"), HasSubstr("templates/no/such.json"),
                  HasSubstr("Wrong.json:4: there is no template"),
                  HasSubstr("Wrong.json:2: there is no picture"), HasSubstr("Wrong.json:5: ")));
}
