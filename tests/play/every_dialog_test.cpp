// Opens, runs and closes every dialog of every scene, with a new and with a rich account. It finds them by
// itself. tools/look.sh runs it for its pictures.
#include "client/ui/dialog_common.h"
#include "client/ui/panel_dialog_controller.h"
#include "engine/objects/scene.h"
#include "tests/play/samples.h"
#include "tests/support/player.h"
#include "tests/support/settings.h"

namespace VelGame {
namespace {

using engine::Scenes;

// DIALOGS="DlgNote DlgShop" leaves all others out.
bool IsWanted(const std::string& dialog) {
  const std::string wanted = Setting("DIALOGS");
  return wanted.empty() || (" " + wanted + " ").find(" " + dialog + " ") != std::string::npos;
}

class EveryDialog : public PlayTest,
                    public testing::WithParamInterface<std::tuple<std::string, std::string>> {
 protected:
  const std::string file = std::get<0>(GetParam()), account = std::get<1>(GetParam());
  std::string scene;  // a variant bears the name of another
  std::vector<std::string> dialogs;

  EveryDialog() {
    if (account == "rich") BeRich();
    LaunchEmpty();
    const auto asleep = Scenes::BuildAsleep(file);
    scene = asleep->name;
    for (auto& panel : asleep->FindAllBelow<PanelDialogController>(true))
      for (auto& dialog : panel->object().FindAllBelow<DialogCommon>(true))
        if (IsWanted(dialog->Name())) dialogs.push_back(dialog->Name());
    if (scene != file)  // those that a variant has from its scene are tried there
      for (auto& dialog : Scenes::BuildAsleep(scene)->FindAllBelow<DialogCommon>(true))
        std::erase(dialogs, dialog->Name());
  }
  void OnLaunch() override { Scenes::Get().Redirect(scene, file); }

  void EnterScene() {
    Enter();
    if (scene == "GamePlayScene") return;
    if (const auto prepare = Samples::ofScenes.find(file); prepare != Samples::ofScenes.end())
      prepare->second();
    Scenes::Get().Load(scene);
    Reach(scene);
    Run(0.7f);
  }

  engine::Ref<DialogCommon> Open(const std::string& name) {
    if (Scenes::Get().ActiveName() != scene) EnterScene();  // the dialog before has led away
    const auto dialog = Scenes::Get().Find(scene)->FindBelow<PanelDialogController>(true)->OpenDlg(name);
    for (auto& fill : Samples::ofDialogs) fill(dialog->object());
    Frame();
    Settle();
    return dialog;
  }

  void ExpectNoRawText(engine::Ref<DialogCommon> dialog) {
    if (!Sees(dialog)) return;
    for (const char* raw : {"TEXT_", "{0}", "{1}"})
      EXPECT_THAT(Text(dialog), testing::Not(testing::HasSubstr(raw)));
  }

  void Close(engine::Ref<DialogCommon> dialog) {
    const bool hearsBackKey = dialog && dialog->isUserCanClose;
    for (int tries = 0; hearsBackKey && Sees(dialog) && tries < 5; ++tries) {
      Back();
      if (Sees(dialog)) Run(0.5f);
    }
    if (!hearsBackKey && Sees(dialog)) dialog->Close();
    EXPECT_FALSE(Sees(dialog)) << "it doesn't close";
    Frame();
    for (auto& other : world->Root().FindAllBelow<DialogCommon>()) other->object().Hide();  // that it opened
  }
};

TEST_P(EveryDialog, OpensRunsAndCloses) {
  if (!dialogs.empty()) EnterScene();
  for (auto& name : dialogs) {
    SCOPED_TRACE(name);
    const auto dialog = Open(name);
    Look(name + "." + account + "." + file);
    ExpectNoRawText(dialog);
    Run(0.6f);  // whatever it does each second
    Close(dialog);
    Close(Open(name));  // the second time, its parts are there already
    ReportErrors();
  }
}

INSTANTIATE_TEST_SUITE_P(, EveryDialog,
                         testing::Combine(testing::ValuesIn(Scenes::Names()), testing::Values("new", "rich")),
                         [](auto& test) { return std::get<0>(test.param) + "_" + std::get<1>(test.param); });

}  // namespace
}  // namespace VelGame
