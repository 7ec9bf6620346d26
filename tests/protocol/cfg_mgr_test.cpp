/*
 * Tests how the client's tables are loaded, replaced by downloads and searched. The fixture puts a
 * battle_define table of version 3 among the game's resources and reloads it before each test;
 * SaveTable then plays the part of the server's download. CfgMgr is static, so its tables outlive
 * a single test and the reload is what gives each one its start.
 */
#include "client/config/cfg_mgr.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/system/files.h"
#include "engine/system/resources.h"
#include "tests/support/log_watch.h"
#include "tests/support/temp_folder.h"

using engine::Files;
using VelGame::CfgMgr;

namespace {

// Builds the bytes of a table file from pairs of id and value. The pairs keep their order and may
// repeat an id, which the search test uses.
std::string BattleDefine(std::int64_t version, std::vector<std::pair<int, float>> values) {
  Config::battle_define table;
  table.set_version(version);
  for (auto [id, value] : values) {
    auto& record = *table.add_records();
    record.set_id(id);
    record.set_def_key("FixLevelStart");
    record.add_def_val(value);
  }
  return table.SerializeAsString();
}

// Looks the record up anew on each call, so it shows the table in use now; an unknown id throws.
float Value(int id) { return CfgMgr::GetRecordById<Config::battle_define>(id)->def_val(0); }

// A game with version 3 of the table, and an empty folder for downloads.
class TableStore : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    // Static, because the folder must exist as long as the resources have it as a root.
    static const VelGame::TempFolder game;
    Files::WriteSafely(game / "Config/battle_define", BattleDefine(3, {{1, 12}}));
    engine::Resources::AddRoot(game.Path());
  }
  void SetUp() override { CfgMgr::ReloadTable("battle_define"); }
  const std::string download = Files::DataFolder() + "/cfgdata0_10_2/battle_define";
};

}  // namespace

// Spells out the format: 0a 17 opens a record of 23 bytes, 08 01 is the id, 12 0d the key of 13
// letters, 1a 04 one packed float, 12, and 10 03 the version. The length 27 is given since the
// bytes contain zeros.
TEST_F(TableStore, FilesHoldTheTableAndNothingElse) {
  EXPECT_EQ(BattleDefine(3, {{1, 12}}), std::string("\x0a\x17\x08\x01\x12\x0d"
                                                    "FixLevelStart"
                                                    "\x1a\x04\0\0\x40\x41\x10\x03",
                                                    27));
}

// The download has version 2 and the game's own table 3, yet the download wins, both at once and
// after reading again.
TEST_F(TableStore, ADownloadWinsNowAndAtTheNextStart) {
  ASSERT_EQ(Value(1), 12);
  const std::string sent = BattleDefine(2, {{1, 20}});
  // Whoever holds the old table keeps reading the old values; saving puts a new table in its place
  // and doesn't change this one.
  const auto kept = CfgMgr::GetTable<Config::battle_define>();
  CfgMgr::SaveTable("battle_define", sent);
  EXPECT_EQ(CfgMgr::GetRecordById(kept, 1)->def_val(0), 12);
  EXPECT_EQ(Value(1), 20);
  EXPECT_EQ(Files::Read(download), sent);
  CfgMgr::ReloadTable("battle_define");
  EXPECT_EQ(Value(1), 20);
  EXPECT_EQ(CfgMgr::GetTableVersion("battle_define"), 2) << "also when the game's own table is newer";
}

TEST_F(TableStore, ADamagedDownloadGivesWayToTheGamesOwnTable) {
  // Cuts 27 bytes down to 20, in the middle of a record that claims 23.
  Files::WriteSafely(download, BattleDefine(9, {{1, 20}}).substr(0, 20));
  CfgMgr::ReloadTable("battle_define");
  EXPECT_EQ(Value(1), 12);
  EXPECT_FALSE(Files::Exists(download)) << "or it would be read at every start";
}

// The first body announces 127 bytes and ends there; the second name would lead out of the
// download folder. Neither may touch the table in use or leave a file.
TEST_F(TableStore, RefusesWhatTheServerSentWrongly) {
  EXPECT_THROW(CfgMgr::SaveTable("battle_define", "\x0a\x7f"), std::runtime_error);
  EXPECT_THROW(CfgMgr::SaveTable("../battle_define", BattleDefine(9, {})), std::runtime_error);
  EXPECT_EQ(CfgMgr::GetTableVersion("battle_define"), 3);
  EXPECT_FALSE(Files::Exists(download));
}

TEST_F(TableStore, ADownloadThatCannotBeStoredStillServes) {
  VelGame::ExpectError("Can't write");
  // A folder with something in it stands where the file should go, so writing fails. SaveTable
  // throws, but the new table is already in use.
  std::filesystem::create_directories(download + "/in the way");
  EXPECT_THROW(CfgMgr::SaveTable("battle_define", BattleDefine(9, {{1, 20}})), std::runtime_error);
  EXPECT_EQ(Value(1), 20);
  std::filesystem::remove_all(download);
}

// A record points into its table and isn't a copy, so holding it has to keep the whole table
// alive, even after two replacements.
TEST_F(TableStore, RecordsOutliveTheirTable) {
  const auto before = CfgMgr::GetRecordById<Config::battle_define>(1);
  CfgMgr::SaveTable("battle_define", BattleDefine(4, {{1, 20}}));
  const auto after = CfgMgr::GetRecordById<Config::battle_define>(1);
  EXPECT_EQ(after.get(), &CfgMgr::GetTable<Config::battle_define>()->records(0));
  CfgMgr::SaveTable("battle_define", BattleDefine(5, {}));
  EXPECT_EQ(before->def_val(0), 12);
  EXPECT_EQ(after->def_val(0), 20);
}

TEST_F(TableStore, FindsRecordsByTheirKey) {
  // The keys are unsorted, 7 occurs twice, and 0 must be found like any other.
  CfgMgr::SaveTable("battle_define", BattleDefine(4, {{7, 1}, {0, 5}, {7, 2}}));
  EXPECT_EQ(Value(7), 2) << "the later of two";
  EXPECT_EQ(Value(0), 5);
  // FindRecord answers a missing key with null, while GetRecordById throws.
  EXPECT_EQ(CfgMgr::FindRecord<Config::battle_define>(8), nullptr);
  EXPECT_THROW(Value(8), std::out_of_range);

  Config::game_define defines;
  defines.add_records()->set_game_key("PowerMSNum");
  CfgMgr::SaveTable("game_define", defines.SerializeAsString());
  EXPECT_EQ(CfgMgr::GetRecordByGameKey<Config::game_define>("PowerMSNum")->game_key(), "PowerMSNum");
  // Keys are compared with their case.
  EXPECT_THROW(CfgMgr::GetRecordByGameKey<Config::game_define>("powerMSNum"), std::out_of_range);
}

// The names must come in a fixed order, and each must be one that GetTableVersion accepts; a name
// with "Config." in front is not.
TEST_F(TableStore, NamesAllTablesInTheOrderOfTheSync) {
  const auto& names = CfgMgr::TableNames();
  ASSERT_EQ(names.size(), 39u);
  EXPECT_EQ(names.front(), "achievement_rewards");
  EXPECT_EQ(names.back(), "version");
  for (const auto& name : names) EXPECT_GE(CfgMgr::GetTableVersion(name), 0) << name;
  EXPECT_THROW(CfgMgr::GetTableVersion("Config.dragon_map"), std::runtime_error);
}
