/*
 * Small displays and buttons that each work on the element they sit on. The countdown and the ping
 * read their value anew each frame, while head and flag change only when their Init method is
 * called. The two buttons hook up their click at the start and need a Button beside them.
 */
#include "client/ui/small_widgets.h"

#include "client/config/cfg_mgr.h"
#include "client/core/lang_system.h"
#include "client/core/time_system.h"
#include "client/net/client_system.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"

namespace VelGame {

static constexpr engine::Colour green{0, 1, 0, 1}, yellow{1, 0.92f, 0.016f, 1}, red{1, 0, 0, 1};

void ShowTimeLeft(engine::Text& text, int64_t seconds, const std::string& title) {
  // Time that has run out counts as 0. 93784 seconds show as 26:03:04, and 50 hours as 2 Days.
  const int64_t left = std::max<int64_t>(seconds, 0), hours = left / 3600;
  if (hours >= 48)
    text.text = engine::Format("{2}{0} {1}", hours / 24, "Days", title);
  else
    text.text = engine::Format("{3}{0:D2}:{1:D2}:{2:D2}", hours, left / 60 % 60, left % 60, title);
  text.colour = left < 7200 ? red : engine::Colour();
}

void UITextCDTimeController::OnStarted() {
  textTime_ = object().Find<engine::Text>();
  // From here on strTitle holds the text itself and no longer the key.
  strTitle = TableText(strTitle);
}
void UITextCDTimeController::OnLateFrame() {
  if (!textTime_) return;
  const int64_t now =
      timeZone == TimeZone::UTC ? TimeSystem::GetNowUTCTimeStamp() : TimeSystem::GetNowTimeStamp();
  ShowTimeLeft(*textTime_, deathTime - now, strTitle);
  // Only the first frame past deathTime gets through: with 100, nothing at 100, the call at 101,
  // and at 102 isEnd_ is already set. A later deathTime clears isEnd_, so the event can come
  // again. A deathTime left at 0 counts as over.
  if (std::exchange(isEnd_, deathTime < now) || deathTime >= now) return;
  endCallBack();
}

void PlayerHeadIcon::InitHeadIcon(int32_t dragon_id, int32_t dragon_star) {
  if (dragon_id == CurDragonID) return;
  CurDragonID = dragon_id;
  auto record = CfgMgr::FindRecord<Config::dragon_map>(dragon_id);
  if (!record)
    record = CfgMgr::GetRecordById<Config::dragon_map>(1);  // none chosen, or unknown to this version
  CurIcon->sprite = UISystem::GetDragonSHead(record->id());
  // Pictures exist for 1 to 15, so star 0 uses l1 and star 20 uses l15.
  CurStar->sprite = "SpriteAtlas/ShopSpriteAtlas/l" + std::to_string(std::clamp(dragon_star, 1, 15));
  CurColor->sprite = std::string("SpriteAtlas/ShopSpriteAtlas/") + (record->quality() < 2 ? "蓝" : "紫");
}

void PingTextController::OnFrame() {
  const int32_t ping = ClientSystem::Instance().ping;
  textPing->text = engine::Format("Ping:{0}ms", ping);
  // The limits belong to the worse colour: 200 is yellow, 500 is red.
  textPing->colour = ping < 200 ? green : ping < 500 ? yellow : red;
}

void UIImageFlagController::InitFlag(const std::string& country) {
  strCountry = country;
  object().Find<engine::Image>()->sprite = UISystem::GetCountryFlag(strCountry);
}

void BtnLoadScene::OnStarted() {
  object().Find<engine::Button>()->clicked.Add(this, &BtnLoadScene::LoadScene);
}
void BtnLoadScene::LoadScene() { engine::Scenes::Get().Load(sceneName); }
void BtnOpenDlg::OnStarted() { object().Find<engine::Button>()->clicked.Add(this, &BtnOpenDlg::OpenDlg); }

FIELDS(UITextCDTimeController, timeZone, strTitle, endCallBack)
FIELDS(PlayerHeadIcon, CurIcon, CurStar, CurColor)
FIELDS(PingTextController, textPing)
FIELDS(UIImageFlagController)
FIELDS(BtnLoadScene, sceneName)
FIELDS(BtnOpenDlg, dlgCommon)

}  // namespace VelGame
