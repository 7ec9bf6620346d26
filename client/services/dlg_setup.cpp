/*
 * Shows the settings and turns each change into a stored preference. InitData sets the toggles
 * from the preferences whenever the dialog is enabled, and the change handlers pass new values to
 * the sound, quality and battle services. A language is stored as soon as it is picked, but
 * OnDisabled takes the choice back unless RestartInNewLanguage has confirmed it. The social
 * account goes from FaceBookInit through sign-in or sign-out to a server request, after which
 * InitFBAccount redraws the panels from the player's data.
 */
#include "client/services/dlg_setup.h"

#include "client/battle/weapons/bullet_system.h"
#include "client/board/scene/game_play_scene.h"
#include "client/core/lang_system.h"
#include "client/core/quality_controller.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"
#include "client/ui/ui_system.h"
#include "engine/system/preferences.h"
#include "engine/ui/plain_text.h"
#include "platform/services.h"

namespace VelGame {

using engine::Preferences;

// Until a language has been stored, this is the system's.
static std::string ChosenLang() { return Preferences::GetText("Lang", LangSystem::GetSysLang()); }

// Reads langName and toggleGroup, so whoever adds the row must set both before it starts, as
// DlgSetup::OnStarted does.
void ToggleLang::OnStarted() {
  const auto toggle = object().Find<engine::Toggle>();
  toggle->changed.Add(this, &ToggleLang::OnChangeLang);
  toggle->group = toggleGroup;
  textName->text = TableText(langName);
}
// Of two that change, the one that goes on speaks last.
void ToggleLang::OnChangeLang(bool /*isOn*/) { Preferences::SetText("Lang", langName); }

// After the first InitData(), so that looking at the settings doesn't store them.
void DlgSetup::OnStarted() {
  // Only the first toggle of each pair is listened to. Its going off stands for the second one's
  // value.
  toggleMusic.at(0)->changed.Add(this, &DlgSetup::OnMusicChange);
  toggleSound.at(0)->changed.Add(this, &DlgSetup::OnSoundChange);
  toggleQuality.at(0)->changed.Add(this, &DlgSetup::OnQualityChange);
  for (auto& name : LangSystem::supportLangList) {
    auto& choice = *AddRow(panelLang, toggleLang).Find<ToggleLang>();
    choice.langName = name;
    choice.toggleGroup = toggleGroupLang;
  }
  OnTap(touchImageLang, this, &DlgSetup::OpenLanguages);
  OnTap(touchImageRetrun, this, &DlgSetup::LeaveLanguages);
  OnTap(promptChangeLang->touchOk, this, &DlgSetup::RestartInNewLanguage);
  OnTap(imageLogin, this, [this] { FaceBookInit(true); });
  OnTap(imageLogout, this, [this] { FaceBookInit(false); });
}
void DlgSetup::OnDisabled() {
  // Without a confirmed restart the stored language goes back to the one in use. Otherwise a
  // choice that was only tried out would still be there at the next start.
  if (!isChangeLang_) Preferences::SetText("Lang", LangSystem::Instance().nowLang);
}

void DlgSetup::InitData() {
  isChangeLang_ = false;
  ShowLanguages(false);
  promptChangeLang->Hide();
  // The comparison serves as the index: a stored volume of 1, or none stored, gives 0 and picks
  // "on", while anything below 1 gives 1 and picks "off".
  toggleMusic.at(Preferences::GetFloat("MusicVolume", 1) < 1)->SetOn(true);
  toggleSound.at(Preferences::GetFloat("SoundVolume", 1) < 1)->SetOn(true);
  // The player's own choice comes first, and the automatic one counts only while there is none. 0
  // picks the first toggle, any other value the second.
  toggleQuality.at(Preferences::GetInt("QualityIndex", Preferences::GetInt("AutoQualityIndex")) != 0)
      ->SetOn(true);
  // The last one stands for "none", as every value does that the battle doesn't know.
  toggleDamageText.at(std::min(size_t(Preferences::GetInt("DamageText", 1)), toggleDamageText.size() - 1))
      ->SetOn(true);
  textLang->text = TableText(ChosenLang());
  textPlayerID->text = TableFormat("TEXT_PLAYER_NAME", Player().playerID);
  InitFBAccount();
}

// --- what is heard and seen ---

void DlgSetup::OnMusicChange(bool isOn) {
  const auto music = BGMController::instance;
  // Without the controller nothing is stored either, so the preference keeps its last value.
  if (!music) return;
  music->soundAudio->SetVolume(isOn ? 1 : 0);
  Preferences::SetFloat("MusicVolume", music->soundAudio->Volume());
}
void DlgSetup::OnSoundChange(bool isOn) {
  const auto effects = GamePlayScene::SoundEffect;
  if (!effects) return;
  effects->volume = isOn ? 1 : 0;
  Preferences::SetFloat("SoundVolume", effects->volume);
  if (!isOn) effects->ClearSound();
}
void DlgSetup::OnQualityChange(bool isOn) {
  if (GamePlayScene::Quality) GamePlayScene::Quality->SetQualityIndex(isOn ? 0 : 1);
}
void DlgSetup::OnDamageTextChange(int32_t idx) {
  // A call for a toggle that is now off is dropped, so only the newly chosen index is stored and
  // passed on to the battle. The index must be one of toggleDamageText, or at() throws.
  if (!toggleDamageText.at(size_t(idx))->IsOn()) return;
  engine::Log::Info("CHANGE:" + std::to_string(idx));
  Preferences::SetInt("DamageText", idx);
  BulletSystem::Instance().ChangeDamageInfoShow(idx);
}

// --- the language ---

void DlgSetup::ShowLanguages(bool on) {
  SetShown(imageDlgLang, on);
  SetShown(imageDlg, !on);
}
// Marks the language in use, which is also what LeaveLanguages compares the choice with.
void DlgSetup::OpenLanguages() {
  ShowLanguages(true);
  for (auto& choice : panelLang->FindAllBelow<ToggleLang>())
    if (choice->langName == LangSystem::Instance().nowLang)
      choice->object().Find<engine::Toggle>()->SetOn(true);
}
// If the choice is the language in use, this simply goes back to the main panel. Otherwise the
// prompt comes up with its texts in the chosen language, and the language panel stays until the
// player decides.
void DlgSetup::LeaveLanguages() {
  const std::string chosen = ChosenLang();
  if (chosen == LangSystem::Instance().nowLang) return ShowLanguages(false);
  SetShown(promptChangeLang, true);
  for (auto& text : promptChangeLang->object().FindAllBelow<LangTextController>()) text->InitText(chosen);
}
// The play scene answers the lost connection with the title scene.
void DlgSetup::RestartInNewLanguage() {
  // Must be set before the connection is dropped: once the dialog is disabled, OnDisabled would
  // overwrite the new language with the old one.
  isChangeLang_ = true;
  ClientSystem::Instance().Disconnect();
}

// --- the social account ---

static platform::Social& Social() { return *platform::OutsideServices::Get().social; }

// An empty account name means that no account is linked. The reward is offered only while none is
// linked and FBCount is still 0.
void DlgSetup::InitFBAccount() {
  const auto& player = Player();
  const bool linked = !player.FBAccountName.empty();
  SetShown(panelLogin, !linked);
  SetShown(panelLogout, linked);
  SetShown(panelReward, !linked && player.FBCount < 1);
  textFBName->text = engine::PlainLine(player.FBAccountName);
}

void DlgSetup::FaceBookInit(bool loginIn) {
  // Runs at once if the service has started, otherwise when Start calls back. By then the dialog
  // may be gone, hence the checks of self.
  const auto goOn = [self = engine::Ref<DlgSetup>(this), loginIn] {
    // Asked again because the callback carries no result: a start that failed shows only here.
    if (!Social().IsStarted()) {
      engine::Log::Error("Failed to Initialize the Facebook SDK");
      return UISystem::Instance().ShowAlertTableText("TEXT_SETUP_NO_SOCIAL");
    }
    Social().ReportActivation();
    if (self && loginIn) self->LoginByFacebook();
    if (self && !loginIn) self->LoginOutByFacebook();
  };
  if (Social().IsStarted()) return goOn();
  // Game time stands still while the service reports the game as hidden, and runs at normal speed
  // once it is shown again. This is set before Start so that it already holds during the start.
  Social().whenGameShown = [](bool shown) { engine::World::Get().clock.scale = shown ? 1 : 0; };
  Social().Start(goOn);
}

void DlgSetup::LoginByFacebook() {
  Social().SignIn({"public_profile", "email"}, [self = engine::Ref<DlgSetup>(this)](auto userId) {
    // No user ID means that the player broke off the sign-in, so nothing is sent to the server.
    if (!userId) return engine::Log::Info("User cancelled login");
    if (self) self->LoginInRequest(*userId);
  });
}
void DlgSetup::LoginInRequest(const std::string& userId) {
  Msg::Siginfb request;
  request.set_fbaccountname(userId);
  // Changes only the player's data and leaves the panels to the redraw that follows.
  const auto link = [](auto& reply) {
    ItemSystem::Instance().ExecItems(reply.itemexecret());
    Player().FBAccountName = reply.fbaccountname();
    Player().FBCount = reply.fbcount();
  };
  // The redraw ignores the reply and reads the player's data, so after a failed request the panels
  // show the unchanged state.
  Request(request, link).Then(this, [this](auto) { InitFBAccount(); });
}

void DlgSetup::LoginOutByFacebook() {
  Social().SignOut();
  LoginOutRequest();
}
void DlgSetup::LoginOutRequest() {
  // FBCount is left as it is, so InitFBAccount doesn't offer the reward again to a player whose
  // count has already risen.
  const auto unlink = [](auto& reply) { Player().FBAccountName = reply.fbaccountname(); };
  Request(Msg::Sigoutfb(), unlink).Then(this, [this](auto) { InitFBAccount(); });
}

FIELDS(ToggleLang, textName)
FIELDS(DlgSetup, imageDlg, imageDlgLang, toggleMusic, toggleSound, toggleQuality, toggleDamageText,
       textPlayerID, textLang, touchImageLang, touchImageRetrun, toggleGroupLang, panelLang, toggleLang,
       promptChangeLang, panelLogin, panelLogout, panelReward, imageLogin, imageLogout, textFBName,
       OnDamageTextChange)

}  // namespace VelGame
