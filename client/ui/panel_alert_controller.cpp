/*
 * Each call clones an alert from a template, drops the oldest one if there are too many, and
 * restarts the fades of the rest with staggered times.
 */
#include "client/ui/panel_alert_controller.h"

#include "client/core/sound_effect_controller.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void UIAltertItemController::OnStarted() {
  if (!openAudioClip.empty()) SoundEffectController::PlaySound(openAudioClip);
}

void PanelAlertController::OnCreated() {
  auto& ui = UISystem::Instance();
  if (ui.panelAlter) return engine::Destroy(object());
  ui.panelAlter = this;
}

void PanelAlertController::ShowAlert(const std::string& text, int32_t itemIdx) {
  // Listeners hear the text before the lookup below, where at() throws on an index outside the
  // templates.
  alerted(text);
  const auto alert = engine::Clone(alertItem.at(size_t(itemIdx)), object());
  alert->textInfo->text = text;
  alert->object().Show();
  // One that was pushed out in this very frame is still a child, but hidden.
  const auto shown = object().FindAllBelow<DTFade>();
  // With maxItemNum 2 a third alert makes 3 > 2: the first goes, the others get showTime 2 and 3.
  const bool full = shown.size() > size_t(maxItemNum);
  if (full) {
    shown[0]->Kill();
    shown[0]->object().Hide();
    engine::Destroy(shown[0]->object());
  }
  for (size_t i = full ? 1 : 0; i < shown.size(); ++i) {  // the newest stays longest
    shown[i]->showTime = float(i + 1);
    shown[i]->PlayTween();
  }
}

FIELDS(UIAltertItemController, textInfo, imageBg, openAudioClip)
FIELDS(PanelAlertController, maxItemNum, alertItem)

}  // namespace VelGame
