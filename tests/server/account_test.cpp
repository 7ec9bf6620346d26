// The account on the disk: nothing that was granted is lost, and the player hears of every trouble.
#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

#include <fstream>
#include <sstream>

#include "client/proto/grant.pb.h"
#include "tests/server/client.h"
#include "tests/support/temp_folder.h"

using server::Account;
using server::AccountFile;
using server::GameServer;
using testing::HasSubstr;
namespace fs = std::filesystem;

// Gives each test a folder of its own, where servers can be started one after another on the same
// account. A server holds the account for as long as it lives, which is why many stand in braces
// of their own or last for one statement.
class Saved : public testing::Test {
 protected:
  // These are initialized in the order they are declared, each from the one before, so the order
  // must stay.
  const VelGame::TempFolder temp;
  const fs::path folder = temp.Path();
  const fs::path file = folder / "account";
  const GameServer::Options options{.data = file, .tables = {}};

  static std::string Read(const fs::path& path) {
    return (std::ostringstream() << std::ifstream(path).rdbuf()).str();
  }
  void Write(const std::string& bytes) { std::ofstream(file) << bytes; }
  void SaveGold(int64_t gold) {
    // This server is gone at the end of the statement, so the gold is on the disk and the account
    // free for the next one.
    GameServer(options).Change([&](Account& account) { account.mutable_player()->set_gold(gold); });
  }
  static std::string NoteAtTheBoard(const GameServer& server) {
    return Client(server).Ask<Msg::NotifyCloseServer>(Msg::HatchEgg()).notetext();
  }
};

TEST_F(Saved, BelongsToOneServerAtATime) {
  {
    GameServer first(options);
    EXPECT_THAT([&] { GameServer second(options); },
                testing::ThrowsMessage<std::runtime_error>(HasSubstr("running already")));
  }
  EXPECT_NO_THROW(GameServer{options});
}

TEST_F(Saved, HoldsWhatAReplyGrantedWhenTheReplyArrives) {
  GameServer server(options);
  Msg::NewPlayerName rename;
  rename.set_newplayername("Ada");
  Client(server).Ask<Msg::NewPlayerNameResponse>(rename);
  // Copied while the server still runs, so nothing it might save on closing can help.
  fs::copy_file(file, folder / "as a kill leaves it");
  Account account;
  AccountFile(folder / "as a kill leaves it").Load(account);
  EXPECT_EQ("Ada", account.player().name());
}

TEST_F(Saved, NoticesEveryCutAndEveryChangedByte) {
  Account account;
  google::protobuf::TextFormat::ParseFromString("player { gold: 7 } arenaPoints: 9 today { day: 1 }",
                                                &account);
  AccountFile saved(file);
  saved.Store(account);
  const std::string whole = Read(file);
  std::string earlier;
  google::protobuf::TextFormat::PrintToString(account, &earlier);

  std::vector<std::string> damaged;
  for (size_t i = 0; i < whole.size(); ++i) {
    // Starts with the empty file, which must count as damage too and not as a new player.
    damaged.push_back(whole.substr(0, i));
    // Flips the lowest bit of one byte. That can turn the digit 7 into a 6, which still parses, so
    // reading without an error proves nothing.
    damaged.emplace_back(whole)[i] ^= 1;
  }
  // The older plain text is cut as well, except for the cut that takes only the final line break,
  // as nothing is lost by it.
  for (size_t i = 0; i + 1 < earlier.size(); ++i) damaged.push_back(earlier.substr(0, i));
  testing::internal::CaptureStderr();
  for (const auto& bytes : damaged) {
    Write(bytes);
    EXPECT_EQ(AccountFile::Found::damage, saved.Load(account)) << bytes;
  }
  testing::internal::GetCapturedStderr();
  // No damaged file is thrown away or overwritten: each is kept under the next number, counted
  // from 1.
  for (size_t i = 0; i < damaged.size(); ++i)
    EXPECT_EQ(damaged[i], Read(file.string() + ".damaged-" + std::to_string(i + 1)));
}

