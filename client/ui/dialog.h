// The kit for dialogs: their base class, and how one opens another. docs/adding.md shows a whole one.
#pragma once
#include "client/ui/dialog_common.h"
#include "client/ui/widgets.h"

namespace VelGame {

// Base of a dialog's own class, which sits beside a DialogCommon and names the object of both:
//   static constexpr std::string_view DlgName = "DlgShop";
// OnCreated() wires its buttons, once. OnEnabled() is each opening: it listens, draws and asks the server.
class Dialog : public engine::Component {
  COMPONENT(Dialog)
 public:
  // The one way to close it. object().Hide() makes no sound and tells nobody: who means that says why.
  void Close() { Common().Close(); }
  bool IsOpen() const { return object().IsActive(); }
  DialogCommon& Common() const { return *object().Find<DialogCommon>(); }

 protected:
  // For a banner: it fades in, stays and fades out as the DTFade beside it says, and is gone without a sound.
  void ShowForAWhile();
  void ShowForAWhile(float seconds);  // stays so long
};

// The object of the live scene's dialog of that name. None, and an error in the log, when it has none.
engine::Ref<engine::Object> DialogObject(std::string_view name);
engine::Ref<DialogCommon> FindDlg(std::string_view name);  // none without an error
bool IsDlgOpen(std::string_view name);                     // false also when the scene has none

// The live scene's dialog of that class, open or not. None, and an error in the log, when it has none.
template <class T>
engine::Ref<T> GetDlg() {
  const auto object = DialogObject(T::DlgName);
  const auto dialog = object ? object->template Find<T>() : nullptr;
  if (object && !dialog) engine::Log::Error(object->Path() + " lacks the component of its name");
  return dialog;
}
// The same without the error, for a reply that may come when its scene has been left.
template <class T>
engine::Ref<T> FindDlg() {
  return FindDlg(T::DlgName) ? GetDlg<T>() : nullptr;
}
// Its OnEnabled() has run when this returns. What that needs is handed over before, through GetDlg<T>().
//   if (const auto award = OpenDlg<DlgAwardInfo>()) award->InitData(results);
template <class T>
engine::Ref<T> OpenDlg() {
  const auto dialog = GetDlg<T>();
  if (dialog) dialog->object().template Find<DialogCommon>()->Open();
  return dialog;
}
template <class T>
bool IsDlgOpen() {
  return IsDlgOpen(T::DlgName);
}

// Holds the wait screen open while it lives: a local of a routine that does several things in a row, however
// that ends. A single request needs none, the network covers the screen for it.
class WaitScreen {
 public:
  WaitScreen();
  ~WaitScreen();
  WaitScreen(const WaitScreen&) = delete;

 private:
  engine::Ref<DialogCommon> held_;
};

}  // namespace VelGame
