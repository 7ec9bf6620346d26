#pragma once
#include "engine/ui/graphic.h"

namespace VelGame {

// Gathers objects of the interface below itself, in one group for each picture, so that those that show the
// same one are drawn in a row.
class UIDrawCallsController : public engine::Component {
  COMPONENT(UIDrawCallsController)
 public:
  void AddChildByImage(engine::Ref<engine::Image> uiImage, engine::Object& addObject);  // nothing for none
  engine::Object& DrawCallNode(const std::string& key);  // the group; made when it is new

 private:
  std::map<std::string, engine::Ref<engine::Object>> dicNode_;
};

}  // namespace VelGame
