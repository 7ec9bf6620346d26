// What the loading scene brings up to date, and what it refuses.
#include <sodium.h>

#include "client/config/cfg_mgr.h"
#include "client/core/game_cfg.h"
#include "client/core/lang_system.h"
#include "client/startup/game_loading_scene.h"
#include "client/startup/hot_fix_system.h"
#include "engine/system/device.h"
#include "engine/system/md5.h"
#include "platform/stand_ins.h"
#include "tests/startup/start.h"

// The server offers five tables and only country can be used. The first name must not be asked for
// at all, item and dragon_map arrive damaged, and shop gets replies without a table. Country
// stands last in the list, so its arrival shows that the refusals before it don't stop the rest.
TEST_F(Start, FetchesTablesInChunksAndPassesOverWhatItCannotUse) {
  ExpectError("../UserSetting.cfg");
  ExpectError("shop Table Update Error");
  ExpectError("a damaged table item");
  ExpectError("a damaged table dragon_map");
  // A copy, so that raising the version leaves the table in use as it is. The raised version is
  // what tells the fetched table from the held one at the end.
  Config::country newer = *CfgMgr::GetTable<Config::country>();
  newer.set_version(newer.version() + 1);
  const std::string bytes = newer.SerializeAsString();
  // The added 1 keeps the chunk above zero and the pieces at four or fewer. With 1000 bytes a
  // chunk is 251, and the offsets are 0, 251, 502 and 753.
  const size_t chunk = bytes.size() / 4 + 1;
  const std::map<std::string, std::string> sent{
      {"item", "no table at all"}, {"dragon_map", ""}, {"country", bytes}};
  std::vector<std::string> asked;
  server.Answer<Msg::TableVersion>([](server::Game&, const Msg::TableVersion& held) {
    EXPECT_EQ(held.tabledata_size(), 39);
    Msg::TableVersionResponse reply;
    for (auto* name : {"../UserSetting.cfg", "item", "dragon_map", "shop", "country"})
      reply.add_tabledata()->set_tablename(name);
    return reply;
  });
  server.Answer<Msg::Table>([&](server::Game&, const Msg::Table& request) {
    asked.push_back(request.tablename() + " " + std::to_string(request.offset()));
    Msg::TableResponse reply;  // no table
    if (request.tablename() == "shop") return reply;
    // Throws for a name without an entry, so a request for the first name on the list could not be
    // answered by mistake.
    const std::string& whole = sent.at(request.tablename());
    reply.set_rlt(Msg::TableResponse::NeedUpdate);
    reply.set_bytedata(whole.substr(size_t(request.offset()), chunk));
    reply.set_total(int32_t(whole.size()));
    return reply;
  });
  // Kept to compare afterwards: the damaged bytes must not have put another table in its place.
  const auto item = CfgMgr::GetTable<Config::item>();

  Launch();
  Reach("GamePlayScene");
  EXPECT_EQ(CfgMgr::GetTableVersion("country"), newer.version());
  EXPECT_EQ(CfgMgr::GetTable<Config::item>(), item);
  std::vector<std::string> expected{"item 0", "dragon_map 0"};
  // An empty reply brings the client no further, so it repeats offset 0, and after the tenth try
  // it passes on to the next table.
  expected.insert(expected.end(), 10, "shop 0");
  for (size_t at = 0; at < bytes.size(); at += chunk) expected.push_back("country " + std::to_string(at));
  EXPECT_EQ(asked, expected);

  // Takes the update back. The stored file goes before the reload, which is to find the table
  // without it.
  engine::Files::Delete(engine::Files::DataFolder() + "/cfgdata0_10_2/country");
  CfgMgr::ReloadTable("country");
}

