// The small pieces of staging, each put together on the spot.
#include "client/board/scenery/scene_effects.h"

#include "engine/scene/model.h"
#include "tests/board/play_scene.h"

namespace VelGame {

// Each test hangs its pieces into the entered play scene and lets time pass with `Run` or `Frame`.
class Staging : public PlaySceneTest {
 protected:
  void SetUp() override { Enter(); }
  engine::Object& Add(const char* name) { return scene->object().AddChild(name); }
  engine::Model& AddModel() {
    auto& model = Add("model").Add<engine::Model>();
    // The tests play "aim" and "debut" on this mesh, so it must have both movements.
    model.SetMesh("super_22");
    return model;
  }
};

TEST_F(Staging, ACurtainFadesFromTheOtherEnd) {
  auto& group = Add("curtain").Add<engine::CanvasGroup>();
  auto& curtain = group.object().Add<PanelBlockSceneController>();
  // Each fade starts by setting the opposite end: 0 before showing, 1 before hiding. The returned
  // seconds are used for both directions, which must therefore take equally long.
  const float seconds = curtain.AnimShowBlockScene();
  EXPECT_EQ(0, *group.alpha);
  Run(seconds + 0.1f);
  EXPECT_EQ(1, *group.alpha);
  curtain.HideBlockScene();
  curtain.AnimHideBlockScene();
  EXPECT_EQ(1, *group.alpha);
  Run(seconds + 0.1f);
  EXPECT_EQ(0, *group.alpha);
}

TEST_F(Staging, EffectsTakeTurnsWhileWhatWouldDisturbIsAway) {
  auto& list = Add("list").Add<MergeSupDragonEffectController>();
  auto &first = Add("first"), &second = Add("second"), &bar = Add("bar");
  for (auto* effect : {&first, &second}) {
    effect->Hide();
    list.effectObject.emplace_back().ani = *effect;
    list.effectObject.back().time = 1;
  }
  list.disObjectList = {bar};
  list.PlayList();
  EXPECT_EQ(2, list.allTime);
  Run(0.5f);
  // The looks fall at 0.5, 1.5 and 2.5 seconds: in the middle of the first effect, in the middle
  // of the second, and after both, when the bar must be back.
  for (auto* shown : {&first, &second, &bar}) {
    for (auto* one : {&first, &second, &bar}) EXPECT_EQ(one == shown, one->IsActive()) << one->Path();
    Run(1);
  }
}

TEST_F(Staging, EachPlaceHoldsOneEffectOfItsOwn) {
  auto& places = Add("places").Add<ImageRandomDragonController>();
  places.effectRoot = places.object();
  places.randomEffect1 = Add("first");
  places.randomEffect2 = Add("second");
  places.CreateEffect1();
  places.CreateEffect2();
  // The second call replaces the effect of the first, so two children remain and not three.
  places.CreateEffect2();
  Frame();
  EXPECT_EQ(2u, places.object().ChildCount());
  places.ClearEffect1();
  Frame();
  EXPECT_EQ(1u, places.object().ChildCount());
  EXPECT_TRUE(places.object().Child("second"));
}

TEST_F(Staging, ADragonMakesItsDebutAndThenStandsOnItsCell) {
  auto& debut = Add("debut").Add<SupDragonEnterController>();
  const auto cells = scene->supDragonGrid->gridList;
  debut.uiPosTransform = cells[5];
  Run(0.2f);
  const auto dragon = scene->Dragon->dragonMapRoot->FindBelow<DragonMapController>();
  ASSERT_TRUE(dragon);
  EXPECT_EQ("debut", dragon->skinRanderer->State());
  // Tells whether the dragon already stood on the cell by placing it there and measuring how far
  // it moved. A failed check thus leaves it in another place.
  const auto standsOn = [&](size_t cell) {
    const auto place = dragon->object().WorldPosition();
    dragon->PlaceUnder(Vec2(cells[cell]->WorldPosition()));
    return glm::distance(place, dragon->object().WorldPosition()) < 0.01f;
  };
  // At about 5.7 seconds it is still at the cell given as its start; half a second later it has
  // moved to the first cell.
  Run(5.5f);
  EXPECT_TRUE(standsOn(5));
  Run(0.5f);
  EXPECT_TRUE(standsOn(0));
}

TEST_F(Staging, ModelsBeginAMovementOutOfStep) {
  auto &one = AddModel(), &other = AddModel();
  for (auto* model : {&one, &other}) model->object().Add<AnimatorRandomBeginFrame>().actName = "aim";
  Frame();
  EXPECT_EQ("aim", one.State());
  // Both began in the same frame, so only a start at different points of the movement can set
  // their times apart.
  EXPECT_NE(one.Current().now.time, other.Current().now.time);
}

TEST_F(Staging, AModelPlaysItsMovementWheneverItAppears) {
  auto& model = AddModel();
  model.object().Add<AnimtorPlayActionController>().stateName = "debut";
  for (int times = 0; times < 2; ++times) {
    model.object().Hide();
    // Another movement in between, so that the second round can't pass on what the first left
    // behind.
    model.Play("aim");
    model.object().Show();
    Frame();
    EXPECT_EQ("debut", model.State());
  }
}

}  // namespace VelGame
