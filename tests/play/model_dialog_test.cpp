// The model dialog of docs/adding.md, and what the kit promises it.
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"
#include "client/ui/dialog.h"
#include "client/ui/panel_dialog_controller.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "tests/support/player.h"

namespace VelGame {

// One line of the list. Its references are filled through the FIELDS line below and the "GoalRow"
// entry of the layout, so a renamed field must change in all three places.
class GoalRow : public engine::Component {
  COMPONENT(GoalRow)
 public:
  engine::Ref<engine::Text> name;
  engine::Ref<engine::Object> reward, take;
};

// A list of goals with a claim button in each row. Enabling it starts the listing, a tap on a
// usable button starts a claim, and a claim ends in a new listing.
class DlgGoals : public Dialog {
  COMPONENT(DlgGoals)
 public:
  static constexpr std::string_view DlgName = "DlgGoals";
  // row is the inactive pattern from the layout and content the parent of the rows made from it;
  // done closes the dialog.
  engine::Ref<engine::Object> content, row, done;
  engine::Ref<engine::Text> gems;

 protected:
  void OnCreated() override { OnTap(done, this, &DlgGoals::Close); }
  void OnEnabled() override {
    // The event tells of changes, so ShowGems is also called directly for the amount that is there
    // at opening.
    Player().ListenWhileEnabled(this, &DlgGoals::ShowGems, {EEventType::UpdatePlayerRes});
    ShowGems();
    Start(IE_List());
  }

 private:
  void ShowGems() { gems->text = std::to_string(Player().GetRes(EPlayerResType::Gem)); }

  // Asks for the goals and makes one row for each record. An empty reply means that the request
  // failed; the dialog then closes, since it has nothing to list.
  engine::Routine IE_List() {
    const auto reply = co_await Request(Msg::PlayerAchievement());
    if (!reply) co_return Close();
    FillRows<GoalRow>(content, row, reply->records(), [this](GoalRow& line, auto& goal) {
      line.name->text = TableText("TEXT_ACHIEVEMENT_" + std::to_string(goal.id()));
      ShowItem(line.reward, goal.items());
      // Status 1 means that the reward can be claimed. With another status the button is there,
      // but a tap on it sends nothing.
      SetUsable(line.take, goal.status() == 1);
      // The handler takes a copy of the id, because goal is part of the reply, which is gone by
      // the time of a tap.
      OnTap(line.take, this, [this, id = goal.id()] { Start(IE_Claim(id)); });
    });
  }

  engine::Routine IE_Claim(int32_t id) {
    Msg::GetAchievementRewards claim;
    claim.set_id(id);
    // The items are granted in the request's callback and not after co_await: this routine ends
    // with its dialog, while the callback still runs when the reply comes later.
    co_await Request(claim, [](auto& reply) { ItemSystem::Instance().ExecItems(reply.itemexecret()); });
    // Lists again to get the new status of the goals. This also happens after a failed claim, as
    // the result above isn't looked at.
    co_await IE_List();
  }
};

FIELDS(GoalRow, name, reward, take)
FIELDS(DlgGoals, content, row, done, gems)

static constexpr auto layout = R"({
  "name": "DlgGoals", "template": "ui/dialog",
  "DlgGoals": { "content": "Panel/List/Content", "row": "Panel/Row", "done": "Panel/Done", "gems": "Panel/Gems" },
  "children": { "Panel": { "size": [960, 1400], "children": {
    "Title": { "children": { "Text": { "LangTextController": { "langKey": "TEXT_MENU_ACHIEVEMENTS" } } } },
    "Gems": { "template": "ui/text", "anchor": "top", "position": [0, -110] },
    "List": { "template": "ui/rows", "position": [0, 70], "size": [-80, -460] },
    "Done": {
      "template": "ui/button", "anchor": "bottom", "position": [0, 120],
      "children": { "Text": { "LangTextController": { "langKey": "TEXT_TOWER_BACK" } } }
    },
    "Row": {
      "template": "ui/row", "active": false, "GoalRow": { "name": "Name", "reward": "Reward", "take": "Button" },
      "children": {
        "Icon": { "active": false },
        "Reward": { "template": "ui/small_item_cell", "anchor": "left", "position": [88, 2] },
        "Button": { "children": { "Text": { "LangTextController": { "langKey": "TEXT_RECEIVE" } } } }
      }
    }
  } } }
})";

