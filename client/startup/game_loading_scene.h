// The loading scene: between the title, or another fight, and the play scene.
#pragma once
#include "client/startup/game_main_scene.h"
#include "client/ui/progress_bars.h"
#include "client/ui/touch_controller.h"
#include "engine/objects/scene.h"

namespace VelGame {

enum class EGameLoadingType { Null, EnterGame, BattleChallengeTowerBackScene, ArenaBackScene };

// Brings the game up to date with the server, fills the data tables from what the login brought, and loads
// the play scene with its map. Whoever wants it sets LoadType and loads "GameLoadingScene". A lost connection
// leads back to the title scene.
class GameLoadingScene : public engine::Component {
  COMPONENT(GameLoadingScene)
 public:
  using EGameLoadingType = VelGame::EGameLoadingType;
  using GameMainLoginMsgData = GameMainScene::GameMainLoginMsgData;
  static inline EGameLoadingType LoadType = EGameLoadingType::Null;
  static inline std::shared_ptr<GameMainLoginMsgData> LoadData;  // of the last login; kept until the next one
  // Where a developer wants the next loading to end. No story is told on the way there.
  static inline std::string nextScene;

  engine::Ref<engine::Text> textLoad;  // what is being done
  engine::Ref<UILevelProgressController> barLoad;
  engine::Ref<engine::Object> panelVerUpdate;  // shown when this version is too old to play
  engine::Ref<TouchController> btnVerOk;
  engine::Ref<engine::Text> textTips;  // with a TouchController: a tap brings the next one
  std::vector<std::string> strTips;    // text keys

  // The scene's start calls one of these, by LoadType.
  void LoadEnterGame(std::shared_ptr<GameMainLoginMsgData> loginData);
  void LoadBattleChallengeTowerBackGame(std::shared_ptr<GameMainLoginMsgData> loginData);
  void LoadArenaBackGame(std::shared_ptr<GameMainLoginMsgData> loginData) {
    LoadBattleChallengeTowerBackGame(loginData);
  }
  void ShowTipsTween();  // the next tip, from its beginning
  static void Clear() { LoadType = EGameLoadingType::Null; }

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;

 private:
  engine::Routine IE_LoadEnterGame(std::shared_ptr<GameMainLoginMsgData> loginData);
  engine::Routine IE_LoadBattleChallengeTowerBackGame();
  engine::Routine IE_UpdatePatchHotfix();
  engine::Routine IE_UpdateStaticTable(float stepNum, int32_t nowStep);
  engine::Routine IE_UpdateStatciTableItem(std::string tableName);
  engine::Routine IE_ProgressBar(float endAmount, float time);
  // Ends when the scene is ready to come. active: it then does, at the end of the frame.
  static engine::Routine IE_LoadSceneAsync(std::string sceneName, engine::LoadSceneMode mode, bool active);

  void EnterPlayScene(const std::string& defaultMap);
  void BeginLoading(engine::Routine routine);
  static void FillData(const GameMainLoginMsgData& loginData);
  void SetStatus(const std::string& text);
  void SetAndLogStatus(const std::string& text);
  void OpenUpdateAddress();
  void ShowNextTip();
  void OnGameNetEvent(EEventType type, const GEventArg& arg);

  std::string strUpdateURL_;
  int32_t strTipsIndex_ = -1;
  engine::Sequence seqTips_;
};

}  // namespace VelGame
