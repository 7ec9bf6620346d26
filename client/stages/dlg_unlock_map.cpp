/*
 * Fills the dialog for one map and plays its light.
 */
#include "client/stages/dlg_unlock_map.h"

#include "client/tutorial/guide_system.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void DlgUnlockMap::InitData(int32_t chapterIdx) {
  const engine::Ref<engine::Object> light = imageLight->object();
  light->SetScale(0.4f);
  // InitData can run again while the last light is still turning.
  seq_.Kill();
  seq_ = engine::Sequence(this);
  seq_.Append(engine::RotateTo(light, {0, 0, 100}, 3)).Join(engine::ScaleTo(light, 1, 2));

  const auto& ui = UISystem::Instance();
  const UICfg& cfg = *ui.uiCfg;
  // A negative index becomes a huge one here, so the check below turns it away as well.
  const auto map = size_t(chapterIdx);
  if (map >= std::min({cfg.mapOpenBg.size(), cfg.mapFrameBg.size(), cfg.mapCamp.size(), cfg.mapColor.size()}))
    return;
  imageMap->sprite = cfg.mapOpenBg[map];
  imageFrame->sprite = cfg.mapFrameBg[map];
  imageCamp->sprite = cfg.mapCamp[map];
  textMapName->text = ui.GetMapName(chapterIdx);
  textMapName->colour = cfg.mapColor[map];

  // The listener of the map shown before has to go, or closing would run both.
  Common().dlgClose.RemoveAll();
  Common().dlgClose.Add(this, [chapterIdx] {
    const auto& tutorial = GuideSystem::Instance();
    if (tutorial.IsGuideStep() && chapterIdx == 0) tutorial.memData->SendEvent(EEventType::GuideReturn);
  });
}

FIELDS(DlgUnlockMap, imageLight, imageMap, imageFrame, imageCamp, textMapName)

}  // namespace VelGame
