/*
 * Puts objects under one child node per sprite name, making each node on first use and finding it
 * again through dicNode_.
 */
#include "client/ui/ui_draw_calls_controller.h"

namespace VelGame {

void UIDrawCallsController::AddChildByImage(engine::Ref<engine::Image> uiImage, engine::Object& addObject) {
  if (uiImage) addObject.SetParent(DrawCallNode(*uiImage->sprite));
}

engine::Object& UIDrawCallsController::DrawCallNode(const std::string& key) {
  auto& node = dicNode_[key];
  if (!node) node = object().AddChild(key);
  return *node;
}

FIELDS(UIDrawCallsController)

}  // namespace VelGame
