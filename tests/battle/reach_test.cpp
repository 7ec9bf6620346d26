// Nobody stands where he can't be hit, or can't hit: all weapons, on the places of the real board.
#include "client/battle/scenes/movers.h"
#include "client/battle/scenes/track_system.h"
#include "client/board/scene/dragon_map_controller.h"
#include "tests/battle/field.h"

namespace VelGame {
namespace {

using engine::Vec2;

// Measures how much of a shooter's damage reaches its target across the places of the real board.
// The constructor reads those places off a board built for the purpose; Boss and Super put a pair
// on the field, and Share lets one fire at the other and returns the part that landed. Each test
// keeps a boss while dragons come and go, so a dragon has to be removed before the next is placed.
class Reach : public Field {
 protected:
  const std::shared_ptr<const Config::dragon_skill> supers = CfgMgr::GetTable<Config::dragon_skill>();
  std::vector<Vec2> formation, littlePlaces;

  Reach() {
    std::string owned;
    // Angle brackets enclose a message in protobuf text just as braces do, and leave the braces to
    // Format's placeholder.
    for (auto& super : supers->records())
      owned += engine::Format("dragonLvs < id:{0} lv:1 breakLv:30 > ", super.id());
    Login(owned);
    engine::Object& canvas =
        Build(R"({ "Canvas": {}, "children": { "Board": { "anchor": "stretch", "template": "board/ground",
                   "children": { "Slots": { "active": false } } } } })");
    Frames(1);
    for (auto& cell : canvas.FindBelow("Formation")->Children()) formation.push_back(cell->WorldPosition());
    for (auto& cell : canvas.FindBelow("Places")->Children()) littlePlaces.push_back(cell->WorldPosition());
    engine::Destroy(canvas);
  }

  // It has flown in and holds its fire.
  Overlay Boss(int32_t id) {
    Vec2 start;
    // StartTrack has to run first: it fills in start, where the boss is then created.
    const auto track = TrackSystem::Instance().StartTrack("Boss", 1, start);
    const Overlay boss =
        dragons->GetDragonUI(table->CreateNPCDragonEvent(id, "", 3, start.x, start.y, track));
    boss->isInitFire = false;
    while (!boss->DragonMap->object().Find<NPCMoveController>()->HasArrived()) Frames(1);
    Frames(30);
    return boss;
  }
  Overlay Super(int32_t id, int32_t breakLv, Vec2 at) {
    const Dragon dragon = table->CreateNewPlayerDragon(id, 0, 0, 0);
    // Set before CreateDragon, so that the dragon is built with this level.
    dragon->nowBreakLv = breakLv;
    return Place(dragons->CreateDragon(dragon).ui, at);
  }

  // The part of the shooter's damage per second that arrives, once his first shots are on their way.
  float Share(Overlay shooter, Overlay target, int seconds) {
    constexpr int64_t dps = 1000, hp = 1'000'000'000;
    MemDragonMap &from = *shooter->MemData, &to = *target->MemData;
    from.nowDPS = dps;
    from.criticalChance = -1;
    from.fakeDragonCamp = to.fakeDragonCamp = 0;
    to.armor = 0;
    to.nowHp = to.nowMaxHp = hp;
    Frames(1);
    shooter->SetFirePoint(true, true);
    Frames(45);
    // The first second and a half is warm-up: refilling here drops what has landed, while shots
    // still in the air count.
    to.nowHp = hp;
    Frames(seconds * 30);
    shooter->SetFirePoint(false, false);
    // Subtracted as integers, since floats near a billion lie 64 apart. Four seconds owe 4,000
    // points; if 2,600 land, the share is 0.65.
    return float(hp - to.nowHp) / float(dps * seconds);
  }
  void Remove(Overlay dragon) {
    table->RemoveMemDataEvent(dragon->MemData);
    Frames(1);
  }
};

TEST_F(Reach, EveryDragonHurtsABossFromEveryPlace) {
  const Overlay boss = Boss(1006);
  for (auto& super : supers->records())
    for (const int32_t breakLv : {30, 100, 300})  // the levels of its weapon
      for (const Vec2 place : formation) {
        const Overlay dragon = Super(super.id(), breakLv, place);
        EXPECT_GT(Share(dragon, boss, 4), 0.6f)
            << super.id() << ", break " << breakLv << ", at " << place.x << " " << place.y;
        Remove(dragon);
      }
}

TEST_F(Reach, EveryBossHurtsALastSurvivorInEveryPlace) {
  for (const int32_t id : {1006, 1017, 1018, 1019, 1020}) {
    const Overlay boss = Boss(id);
    for (const auto& places : {formation, littlePlaces})
      for (const Vec2 place : places) {
        const Overlay dragon = Player(supers->records(0).id(), place);
        // Eight seconds owe 8,000 points, so more than 2,000 must land.
        EXPECT_GT(Share(boss, dragon, 8), 0.25f) << id << " at " << place.x << " " << place.y;
        Remove(dragon);
      }
    Remove(boss);
  }
}

}  // namespace
}  // namespace VelGame
