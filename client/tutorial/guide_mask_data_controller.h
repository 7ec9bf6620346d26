// A lesson, told as a list of steps in content.
#pragma once
#include "client/core/mem_table.h"
#include "client/tutorial/mask_overlays.h"

namespace VelGame {

class EventPermeate;
class PanelDragonMapController;

// Where a step's holes are.
enum class GuidMaskDataType : int32_t {
  UI,              // on its target
  LitDragon,       // on up to two little dragons of each id in param; the finger moves between them
  UIName,          // on what is named in uiName, below its target, once all of it is there
  AnySupDragon,    // on every super dragon
  VirDragon,       // on the preview dragon
  AnyLitDragon,    // like LitDragon, with a finger that stays
  LitDragonCount,  // on the cards of param[1] little dragons of id param[0]
  UIList,          // on each of uiList
  FindGuideObject  // on what the finder on its target answers
};
// What ends a step.
enum class GuidMaskOverType : int32_t {
  Null = -1,  // another script
  OnClick,    // these three: on a hole's target
  OnDown,
  OnDragEnd,
  MergeLitDragon,
  OnClickScreen,  // a tap anywhere
  EventChangeTeam,
  EventMoveVirDragon,
  MergeSupDragon,
  TapPower,              // taps, quick enough to add up
  LitDragonCount,        // a hatch that makes it param[0] dragons of the first step
  LitDragonGoldModCount  // a gold hatch that makes it param[0] little and gold dragons
};

class GuidMaskData : public engine::Asset {
  ASSET(GuidMaskData)
 public:
  UIGuideMoreMaskController::Item target;  // its radius is that of all the step's holes
  GuidMaskDataType dataType = GuidMaskDataType::UI;
  std::vector<int32_t> param;
  std::string uiName;  // names, with commas between them
  std::vector<engine::Ref<engine::Object>> uiList;
  GuidMaskOverType overType = GuidMaskOverType::OnClick;
  std::string strText;
  engine::Ref<engine::Object> textPos;  // none: the hint follows the finger
  bool cantOnClick = false, isShowFingerMark = true;

  int32_t Param(size_t index) const { return index < param.size() ? param[index] : 0; }
};

// Knows objects that exist only at run time. It is asked again for a while when it has found none.
struct IGuideFindObject {
  using Found = std::vector<engine::Ref<engine::Object>>;
  virtual ~IGuideFindObject() = default;
  virtual Found FindObject() = 0;
};
class GuideFinderBase : public engine::Component {
  COMPONENT(GuideFinderBase)
};

// Walks through its steps each time its object is shown: each cuts holes into the overlay beside it, says one
// sentence and waits for one action. After the last one the object hides, and nothing of it listens on.
class GuideMaskDataController : public engine::Component {
  COMPONENT(GuideMaskDataController)
 public:
  std::vector<GuidMaskData> data;
  bool isAutoFinish = true;  // its end is that of the tutorial's step; false for a side guide
  int32_t nowIndex = -1;
  engine::Event<> myGuideOver;
  int32_t maxNum = 0;  // what a counting step counts up to

  const GuidMaskData* Step() const;  // the one at hand; none outside of them
  void Next();
  void GuideOver();

  static engine::Ref<engine::Object> GetChild(engine::Object& root, std::string_view name);  // an active one

 protected:
  void OnEnabled() override;
  void OnStep() override;
  void OnDisabled() override { StopWaiting(); }

 private:
  void CutHoles(const GuidMaskData& step);
  void WaitForAction(const GuidMaskData& step);
  void StopWaiting();
  void ShowHint(const GuidMaskData& step);
  engine::Routine IE_FindGuideObject(GuidMaskData step);
  void UpdateFindChild(const GuidMaskData& step);
  void UpdateFindDragon(const GuidMaskData& step);
  void OnGamePlayEvent(EEventType type, const GEventArg& arg);
  void OnGuideEvent(EEventType type, const GEventArg& arg);
  void OnScreenTap();

  engine::Ref<UIGuideMoreMaskController> overlay_;
  engine::Ref<EventPermeate> permeate_;
  GuidMaskOverType awaited_ = GuidMaskOverType::Null;
  engine::Ref<PanelDragonMapController> watched_;  // tells of its drags
  engine::Running finding_;
  int64_t stepFrame_ = 0;  // in which the step at hand began
};

}  // namespace VelGame
