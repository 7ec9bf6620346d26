// How a lesson finds cards in a dialog's grid, and dragons on the field.
#pragma once
#include "client/data/records.h"
#include "client/tutorial/guide_mask_data_controller.h"

namespace VelGame {

class DlgAddStar;
class DlgIAPLimitGift;
class DlgTeamInfo;

// Base of those that look into the team's dialog.
class GuideTeamFinder : public GuideFinderBase, public IGuideFindObject {
  COMPONENT(GuideTeamFinder)
 public:
  engine::Ref<DlgTeamInfo> dlg;

 protected:
  Found FindInBag(std::optional<int32_t> dragonID);  // none: whichever comes first
};

// The first dragon of the team.
class GuideTeamFindInTeam : public GuideTeamFinder {
  COMPONENT(GuideTeamFindInTeam)
 public:
  static inline int32_t dragonID = -1;  // the last pick in the team or in the collection, for a later step
  Found FindObject() override;
};

// The first card of the collection.
class GuideTeamFindInBag : public GuideTeamFinder {
  COMPONENT(GuideTeamFindInBag)
 public:
  Found FindObject() override { return FindInBag({}); }
};

// The card of a super dragon that never had a level, else of any.
class GuideTeamFindInBagNotLevelUp : public GuideTeamFinder {
  COMPONENT(GuideTeamFindInBagNotLevelUp)
 public:
  Found FindObject() override;
};

// The slot of the last pick, and an empty one to drag it to.
class GuideTeamFindChangeTeam : public GuideTeamFinder {
  COMPONENT(GuideTeamFindChangeTeam)
 public:
  Found FindObject() override;
};

// A dragon that can get a star; once that is the main card, a second copy of it.
class GuideAddStarFindDragon : public GuideFinderBase, public IGuideFindObject {
  COMPONENT(GuideAddStarFindDragon)
 public:
  static inline DragonEntityPtr StarDragon;
  engine::Ref<DlgAddStar> dlg;
  Found FindObject() override;
};

// The button of the day's free gift, unless that is taken. Never one that costs money.
class GuideFindFreeGift : public GuideFinderBase, public IGuideFindObject {
  COMPONENT(GuideFindFreeGift)
 public:
  engine::Ref<DlgIAPLimitGift> dlg;
  Found FindObject() override;
};

// The strongest dragon of the field. The mask lets everything through until that one is dragged, and passes
// nothing on afterwards: this is a mask's last step.
class GuideMoveFindDragonUI : public GuideFinderBase, public IGuideFindObject {
  COMPONENT(GuideMoveFindDragonUI)
 public:
  engine::Ref<GuideMaskDataController> guide;
  Found FindObject() override;
  void OnGuideEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnDisabled() override { StopWatching(); }

 private:
  void StopWatching();
  engine::Ref<PanelDragonMapController> watched_;
};

}  // namespace VelGame
