// Cards and rows, on a board that shows nothing else.
#include "client/data/data_system.h"
#include "client/data/dragon_figures.h"
#include "client/team/aura_items.h"
#include "client/team/dragon_card_big.h"
#include "client/team/dragon_card_small.h"
#include "client/team/level_up_items.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/system/files.h"
#include "tests/support/player.h"

namespace VelGame {

// Builds single cards and rows from their templates under the canvas's "Top" and drives them as a
// list or a finger would. Put makes the object and hands back the component, which a test fills
// through InitData, InitView or InitID before it reads the fields. The tests that hold a button
// also compare what the client shows with the messages it sent, since the many steps of one press
// are to reach the server as one report.
class Cards : public PlayTest {
 protected:
  // T must be a component that the template bears: the result of Find is dereferenced without a
  // check.
  template <class T>
  T& Put(const char* pattern, Vec2 place = Vec2(0)) {
    const auto made = engine::Create(pattern, *UISystem::Instance().UICanvas->Child("Top"));
    made->rect()->SetAnchored(place);
    return *made->Find<T>();
  }
};

TEST_F(Cards, ShowStarsQualityAndCopies) {
  BeRich();
  Enter();
  auto& small = Put<UIDragonCardSmall>("team/card_small", {-400, 600});
  small.InitData(21, 7);
  small.ShowDragon();
  EXPECT_EQ(small.panelStar->ChildCount(), 2);
  EXPECT_FALSE(*small.imageQualityBg->shines);
  // The same card is filled again, so the old stars must go: 4 and not 2 + 4 = 6.
  small.InitData(25);
  EXPECT_EQ(small.panelStar->ChildCount(), 4);
  EXPECT_TRUE(*small.imageQualityBg->shines);

  auto& locked = Put<UIDragonCardSmall>("team/card_small", {-200, 600});
  locked.InitData(25);
  locked.Lock();
  EXPECT_FALSE(locked.HasDragonData());

  auto& big = Put<UIDragonCardBig>("team/card_big", {-320, 200});
  big.InitData(25);
  big.InitData(21);  // used again, as a list does
  EXPECT_EQ(big.dragonPower, DragonFigures::Of(21).power);
  EXPECT_TRUE(big.imageLine[1]->ActiveSelf());
  Put<UIDragonCardBig>("team/card_big", {0, 200}).InitData(44);
  Put<UIDragonCardBigMainCard>("team/card_main", {320, 200}).InitData(55);

  auto& aura = Put<UIAuraListItem>("team/aura_row", {0, -150});
  aura.InitView(2, 1050, 99, "Three of a kind");
  EXPECT_EQ(Text(aura.object()), "Three of a kind|Attack: +10%|Health: +0%");
  Look("cards");

  // Taken before the refusal, because a card that is given this dragon destroys itself and big
  // must not be touched afterwards. The handle reads as false once the object is gone.
  const engine::Ref<engine::Object> refused = big.object();
  big.InitData(3);
  Frame();
  EXPECT_FALSE(refused);
}

TEST_F(Cards, ABigCardThatIsHeldBuysLevelsAndReportsThemOnce) {
  BeRich();
  Enter();
  // It buys only levels that cost gold alone, and the game has none.
  auto prices = *CfgMgr::GetTable<Config::dragon_lv_exp>();
  for (auto& level : *prices.mutable_records()) level.set_herolv(0);
  CfgMgr::SaveTable("dragon_lv_exp", prices.SerializeAsString());
  auto& card = Put<UIDragonCardBig>("team/card_big");
  card.InitData(25);
  card.imageUpgrade->object().Show();
  Frame();
  const auto power = card.dragonPower;

  Press(card.imageUpgrade);
  Run(0.65f);
  EXPECT_GT(card.dragonPower, power);
  EXPECT_TRUE(Sees(card.imageLevelUpLine));
  // Nothing goes out while the finger is down; the release then reports all steps in one message.
  EXPECT_EQ(Sent<Msg::LevelUpDragon>(), 0);
  Release();
  EXPECT_EQ(DataSystem::Instance().GetDragonNowLv(25), 29);
  EXPECT_EQ(Sent<Msg::LevelUpDragon>(), 1);
  EXPECT_EQ(Account().player().gold(), Player().GetRes(EPlayerResType::Gold));

  std::filesystem::remove_all(engine::Files::DataFolder());  // a table outlasts the world
  // Only after the folder is gone, or the reload would find the table with the changed prices
  // again.
  CfgMgr::ReloadTable("dragon_lv_exp");
}

TEST_F(Cards, ARowOfALittleDragonReportsOnlyWhatWasBought) {
  BeRich();
  Enter();
  auto& row = Put<UIDlgTeamInfoItem1>("team/little_row");
  row.InitData(3);
  Frame();
  Hold(row.btnUpgrade, 0.65f);
  EXPECT_EQ(DataSystem::Instance().GetDragonNowLv(3), 5);
  EXPECT_EQ(Sent<Msg::LevelUpDragon>(), 1);

  Press(row.btnUpgrade);
  row.object().Hide();  // before the first step
  Release();
  EXPECT_EQ(Sent<Msg::LevelUpDragon>(), 1) << "a press that has bought nothing";

  auto& figures = Put<PanelTeamListItemController>("team/figures_row", {0, -400});
  figures.InitID(21, 25);
  Frame();
  Tap(figures.btnLeveUp);
  EXPECT_EQ(Text(figures.textBaseList[1]), "1/3");
  Look("rows");
  ExpectSameAfterLogin();
}

}  // namespace VelGame
