// The moment in which a super dragon joins the player.
#pragma once
#include "client/data/scene_hooks.h"
#include "client/ui/dialog.h"

namespace VelGame {

class Dragon3DImageController;

// Shows the new dragon, then its quality, name and stars; only after that does a tap or the back key close
// it. The board's helpers rest meanwhile. It only announces: ItemSystem has granted the dragon.
class DlgGetNewDragon : public Dialog, public NewDragonDialog {
  COMPONENT(DlgGetNewDragon)
 public:
  static constexpr std::string_view DlgName = "DlgGetNewDragon";

  engine::Ref<engine::Object> mainObject;
  std::vector<engine::Ref<engine::Image>> imageBgAngle;  // take the colour of the quality
  engine::Ref<engine::Image> imageLight;
  engine::Ref<engine::RawImage> picture;
  engine::Ref<Dragon3DImageController> ownView;  // for scenes other than the play scene
  engine::Ref<engine::Text> textDragonName, textQualityName;
  engine::Ref<engine::CanvasGroup> panelStar, closeTips;
  std::vector<engine::Ref<engine::Object>> particleList;
  std::string showAudio;
  int32_t dragonID = 0;  // not 0: shown at each opening

  void InitData(int32_t id) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Routine IE_DelayClose();

  engine::Tween shake_;
  engine::Sequence seqCloseTips_;
};

}  // namespace VelGame
