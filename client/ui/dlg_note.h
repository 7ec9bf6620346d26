// The server's note, and the bubble that explains a control while it is held.
#pragma once
#include "engine/ui/controls.h"

namespace VelGame {

// Shows a text from the server and counts down to a time.
class DlgNote : public engine::Component {
  COMPONENT(DlgNote)
 public:
  static constexpr std::string_view DlgName = "DlgNote";
  engine::Ref<engine::Text> textNote, textTime;
  int64_t noteTime = 0;  // Unix seconds; 0: the note has no time, and shows none

 protected:
  void OnLateFrame() override;
};

// A bubble with a title and a text beside a control. There is one; it never outlasts the hold.
class DlgDetails : public engine::Component {
  COMPONENT(DlgDetails)
 public:
  static inline engine::Ref<DlgDetails> instance;
  engine::Ref<engine::Image> BackSpr;  // the bubble's ground; its parent is the bubble
  engine::Ref<engine::Text> Title, Text;

  void ShowDetails(engine::Object& parent, const std::string& titleStr, const std::string& textStr);
  void OnClose();

 protected:
  void OnCreated() override;
  void OnLateFrame() override;

 private:
  void SetCatcher(bool on);
  engine::Ref<engine::Object> DlgContainer_, control_;
};

// Beside a TouchController: shows the bubble while the control is held.
class ShowDlgDetailsController : public engine::Component {
  COMPONENT(ShowDlgDetailsController)
 public:
  std::string strTitle, strInfo;  // text keys

 protected:
  void OnStarted() override;

 private:
  void OnHeld();
  void OnReleased();
};

}  // namespace VelGame
