// Where a super dragon gets its next star.
#pragma once
#include "client/core/mem_table.h"
#include "client/data/records.h"
#include "client/ui/dialog.h"

namespace VelGame {

class Dragon3DImageController;
class UIDragonCardSmall;
class UIDragonInfoNums;

// The player picks a main card from all copies of super dragons, then the copies that its star uses up. The
// collection changes only when the server has agreed.
class DlgAddStar : public Dialog {
  COMPONENT(DlgAddStar)
 public:
  static constexpr std::string_view DlgName = "DlgAddStar";
  static inline int32_t defaultMainDragonID = -1;  // chosen, at its best star, by the next opening

  // One copy: a cell of the grid. Copies of a dragon at one star share the player's entry.
  struct TurItemData {
    int32_t idx = 0;
    DragonEntityPtr en;
    bool operator==(const TurItemData&) const = default;
  };
  std::optional<TurItemData> mainItemData;
  std::vector<TurItemData> materialItemData;  // in the order of choosing

  // --- the choice ---
  engine::Ref<engine::ScrollList> turScrollList;  // its data are TurItemData
  engine::Ref<engine::Object> content;
  engine::Ref<engine::Object> cardSmall1;  // pattern of the cards in the next two
  engine::Ref<engine::Object> panelTypeList, panelList, panelMaterial, panelEmpty;
  engine::Ref<engine::Object> imageAddStar, imageAddStarGray;

  // --- the main card ---
  engine::Ref<engine::Object> panelMain;  // holds all of these
  engine::Ref<Dragon3DImageController> dragon3D;
  engine::Ref<engine::Text> textName, textQuality, textCamp, battlePower;
  engine::Ref<engine::Image> imageCamp, imageQualityBg, imageQualityLine, imageStage;
  std::vector<engine::PictureName> stageList;  // by quality
  engine::Ref<engine::Shine> shinyQuality;
  engine::Ref<UIDragonInfoNums> numsObject;
  engine::Ref<engine::Object> imageNumsBtn, teamMark, touchLevelUp, panelStarEmpty;
  engine::Ref<engine::Object> addStarEffect1, dragonfx, starfx;
  std::string starClip;

  void InitData();
  DragonEntities SortDragonEntity();  // the best first
  void OnItemRender(engine::Object& cell, const TurItemData& data, bool isRefresh);

  void OnClickSmallCard(TurItemData item);
  bool IsMaterial(const TurItemData& item) const;
  bool IsCanAddMaterialCard(const Msg::DragonEntity& en) const;
  static int32_t GetNeedCardNum(const Msg::DragonEntity& en);
  bool MainCardIsMax() const;

  void InitMainCard(bool isAddStar);  // true: its last star is new
  void ClearMainCard();
  void ShowTypeList(const Msg::DragonEntity& en);  // pale cards of what it needs
  void InitMaterialCard();
  void ClearMaterial();
  void ResetNowItemState(UIDragonCardSmall& card, const TurItemData& data);
  void ResetNowItemListState();
  void InitBtnAddStar();

  void InitStarLevel(int32_t starlevel, int32_t dragonID, bool isAddStar);
  std::vector<engine::Ref<engine::Object>> InitEmptyStar(int32_t starlevel, int32_t dragonID);
  void ClearStarLevel();
  void AddStarLevelTween(engine::Object& star);
  void FallStarLevelTween();

  void AddStar();
  void OnClickNumsBtn();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Routine IE_InitList();
  void FillGrid(const DragonEntities& copies, int32_t mainID, int32_t mainStar);
  UIDragonCardSmall& AddCard(engine::Object& panel, int32_t id, int32_t star);
  void ShowNumbers(bool on);
  void GoToDetails();
  void OnPlayerEvent(EEventType type, const GEventArg& arg);

  DragonEntities supDragons_;  // one for each copy
  engine::Vec2 beginPos_{0};
  engine::Sequence seqAddStarFBX_, seqInitStar_;
};

}  // namespace VelGame
