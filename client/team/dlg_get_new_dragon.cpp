#include "client/team/dlg_get_new_dragon.h"

#include "client/board/scene/game_play_scene.h"
#include "client/core/sound_effect_controller.h"
#include "client/team/card_parts.h"
#include "client/team/dragon_3d_image.h"
#include "client/ui/ui_system.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

void DlgGetNewDragon::OnCreated() {
  OnTap(object(), this, [this] {
    if (Common().isUserCanClose) object().Hide();  // without the sound of a dialog: its own may still ring
  });
}

void DlgGetNewDragon::OnEnabled() {
  if (dragonID != 0) InitData(dragonID);
  for (auto& particles : particleList) particles->Show();
  shake_.Kill();
  mainObject->SetScale(1);
  shake_ = engine::ShakeScale(mainObject, 0.5f);
  SoundEffectController::PlaySound(showAudio);
  Start(IE_DelayClose());
  if (SceneHooks::board) SceneHooks::board->SetStopAutoMergeIE(true);
}
void DlgGetNewDragon::OnDisabled() {
  for (auto& particles : particleList) particles->Hide();
  if (SceneHooks::board) SceneHooks::board->SetStopAutoMergeIE(false);
}

void DlgGetNewDragon::InitData(int32_t id) {
  const auto& ui = UISystem::Instance();
  const auto record = CfgMgr::GetRecordById<Config::dragon_map>(id);
  CardParts::ShowStars(panelStar->object(), record->min_star(), 0);
  textDragonName->text = UISystem::GetDragonName(id);
  CardParts::ShowQuality(imageLight, ui.uiCfg->dragonQualityLight, record->quality());
  const engine::Colour colour = ui.GetDragonQualityColor(id);
  for (auto& corner : imageBgAngle) corner->colour = colour;
  textQualityName->text = ui.GetDragonQualityName(id);
  textQualityName->colour = colour.WithAlpha(textQualityName->Alpha());

  const auto view = GamePlayScene::Instance ? GamePlayScene::Instance->dragon3DController : ownView;
  view->InitData(id);
  view->ShowOn(*picture);
}

engine::Routine DlgGetNewDragon::IE_DelayClose() {
  Common().isUserCanClose = false;
  seqCloseTips_.Kill();
  const engine::Ref<engine::Graphic> quality = textQualityName, name = textDragonName;
  quality->SetAlpha(0);
  name->SetAlpha(0);
  panelStar->alpha = 0;
  closeTips->alpha = 0;
  co_await engine::Seconds(0.55f);

  constexpr float fade = 0.25f;
  seqCloseTips_ = engine::Sequence(this);
  seqCloseTips_.Append(engine::Fade(quality, 1, fade))
      .Append(engine::Fade(name, 1, fade))
      .Join(engine::Fade(panelStar, 1, fade))
      .Join(engine::Fade(closeTips, 1, fade))
      .Call([this] { Common().isUserCanClose = true; });
}

FIELDS(DlgGetNewDragon, mainObject, imageBgAngle, imageLight, picture, ownView, textDragonName,
       textQualityName, panelStar, closeTips, particleList, showAudio, dragonID)

}  // namespace VelGame
