// What the rules ask of the scene. This is their only way there: the scene's classes implement these
// interfaces and enter themselves in SceneHooks when they wake. Elsewhere, and in a test, nobody is entered
// and the rules run without.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/proto/msg.pb.h"
#include "engine/objects/object.h"

namespace VelGame {

class MemDragonMap;
class MemStageChapter;
class TrackEngine;

struct SceneHook {
  virtual ~SceneHook() = default;
};

// The board and its panels: GamePlayScene, which passes each call on to the object in charge.
struct BoardScene : SceneHook {
  // GridController. The first takes the slot; -1 when all are used.
  virtual bool GetOneEmptyId(int32_t& slot, engine::Vec3& position) = 0;
  virtual void ResetOnePosInGridState(int32_t slot) = 0;  // free again; below 0 does nothing
  virtual engine::Vec3 GetPosInDragonRoot(int32_t cell) = 0;
  virtual engine::Vec3 GetSupDragonPos() = 0;
  // UIMergeView, UIAutoMergeController, UIBossWarning
  virtual void AddMergeJumpEffect(engine::Ref<MemDragonMap> dragon) = 0;
  virtual void StopMerge() = 0;
  virtual void BeginMerge() = 0;
  virtual void SetStopAutoMergeIE(bool stop) = 0;  // the drawer's; each true needs one false
  virtual void OpenBossWarning(engine::Ref<MemStageChapter> stage) = 0;
  virtual void PlayGoldSound() = 0;
};

// The dragons that stand in the live scene, whichever it is: DragonController.
struct SceneDragons : SceneHook {
  virtual void DelDragonMap(engine::Ref<MemDragonMap> dragon) = 0;  // its model, its overlay and its table
  virtual void ReloadDragon(engine::Ref<MemDragonMap> dragon) = 0;
  virtual void SetDragonFire(bool on) = 0;
  virtual bool IsRandomEffectShown() = 0;  // the draw of a super dragon is being played
  // A path to that end point, counted from 1; start: where it begins in the dragons' root.
  virtual std::shared_ptr<TrackEngine> StartTrack(const std::string& track, int32_t endPoint,
                                                  engine::Vec2& start) = 0;

  int32_t waitEndTrackNum = 0;  // enemies still on their way to their end point
};

// Decides how a stage ends: StageSystem.
struct StageJudge : SceneHook {
  // Once a frame while its clock runs. True: time doesn't count for this stage.
  virtual bool CheckStageTime(MemStageChapter& stage) = 0;
};

// Alerts and dialogs: UISystem.
struct Screens : SceneHook {
  virtual void ShowAlertTableText(std::string_view key) = 0;
  virtual bool HasDlg(std::string_view name) = 0;
  // The opened dialog; none when the scene has no dialog of that name.
  virtual engine::Ref<engine::Object> OpenDlg(std::string_view name) = 0;
};

struct SceneHooks {
  static inline engine::Ref<BoardScene> board;
  static inline engine::Ref<SceneDragons> dragons;
  static inline engine::Ref<StageJudge> stages;
  static inline engine::Ref<Screens> screens;

  // Each of these does nothing when there is nobody to do it.
  static void ShowAlert(std::string_view key) {
    if (auto* here = screens.Get()) here->ShowAlertTableText(key);
  }
  // Opens the dialog and fills it through the interface below that it implements. What it announces may come
  // when the player is in a scene without it.
  template <class Dialog, class Fill>
  static void OpenDlg(Fill fill) {
    const bool isHere = screens && screens->HasDlg(Dialog::DlgName);
    const auto opened = isHere ? screens->OpenDlg(Dialog::DlgName) : nullptr;
    if (!opened) return;
    if (const auto dialog = opened->template Find<Dialog>())
      fill(*dialog);
    else
      engine::Log::Error(opened->Path() + " lacks the interface through which the rules fill it");
  }
  static void OpenDlg(std::string_view name) {
    if (auto* here = screens.Get()) here->OpenDlg(name);
  }
};

// The dialogs that the rules fill.
struct AwardDialog : SceneHook {
  static constexpr std::string_view DlgName = "DlgAwardInfo";
  virtual void InitData(const std::vector<Msg::ItemExecRet>& results) = 0;
};
struct NewDragonDialog : SceneHook {
  static constexpr std::string_view DlgName = "DlgGetNewDragon";
  virtual void InitData(int32_t dragonID) = 0;
};
struct NewRecordDialog : SceneHook {
  static constexpr std::string_view DlgName = "DlgNewRecord";
  virtual void ShowNewRecord(float seconds) = 0;
};
struct PassStageDialog : SceneHook {
  static constexpr std::string_view DlgName = "DlgPassStage";
  virtual void AddReward(const Msg::LootEntity& loot, const Msg::LootEntity* firstClearLoot) = 0;
};
struct FailureStageDialog : SceneHook {
  static constexpr std::string_view DlgName = "DlgFailureStage";
  virtual void Show() = 0;
};
struct FunctionUnlockDialog : SceneHook {
  static constexpr std::string_view DlgName = "DlgFunctionUnlock";
  virtual void SetShowFuncs(const std::vector<Msg::EUnlockFuncType>& functions) = 0;
  virtual void Show(Msg::EUnlockFuncType function) = 0;
};

}  // namespace VelGame
