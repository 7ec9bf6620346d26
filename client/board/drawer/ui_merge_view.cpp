#include "client/board/drawer/ui_merge_view.h"

#include "client/ui/ui_system.h"

namespace VelGame {

void UIMergeItem::SetStep(int32_t step) {
  step_ = step;
  const auto& pictures = *UISystem::Instance().uiCfg;
  const auto show = [&](engine::Ref<engine::Image> image, const UICfg::Pictures& byStep) {
    if (image && step >= 1 && size_t(step) <= byStep.size()) image->sprite = byStep[size_t(step) - 1];
  };
  show(imgBg, pictures.mergeDragonItemBg);
  show(imgHead, pictures.mergeDragonItemHead);
  show(imgCircleMark, pictures.mergeDragonItemCircle);
  if (txtLevel) txtLevel->text = std::to_string(step);
}

FIELDS(UIMergeItem, imgBg, imgHead, imgCircleMark, txtLevel)
FIELDS(UIMergeView)

}  // namespace VelGame
