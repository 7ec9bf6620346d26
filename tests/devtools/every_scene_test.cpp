// Starts every scene that isn't the game's own, and presses the buttons that it brings.
#include "client/ui/touch_controller.h"
#include "engine/system/device.h"
#include "engine/ui/controls.h"
#include "tests/devtools/dev_scene.h"

namespace VelGame {
namespace {

using engine::Object, engine::Ref, engine::Scenes;

// Taken from the list of scenes, so a new one is tested without being entered here.
std::vector<std::string> DevelopersScenes() {
  auto names = Scenes::Names();
  for (const char* own : {"GameMainScene", "GameLoadingScene", "GamePlayScene", "GameBattleScene",
                          "GameArenaScene", "SelectStageScene", "StorySetScene"})
    std::erase(names, own);
  return names;
}

using Visit = std::function<void(Object& object, const std::string& path)>;
// Visits a parent before its children. The root's name is not part of the path, so the paths of a
// variant and of its scene can be compared.
void Walk(Object& parent, const Visit& visit, const std::string& path = "") {
  for (auto& child : parent.Children()) {
    visit(*child, path + "/" + child->name);
    Walk(*child, visit, path + "/" + child->name);
  }
}

class EveryScene : public DevScene, public testing::WithParamInterface<std::string> {
 protected:
  ~EveryScene() override { engine::Device::Get().exit = exit_; }

  // Those that the scene's file brings, not those that a variant has from its scene.
  void FindOwnParts() {
    Walk(*Scenes::BuildAsleep(GetParam()), [&](Object&, auto& path) { own_.insert(path); });
    if (scene != GetParam())
      Walk(*Scenes::BuildAsleep(scene), [&](Object&, auto& path) { own_.erase(path); });
  }

  Ref<Object> NextButton() {
    Ref<Object> next;
    if (const auto root = Scenes::Get().Find(scene))
      Walk(*root, [&](Object& object, const std::string& path) {
        // As parents come first, a whole branch made at run time becomes the scene's own in one
        // walk.
        if (own_.contains(path.substr(0, path.rfind('/')))) own_.insert(path);  // made while it runs
        const bool isButton = object.Find<engine::Control>() || object.Find<TouchController>();
        // The insert stands last, so a path counts as pressed only when it is chosen; a button
        // that can't be tapped yet gets its turn later.
        if (!next && isButton && own_.contains(path) && CanTap(object) && pressed_.insert(path).second)
          next = object;
      });
    return next;
  }

 private:
  std::set<std::string> own_, pressed_;
  // A button that quits would end the test process; the destructor puts the real exit back.
  std::function<void(int)> exit_ = std::exchange(engine::Device::Get().exit, [](int) {});
};

TEST_P(EveryScene, StartsAndAnswersItsButtons) {
  AllowError("an error, on purpose");
  StartIn(GetParam());
  FindOwnParts();
  const auto pressAll = [this] {
    // Searches afresh after each press, as a press may change the tree. It ends because no path is
    // given twice.
    while (const auto button = NextButton()) {
      SCOPED_TRACE(button->Path());
      Tap(button);
      Run(0.6f);
      if (Sees("GUILog")) Tap("GUILog");
      // An open dialog could cover the buttons that are still to come.
      for (auto& dialog : OpenDialogs()) At(dialog).Hide();
      ReportErrors();
    }
  };
  Look(GetParam());
  pressAll();
  Run(5);  // some come late
  pressAll();
  Look(GetParam() + ".pressed");
}

INSTANTIATE_TEST_SUITE_P(, EveryScene, testing::ValuesIn(DevelopersScenes()),
                         [](auto& test) { return test.param; });

}  // namespace
}  // namespace VelGame
