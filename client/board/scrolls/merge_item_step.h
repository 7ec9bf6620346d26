// One part of a merge scroll.
#pragma once
#include "engine/ui/graphic.h"

namespace VelGame {

// Template scrolls/part: the step of the little dragon that is asked for, and a mark once it is in.
class UIMergeItemStep : public engine::Component {
  COMPONENT(UIMergeItemStep)
 public:
  engine::Ref<engine::Image> bg, mark;
  engine::Ref<engine::Text> textStep;
  std::vector<engine::PictureName> sprStep;  // from step 1

  void InitData(int32_t step);
  void SetDark(bool b) { mark->object().SetActive(!b); }
};

}  // namespace VelGame
