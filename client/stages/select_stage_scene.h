// The scene in which the player chooses a map.
#pragma once
#include "client/startup/game_main_scene.h"
#include "client/ui/touch_controller.h"
#include "engine/ui/controls.h"

namespace VelGame {

// One map. Content shows it closed; the server says whether it is open.
class SelectStageController : public engine::Component {
  COMPONENT(SelectStageController)
 public:
  engine::Ref<engine::Object> mBgOpen, mBgClose;  // its picture, by whether it is open
  engine::Ref<engine::Object> mLockObj;           // only while it is closed
  engine::Ref<engine::Text> mRecord, unlockText, textExpNum;
  engine::Ref<engine::Object> dragonExp;  // what the map yields; only while it is open
  engine::Ref<TouchController> panelTouch;

  void SetBestRecord(int64_t record);
  void UnLockStage();
};

// Asks the server which maps are open and what the player has reached there. A tapped map, open or not, is
// asked for: the server decides. Then the loading scene takes over.
class SelectStageScene : public engine::Component {
  COMPONENT(SelectStageScene)
 public:
  // What the login brought. Whoever loads the scene sets it.
  static inline std::shared_ptr<GameMainScene::GameMainLoginMsgData> LoadData;

  engine::Ref<SelectStageController> gressObj, fireObj, waterObj, lightObj, darkObj;  // by map, in this order
  engine::Ref<engine::Object> guideSelectMap;  // points at the maps, at the first visit

  engine::Routine IE_InitView();
  void ItemClickListener(int32_t mapID);
  engine::Routine IE_LoadingScene(int32_t mapID);

 protected:
  void OnEnabled() override;
  void OnStarted() override;

 private:
  engine::Ref<SelectStageController> Tile(int32_t mapID) const;  // by 1000, 2000 ...; none for another number
  void OnGameNetEvent(EEventType type, const GEventArg& arg);
};

// A dialog with a plain list of stages. Whichever is tapped, the running stage becomes the first map's
// second.
class SelectStage : public engine::Component {
  COMPONENT(SelectStage)
 public:
  static constexpr std::string_view DlgName = "SelectStage";
  std::vector<engine::Ref<engine::Button>> StageList;

  void ClickStage(int32_t id);

 protected:
  void OnStarted() override;
};

}  // namespace VelGame
