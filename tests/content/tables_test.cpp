/*
 * Tests how the tables are read from tab-separated sheets and how their rows are checked against
 * each other and against the content. A fault doesn't stop the work: it is added to the workbook,
 * and the tests read the list from `Faults()`. `Sheet` makes a workbook from one short text.
 * `GameTables` reads the game's own sheets, which a test then spoils in memory before
 * `CheckRelations` looks at them.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "tests/support/temp_folder.h"
#include "tools/tables/curves.h"
#include "tools/tables/relations.h"

using testing::ElementsAre;
using testing::EndsWith;

namespace {

const std::string content = CONTENT_FOLDER;

tables::Workbook GameTables() {
  tables::Workbook book;
  book.ReadSheets(content + "/tables");
  tables::AddCurves(book);
  return book;
}

// The file is named after its table. The folder goes when this returns, so the workbook must have
// read everything by then.
tables::Workbook Sheet(const std::string& table, const std::string& text) {
  const VelGame::TempFolder folder;
  std::ofstream(folder / (table + ".tsv")) << text;
  tables::Workbook book;
  book.ReadSheets(folder.Path());
  return book;
}

}  // namespace

TEST(Tables, ReadsASheet) {
  // The note is skipped, the written \n becomes a line break, and the cell with a comma becomes a
  // list. The row of 8 ends early, which is no fault: its other fields stay unset.
  auto book = Sheet("item", "id\titem_name\texec_param\n# a note\n7\tTwo\\nlines\t3,-1\n8\n");
  EXPECT_THAT(book.Faults(), ElementsAre());
  const auto& items = book.Get<Config::item>();
  ASSERT_EQ(items.records_size(), 2);
  EXPECT_EQ(items.records(0).item_name(), "Two\nlines");
  EXPECT_THAT(items.records(0).exec_param(), ElementsAre(3, -1));
  EXPECT_EQ(items.records(1).ShortDebugString(), "id: 8");
}

TEST(Tables, NamesTheCellThatCannotBeRead) {
  const auto book = Sheet("item", "id\tcolour\texec_param\n7\tred\t3,x\tmore\n");
  // Exactly three faults: "red" below the unknown column gets no message of its own.
  EXPECT_THAT(book.Faults(), ElementsAre(EndsWith("item.tsv:1: the table has no column 'colour'"),
                                         EndsWith("item.tsv:2: exec_param: 'x' is not a number that fits"),
                                         EndsWith("item.tsv:2: 'more' stands beyond the last column")));
}

TEST(Tables, NamesTheRowsThatBreakARelation) {
  auto book = GameTables();
  book.Get<Config::loot_player_merge_dragon>().mutable_records(0)->set_dragon_id(999);
  book.Get<Config::stage_map>().mutable_records()->DeleteSubrange(0, 1);
  auto& texts = *book.Get<Config::string_resource>().mutable_records();
  texts.rbegin()->set_name(texts.begin()->name());  // in two sheets
  // One wrong name gives two faults, as both the model and the weapon of level 1 are looked up by
  // it.
  book.Get<Config::dragon_map>().mutable_records(0)->set_file_name("nobody");
  // The message names nobody, without the "s_" of the icon.
  book.Get<Config::dragon_map>().mutable_records(1)->set_s_head_icon("s_nobody");
  book.Get<Config::dragon_skill>().mutable_records(0)->add_weapon_skill_upgrade(160);  // a third level
  book.Get<Config::item>().mutable_records(0)->set_icon("no/such");
  book.Get<Config::merger_dragon_scroll>().mutable_records()->DeleteSubrange(0, 1);
  book.Get<Config::robot>().mutable_records(0)->set_hdragon2("998,1,3");
  // Read in pairs of item and number: 10 of item 1 and 2 of item 15. The second pair is the fault,
  // since a dragon has to be named once for each.
  book.Get<Config::daily_task_box>().mutable_records(0)->set_items("1,10,15,2");
  tables::CheckRelations(book, content);
  EXPECT_THAT(
      book.Faults(),
      testing::IsSupersetOf(
          {EndsWith("loot_player_merge_dragon.tsv:3: dragon_id: there is no 999 in the table dragon_map"),
           EndsWith("is taken already, in this sheet or another"),
           EndsWith("file_name: models/dragons.json has no nobody"),
           EndsWith("file_name: templates/battle/weapons.json has no nobody/1"),
           EndsWith("file_name: templates/battle/weapons.json has no super_21/3"),
           EndsWith("s_head_icon: models/dragons.json has no nobody"),
           EndsWith("icon: there is no picture 'no/such'"),
           EndsWith("id: there is no 21 in the table merger_dragon_scroll"),
           EndsWith("hDragon2: there is no 998 in the table dragon_map"),
           EndsWith("items: item 15 is one dragon: name it once for each"),
           EndsWith("table stage_map: id: there is no 1, which the game reads")}));
}
