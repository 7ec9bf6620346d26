// What all dialogs have in common.
#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"

namespace VelGame {

// Opens and closes the dialog on whose root object it sits; the dialog's own class sits beside it, and the
// object bears that class's name. A dialog is open exactly while its object is active. Dialogs are never made
// at run time: they wait, inactive, below their scene's PanelDialogController.
class DialogCommon : public engine::Component {
  COMPONENT(DialogCommon)
 public:
  engine::Ref<engine::Button> btnClose;
  engine::Event<> dlgClose, dlgOpen;
  bool isUserCanClose = true;  // by a tap on the background, and by the back key
  bool isCount = false;        // closes only when as many closes as opens have come

  void Open();
  void Close();
  void ClearCount() { openCount_ = 0; }

 protected:
  void OnStarted() override;

 private:
  int openCount_ = 0;
};

// Lets its dialog pop up each time it is shown.
class DlgShowTween : public engine::Component {
  COMPONENT(DlgShowTween)
 public:
  engine::Ref<engine::Object> tragetObject;  // what pops up; its own object when none is named

  void PlayTween();
  void Stop() { seq_.Kill(); }

 protected:
  void OnEnabled() override { PlayTween(); }

 private:
  engine::Sequence seq_;
};

struct DialogExt {
  static engine::Ref<DialogCommon> DlgCommon(engine::Ref<engine::Object> object) {
    return object ? object->Find<DialogCommon>() : nullptr;
  }
  static std::string DialogName(engine::Ref<engine::Object> object) {
    const auto dialog = DlgCommon(object);
    return dialog ? dialog->Name() : "";
  }
};

}  // namespace VelGame
