// The settings.
#pragma once
#include "client/ui/dialog.h"
#include "client/ui/dlg_prompt.h"

namespace VelGame {

// One language to choose. It only stores the choice: the title scene makes it the one in use.
class ToggleLang : public engine::Component {
  COMPONENT(ToggleLang)
 public:
  std::string langName;
  engine::Ref<engine::ToggleGroup> toggleGroup;
  engine::Ref<engine::Text> textName;

  void OnChangeLang(bool isOn);

 protected:
  void OnStarted() override;
};

// Keeps no setting itself: each is a preference, and takes effect at once through the service that owns it.
// Only a new language needs a new start.
class DlgSetup : public Dialog {
  COMPONENT(DlgSetup)
 public:
  static constexpr std::string_view DlgName = "DlgSetup";
  using Toggles = std::vector<engine::Ref<engine::Toggle>>;

  engine::Ref<engine::Object> imageDlg, imageDlgLang;  // the main panel, and that of the languages
  Toggles toggleMusic, toggleSound;                    // on, off
  Toggles toggleQuality, toggleDamageText;             // by their value
  engine::Ref<engine::Text> textPlayerID;

  engine::Ref<engine::Text> textLang;
  engine::Ref<TouchController> touchImageLang, touchImageRetrun;
  engine::Ref<engine::ToggleGroup> toggleGroupLang;
  engine::Ref<engine::Object> panelLang, toggleLang;  // parent and template
  engine::Ref<DlgPrompt> promptChangeLang;

  engine::Ref<engine::Object> panelLogin, panelLogout, panelReward;
  engine::Ref<TouchController> imageLogin, imageLogout;
  engine::Ref<engine::Text> textFBName;

  void InitData();
  void OnMusicChange(bool isOn);
  void OnSoundChange(bool isOn);
  void OnQualityChange(bool isOn);
  void OnDamageTextChange(int32_t idx);

  // --- the social account ---
  void InitFBAccount();
  void FaceBookInit(bool loginIn);
  void LoginByFacebook();
  void LoginOutByFacebook();
  void LoginInRequest(const std::string& userId);
  void LoginOutRequest();

 protected:
  void OnStarted() override;
  void OnEnabled() override { InitData(); }
  void OnDisabled() override;

 private:
  void ShowLanguages(bool on);
  void OpenLanguages();
  void LeaveLanguages();
  void RestartInNewLanguage();

  bool isChangeLang_ = false;
};

}  // namespace VelGame
