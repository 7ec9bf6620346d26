/*
 * Times three costs of the game's data: reading its config tables again, finding records by id,
 * and unpacking a large login reply. Each figure prepares its input before the loop over the
 * state, so that only the loop's body is measured.
 */
#include <unistd.h>

#include <filesystem>

#include "benches/bench.h"
#include "client/config/cfg_mgr.h"
#include "client/proto/packer.h"
#include "engine/system/files.h"
#include "engine/system/resources.h"

using VelGame::CfgMgr;
using VelGame::Packer;

// Read from the disk like downloads, since the game's own tables are read only once.
FIGURE("load all 39 tables", 40) {
  // The process id in the name keeps two runs at once out of each other's folder.
  const std::string folder =
      std::filesystem::temp_directory_path() / ("tables_bench" + std::to_string(getpid()));
  engine::Files::SetDataFolder(folder);
  for (const auto& name : CfgMgr::TableNames())
    CfgMgr::SaveTable(name, engine::Resources::Bytes("Config/" + name).value_or(""));
  for (auto _ : state)
    for (const auto& name : CfgMgr::TableNames()) CfgMgr::ReloadTable(name);
  std::filesystem::remove_all(folder);
}

FIGURE("look up 10,000 records", 1) {
  // The index wraps round the records, so every id that is asked for exists; the table needs at
  // least one record for that.
  const auto& dragons = CfgMgr::GetTable<Config::dragon_map>()->records();
  for (auto _ : state)
    for (int i = 0; i < 10000; ++i)
      benchmark::DoNotOptimize(CfgMgr::GetRecordById<Config::dragon_map>(dragons[i % dragons.size()].id()));
}

// The player owns every super dragon with every number of stars, and has bought a lot.
FIGURE("decode a full login snapshot", 0.5) {
  Msg::PlayerLogin2Response snapshot;
  for (int id = 1; id <= 60; ++id) {
    for (int star = 3; star <= 10; ++star) {
      auto& dragon = *snapshot.add_dragons();
      dragon.set_id(id);
      dragon.set_star(star);
      dragon.set_num(star);
    }
    auto& level = *snapshot.add_dragonlvs();
    level.set_id(id);
    level.set_lv(500);
    level.set_exp(100'000);
    level.set_breaklv(600);
  }
  // The first 50 rounds make products and the other 30 make orders, each with four items.
  for (int i = 0; i < 80; ++i) {
    auto& product =
        i < 50 ? *snapshot.mutable_iapinfores()->add_products() : *snapshot.mutable_iapinfores()->add_order();
    product.set_price(9.99f);
    for (int k = 0; k < 4; ++k) product.add_items()->set_num(1000);
  }
  for (int i = 0; i < 25; ++i) {
    snapshot.add_unlockfunctypes(i);
    snapshot.add_graduateschool()->set_level(i);
    snapshot.add_attackdragons()->set_id(i);
  }
  const std::string body = Packer::PackMsg(snapshot, Msg::ThePlayerLogin2Response);
  for (auto _ : state) {
    // A fresh message in each pass, so its building and freeing count too.
    Msg::PlayerLogin2Response received;
    Packer::UnpackMsg(body, received);
  }
}
