// Lessons that choose their holes in code.
#pragma once
#include "client/core/mem_table.h"
#include "engine/objects/routine.h"

namespace VelGame {

class EventPermeate;
class TouchController;
class UIGuideMoreMaskController;

// Base of a script that takes the place of a GuideMaskDataController, beside overlay and pass-through. It
// begins when its object is shown, and ends at once when the scene has nothing to show it on.
class GuideScript : public engine::Component {
  COMPONENT(GuideScript)
 public:
  void GuideOver();  // hides the mask and finishes the tutorial's step

 protected:
  using Holes = std::vector<engine::Ref<engine::Object>>;
  bool Reset();  // false: overlay or pass-through is missing
  // With one of them missing the lesson is over, and the answer is false.
  bool Show(const Holes& holes, float radius, const std::string& textKey, bool withFinger);

  engine::Ref<UIGuideMoreMaskController> overlay_;
  engine::Ref<EventPermeate> permeate_;
};

// Swap two copies of cards in the formation.
class GuideGridChangeTeam : public GuideScript {
  COMPONENT(GuideGridChangeTeam)
 public:
  std::string text;

 protected:
  void OnEnabled() override;

 private:
  void OnSwapped() { GuideOver(); }
};

// Drag a card of the drawer into the formation.
class GuideMoveLitDragonToScene : public GuideScript {
  COMPONENT(GuideMoveLitDragonToScene)
 public:
  int32_t dragonID = -1;      // -1: any
  int32_t supDragonIdx = -1;  // the cell; -1: the first free one, which it then keeps
  std::string text;

 protected:
  void OnEnabled() override;
  void OnFrame() override;

 private:
  void OnPlaced() { GuideOver(); }
};

// Shows that a card and its copy in the formation are one dragon.
class GuideAutoInScene : public GuideScript {
  COMPONENT(GuideAutoInScene)
 public:
  std::string text;
  engine::Ref<TouchController> touchOver;  // ends it

 protected:
  void OnEnabled() override;
  void OnStarted() override;
};

// In the shop: tap a scroll, then the button that begins it.
class GuideActiveScroll : public GuideScript {
  COMPONENT(GuideActiveScroll)
 public:
  engine::Ref<engine::Object> context, btn;
  std::string viewName;  // of the scroll, below context
  std::string text1, text2;
  engine::Ref<engine::Object> opener;  // pointed at until the scroll is in sight; may be none
  std::string openerText;

 protected:
  void OnEnabled() override { Start(InitGuide1()); }

 private:
  engine::Routine InitGuide1();
  void InitGuide2();
};

}  // namespace VelGame
