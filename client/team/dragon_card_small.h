// The small card of a dragon, and the components that go with it.
#pragma once
#include "client/ui/touch_controller.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// What every small card shows: head, camp and stars on the colour of the quality. It never talks to the
// server.
class SmallCardFace : public engine::Component {
  COMPONENT(SmallCardFace)
 public:
  engine::Ref<engine::Image> imageEmptyBg, imageQualityBg, imageHead, imageStar, imageCamp, imageCampIco;
  engine::Ref<engine::Object> panelStar;
  std::vector<engine::PictureName> sprCardBg;  // by quality
  int32_t staticID = -1;                       // -1: locked or empty

 protected:
  int32_t ShowFace(int32_t id, int32_t star, float starSize);  // answers the quality
};

// Template team/card_small. Its host calls InitData and ShowDragon, or Lock, or Emtpy; listens to panelTouch;
// and sets the marks itself.
class UIDragonCardSmall : public SmallCardFace {
  COMPONENT(UIDragonCardSmall)
 public:
  engine::Ref<engine::Image> imageLock, imageCancel, imageBlack;
  engine::Ref<TouchController> panelTouch;
  std::vector<engine::Ref<engine::Shine>> shinys;
  // The host's marks.
  engine::Ref<engine::Image> imageSelected1, imageSelected2, redPoint;
  engine::Ref<engine::Object> inTeamMark;

  void InitData(int32_t id, int32_t star = -1);  // -1: the player's best. Shows and hides nothing
  void ShowDragon();
  void Lock();
  void Emtpy();

  void ShowCancel(bool isShow);  // with the touch area
  void SetTouch(bool isShow);
  void CanUse(bool isCanUse);
  void ShowShiny(bool isShow);

  bool HasDragonData() const { return staticID != -1; }
  int32_t GetDragonID() const { return staticID; }

 private:
  void ShowParts(bool dragon, bool lock);
};

// Beside a small card that always shows the same dragon.
class UIDragonCardSmallInitDargon : public engine::Component {
  COMPONENT(UIDragonCardSmallInitDargon)
 public:
  int32_t dragonID = -1;

 protected:
  void OnStarted() override;
};

// Template team/card_count: the copies that the player has of a dragon at one star.
class UIDragonCardSmallWithCount : public SmallCardFace {
  COMPONENT(UIDragonCardSmallWithCount)
 public:
  engine::Ref<engine::Text> textDragonCount;

  void InitData(int32_t id, int32_t dragonCount, int32_t star = -1);
};

// Template team/card_formation: a small card, which the host fills, with a level below it.
class UIDragonCardSmallEditFormation : public engine::Component {
  COMPONENT(UIDragonCardSmallEditFormation)
 public:
  engine::Ref<UIDragonCardSmall> cardSmall;
  engine::Ref<engine::Text> levelTxt;

  void SetLevel(int32_t level);
};

}  // namespace VelGame
