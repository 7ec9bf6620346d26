// The profile and the settings.
#include "client/battle/weapons/bullet_system.h"
#include "client/core/quality_controller.h"
#include "client/core/sound_effect_controller.h"
#include "engine/system/preferences.h"
#include "platform/stand_ins.h"
#include "tests/services/services.h"

namespace VelGame {
namespace {

class Profile : public ServicesTest {
 protected:
  void Edit() {
    if (!Sees("DlgPlayerInfo")) Tap("Hud/Top/Player");
    Tap("DlgPlayerInfo/Edit");
    Run(0.6f);
  }
};

TEST_F(Profile, TheFirstChangeIsFreeAndEachLaterOneCosts) {
  Enter("player { gem: 250 region: 'CN' }");  // the list opens there, near Denmark
  Edit();
  Type("Change/Panel/Name", "Zoë");
  EXPECT_TRUE(Sees("Change/Free"));
  Tap("Change/Ok");
  EXPECT_EQ(Text("DlgPlayerInfo/Panel/Name"), "Zoë");
  EXPECT_EQ(Gems(), 250);

  Edit();
  Type("Change/Panel/Name", "");  // keeps the name
  Tap("Change/=Denmark");
  Look("profile_change");
  EXPECT_EQ(Text("Change/Cost"), "200");
  Tap("Change/Ok");
  EXPECT_EQ(Gems(), 50);
  EXPECT_EQ(Player().playerRegion, "DK");

  Edit();
  Tap("Change/Panel/Name");
  engine::Pointer::Get().Type(" the Dear");  // and no enter
  Frame();
  EXPECT_FALSE(Sees("Change/Free"));
  Tap("Change/Ok");
  EXPECT_THAT(OpenDialogs(), ElementsAre("DlgLackDiamond"));
  EXPECT_EQ(Sent<Msg::NewPlayerName>(), 2);
  ExpectSameAfterLogin();
}

TEST_F(Profile, ARefusedNameUsesNothingUp) {
  Enter();
  Edit();
  ExpectError("A name has");
  Type("Change/Panel/Name", " ");
  Tap("Change/Ok");
  EXPECT_EQ(Alerts().size(), 1);
  EXPECT_TRUE(Sees("Change/Free"));
  ExpectSameAfterLogin();
}

TEST_F(Profile, OnlyAChosenHeadIsSent) {
  BeRich();
  Enter();
  Tap("Hud/Top/Player");
  Tap("DlgPlayerInfo/Panel/Head");
  Tap("DlgPlayerInfoHead/Ok");
  EXPECT_EQ(Sent<Msg::NotifyHeadIcon>(), 0);
  Tap("DlgPlayerInfo/Panel/Head");
  Tap("DlgPlayerInfoHead/Content/23");
  Look("heads");
  Tap("DlgPlayerInfoHead/Ok");
  Look("profile");
  EXPECT_EQ(Account().extra().headiconid(), 23);
  ExpectSameAfterLogin();
}

class Settings : public ServicesTest {
 protected:
  ~Settings() override {
    platform::OutsideServices::Get().social = std::make_unique<platform::StandInSocial>();
  }
  bool IsOn(const std::string& path) { return Get<engine::Toggle>("DlgSetup/" + path).IsOn(); }
};

TEST_F(Settings, AreFeltAtOnceAndOutlastARestart) {
  Enter();
  OpenFromMenu("Settings");
  EXPECT_TRUE(IsOn("Music/On") && IsOn("Sound/On") && IsOn("Quality/Fine") && IsOn("Damage/Big"));
  const std::string choices[] = {"Music/Off", "Sound/Off", "Quality/Fast", "Damage/None"};
  for (auto& choice : choices) Tap("DlgSetup/" + choice);
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(BGMController::instance->soundAudio->Volume(), 0);
    EXPECT_EQ(SoundEffectController::instance->volume, 0);
    EXPECT_EQ(QualityController::GetQualityIndex(), 1);
    EXPECT_EQ(BulletSystem::Instance().damageInfoShowType, 2);
    Enter();
  }
  OpenFromMenu("Settings");
  for (auto& choice : choices) EXPECT_TRUE(IsOn(choice)) << choice;
  Tap("DlgSetup/Music/On");
  EXPECT_EQ(BGMController::instance->soundAudio->Volume(), 1);
}

TEST_F(Settings, AnotherLanguageNeedsARestart) {
  Enter();
  const auto chooseAnother = [&] {
    OpenFromMenu("Settings");
    Tap("Language/Choose");
    Look("languages");
    engine::Preferences::SetText("Lang", "German");  // as its toggle would, if the game spoke it
    Tap("Languages/Close");
    Look("restart");
  };
  chooseAnother();
  Tap("Restart/Cancel");
  Back();
  EXPECT_EQ(engine::Preferences::GetText("Lang"), "English");
  chooseAnother();
  Tap("Restart/Ok");
  Reach("GameMainScene");
}

TEST_F(Settings, LinkTheSocialAccountWhenThereIsOne) {
  Enter("player { gem: 1 }");
  OpenFromMenu("Settings");
  ExpectError("Failed to Initialize");
  Tap("Account/Link");
  EXPECT_EQ(Alerts().size(), 1);

  static_cast<platform::StandInSocial&>(*platform::OutsideServices::Get().social).userId = "10482211907";
  Tap("Account/Link");
  Look("linked");
  EXPECT_EQ(Text("Linked/Who"), "10482211907");
  EXPECT_EQ(Gems(), 101);
  Tap("Linked/Unlink");
  EXPECT_TRUE(Sees("Account/Link") && !Sees("Account/Reward"));
  ExpectSameAfterLogin();
}

TEST_F(Settings, ACancelledSignInSendsNothing) {
  struct Cancelling : platform::StandInSocial {
    bool IsStarted() const override { return true; }
  };
  platform::OutsideServices::Get().social = std::make_unique<Cancelling>();
  Enter();
  OpenFromMenu("Settings");
  Tap("Account/Link");
  EXPECT_EQ(Sent<Msg::Siginfb>(), 0);
  EXPECT_TRUE(Sees("Account/Reward") && Alerts().empty());
}

}  // namespace
}  // namespace VelGame
