// The panel of gold little dragons.
#pragma once
#include "client/data/mem_dragon_map.h"
#include "client/ui/touch_controller.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class UIMergeItem;

// Sells little dragons for gold. They wait in a row of cards, which mirrors the player's goldLitDragonIDs,
// and by themselves walk into the scene, raise a dragon there, or merge. Only the button ever spends gold.
// Only "GoldDragonScene" has one.
class PanelLitDragonController : public engine::Component {
  COMPONENT(PanelLitDragonController)
 public:
  using Thing = engine::Ref<engine::Object>;
  static constexpr int32_t maxID = 7;  // the top step of a gold dragon
  static constexpr std::string_view DlgTipsName = "DlgMergeDragonTips";

  // --- set in content ---
  std::vector<Thing> sceneGrid;  // the first nine slots of the scene
  std::vector<Thing> uiGrid;     // the slots of the cards
  engine::Ref<TouchController> touchEgg, touchSupDragon;
  Thing btnEgg, btnSupDragon;          // one of the two is shown
  engine::Ref<UIMergeItem> mergeItem;  // template
  Thing mergeEffect;                   // template
  engine::Ref<engine::Text> textGoldNum;
  int32_t dragonID = 1;  // what a gold egg gives

  std::vector<Thing> arrUIGrid;  // the card in each slot, or none
  bool isCheck = true;           // false: the cards rest

  // --- the buttons ---
  void HatchEgg();
  void MergeSupDragon();
  void CheckBtnState();
  bool CheckSupDragon() const;  // enough dragons stand in the scene, and all are of the top step

  // --- the cards ---
  void AddUILitDragon(int32_t id, int32_t idx);
  void UpdateUIDragon(int32_t id, int32_t idx);
  void RemoveUILitDragon(int32_t idx);  // with its entry; those behind it move up
  bool IsUIDragonTweenPlay(int32_t idx) const;
  Thing CardAt(int32_t idx) const;
  int32_t SlotOf(Thing card) const;                           // -1: it is gone
  void Release(Thing card) { std::erase(toDelGold_, card); }  // what it was claimed for won't happen

  // --- what they do by themselves. A search that finds a card claims it. ---
  int32_t GetEmptySecneIdx() const;
  engine::Ref<MemDragonMap> CreateSceneDragon(int32_t id, int32_t idx);
  bool FindLevelUpSceneDragon(int32_t& uiIdx, int32_t& sceneIdx);
  bool FindMergeUIDragon(int32_t& uiIdx1, int32_t& uiIdx2);

 protected:
  void OnCreated() override { arrUIGrid.resize(uiGrid.size()); }
  void OnEnabled() override { Start(IE_CheckMerge()); }
  void OnStarted() override { Start(IE_Start()); }
  void OnLateFrame() override;

 private:
  engine::Routine IE_Start();
  void InitData();
  engine::Routine IE_CheckMerge();
  bool IsAvailable(int32_t idx) const;
  bool WalkIntoScene();
  bool LevelUpSceneDragon();
  void MergeTwoCards();
  void MergeAll();

  void TweenShowMerge(Thing card);
  void TweenRemoveUIDragon(Thing card);
  void TweenMergeDragon(int32_t a, int32_t b);
  void FinishTweens(Thing card);

  int32_t costGold_ = 0;
  std::vector<Thing> tweenShowState_;  // cards still flying from the egg
  std::vector<Thing> toDelGold_;       // cards claimed by a merge or a level-up
  engine::Sequence seqEgg_;
};

// A short list of gains and losses of gold, the newest on top. The oldest fades every two seconds.
class PanelLDGoldInfoController : public engine::Component {
  COMPONENT(PanelLDGoldInfoController)
 public:
  std::vector<engine::Ref<engine::Text>> textObj;  // the lines; each rests at the middle of its own parent

  void AddString(int32_t num);
  void TweenMoveUp(int32_t idx);
  void TweenMoveRight(int32_t idx);

 private:
  void DelTopString();
  engine::Routine IE_TimeDel();

  std::vector<int32_t> textNum_;
  engine::Running co_timeDel_;
};

}  // namespace VelGame