// Builds DlgGoals from the layout above and opens it against scripted replies, so the tests depend
// on no real list of achievements.
class Kit : public PlayTest {
 protected:
  // Three goals: one to claim, one not reached, one whose reward this game doesn't know.
  void SetUp() override {
    Enter("player { gem: 5 }");
    server.Answer<Msg::PlayerAchievement>([](auto&...) {
      Msg::PlayerAchievementResponse goals;
      // records_size() is read after adding, so the ids are 1, 2 and 3. Only item 2 sets the
      // status to 1, which makes the first goal the claimable one.
      for (const int item : {2, 1, 987654}) {
        auto& goal = *goals.add_records();
        goal.set_id(goals.records_size());
        goal.set_status(item == 2);
        goal.mutable_items()->set_id(item);
        goal.mutable_items()->set_num(30);
      }
      return goals;
    });
    server.Answer<Msg::GetAchievementRewards>([](auto&...) {
      Msg::GetAchievementRewardsResponse reply;
      auto& gems = *reply.add_itemexecret();
      gems.set_ret(Msg::Exec);
      gems.set_staticid(2);
      gems.set_num(30);
      // The new total beside the amount: 5 gems from Enter and 30 granted make 35.
      gems.add_retparam(35);
      return reply;
    });
    std::vector<std::string> errors;
    auto& dialogs = UISystem::Instance().panelDlg->object();
    goals = engine::BuildObjects(engine::Document("model", layout), dialogs, errors).Find<DlgGoals>();
    ASSERT_THAT(errors, testing::IsEmpty());
    goals->object().SetAsFirstSibling();  // behind the wait screen
    // Counted before opening, so that a listener left behind after closing shows up as a
    // difference.
    listeners = Player().ListenerCount();
    goals->Common().Open();
    Look("model_dialog");
  }
  engine::Ref<DlgGoals> goals;
  size_t listeners = 0;
};

// Follows one claim from the list to the gem display, then closes the dialog and compares the
// listeners.
TEST_F(Kit, ADialogListsClaimsAndStopsListeningWhenClosed) {
  EXPECT_EQ(Count("DlgGoals/List/Row"), 3u);
  // The third row is there without its reward, since item 987654 is unknown: one strange record
  // mustn't cost the list.
  EXPECT_EQ(Count("DlgGoals/List/Row/Reward"), 2u);
  // The second goal has status 0, so this tap must not send a claim.
  TapAt(Middle("DlgGoals/List/Row[1]/Button"));
  EXPECT_EQ(Sent<Msg::GetAchievementRewards>(), 0);
  Tap("DlgGoals/List/Row[0]/Button");
  EXPECT_EQ(Text("DlgGoals/Gems"), "35");
  Run(0.2f);
  Tap("DlgGoals/Done");
  EXPECT_EQ(Player().ListenerCount(), listeners);
}

// The reply is held back until the dialog is destroyed. The 30 gems must still reach the player,
// which works only because the grant is in the request's callback.
TEST_F(Kit, AGrantOutlivesItsDialog) {
  Stall<Msg::GetAchievementRewards>();
  Tap("DlgGoals/List/Row[0]/Button");
  engine::Destroy(goals->object());
  Run(0.2f);
  Resume();
  Run(0.2f);
  EXPECT_EQ(Player().GetRes(EPlayerResType::Gem), 35);
}

// Each ask must add exactly one entry, whether the request is answered, refused or cut off. A
// callback that is lost or runs twice changes the length of the list.
TEST_F(Kit, EveryRequestEndsOnce) {
  std::vector<bool> replies;
  const auto ask = [&] {
    Request(Msg::PlayerAchievement()).Then(Player(), [&](auto reply) { replies.push_back(bool(reply)); });
    Run(1);
  };
  ask();
  Refuse<Msg::PlayerAchievement>();
  ask();
  Cut<Msg::PlayerAchievement>();
  Request(Msg::PlayerAchievement());  // the next one is still in the queue when the line goes
  ask();
  EXPECT_THAT(replies, testing::ElementsAre(true, false, false));
}

}  // namespace VelGame
