#pragma once
#include "client/ui/dialog.h"

namespace VelGame {

// Announces a map that the server has opened. The play scene opens and fills it; the player closes it.
class DlgUnlockMap : public Dialog {
  COMPONENT(DlgUnlockMap)
 public:
  static constexpr std::string_view DlgName = "DlgUnlockMap";
  engine::Ref<engine::Image> imageLight, imageMap, imageFrame, imageCamp;
  engine::Ref<engine::Text> textMapName;

  void InitData(int32_t chapterIdx);  // from 0. For a map that this game doesn't know only the light plays

 private:
  engine::Sequence seq_;
};

}  // namespace VelGame
