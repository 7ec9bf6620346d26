// The scenes around the play scene, as a player goes through them.
#include "client/core/lang_system.h"
#include "client/stages/select_stage_scene.h"
#include "client/stages/stage_system.h"
#include "engine/objects/scene.h"
#include "tests/support/player.h"

using namespace VelGame;

class Ways : public PlayTest {};

TEST_F(Ways, LeadOverTheMapsThatAreOpen) {
  server.Change([](auto& account) {
    auto& player = *account.mutable_player();
    player.set_stagechapterid(0);  // he has left his map
    player.clear_unlockfunctypes();
    player.mutable_mapmaxstagenum()->Clear();
    for (const int best : {90, 3, -1, -1, -1}) player.add_mapmaxstagenum(best);
  });
  Launch();
  Reach("SelectStageScene");
  const auto& scene = *engine::Scenes::Get().FindFirst<SelectStageScene>();
  RunUntil([&] { return scene.guideSelectMap->IsActive(); });  // at the first visit
  EXPECT_EQ(*scene.gressObj->mRecord->text, TableFormat("TEXT_BEST_RECORD", 91));
  EXPECT_TRUE(scene.fireObj->mBgOpen->IsActive());
  EXPECT_FALSE(scene.fireObj->mLockObj->IsActive());
  EXPECT_TRUE(scene.waterObj->mLockObj->IsActive());
  EXPECT_EQ(*scene.waterObj->unlockText->text, TableFormat("TEXT_UNLOCK_MAP_STAGE_NUM", 120));

  Tap("Front/Maps/Water");
  Run(2);
  EXPECT_EQ(engine::Scenes::Get().ActiveName(), "SelectStageScene") << "the server has refused";
  Tap("Front/Maps/Fire");
  Reach("GamePlayScene");
  EXPECT_EQ(StageSystem::Instance().memData->GetChapterID(), 2000);
  EXPECT_THAT(server.State().player().unlockfunctypes(), testing::Contains(Msg::EUFSelectedMap));
}