TEST_F(Saved, FallsBackOnTheLastGoodCopyAndSaysSo) {
  SaveGold(77);
  // The second save turns the first into the previous copy, so 77 and not 78 comes back.
  SaveGold(78);
  Write("rubbish");
  {
    GameServer server(options);
    EXPECT_EQ(77, server.State().player().gold());
    EXPECT_THAT(NoteAtTheBoard(server), HasSubstr("last good copy"));
  }
  Write("rubbish");
  // Now the copy is spoiled as well, and nothing is left to fall back on.
  fs::resize_file(file.string() + ".previous", 50);
  EXPECT_THAT(NoteAtTheBoard(GameServer(options)), HasSubstr("a new game has begun"));
}

TEST_F(Saved, OutlivesItsFields) {
  Write("player {\n  gold: 77\n  gone: 1\n}\ntoday {\n  day: 1\n}\n");  // as earlier servers wrote it
  // The text above has a field no longer known by name, and this adds one known only by number.
  // Neither may make the account count as damaged.
  GameServer(options).Change(
      [](Account& account) { account.GetReflection()->MutableUnknownFields(&account)->AddVarint(999, 1); });
  EXPECT_EQ(77, GameServer(options).State().player().gold());
}

// Folders in the files' places stand for missing rights and a full disk, which not every user can be given.
TEST_F(Saved, LetsNobodyInUntilItCanBeRead) {
  SaveGold(77);
  fs::rename(file, folder / "away");
  fs::create_directory(file);
  GameServer server(options);
  Client client(server);
  EXPECT_NE(0, client.Ask<Msg::DeviceLoginResponse>(Msg::DeviceLogin()).ret());
  EXPECT_THAT(client.Receive<Msg::NoteServerInfo>().notetext(), HasSubstr("can't be opened"));

  // What can't be opened must stay in its place, not be moved aside like a damaged file. The same
  // server then reads it at the next login, without a restart.
  EXPECT_TRUE(fs::is_directory(file));
  fs::remove(file);
  fs::rename(folder / "away", file);
  EXPECT_EQ(0, client.Ask<Msg::DeviceLoginResponse>(Msg::DeviceLogin()).ret());
  EXPECT_EQ(77, server.State().player().gold());
}

TEST_F(Saved, WarnsWhileItCannotBeWrittenAndCatchesUp) {
  // A save goes through a file of this name, so a folder there blocks it.
  fs::create_directory(file.string() + ".new");
  {
    GameServer server(options);
    EXPECT_THAT(NoteAtTheBoard(server), HasSubstr("can't be saved"));
    fs::remove(file.string() + ".new");
  }
  // The hatch happened while saving was impossible, and nothing was asked of the server
  // afterwards, yet it is on the disk once the server has closed.
  EXPECT_EQ(1, GameServer(options).State().extra().stagelitdragons_size());
}

TEST_F(Saved, OutlivesItsFolderBeingDeletedDuringPlay) {
  {
    GameServer server(options);
    fs::remove_all(folder);
    Client client(server);
    client.Send(Msg::HatchEgg());
    client.Settle();  // and no warning comes before it
    EXPECT_THROW(GameServer{options}, std::runtime_error) << "the new folder is locked, too";
  }
  EXPECT_EQ(1, GameServer(options).State().extra().stagelitdragons_size());
}

TEST_F(Saved, GrantsNoPurchaseThatItCannotKeep) {
  Grant::Claim claim;
  claim.set_productid("android.iapgem.1");
  claim.set_receipt("paid");
  fs::create_directory(file.string() + ".new");
  GameServer server(options);
  Client first(server.GrantPort());
  first.Send(claim);
  // No verdict comes at all, so the claim stays open and can be made again. The second time it is
  // granted.
  EXPECT_EQ("", first.Read(1));

  fs::remove(file.string() + ".new");
  EXPECT_EQ(1, Client(server.GrantPort()).Ask<Grant::Verdict>(claim).itemret_size());
}
