#include "client/startup/game_loading_scene.h"

#include "client/battle/scenes/npc_controller.h"
#include "client/board/scenery/map_controller.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_define.h"
#include "client/net/requests.h"
#include "client/shop/iap_system.h"
#include "client/stages/stage_system.h"
#include "client/startup/game_system.h"
#include "client/startup/hot_fix_system.h"
#include "client/tutorial/guide_system.h"
#include "client/ui/curtain_controller.h"
#include "engine/system/device.h"
#include "engine/system/preferences.h"
#include "engine/system/random.h"

namespace VelGame {

static constexpr float waitTime = 0.5f;

void GameLoadingScene::OnEnabled() {
  ClientSystem::Instance().memData->ListenWhileEnabled(this, &GameLoadingScene::OnGameNetEvent);
}
void GameLoadingScene::OnDisabled() { seqTips_.Kill(); }
void GameLoadingScene::OnGameNetEvent(EEventType type, const GEventArg&) {
  if (type != EEventType::NetDisConnet) return;
  StopRoutines();  // or the play scene could still be asked for in this frame, and win
  ClientSystem::Instance().Init();
  engine::Scenes::Get().Load("GameMainScene");
}

void GameLoadingScene::OnStarted() {
  barLoad->imageBar->fill = 0;
  if (LoadData && LoadType == EGameLoadingType::EnterGame) LoadEnterGame(LoadData);
  if (LoadData && LoadType == EGameLoadingType::BattleChallengeTowerBackScene)
    LoadBattleChallengeTowerBackGame(LoadData);
  if (LoadData && LoadType == EGameLoadingType::ArenaBackScene) LoadArenaBackGame(LoadData);
  btnVerOk->onClick.Add(this, &GameLoadingScene::OpenUpdateAddress);
  textTips->object().Find<TouchController>()->onClick.Add(this, &GameLoadingScene::ShowTipsTween);
  ShowTipsTween();
}
void GameLoadingScene::LoadEnterGame(std::shared_ptr<GameMainLoginMsgData> loginData) {
  BeginLoading(IE_LoadEnterGame(std::move(loginData)));
}
void GameLoadingScene::LoadBattleChallengeTowerBackGame(std::shared_ptr<GameMainLoginMsgData>) {
  BeginLoading(IE_LoadBattleChallengeTowerBackGame());
}
void GameLoadingScene::BeginLoading(engine::Routine routine) {
  ++GameSystem::Instance().loginNum;
  barLoad->textLevel->text = TableText("TEXT_LOADING");
  Start(std::move(routine));
}
void GameLoadingScene::OpenUpdateAddress() {
  if (!strUpdateURL_.empty()) engine::Device::Get().OpenWebAddress(strUpdateURL_);
}

// The table of texts has the steps' names by what they are called here.
void GameLoadingScene::SetStatus(const std::string& text) { textLoad->text = TableText(text); }
void GameLoadingScene::SetAndLogStatus(const std::string& text) {
  SetStatus(text);
  engine::Log::Info(std::string(30, '>') + text);
}

// --- after a login ---

engine::Routine GameLoadingScene::IE_LoadEnterGame(std::shared_ptr<GameMainLoginMsgData> loginData) {
  constexpr float stepNum = 6;

  SetStatus("验证游戏版本");
  Msg::VersionCheck version;
  version.set_main(GameCfg::main_version);
  version.set_minor(GameCfg::minor_version);
  version.set_build(GameCfg::build_version);
  const auto verdict = co_await Request(version);
  if (verdict && verdict->verupdate() == Msg::VerMustUpdate) {
    strUpdateURL_ = verdict->updateurl();
    panelVerUpdate->Show();
    co_return;
  }
  co_await IE_ProgressBar(1 / stepNum, waitTime);

  HotFixSystem::Instance().SaveMD5();
  co_await IE_UpdatePatchHotfix();
  co_await IE_ProgressBar(2 / stepNum, waitTime);

  co_await IE_UpdateStaticTable(stepNum, 2);
  GameCfg::memDefine->ResetData();
  co_await IE_ProgressBar(3 / stepNum, waitTime);

  const std::string lang = engine::Preferences::GetText("Lang", LangSystem::GetSysLang());
  LangSystem::Instance().ResetTableLang(lang);
  engine::Log::Info("Init System Lang:" + lang);
  SetAndLogStatus("设置语言");
  co_await IE_ProgressBar(4 / stepNum, waitTime);

  barLoad->textLevel->text = TableText("TEXT_LOADING");
  SetAndLogStatus("初始化角色&关卡&商品");
  // What the server told may not fit this game's tables. There is nothing to play then.
  if (!engine::Guarded("login data", [&] { FillData(*loginData); }))
    co_return SetStatus("TEXT_LOGIN_DATA_ERR");
  co_await IE_ProgressBar(5 / stepNum, waitTime);

  SetAndLogStatus("加载游戏场景");
  co_await IE_ProgressBar(1, waitTime);
  if (StageSystem::Instance().memData) NPCController::playNPCWave = false;  // until the play scene's entry
  EnterPlayScene("CanyonScene");
  SetAndLogStatus("加载完成");
  Clear();
}

void GameLoadingScene::FillData(const GameMainLoginMsgData& loginData) {
  const auto& player = *loginData.loginRes2;
  Player().ResetData();
  Player().InitData(*loginData.loginRes1, player);
  Player().shopsTime = loginData.time;
  IAPSystem::Instance().InitProducts(player.iapinfores());
  auto& stages = StageSystem::Instance();
  stages.ClearData();
  stages.InitData(player.stagechapterid(), player.stagechapternum(), *loginData.stageStepInfo);
  stages.InitMapMaxStage(player);
  GuideSystem::Instance().memData->InitSTData(player.guideid(), player.guidestate() != 0);
  GuideSystem::Instance().Start();
  GameSystem::Instance().isPlayOfflineReward = player.offlinereward().nowgoldnum() > 0;
}

// --- back from the tower or the arena ---

engine::Routine GameLoadingScene::IE_LoadBattleChallengeTowerBackGame() {
  SetStatus("初始化角色&关卡");
  auto& stages = StageSystem::Instance();
  stages.ClearData();
  stages.ReInitData();
  // A stage that was won just before the player left may have ended its step, or was the first win there.
  if (const auto stage = stages.memData; stage && stage->StageStepRes)
    if (const auto step = co_await Request(stages.StepRequest(stage->StageNum))) stage->StageStepRes = *step;
  GuideSystem::Instance().Start();
  co_await IE_ProgressBar(0.5f, waitTime);
  SetStatus("加载游戏场景");
  co_await IE_ProgressBar(1, waitTime);
  EnterPlayScene("StarrySkyScene");
  SetStatus("加载完成");
  Clear();
}

// --- into the play scene ---

// The map that belongs to the running stage.
static std::string MapOfStage(const std::string& defaultMap) {
  const auto stage = StageSystem::Instance().memData;
  if (!stage || !stage->StageStepRes) return defaultMap;
  const int32_t stageID = stage->StageStepRes->stageid();
  const auto record = CfgMgr::FindRecord<Config::stage_map>(stageID / 1000);
  if (record && engine::Scenes::Exists(record->scene_name()))
    return MapController::sceneName = record->scene_name();
  engine::Log::Error("Stage " + std::to_string(stageID) + " has no map; " + defaultMap + " takes its place.");
  return MapController::sceneName = defaultMap;
}

// The two are prepared side by side, so that the play scene has its map from its first frame on.
void GameLoadingScene::EnterPlayScene(const std::string& defaultMap) {
  using enum engine::LoadSceneMode;
  std::string scene = std::exchange(nextScene, {});
  if (scene.empty()) scene = "GamePlayScene";
  Start(IE_LoadSceneAsync(scene, Single, true));
  if (const auto curtain = CurtainController::instance) curtain->PlayFadeIn();
  if (scene == "GamePlayScene") Start(IE_LoadSceneAsync(MapOfStage(defaultMap), Additive, true));
}

engine::Routine GameLoadingScene::IE_LoadSceneAsync(std::string sceneName, engine::LoadSceneMode mode,
                                                    bool active) {
  auto load = engine::Scenes::Get().LoadAsync(sceneName, mode);
  if (active) load.Activate();
  for (; load.Progress() < 0.9f; co_await engine::NextFrame())
    engine::Log::Info(engine::Format("{0} progress:{1}", sceneName, load.Progress()));
  engine::Log::Info(engine::Format("{0} end progress:{1}", sceneName, load.Progress()));
}

// --- what is seen ---

engine::Routine GameLoadingScene::IE_ProgressBar(float endAmount, float time) {
  const engine::Ref<UILevelProgressController> bar = barLoad;
  const auto show = [bar] { bar->SetLevel(int32_t(std::nearbyint(*bar->imageBar->fill * 100))); };
  if (time <= 0) {
    bar->imageBar->fill = endAmount;
    show();
    co_return;
  }
  co_await engine::FillTo(bar->imageBar, endAmount, time).OnMove(this, show);
}

// Each tip fades in, stays and fades out; then comes the next one.
void GameLoadingScene::ShowTipsTween() {
  if (strTips.empty()) return;
  seqTips_.Kill();
  textTips->SetAlpha(0);
  seqTips_ = engine::Sequence(this);
  seqTips_.Call([this] { ShowNextTip(); })
      .Append(engine::ColourTo(textTips, {1, 1, 1, 1}, 0.25f))
      .Interval(3)
      .Append(engine::ColourTo(textTips, {0, 0, 0, 0}, 1.25f))
      .Loops(-1);
}
void GameLoadingScene::ShowNextTip() {
  const auto count = int32_t(strTips.size());
  strTipsIndex_ = strTipsIndex_ < 0 ? engine::Random::Shared().Int(0, count) : (strTipsIndex_ + 1) % count;
  textTips->text = TableText(strTips[size_t(strTipsIndex_)]);
}

FIELDS(GameLoadingScene, textLoad, barLoad, panelVerUpdate, btnVerOk, textTips, strTips)

}  // namespace VelGame
