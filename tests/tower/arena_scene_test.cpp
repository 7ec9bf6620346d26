// The arena's scene by itself: the match is handed over as its dialog would.
#include "client/battle/scenes/game_arena_scene.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "tests/support/parse.h"
#include "tests/tower/fights.h"

namespace VelGame {
namespace {

ArenaFormation Formation(const std::vector<int64_t>& ids) {
  ArenaFormation formation;
  for (int32_t key = 0; const int64_t id : ids) {
    auto& dragon = formation[++key];
    dragon = Parse<Msg::ArenaDragonEntity>("level: 40 star: 3");
    dragon.set_id(id);
    dragon.set_index(key);
  }
  return formation;
}

class ArenaScene : public FightTest {
 protected:
  ArenaScene() {
    BeRich();
    server.Answer<Msg::ArenaCombatse>([this](server::Game& game, const Msg::ArenaCombatse& fight) {
      report = fight;
      auto reply = Parse<Msg::ArenaCombatseResponse>("integral: 17");
      *reply.add_itemret() = game.Charge(server::arenaScrollItem, 1);
      if (fight.result() == 1) *reply.add_itemret() = game.Give(server::drawScrollItem, 2);
      return reply;
    });
    Enter();
  }
  void Begin(const ArenaFormationData& match) {
    GameArenaScene::SetArenaData(match);
    if (GameArenaScene::Instance)
      GameArenaScene::Instance->ReloadArena();
    else
      GameArenaScene::Load();
    Reach("GameArenaScene");
    Run(0.1f);
  }
  static std::vector<int32_t> Ids(const MemGamePlay::DragonList& side) {
    std::vector<int32_t> ids;
    for (const auto& dragon : side) ids.push_back(dragon->stData->id());
    return ids;
  }

  Msg::ArenaCombatse report;
};

TEST_F(ArenaScene, TwoRoundsOfThreeWinTheHigherArena) {
  constexpr int64_t opponent = 5'000'000'001;
  Begin({.arenaType = EGameArenaType::AdcPvp,
         .opponentID = opponent,
         .revengeance = 1,
         .playerDragons = Formation({21, 22, 23, 24, 25, 26, 27, 28, 29}),
         .enemyDragons = Formation({31, 32, 33, 34, -1, 777, 37, 38, 39})});
  EXPECT_FALSE(FightScene::live->Dragon->GetDragonUI(Team()[0])->IsTouch());
  Kill(Team());
  Run(2.2f);
  Look("arena_round");
  EXPECT_THAT(Ids(Team()), testing::ElementsAre(24, 25, 26));
  EXPECT_THAT(Ids(Enemies()), testing::ElementsAre(34));
  Kill(Enemies());
  Run(2.2f);
  EXPECT_EQ(Sent<Msg::ArenaCombatse>(), 0);
  ArenaSystem::Instance().memArena->battleTime = 40.7f;
  Kill(Enemies());

  Await("DlgArenaSuccess");
  Look("arena_won");
  EXPECT_EQ(Text("DlgArenaSuccess/Change"), "17");
  EXPECT_EQ(Text("DlgArenaSuccess/Count"), "2");  // the scroll that it cost is no reward
  EXPECT_EQ(report.ShortDebugString(),
            "opponentID: 5000000001 result: 1 revengeance: 1 arenaType: 1 battleTime: 42");
  ExpectSameAfterLogin();
}

TEST_F(ArenaScene, ARoundThatOneSideStaysAwayFromIsOverAtOnce) {
  Begin({.arenaType = EGameArenaType::AdcPvp,
         .playerDragons = Formation({21, -1, -1, -1, -1, -1, 27}),
         .enemyDragons = Formation({-1, -1, -1, 34})});
  Await("DlgArenaSuccess", 7);
  EXPECT_EQ(ArenaSystem::Instance().memArena->successCount, 2);
}

TEST_F(ArenaScene, AConnectionCutInTheFightLeadsToTheTitleAndEndsItsClock) {
  GameArenaScene::DebugSetDragon();
  Begin(*GameArenaScene::LoadData);
  FightScene::live->Dragon->SetDragonFire(false);
  Cut<Msg::Ping>();
  Reach("GameMainScene");
  Reach("GamePlayScene");
  Run(185);
  EXPECT_TRUE(DragonSystem::Instance().dragonCtrl->isAllDragonFire);
  EXPECT_EQ(Sent<Msg::ArenaCombatse>(), 0);
}

TEST_F(ArenaScene, BeamDragonsFarApartStillHurtEachOther) {
  Begin({.playerDragons = Formation({25}), .enemyDragons = Formation({-1, -1, 39})});
  Run(3);
  for (const auto& dragon : {Team()[0], Enemies()[0]}) EXPECT_LT(dragon->nowHp, dragon->nowMaxHp);
}

TEST_F(ArenaScene, AnEnemysBeamPointsAtThePlayer) {
  for (const int64_t id : {25, 39}) {
    Begin({.playerDragons = Formation({id}), .enemyDragons = Formation({id})});
    Run(3);
    EXPECT_LT(Team()[0]->nowHp, Team()[0]->nowMaxHp * 9 / 10) << id;
  }
}

}  // namespace
}  // namespace VelGame
