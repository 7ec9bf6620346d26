// Dialogs, alerts, the wait screen and the side notices, made from the templates that all scenes share.
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/net/client_system.h"
#include "client/ui/dlg_locked_screen.h"
#include "client/ui/dlg_note.h"
#include "client/ui/dlg_prompt.h"
#include "client/ui/panel_alert_controller.h"
#include "client/ui/panel_dialog_controller.h"
#include "client/ui/touch_controller.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"
#include "engine/system/clock.h"
#include "tests/support/stage.h"

using namespace VelGame;

namespace {

// Drives the shared interface from outside: a small stage is built from JSON, the canvas with the
// quit question is added to it, and keys, taps and network events are fed in while frames are
// ticked by hand. Open boils the state down to a string of the open dialogs, and Back presses the
// key and returns that string, so a test can compare whole states. The systems reached through
// Instance() and the static touch flag are shared between tests, so what a test changes in the
// clock or in touch it puts back.
class Dialogs : public testing::Test {
 protected:
  Stage stage{R"({
    "Control": { "position": [-480, 0], "size": [100, 100], "TouchController": {}, "Image": {}, "ShowDlgDetailsController": { "strTitle": "TEXT_ITEM_1", "strInfo": "TEXT_ITEM_INFO_1" } },
    "Popups": { "template": "ui/popups", "position": [24, -1080] },
    "Dialogs": { "anchor": "stretch", "PanelDialogController": {}, "children": {
      "DlgStrict": { "template": "ui/dialog", "DialogCommon": { "isUserCanClose": false } },
      "DlgMailList": { "template": "ui/dialog" },
      "DlgAchievementList": { "template": "ui/dialog" }, "DlgTeamInfo": { "template": "ui/dialog" }, "DlgIAPShopNew": { "template": "ui/dialog" },
      "DlgCounted": { "template": "ui/dialog", "DialogCommon": { "isCount": true } },
      "DlgNote": { "template": "ui/dlg_note" },
      "DlgLockedScreen": { "template": "ui/dlg_locked_screen" } } },
    "Tooltip": { "template": "ui/tooltip" },
    "Alerts": { "template": "ui/alerts" } })"};
  PanelDialogController& dialogs = stage.Get<PanelDialogController>("Dialogs");
  engine::Ref<engine::Object> quit;

  void SetUp() override {
    engine::Create("ui/all_scene_canvas", stage.world.Root().AddChild("scene"));
    quit = AllSceneCanvasController::Instance->dlgColseGame;
    stage.Tick();
  }
  // Each name is followed by a space, as in "DlgStrict DlgMailList ". The quit question is asked
  // separately, since it comes from the shared canvas and not from this panel.
  std::string Open() {
    std::string names;
    for (auto& dialog : dialogs.GetOpenDlgArr()) names += dialog->Name() + " ";
    return names + (quit->IsActive() ? "quit " : "");
  }
  std::string Back() {
    engine::Pointer::Get().PressKey(engine::Key::back);
    engine::Pointer::Get().ReleaseKey(engine::Key::back);
    stage.Tick();
    return Open();
  }
};

}  // namespace

TEST_F(Dialogs, TheBackKeyClosesTheForemostOneAndThenAsksToQuit) {
  // Foremost goes by the place among the children of Dialogs, not by the time of opening:
  // DlgStrict is opened after DlgMailList but stands before it in the JSON, so DlgMailList closes
  // first.
  dialogs.OpenDlg("DlgMailList");
  dialogs.OpenDlg("DlgStrict");
  dialogs.OpenDlg("DlgNote");
  ExpectError("Not Find Dialog name:DlgOfAnotherScene");
  dialogs.OpenDlg("DlgOfAnotherScene");
  stage.Tick();
  EXPECT_EQ(Back(), "DlgStrict DlgMailList ");
  EXPECT_EQ(Back(), "DlgStrict ");
  EXPECT_EQ(Back(), "") << "its close button was pressed";
  EXPECT_EQ(Back(), "quit ");
  dialogs.OpenDlg("DlgMailList");  // behind it
  EXPECT_EQ(Back(), "DlgMailList ");
  EXPECT_EQ(Back(), "");
}