// A patch as the server has it, and what becomes of it.
TEST_F(Start, RunsOnlyPatchesWithTheRightNameSumAndSignature) {
  ExpectError("is not signed");
  ExpectError("Hotfix Update Error");
  unsigned char key[crypto_sign_PUBLICKEYBYTES], secret[crypto_sign_SECRETKEYBYTES];
  crypto_sign_keypair(key, secret);
  char keyText[2 * sizeof key + 1];
  // Two hex digits for each byte and a closing zero: 32 bytes need 65 characters.
  sodium_bin2hex(keyText, sizeof keyText, key, sizeof key);
  // The signature goes in front of the patch, in one file. It covers the patch alone.
  const auto sign = [&](const std::string& patch) {
    std::string signature(crypto_sign_BYTES, '\0');
    crypto_sign_detached(reinterpret_cast<unsigned char*>(signature.data()), nullptr,
                         reinterpret_cast<const unsigned char*>(patch.data()), patch.size(), secret);
    return signature + patch;
  };
  const std::string patch(2000, 'p'), signedPatch = sign(patch), name = HotFixSystem::GetHotFixFileName();
  // As long as a signed patch, and its sum will be right, so that only the signature can give it
  // away.
  const std::string unsignedPatch = std::string(crypto_sign_BYTES, 's') + patch;
  EXPECT_EQ(name, "hotfix0_10_2.patch.bytes");

  auto owned = std::make_unique<platform::StandInPatches>();
  platform::StandInPatches& runtime = *owned;
  runtime.available = true;
  platform::OutsideServices::Get().patches = std::move(owned);

  // The name and the sum decide whether the file is stored, the signature whether it runs. That is
  // why the wrongly signed patch, sent with the right sum of its own bytes, is stored and yet
  // doesn't run.
  struct {
    const char* what;
    std::string name, sum, file;
    bool isStored, runs;
  } cases[] = {
      {"another name", "UserSetting.cfg", engine::Md5(signedPatch), signedPatch, false, false},
      {"a wrong sum", name, engine::Md5(patch), signedPatch, false, false},
      {"a wrong signature", name, engine::Md5(unsignedPatch), unsignedPatch, true, false},
      {"all right", name, engine::Md5(signedPatch), signedPatch, true, true},
  };
  for (auto& one : cases) {
    SCOPED_TRACE(one.what);
    runtime.loaded = "";
    server.Answer<Msg::HotfixPatchVersion>([&](server::Game&, const Msg::HotfixPatchVersion&) {
      Msg::HotfixPatchVersionResponse reply;
      reply.set_filename(one.name);
      reply.set_md5code(one.sum);
      return reply;
    });
    server.Answer<Msg::UpdateHotfixPatch>([&](server::Game&, const Msg::UpdateHotfixPatch& request) {
      Msg::UpdateHotfixPatchResponse reply;
      // The signed file has 64 + 2000 bytes, so it takes pieces of 1000, 1000 and 64.
      reply.set_bytedata(one.file.substr(size_t(request.updateoffset()), 1000));
      reply.set_maxlen(int32_t(one.file.size()));
      return reply;
    });
    // What an earlier round stored would otherwise pass for this round's file.
    engine::Files::Delete(engine::Files::DataFolder() + "/" + name);
    Launch();
    auto settings = std::make_shared<HotFixCfg>();
    settings->publicKey = keyText;
    HotFixSystem::Instance().cfg.Set(settings);
    Reach("GamePlayScene");
    EXPECT_EQ(engine::Files::Exists(engine::Files::DataFolder() + "/" + name), one.isStored);
    // Storing a patch sends the client through GameMainScene once more, even if the patch is then
    // refused.
    EXPECT_EQ(std::count(visited.begin(), visited.end(), "GameMainScene"), one.isStored ? 2 : 1);
    // The runtime gets the patch without the signature in front.
    EXPECT_EQ(runtime.loaded, one.runs ? patch : "");
    // The first case gives this file's name as the patch's, and its content must survive that.
    EXPECT_EQ(engine::Files::Read(engine::Files::DataFolder() + "/UserSetting.cfg"), "a-test_1\n");
  }
  platform::OutsideServices::Get().patches = std::make_unique<platform::StandInPatches>();
}

// The stage chapter is set on the server before the launch, so the client meets it while loading.
// It must stay there and show the text instead of entering the game.
TEST_F(Start, SaysThatItDoesNotKnowThePlayersStage) {
  ExpectError("no record 9000");
  server.Change([](server::Account& account) { account.mutable_player()->set_stagechapterid(9000); });
  Launch();
  Reach("GameLoadingScene");
  const auto loading = engine::Scenes::Get().Find("GameLoadingScene")->Find<GameLoadingScene>();
  RunUntil([&] { return *loading->textLoad->text == TableText("TEXT_LOGIN_DATA_ERR"); });
}

TEST_F(Start, StopsAtAVersionThatIsTooOld) {
  server.Answer<Msg::VersionCheck>([](server::Game&, const Msg::VersionCheck& version) {
    EXPECT_EQ(version.minor(), 10);
    Msg::VersionCheckResponse reply;
    reply.set_verupdate(Msg::VerMustUpdate);
    reply.set_updateurl("https://example.org/game");
    return reply;
  });
  std::string opened;
  // Catches the address in place of the device, and reports success to the client.
  engine::Device::Get().open = [&](const std::string& address) {
    opened = address;
    return true;
  };
  Launch();
  Reach("GameLoadingScene");
  const auto panel = engine::Scenes::Get().Find("GameLoadingScene")->Follow("Canvas/Update");
  RunUntil([&] { return panel->IsActive(); });
  Run(1);  // it has popped up
  Tap("Update/Panel/Ok");
  EXPECT_EQ(opened, "https://example.org/game");
  // Time enough to show that the client doesn't go on loading after the tap.
  Run(3);
  EXPECT_EQ(engine::Scenes::Get().ActiveName(), "GameLoadingScene");
}
