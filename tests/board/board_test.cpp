#include "tests/board/play_scene.h"

using namespace VelGame;
using engine::Vec2;
using testing::ElementsAre;

using Board = PlaySceneTest;

TEST_F(Board, EqualDragonsMergeWhenDroppedCloserThanTheRadius) {
  Enter("stageLitDragons { id: 3 gridIndex: 0 } stageLitDragons { id: 3 gridIndex: 7 }");
  const auto list = scene->memData->playerLitDragonList;
  const float radius = 150;
  Drag(list[0], PlaceOf(list[1]) + Vec2(-radius - 1, 0));
  EXPECT_THAT(Little(), ElementsAre(3, 3));
  Run(0.5f);
  Drag(list[0], PlaceOf(list[1]) + Vec2(-radius + 1, 0));
  EXPECT_THAT(Little(), ElementsAre(4));
  const auto account = Account();
  ASSERT_EQ(1, account.extra().stagelitdragons_size());
  EXPECT_EQ(4, account.extra().stagelitdragons(0).id());
  EXPECT_EQ(7, account.extra().stagelitdragons(0).gridindex());
}
