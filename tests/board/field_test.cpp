// The enemies' part of the screen: how large it is, and that what else is shown keeps out of the way.
#include "client/battle/scenes/track_system.h"
#include "client/config/cfg_mgr.h"
#include "client/stages/stage_result_dialogs.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"
#include "tests/board/play_scene.h"
#include "tests/support/parse.h"

namespace VelGame {

// Measures what is on the screen as boxes in world coordinates and checks that they do not
// overlap.
class EnemyField : public PlaySceneTest {
 protected:
  struct Box {
    std::string name;
    Vec2 low, high;
    // The comparisons are strict, so boxes that share just an edge do not meet.
    bool Meets(const Box& other) const {
      return low.x < other.high.x && other.low.x < high.x && low.y < other.high.y && other.low.y < high.y;
    }
  };
  static Box BoxOf(engine::Object& object) {
    const auto corners = object.rect()->WorldCorners();
    const Vec2 one(corners[0]), opposite(corners[2]);
    return {object.Path(), glm::min(one, opposite), glm::max(one, opposite)};
  }
  Box FrontCell() const { return BoxOf(*scene->supDragonGrid->gridList[1]); }
  // Around all the places at which the waves come to rest.
  Box Places() const {
    constexpr Vec2 enemy{172, 162};
    // The box starts inside out, with low at the far corner and high at zero, so the first place
    // replaces both.
    Box all{"the enemies' places", screen, Vec2(0)};
    for (auto& wave : CfgMgr::GetTable<Config::stage_wave>()->records())
      for (auto& place : TrackSystem::Instance().getTrackEngine(wave.track_id())->Cfg().pointQueue) {
        // Places are fractions of the screen: 0.5 on a width of 1080 is 540, and with half of 172
        // to each side the enemy covers 454 to 626.
        all.low = glm::min(all.low, Vec2(place.x, place.y) * screen - enemy / 2.f);
        all.high = glm::max(all.high, Vec2(place.x, place.y) * screen + enemy / 2.f);
      }
    return all;
  }
};

TEST_F(EnemyField, IsLargeAndStaysClear) {
  BeRich();
  Enter(Stored({{3, 1}, {4, 2}, {6, 4}, {7, 7}, {8, 9}, {9, 1}, {10, 2}, {11, 3}}));
  Run(5);  // the offer has slid in
  EXPECT_GE(BoxOf(At("Levels/Record")).low.y - FrontCell().high.y, 0.3f * screen.y);

  At("Hud/Top").Child("Boss")->Show();
  for (const int kind : {0, 1, 2, 3})
    UISystem::Instance().uiPopupWindows->AddPopupWindows(UIPopupItem::UIPopupEnum(kind), 0);
  // Eight of the twelve slots are taken, so at least one of the five taps is refused and brings
  // the alert.
  for (int tap = 0; tap < 5; ++tap) Tap("Board/Egg");
  Run(0.5f);
  // The counts come first because a thing that is not shown would pass the loop below without any
  // check.
  EXPECT_EQ(Count("Alerts/alert_red"), 1u);
  EXPECT_EQ(Count("Popups/popup_notice"), 4u);
  for (const Thing things : {"Boss/Button", "Hud/Offer", "Popups/popup_notice", "Alerts/alert_red"})
    for (const auto& shown : things.Shown()) EXPECT_FALSE(BoxOf(*shown).Meets(Places())) << shown->Path();
}

TEST_F(EnemyField, HoldsAllTheNewsOfAWinSideBySide) {
  Enter();
  const auto loot = Parse<Msg::LootEntity>("items { id: 1 num: 740 } items { id: 13 num: 5 }");
  OpenDlg<DlgNewRecord>()->ShowNewRecord(15);
  OpenDlg<DlgPassStage>()->AddReward(loot, &loot);
  At("Canvas").Child("Top")->Child("NewQuest")->Show();
  Run(0.6f);
  std::vector<Box> boxes{FrontCell()};
  for (const Thing thing : {"Levels/Record", "DlgNewRecord", "DlgPassStage/Title", "DlgPassStage/Won",
                            "DlgPassStage/First", "NewQuest/Words"}) {
    const Box box = BoxOf(At(thing));
    // A box is compared with those before it and then joins them, so all pairs are covered, with
    // the front cell among them.
    for (auto& other : boxes) EXPECT_FALSE(box.Meets(other)) << box.name << " lies on " << other.name;
    boxes.push_back(box);
  }
}

}  // namespace VelGame
