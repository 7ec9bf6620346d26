// Things that sit on one element of the interface and keep it up to date, or let it open something.
#pragma once
#include "client/ui/dialog_common.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// Red in the last two hours; from two days on it shows only the days.
void ShowTimeLeft(engine::Text& text, int64_t seconds, const std::string& title = "");

// Counts down to a time in that way on the text beside it. The owner sets deathTime and switches it on and
// off.
class UITextCDTimeController : public engine::Component {
  COMPONENT(UITextCDTimeController)
 public:
  enum class TimeZone : int { UTC, Local };
  TimeZone timeZone = TimeZone::UTC;  // the clock that deathTime was made with, see TimeSystem
  int64_t deathTime = 0;              // in seconds
  std::string strTitle;               // text key of what stands before the time
  engine::Event<> endCallBack;        // once, when the time is over

 protected:
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  engine::Ref<engine::Text> textTime_;
  bool isEnd_ = false;
};

// The player's head: a dragon with its star, in the frame of its quality.
class PlayerHeadIcon : public engine::Component {
  COMPONENT(PlayerHeadIcon)
 public:
  engine::Ref<engine::Image> CurIcon, CurStar, CurColor;
  int32_t CurDragonID = -1;

  void InitHeadIcon(int32_t dragon_id, int32_t dragon_star);
};

// How long the server takes to answer. Hidden until something shows it.
class PingTextController : public engine::Component {
  COMPONENT(PingTextController)
 public:
  engine::Ref<engine::Text> textPing;

 protected:
  void OnStarted() override { object().Hide(); }
  void OnFrame() override;
};

class UIImageFlagController : public engine::Component {
  COMPONENT(UIImageFlagController)
 public:
  std::string strCountry;
  void InitFlag(const std::string& country);
};

// Beside a button: a press loads that scene.
class BtnLoadScene : public engine::Component {
  COMPONENT(BtnLoadScene)
 public:
  std::string sceneName;

 protected:
  void OnStarted() override;

 private:
  void LoadScene();
};

// Beside a button: a press opens that dialog.
class BtnOpenDlg : public engine::Component {
  COMPONENT(BtnOpenDlg)
 public:
  engine::Ref<DialogCommon> dlgCommon;

 protected:
  void OnStarted() override;

 private:
  void OpenDlg() { dlgCommon->Open(); }
};

}  // namespace VelGame
