// The play scene's tutorial.
#pragma once
#include "client/core/mem_table.h"
#include "engine/objects/routine.h"

namespace VelGame {

class MemGuide;
class UIQuestTips;
class UIQuestTips2;

// On the root of the play scene. Shows each step of the tutorial when the board has room for it, a quest in
// its panel and a lesson as a mask, tells the server of its end and offers its reward. Side guides are masks
// outside the numbered steps, which come when what they explain is first of use. No two masks show at once.
class GuideController : public engine::Component {
  COMPONENT(GuideController)
 public:
  using Mask = engine::Ref<engine::Object>;
  using Masks = std::vector<Mask>;

  Masks guideMaskList;  // the lessons, by the number that the table guide_step names
  // Side guides; those that a scene leaves out are none.
  Mask guideFail, guideAddStar, guideBossBtn, guideReturn;
  Mask guideTeam, guideTeam2, guideSchool, guideMarketShop, guideTower, guideMergeSupDragon;
  Masks guideMergeScrollList1, guideMergeScrollList2;  // of the steps 10 and 13
  Mask guideActiveScroll;                              // the lesson that waits for a drawn scroll to be seen
  engine::Ref<UIQuestTips> questTips;
  engine::Ref<UIQuestTips2> questTips2;
  engine::Ref<engine::Object> mergeArea;
  int32_t sevenDayGuideStageNum = 0;  // the stage at which the seven days' award opens

  void Init();                                    // once the scene's data stand
  void InitGuide(engine::Ref<MemGuide> memData);  // begins the step at hand

  bool HasGuideActive() const;  // a mask is shown: dialogs wait, the back key rests
  // The dialog of a lost stage gives way to these three; those of a won one don't count.
  bool HasDialog() const;
  bool CanBeginGuide() const;
  bool CanShowAward() const;

  void SetActiveScrollRead(bool isRead);  // false holds guideActiveScroll back
  static void CloseMenu();
  static void OfferSevenDayAward();  // soon, and only its button closes it

  // --- side guides ---
  void OnGameStageEvent(EEventType type, const GEventArg& arg);
  bool CheckAddStart(int32_t dragonID);  // true: it is a second copy, and the guide to stars will come
  void CheckSupDragonNum();              // guides to what a collection of its size has use for
  engine::Routine IE_StartGuideFail();
  engine::Routine IE_GuideMergeSupDragon();
  engine::Routine IE_StartGuideMergeScroll();  // the next mask of this step's list

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  void OnGameGuideEvent(EEventType type, const GEventArg& arg);
  void OnStepFinished(engine::Ref<MemGuide> memData);
  void ClearState();
  engine::Routine IE_StartQuest(engine::Ref<MemGuide> memData);
  engine::Routine IE_StartLesson(engine::Ref<MemGuide> memData);
  engine::Routine ShowQuestAward(engine::Ref<MemGuide> memData);
  static void ShowMask(Mask mask);  // and no other finger beside it

  void OnGameDataEvent(EEventType type, const GEventArg& arg);
  void StartReturnGuide();
  bool HasRoom() const { return !HasDialog() && !HasGuideActive(); }
  engine::Routine IE_GuideBossBtn();
  engine::Routine IE_SideGuide(Mask mask);
  engine::Routine IE_StartCommonGuide(Mask guideObject);

  engine::Running co_InitGuide_, co_award_, co_guideBossBtn_, co_guideReturn_, co_guideAddStar_;
  const Masks* nowGuideMS_ = nullptr;
  size_t guideMSIndex_ = 0;
};

}  // namespace VelGame
