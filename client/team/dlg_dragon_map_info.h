// One dragon of the collection, up close.
#pragma once
#include "client/core/mem_table.h"
#include "client/team/level_up_run.h"
#include "client/ui/dialog.h"

namespace engine {
class Particles;
}

namespace VelGame {

class Dragon3DImageController;
class DragonSkillItem;
class GuideMaskDataController;
class UIDragonInfoNums;
class UILevelProgressController;

// Shows all about a dragon that the player owns, and lets it grow: by levels, by a break, or on to the dialog
// for its next star. Whoever opens it calls SetDragonId first.
class DlgDragonMapInfo : public Dialog {
  COMPONENT(DlgDragonMapInfo)
 public:
  static constexpr std::string_view DlgName = "DlgDragonMapInfo";
  static inline engine::Ref<GuideMaskDataController> guideLevelup;  // the lesson that a new level ends
  enum class Mode { levelUp = 1, breakUp, addStar };                // what its main button does

  // --- the dragon ---
  engine::Ref<engine::Text> textName, textCamp, textQuality, textPower;
  engine::Ref<engine::Image> imageCamp, topBg, imageQuality, levelBarBg;
  std::vector<engine::PictureName> topBgList, sprQualityList, levelBarBgList;  // by quality
  engine::Ref<engine::Shine> shinyQuality;
  engine::Ref<engine::Object> panelStar, teamMark;
  engine::Ref<Dragon3DImageController> image3D;
  engine::Ref<UIDragonInfoNums> numbers;
  engine::Ref<engine::Object> dragonInfoView, dragonInfoCtrlBtn, dragonInfoCtrlIco;  // most of them fold away

  // --- its growth ---
  engine::Ref<UILevelProgressController> uiLevel;
  engine::Ref<engine::Object> btnLevelUp, btnBreak, btnAdvanced, btnMark;
  engine::Ref<engine::Object> imgLevelUpCoin, imgBreakStone, imgDragonLvExp;
  engine::Ref<engine::Text> textLevelUpCoin, textDragonLvExp;  // the first also tells the price in stones
  engine::Ref<engine::Text> textWhyStar;                       // in place of the prices
  engine::Ref<engine::Object> levelUpEffect, breakEffect;      // particles
  std::string breakClip;

  // --- its copies and skills ---
  engine::Ref<engine::Object> objDragonCardContent, dragonCardItem, dragonCardItemEmpty, cardBtnL, cardBtnR;
  std::vector<engine::Ref<DragonSkillItem>> skillItemList;
  engine::Ref<engine::Object> skillSelectBg;
  engine::Ref<engine::Text> skillInfoTxt1, skillInfoTxt2;
  engine::Ref<engine::ScrollView> skillDesView;

  void SetDragonId(int32_t id);
  int32_t DragonID() const { return dragonID_; }

  void PointDown();
  void PointUp();
  bool UILevelUp();  // one step, which the server doesn't hear of yet
  void ClickLevelUp();
  void BreakBtnClickListener();
  void SetBtnState(Mode mode);
  void SetDragonMoneyInfo(Mode mode);
  void SetDragonDataInfo(int32_t level);  // -1: the stored one

  void AddDragonCard();
  void RefreshCardLRBtn();

  void InitDragonSKillInfo(bool updateView);  // true: skills that have risen show it
  void SkillItemClickListener(int32_t idx);
  void UpdateSkillInfo(int32_t idx);

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void InitData();
  void ShowDragon();
  Mode DueMode() const;
  bool ShowLevelPrice();  // both answer whether the player can pay
  bool ShowBreakPrice();
  bool ShowStarNeed();
  void DropPress();
  void OnPlayerEvent(EEventType type, const GEventArg& arg);
  void OnBroken();
  void Celebrate(engine::Object& effect);
  void MoveCards(int32_t by);
  void ToggleNumbers();
  void GoToAddStar();

  int32_t dragonID_ = -1;
  HoldRepeat hold_;
  LevelUpRun run_;
  int32_t costBreakStone_ = 0, costBreakExp_ = 0;
  std::optional<bool> barShowsGold_;
  int32_t cardListCount_ = 0, cardListCountIdx_ = 0, currSelectSkillIdx_ = 0;
  engine::Tween cardsMove_, frameMove_, powerPunch_;
};

}  // namespace VelGame
