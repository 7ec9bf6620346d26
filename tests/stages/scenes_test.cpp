// The scenes around the play scene, as a player goes through them.
#include "client/core/lang_system.h"
#include "client/stages/select_stage_scene.h"
#include "client/stages/stage_system.h"
#include "tests/startup/start.h"

class Ways : public Start {};

TEST_F(Ways, LeadOverTheMapsThatAreOpen) {
  AsKnownPlayer();
  server.Change([](auto& account) {
    auto& player = *account.mutable_player();
    player.set_stagechapterid(0);  // he has left his map
    player.clear_unlockfunctypes();
    player.mutable_mapmaxstagenum()->Clear();
    for (const int best : {90, 3, -1, -1, -1}) player.add_mapmaxstagenum(best);
  });
  StartProgram();
  ASSERT_TRUE(Reaches("SelectStageScene"));
  const auto& scene = *engine::Scenes::Get().FindFirst<SelectStageScene>();
  ASSERT_TRUE(RunUntil([&] { return scene.guideSelectMap->IsActive(); })) << "at the first visit";
  EXPECT_EQ(*scene.gressObj->mRecord->text, TableFormat("TEXT_BEST_RECORD", 91));
  EXPECT_TRUE(scene.fireObj->mBgOpen->IsActive());
  EXPECT_FALSE(scene.fireObj->mLockObj->IsActive());
  EXPECT_TRUE(scene.waterObj->mLockObj->IsActive());
  EXPECT_EQ(*scene.waterObj->unlockText->text, TableFormat("TEXT_UNLOCK_MAP_STAGE_NUM", 120));

  Tap("Canvas/Front/Maps/Water");
  RunUntil([] { return false; }, 50);
  EXPECT_EQ(engine::Scenes::Get().ActiveName(), "SelectStageScene") << "the server has refused";
  Tap("Canvas/Front/Maps/Fire");
  ASSERT_TRUE(Reaches("GamePlayScene"));
  EXPECT_EQ(StageSystem::Instance().memData->GetChapterID(), 2000);
  EXPECT_THAT(server.State().player().unlockfunctypes(), testing::Contains(Msg::EUFSelectedMap));
}
