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
  alerted(text);
  if (const size_t shown = object().ChildCount()) {  // nobody needs to read the same twice
    const auto newest = object().Child(shown - 1);
    if (*newest->Find<UIAltertItemController>()->textInfo->text == text)
      return void(newest->Find<DTFade>()->PlayTween());
  }
  const auto alert = engine::Clone(alertItem.at(size_t(itemIdx)), object());
  alert->textInfo->text = text;
  alert->object().Show();
  const bool full = object().ChildCount() > size_t(maxItemNum);
  if (full) {
    const auto oldest = object().Child(0);
    oldest->Find<DTFade>()->Kill();
    oldest->Hide();
    engine::Destroy(oldest);
  }
  for (size_t i = full ? 1 : 0; i < object().ChildCount(); ++i) {  // the newest stays longest
    const auto fade = object().Child(i)->Find<DTFade>();
    fade->showTime = float(i + 1);
    fade->PlayTween();
  }
}

FIELDS(UIAltertItemController, textInfo, imageBg, openAudioClip)
FIELDS(PanelAlertController, maxItemNum, alertItem)

}  // namespace VelGame