TEST_F(Dialogs, CloseByATapBesideThemOrAfterAsManyClosesAsOpens) {
  dialogs.OpenDlg("DlgMailList");
  stage.Tick(20);  // it has popped up
  stage.Tap("Dialogs/DlgMailList/Panel");
  EXPECT_EQ(Open(), "DlgMailList ");
  stage.Tap(engine::Vec2(20, 20));
  EXPECT_EQ(Open(), "");

  // The count runs 1, 2, 1, 0. The surplus Close must leave it at 0: from -1 the next Open would
  // only bring it back to 0, and the dialog would stay shut.
  const auto counted = dialogs.OpenDlg("DlgCounted");
  counted->Open();
  counted->Close();
  EXPECT_EQ(Open(), "DlgCounted ");
  counted->Close();
  counted->Close();  // one too many
  counted->Open();
  EXPECT_EQ(Open(), "DlgCounted ");
  counted->Close();
  EXPECT_EQ(Open(), "");
}

TEST_F(Dialogs, KeepTheTwoNewestAlerts) {
  auto& ui = UISystem::Instance();
  auto& panel = stage.At("Alerts");
  for (auto* text : {"zero", "one", "three", "three"}) ui.ShowAlterText(text);
  stage.Tick();
  ASSERT_EQ(panel.ChildCount(), 2u);
  for (size_t i : {0u, 1u})
    EXPECT_EQ(*panel.Child(i)->Find<UIAltertItemController>()->textInfo->text, "three");
  EXPECT_GT(panel.Child(0)->Position().y, panel.Child(1)->Position().y) << "the newest below";
  stage.Tick(100);
  EXPECT_EQ(panel.ChildCount(), 1u) << "the older one goes after two seconds, the newest after three";
  stage.Tick(30);
  EXPECT_EQ(panel.ChildCount(), 0u);
}

TEST_F(Dialogs, WaitUntilTheLastReplyHasCome) {
  auto& net = *ClientSystem::Instance().memData;
  auto& wait = stage.At("Dialogs/DlgLockedScreen");
  auto& spinner = stage.At("Dialogs/DlgLockedScreen/Spinner");
  const std::string body;
  // Each request adds to the wait and each reply takes one off, so after two requests and one
  // reply the screen stays. The spinner inside has a delay of its own.
  net.SendEvent(EEventType::NetRequest, Msg::TheVersionCheck);
  net.SendEvent(EEventType::NetRequest, Msg::TheTestRequest);
  net.SendEvent(EEventType::NetResponse, Msg::TheVersionCheckResponse, body);
  stage.Tick(50);
  EXPECT_TRUE(wait.IsActive());
  EXPECT_FALSE(spinner.IsActive());
  stage.Tick(20);
  EXPECT_TRUE(spinner.IsActive()) << "after two seconds";
  net.SendEvent(EEventType::NetResponse, Msg::TheTestRequestResponse, body);
  EXPECT_FALSE(wait.IsActive());

  UISystem::Instance().dlgLocked->OpenCount();
  UISystem::Instance().dlgLocked->OpenCount();
  stage.Tick();
  EXPECT_FALSE(spinner.IsActive());
  net.SendEvent(EEventType::NetMsgFail, std::make_shared<Msg::OprateFailed>());
  EXPECT_FALSE(wait.IsActive()) << "a refusal ends all waiting";
}

TEST_F(Dialogs, ShowTheServersNoteAndCountDown) {
  engine::Clock::Replace([] { return 1000.; });
  const auto& time = stage.Get<DlgNote>("Dialogs/DlgNote").textTime->text;
  // With the clock held at 1000, an end of 1090 leaves 90 seconds, 00:01:30. 26 hours show as
  // 02:00:00, as whole days are dropped. An end in the past shows zero, and so must INT64_MIN,
  // from which 1000 can't be subtracted without overflow.
  struct {
    int64_t end;
    const char* shown;
  } cases[] = {{1090, "00:01:30"},
               {1000 + 26 * 3600, "02:00:00"},
               {999, "00:00:00"},
               {0, "00:00:00"},
               {INT64_MIN, "00:00:00"}};
  for (auto& one : cases) {
    UISystem::Instance().OpenDlgNote(one.end, "We close.");
    stage.Tick();
    EXPECT_EQ(*time, one.shown);
  }
  engine::Clock::Replace(nullptr);
}

