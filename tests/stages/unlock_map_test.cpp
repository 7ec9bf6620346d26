#include "client/tutorial/guide_system.h"
#include "tests/support/parse.h"
#include "tests/support/player.h"

namespace VelGame {
namespace {

struct Tutor : Singleton<Tutor> {
  int returns = 0;
  void Init() override { GuideSystem::Instance().memData->AddListener(this, &Tutor::Hear); }
  void Hear(EEventType type, const GEventArg&) { returns += type == EEventType::GuideReturn; }
};

class UnlockMap : public PlayTest {
 protected:
  std::string Announce(int map) {
    server.Push(Parse<Msg::NotifyUnlockMap>("mapIdx: " + std::to_string(map)));
    Await("DlgUnlockMap");
    Run(2);
    Look("unlock_map");
    const std::string name = Text("DlgUnlockMap/Name");
    Tap("DlgUnlockMap/Close");
    return name;
  }
};

TEST_F(UnlockMap, IsAnnouncedAndTheFirstOneTellsTheTutorial) {
  Enter();
  const auto& tutor = Tutor::Instance();
  Announce(0);
  EXPECT_EQ(tutor.returns, 0);  // it is over

  GuideSystem::Instance().memData->InitSTData(1, false);
  Announce(0);
  EXPECT_EQ(tutor.returns, 1);
  for (const int map : {2, 5, -1}) EXPECT_EQ(Announce(map), "Singing Glacier");
  EXPECT_EQ(tutor.returns, 1);
}

}  // namespace
}  // namespace VelGame
