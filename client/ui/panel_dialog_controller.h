// The dialogs of a scene.
#pragma once
#include "client/ui/dialog_common.h"
#include "engine/objects/routine.h"

namespace VelGame {

// What dialogs give way to in a scene that has a board.
struct SceneActivity {
  virtual ~SceneActivity() = default;
  virtual bool IsBoardBusy() = 0;  // a dragon flies in or is being drawn
  virtual bool IsGuideActive() = 0;
};

// Holds the scene's dialogs, which lie below it, and opens them by name. Also answers the back key: it closes
// the foremost dialog or asks whether to quit.
class PanelDialogController : public engine::Component {
  COMPONENT(PanelDialogController)
 public:
  static inline engine::Ref<SceneActivity> activity;  // the play scene enters itself

  engine::Ref<DialogCommon> OpenDlg(std::string_view name);  // an unknown name: none, and an error in the log
  engine::Ref<DialogCommon> GetDlg(std::string_view name) const;
  template <class T>
  engine::Ref<T> GetDlg(std::string_view name) const {
    return GetDlgMono<T>(name);
  }
  template <class T>
  engine::Ref<T> GetDlgMono(std::string_view name) const {  // also of a dialog that was never open
    const auto dialog = GetDlg(name);
    return dialog ? dialog->object().template Find<T>() : nullptr;
  }

  std::vector<engine::Ref<DialogCommon>> GetOpenDlgArr(
      const std::vector<std::string_view>& excludeDlgName = {}) const;
  engine::Ref<engine::Object> GetOpenDlg() const;  // the first of them

  // Opens it once the board is idle and then the delay has passed.
  void ToOpenDlg(std::string_view name, float delayTime);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  engine::Routine IE_OpenDlg(std::string name, float delayTime);
  static bool IsBoardIdle();
  void OnBackKey();

  std::map<std::string, engine::Ref<DialogCommon>, std::less<>> dicDlg_;
  bool isQuitGame_ = false;
};

}  // namespace VelGame