TEST_F(Dialogs, ExplainAControlWhileItIsHeld) {
  auto& bubble = stage.At("Tooltip/Bubble");
  EXPECT_FALSE(bubble.IsActive());
  engine::Pointer::Get().Press(stage.Middle(stage.At("Control")));
  stage.Tick();
  ASSERT_TRUE(bubble.IsActive());
  EXPECT_EQ(*stage.Get<engine::Text>("Tooltip/Bubble/Title").text, TableText("TEXT_ITEM_1"));
  EXPECT_GE(bubble.rect()->WorldCorners()[0].x, 0) << "all of it is on the screen";
  engine::Pointer::Get().Release(stage.Middle(stage.At("Control")));
  stage.Tick();
  EXPECT_FALSE(bubble.IsActive());

  stage.Press(stage.At("Control"));
  // With touch off the control doesn't hear the release, and the bubble has to close without it.
  // The flag is static, so it is set back at once, before the check.
  TouchController::isCanTouch = false;
  stage.Release();
  TouchController::isCanTouch = true;
  EXPECT_FALSE(bubble.IsActive()) << "its control was kept from hearing the release";

  stage.Press(stage.At("Control"));
  ASSERT_TRUE(bubble.IsActive());
  stage.At("Control").Hide();
  stage.Tick();
  EXPECT_FALSE(bubble.IsActive()) << "its control went while it was held";
}

TEST_F(Dialogs, LetSideNoticesWaitForAFreeSlot) {
  using Kind = UIPopupItem::UIPopupEnum;
  auto& area = stage.Get<UIPopupWindows>("Popups");
  // Writes slot:kind for each notice on the screen, so 1:3 is kind 3 in slot 1. A notice that
  // still waits for a slot isn't in it.
  const auto shown = [&] {
    std::string titles;
    for (auto& item : stage.At("Popups").FindAllBelow<UIPopupItem>())
      titles += std::to_string(item->idx) + ":" + std::to_string(int(item->uiPopupEnum)) + " ";
    return titles;
  };
  DataSystem::Instance().memPlayer->unlockTypes = {};
  area.AddPopupWindows(Kind::UpgradeDragon, 1);
  EXPECT_EQ(shown(), "") << "its function is locked";
  DataSystem::Instance().memPlayer->unlockTypes = {Msg::EUFDragon, Msg::EUFIAP, Msg::EUFAchievement,
                                                   Msg::EUFDailyQeust};
  for (auto kind :
       {Kind::Achievement, Kind::Email, Kind::UpgradeDragon, Kind::IAPShopAward, Kind::MergeScroll})
    area.AddPopupWindowsOnlyOne(kind);
  // Email is shown already, so this raises its count to 3 instead of adding a notice. The four
  // slots are full and kind 6, MergeScroll, waits, which HasPopup counts as well.
  area.AddPopupWindows(Kind::Email, 3);
  EXPECT_EQ(shown(), "0:0 1:1 2:3 3:5 ");
  EXPECT_TRUE(area.HasPopup(Kind::MergeScroll));

  stage.Tick(20);  // they have slid in
  const auto mail = stage.At("Popups").Child(1);
  EXPECT_EQ(mail->Find<UIPopupItem>()->messageCount, 3);
  for (int i = 0; i < 2; ++i)  // the second tap meets the panel, and changes nothing
    stage.Tap(engine::Vec2(mail->WorldPosition()) + engine::Vec2(100, 0));
  EXPECT_EQ(Open(), "DlgMailList ");
  dialogs.GetDlg("DlgMailList")->Close();
  // Closing the gap takes time: once the tapped mail in slot 1 has gone, the two after it move up
  // and the waiting kind 6 gets slot 3.
  stage.Tick(40);
  EXPECT_EQ(shown(), "0:0 1:3 2:5 3:6 ");

  area.AddPopupWindows(Kind::Email, 1);
  area.RemvePopupWindows(Kind::MergeScroll);
  area.RemvePopupWindows(Kind::IAPShopAward);
  // The mail had to wait because all four slots were taken; removing kinds 6 and 5 frees two. This
  // second call must join the waiting one, so just a single 2:1 shows up.
  area.AddPopupWindows(Kind::Email, 2);  // it still waits, and there is room by now
  stage.Tick(40);
  EXPECT_EQ(shown(), "0:0 1:3 2:1 ");
}
