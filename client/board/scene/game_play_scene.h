// The play scene.
#pragma once
#include "client/board/scene/dragon_controller.h"
#include "client/tutorial/guide_controller.h"
#include "client/ui/panel_dialog_controller.h"
#include "engine/scene/camera.h"

namespace VelGame {

class BtnEggController2;
class BtnSRBoxController;
class BulletController;
class Dragon3DImageController;
class GridController;
class GuideMergeDragon2;
class LevelBarController;
class MapController;
class PanelAlertController;
class PanelDialogController;
class PanelGamePlayBottomInfo;
class PanelGamePlayMenuController;
class PanelGamePlayMoneyInfo;
class PanelGamePlayTopInfo;
class PanelLitDragonController;
class PanelSupDragonGridController;
class PanelTapTapController;
class QualityController;
class QuickBattleEffectController;
class ShowLootItemController;
class ShowMoveLitDragonToMSController;
class ShowUILootItemController;
class SoundEffectController;
class UIAutoMergeController;
class UIBossBloodProgressbarController;
class UIBossWarning;
class UIMergeScrollTips;
class UIMergeView;
class UIPopupWindows;
class UIQuestTips;

// The root of the scene in which the player hatches, merges and fights. It publishes the scene's panels and
// services, owns the scene's table of dragons, and connects the tables of the client while it is enabled. It
// holds no rule and no picture of its own. Panels that a scene file leaves out are none.
class GamePlayScene : public engine::Component, public BoardScene, public SceneActivity {
  COMPONENT(GamePlayScene)
 public:
  static inline engine::Ref<GamePlayScene> Instance;  // none while another scene is shown
  // On the same object.
  static inline engine::Ref<MapController> Map;
  static inline engine::Ref<QualityController> Quality;
  static inline engine::Ref<QuickBattleEffectController> QuickBattleEffect;
  static inline engine::Ref<GuideController> Guide;
  static inline engine::Ref<ShowLootItemController> ShowLootItem;
  engine::Ref<DragonController> Dragon;
  engine::Ref<BulletController> Bullet;

  static inline engine::Ref<SoundEffectController> SoundEffect;
  engine::Ref<MemGamePlay> memData;

  // --- set in content ---
  engine::Ref<engine::Object> UIEgg;                    // hatched dragons jump from here
  engine::Ref<engine::Object> UIEgg2, Egg3DRoot;        // the egg that the egg buttons move, and its parent
  std::vector<engine::Ref<engine::Object>> UIEagg2Ani;  // shown in its place while it bursts,
  float eggAniTime = 1;                                 // for so many seconds
  engine::Ref<engine::Object> flyEggPos;                // eggs that are won fly here
  engine::Ref<engine::Object> saveRewardBox;
  engine::Ref<BtnSRBoxController> btnSRBox;
  engine::Ref<engine::Camera> camera3DUI;
  engine::Ref<Dragon3DImageController> dragon3DController;  // for dialogs without a model view of their own
  engine::Ref<PanelAlertController> panelAlter;
  engine::Ref<PanelDialogController> panelDlg;
  engine::Ref<UIPopupWindows> uiPopupWindows;
  engine::Ref<PanelGamePlayTopInfo> uiTopGPInfo;
  engine::Ref<PanelGamePlayBottomInfo> uiottomGPInfo;
  engine::Ref<PanelGamePlayMoneyInfo> uiMoneyInfo;
  engine::Ref<LevelBarController> levelBarController;
  engine::Ref<UIBossBloodProgressbarController> bossBloodCtrl;
  engine::Ref<UIBossWarning> uiBossWarning;
  // How far dragons may be dragged.
  engine::Ref<engine::Object> litDragonMoveArea, supDragonMoveArea, virDragonMoveArea, mergeLitDragonArea;
  engine::Ref<PanelSupDragonGridController> supDragonGrid;
  engine::Ref<GridController> gridController;
  engine::Ref<UIMergeView> uiMergeView;
  engine::Ref<ShowUILootItemController> showUILoot;
  engine::Ref<PanelGamePlayMenuController> panelMenu;
  engine::Ref<UIMergeScrollTips> msTips;
  engine::Ref<ShowMoveLitDragonToMSController> showMoveLitDragonToMS;
  std::string goldAudioClip;
  std::vector<engine::Ref<engine::Object>> touchList;  // 0: keeps fingers off while a super dragon enters
  engine::Ref<PanelTapTapController> panelTapTap;
  engine::Ref<BtnEggController2> btnEgg;
  engine::Ref<GuideMergeDragon2> guideMergeDragon;
  engine::Ref<UIQuestTips> uiQuestTips;
  engine::Ref<PanelLitDragonController> goldDragon;
  engine::Ref<engine::Object> adAwardObj, tipsIAP;
  engine::Ref<UIAutoMergeController> autoMerge;

  void InitData();  // fills the scene, before anything in it starts
  engine::Routine EnterGame();
  engine::Routine IE_ShowDlg();
  void OnGameNetEvent(EEventType type, const GEventArg& arg);
  void OnGameIAPEvent(EEventType type, const GEventArg& arg);

  void ExecPlayerItem(int32_t index);  // uses one entry of the player's bag

  // The battle makes room for the open drawer of board cards.
  void InitTweenMovePanelSupDragon(engine::Ref<UIMergeView> view, float time);
  void MovePanelBattle(bool isUp);

  // Where rewards fly to.
  engine::Ref<engine::Object> GetMainUIGold() const;
  engine::Ref<engine::Object> GetMainUIGem() const;
  engine::Ref<engine::Object> GetMainUIMS() const { return GetMainUIGold(); }

  // --- for designers, in client/devtools. Enemies are those of a stage as shown, or of a wave set. ---
  void PrintBossPower();
  void PrintChallengeTowerBattlePower();
  void PrintBossInfo();
  static void PrintOneBossInfo(int32_t quality, int32_t star);
  static float GetOneBossPower(int32_t level);
  static float GetOneLevelNPCPower(int32_t level, int32_t method);
  static float GetOneLevelNPCInfo(int32_t stage, float& dps);             // their defence
  static float GetAllNPCInfo(int32_t level, int32_t method, float& dps);  // likewise
  static float GetPlayerDragonInfoByLevel(int32_t level, int32_t star, int32_t quality,
                                          float& defense);  // DPS
  // Prints and answers the lowest level that wins, or the highest that there is.
  static int32_t GetOneLevelMinPlayerInfo(int32_t stage, int32_t star, int32_t quality,
                                          int32_t playerStartLevel, const std::string& file);
  engine::Routine TestPopWin();

  // --- what the rules ask of the board ---
  bool GetOneEmptyId(int32_t& slot, engine::Vec3& position) override;
  void ResetOnePosInGridState(int32_t slot) override;
  engine::Vec3 GetPosInDragonRoot(int32_t cell) override;
  engine::Vec3 GetSupDragonPos() override;
  void AddMergeJumpEffect(engine::Ref<MemDragonMap> dragon) override;
  void StopMerge() override;
  void BeginMerge() override;
  void SetStopAutoMergeIE(bool stop) override;
  void OpenBossWarning(engine::Ref<MemStageChapter> stage) override;
  void PlayGoldSound() override;

  bool IsBoardBusy() override;
  bool IsGuideActive() override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  void ConnectTables(bool on);

  engine::Ref<MemStageChapter> stage_;  // that it has connected
  bool isGuided_ = false;               // the tutorial listens, too
  engine::Sequence seqMoveUpPanelBattle_;
};

}  // namespace VelGame
