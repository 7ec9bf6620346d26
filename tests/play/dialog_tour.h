// Leads the scripted player to every dialog of a scene file, each filled with its sample. The test of every
// dialog and the figures of the bench both go this way.
#pragma once
#include "client/ui/dialog_common.h"
#include "client/ui/panel_dialog_controller.h"
#include "engine/objects/scene.h"
#include "tests/play/samples.h"
#include "tests/support/player.h"

namespace VelGame {

class DialogTour : public PlayTest {
 public:
  using Scenes = engine::Scenes;

  explicit DialogTour(const std::string& sceneFile) : file(sceneFile) {
    LaunchEmpty();
    const auto asleep = Scenes::BuildAsleep(file);
    scene = asleep->name;
    for (auto& panel : asleep->FindAllBelow<PanelDialogController>(true))
      for (auto& dialog : panel->object().FindAllBelow<DialogCommon>(true)) dialogs.push_back(dialog->Name());
    if (scene != file)  // those that a variant has from its scene are tried there
      for (auto& dialog : Scenes::BuildAsleep(scene)->FindAllBelow<DialogCommon>(true))
        std::erase(dialogs, dialog->Name());
  }

  // In a new start of the program.
  void EnterScene() {
    Enter();
    if (scene == "GamePlayScene") return;
    if (const auto prepare = Samples::ofScenes.find(file); prepare != Samples::ofScenes.end())
      prepare->second();
    Scenes::Get().Load(scene);
    Reach(scene);
    Run(0.7f);
  }
  // No time passes, unless the dialog before has led away.
  engine::Ref<DialogCommon> Open(const std::string& name) {
    if (Scenes::Get().ActiveName() != scene) EnterScene();
    const auto dialog = Scenes::Get().Find(scene)->FindBelow<PanelDialogController>(true)->OpenDlg(name);
    for (auto& fill : Samples::ofDialogs) fill(dialog->object());
    return dialog;
  }
  void HideDialogs() {
    for (auto& open : world->Root().FindAllBelow<DialogCommon>()) open->object().Hide();
  }

  const std::string file;
  std::string scene;  // a variant bears the name of another
  std::vector<std::string> dialogs;

 private:
  void OnLaunch() override { Scenes::Get().Redirect(scene, file); }
};

}  // namespace VelGame
