/*
 * Sets up the play scene, takes it down again, and passes events and requests between the client's
 * tables and the scene's panels. Creation publishes the controllers and makes the dragon table;
 * enabling fills the scene and then connects the listeners; the start runs a routine that opens
 * the waiting dialogs and only then lets the enemies come. Disabling takes the listeners off first
 * and deletes the table afterwards. The calls that the rules make are handed on to the grid, the
 * merge panels or the boss warning, which do the work.
 */
#include "client/board/scene/game_play_scene.h"

#include "client/battle/scenes/npc_controller.h"
#include "client/battle/scenes/quick_battle_effect_controller.h"
#include "client/battle/ui/ui_boss_warning.h"
#include "client/battle/weapons/bullet_system.h"
#include "client/board/boosters/panel_lit_dragon_controller.h"
#include "client/board/boosters/panel_tap_tap_controller.h"
#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/drawer/ui_auto_merge_controller.h"
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/hud/panel_game_play_menu_controller.h"
#include "client/board/hud/panel_game_play_money_info.h"
#include "client/board/hud/panel_game_play_top_info.h"
#include "client/board/hud/show_loot_item_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/grid_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/board/scenery/map_controller.h"
#include "client/board/scrolls/scroll_progress.h"
#include "client/core/lang_system.h"
#include "client/core/quality_controller.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/data/item_system.h"
#include "client/data/mem_stage_chapter.h"
#include "client/net/requests.h"
#include "client/services/award_dialogs.h"
#include "client/services/btn_sr_box_controller.h"
#include "client/services/dlg_save_reward_box.h"
#include "client/services/dlg_seven_day_award.h"
#include "client/shop/iap_system.h"
#include "client/shop/purchase_gifts.h"
#include "client/stages/dlg_unlock_map.h"
#include "client/stages/level_bar_controller.h"
#include "client/stages/stage_system.h"
#include "client/startup/game_system.h"
#include "client/team/dragon_3d_image.h"
#include "client/tutorial/guide_merge_dragon.h"
#include "client/tutorial/guide_system.h"
#include "client/tutorial/quest_tips.h"
#include "client/ui/net_notices.h"
#include "client/ui/panel_alert_controller.h"
#include "client/ui/panel_dialog_controller.h"
#include "client/ui/ui_popup_windows.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/system/preferences.h"

namespace VelGame {

using engine::Vec3;

// --- coming and going ---

void GamePlayScene::OnCreated() {
  // Called for its effect alone: the result is dropped, and it comes before the other singletons
  // used here.
  GameSystem::Instance();
  Instance = this;
  PanelDialogController::activity = static_cast<SceneActivity*>(this);
  Guide = object().Find<GuideController>();
  if (Guide && !Guide->IsEnabled()) Guide = nullptr;  // a developer's variant: masks would cover its tools
  Quality = object().Find<QualityController>();
  QuickBattleEffect = object().Find<QuickBattleEffectController>();
  Map = object().Find<MapController>();
  ShowLootItem = object().Find<ShowLootItemController>();
  Dragon = object().Find<DragonController>();
  Bullet = object().Find<BulletController>();
  SoundEffect = SoundEffectController::instance;
  // OnDisabled sets both hooks back to null, so whoever uses them must expect null once the scene
  // is disabled.
  SceneHooks::board = static_cast<BoardScene*>(this);
  SceneHooks::dragons = static_cast<SceneDragons*>(Dragon.Get());
  auto& dragons = DragonSystem::Instance();
  dragons.dragonCtrl = Dragon;
  dragons.sceneType = DragonSystem::DragonSceneType::PlayScene;
  // Has to exist before OnEnabled, which fills it and connects its listeners; OnDisabled deletes
  // it.
  memData = MemTableBase::CreateTable<MemGamePlay>("MemGamePlay");
  memData->memType = MemGamePlay::MemGamePlayType::PlayScene;
  auto& stages = StageSystem::Instance();
  stages.npcController = object().Find<NPCController>();
  if (!ClientSystem::Instance().Connected()) stages.InitST(1000, 0);
}

// Not when it is created: the camera and the panels are there only now.
void GamePlayScene::OnEnabled() {
  // Filling comes first, so the listeners that ConnectTables adds hear nothing of the table being
  // filled.
  InitData();
  ConnectTables(true);
}

void GamePlayScene::OnDisabled() {
  // Has to come first: it still needs memData, which is deleted below, and Guide, which is set to
  // null. With Guide already null its listener would be skipped and stay on the stage table.
  ConnectTables(false);
  Instance = nullptr;
  Guide = nullptr;
  SceneHooks::board = nullptr;
  SceneHooks::dragons = nullptr;
  DragonController::TakeDrawnItems(*memData);  // what a draw has won outlasts its effect
  memData->Delete();
  DragonSystem::Instance().dragonCtrl = nullptr;
  DragonSystem::Instance().Reset();
}

// Who hears whom while the scene is there.
void GamePlayScene::ConnectTables(bool on) {
  // One lambda serves both ways, so the pairs that are added are also the pairs that are removed.
  // A missing table or listener is skipped, so panels that the scene leaves out need no check of
  // their own.
  const auto connect = [on](auto source, auto* listener, auto method) {
    if (!source || !listener) return;
    if (on)
      source->AddListener(listener, method);
    else
      source->RmListener(listener, method);
  };
  auto& rules = DataSystem::Instance();
  auto& stages = StageSystem::Instance();
  auto& tutorial = GuideSystem::Instance();
  // Taken only when connecting. If StageSystem holds another table by the time the scene goes, the
  // listeners are still removed from the one they were added to.
  if (on) stage_ = stages.memData;
  connect(memData, &stages, &StageSystem::OnGamePlayEvent);
  connect(rules.memPlayer, memData.Get(), &MemGamePlay::OnGameDataEvent);
  connect(stage_, &rules, &DataSystem::OnGameStageEvent);
  connect(stage_, memData.Get(), &MemGamePlay::OnGameStageEvent);
  connect(stage_, Guide.Get(), &GuideController::OnGameStageEvent);
  connect(ClientSystem::Instance().memData, this, &GamePlayScene::OnGameNetEvent);
  connect(IAPSystem::Instance().memData, this, &GamePlayScene::OnGameIAPEvent);
  // Remembered for the same reason: if the tutorial ended while the scene was on, asking again at
  // the end would give false and leave its three listeners connected.
  if (on) isGuided_ = tutorial.IsGuideStep();
  if (isGuided_) {
    connect(memData, tutorial.memData.Get(), &MemGuide::OnGamePlayEvent);
    connect(stage_, tutorial.memData.Get(), &MemGuide::OnGameStageEvent);
    connect(rules.memPlayer, tutorial.memData.Get(), &MemGuide::OnGameDataEvent);
  }
  if (guideMergeDragon) {
    connect(memData, guideMergeDragon.Get(), &GuideMergeDragon2::OnGamePlayEvent);
    connect(stage_, guideMergeDragon.Get(), &GuideMergeDragon2::OnStageEvent);
    connect(tutorial.memData, guideMergeDragon.Get(), &GuideMergeDragon2::OnGuideEvent);
  }
  if (on)
    OnPush<Msg::NotifyUnlockMap>(this, [](auto push) {
      if (const auto notice = OpenDlg<DlgUnlockMap>()) notice->InitData(push->mapidx());
    });
  else
    ClientSystem::Instance().UnregisterMessage(Msg::TheNotifyUnlockMap);
}

void GamePlayScene::OnStarted() {
  BGMController::PlayTrack(1);
  Start(EnterGame());
}

void GamePlayScene::InitData() {
  engine::Preferences::SetInt("EnterStorySet", 0);
  auto& ui = UISystem::Instance();
  ui.Init();
  const auto camera = engine::Camera::Main();
  // The height of the camera above the dragons' root: a camera at 12 over a root at 2 gives 10.
  // GridController uses it to turn places on the screen into places in the scene, so it must be
  // set before the grid starts.
  ui.dragonCameraHeight = camera->object().WorldPosition().y - Dragon->dragonMapRoot->WorldPosition().y;
  memData->InitGamePlayDragons();
  Dragon->InitDragon();
  const auto stage = StageSystem::Instance().memData;
  if (uiTopGPInfo) {
    uiTopGPInfo->InitMemPlayer(DataSystem::Instance().memPlayer);
    uiTopGPInfo->InitMemStage(stage);
  }
  if (levelBarController) levelBarController->InitMemStage(stage);
  if (Guide) Guide->Init();
}

engine::Routine GamePlayScene::EnterGame() {
  Dragon->SetDragonFire(true);
  co_await IE_ShowDlg();
  // Asked only after the dialogs are closed. On false neither the wave flag nor the first group is
  // set, so this routine brings no enemies.
  if (!GuideSystem::Instance().IsCanAddNpc()) co_return;
  Dragon->SetDragonFire(true);
  NPCController::playNPCWave = true;
  if (const auto waves = object().Find<NPCController>()) waves->InitCurrGroup();
}

// What waits for the player, one after the other. The enemies come when all of it is closed.
engine::Routine GamePlayScene::IE_ShowDlg() {
  auto& ui = UISystem::Instance();
  // Gives null when there is no dialog panel. The test "closed" below takes null as closed, so a
  // dialog that can't be opened doesn't hold up the entry.
  const auto open = [](std::string_view name) {
    const auto panel = UISystem::Instance().panelDlg;
    return panel ? panel->OpenDlg(name) : nullptr;
  };
  // The player has left, or lost the connection, before its dragon came.
  const auto scroll = DataSystem::Instance().CheckMergeScrollState();
  // Read before a dialog opens, but used only after the last one has closed. The test of maxNum
  // keeps 0 of 0 from counting as full; 5 of 5 does count.
  const bool isScrollFull = scroll.maxNum > 0 && scroll.nowNum >= scroll.maxNum;
  engine::Ref<DialogCommon> last;
  const auto closed = [&last] { return !last || !last->object().IsActive(); };

  // The list is emptied before its first dialog opens, so a name is opened once, and one added
  // meanwhile goes into the fresh list. These dialogs are not waited for, as "last" stays unset.
  for (auto& name : std::exchange(ui.gamePlaySceneAutoOpenDlgList, {})) open(name);
  const auto& info = Player().extInfo;
  if (info.srbox().items_size() > 0)
    last = open(DlgSaveRewardBox::DlgName);
  else if (info.has_srbox() && btnSRBox)
    btnSRBox->BeginTime();  // it was emptied not long ago
  // Passes at once when the box had no items, since nothing was opened then.
  co_await engine::Until(closed);
  if (DlgIAPFirstGift::IsCanGetAward()) {
    last = open(DlgIAPFirstGift::DlgName);
    co_await engine::Until(closed);
  }
  // Asked anew after the wait: a first gift that was claimed in its dialog lets this one follow,
  // while one that is still to be had holds it back.
  if (!DlgIAPFirstGift::IsCanGetAward() && DlgIAPSevenDay::IsCanShow()) {
    last = open(DlgIAPSevenDay::DlgName);
    co_await engine::Until(closed);
  }
  // Without an award "last" is still null or the dialog that was closed before, and the wait below
  // ends at once.
  if (DlgSevenDayAward::IsCanGetAward()) last = open(DlgSevenDayAward::DlgName);
  co_await engine::Until(closed);

  if (autoMerge && autoMerge->object().IsActive()) autoMerge->InitMergeState();
  if (isScrollFull) DataSystem::Instance().GetMergeScrollDragon();
  // For a step of type 0 the 8.5 seconds hold back everything below, and the enemies too, because
  // EnterGame waits for this routine. Other steps go straight on.
  if (const auto& tutorial = GuideSystem::Instance(); Guide && tutorial.IsGuideStep()) {
    constexpr int32_t quest = 0;
    Guide->InitGuide(tutorial.memData);
    if (const auto& step = tutorial.memData->stData; step && step->guaid_type() == quest)
      co_await engine::Seconds(8.5f);
  }
  if (panelMenu) panelMenu->CheckAllRedPoint();
  if (Player().hasDailyQuest) ClientSystem::Instance().memData->SendEvent(EEventType::NotifyNewDailyTask);
  if (adAwardObj) adAwardObj->SetActive(DataSystem::Instance().IsUnlockFunc(Msg::EUFADAward));
}

// --- the network ---

void GamePlayScene::OnGameNetEvent(EEventType type, const GEventArg& arg) {
  const auto& ui = UISystem::Instance();
  AnswerNetEvent(type, arg);
  ShowCloseServerNote(type, arg);
  if (const auto* text = arg.Get<std::string>(0); text && type == EEventType::NetMsgFail)
    UISystem::Instance().ShowAlterText(*text);
  if (type == EEventType::NotifyNewAchievement && ui.uiPopupWindows) {
    ui.uiPopupWindows->AddPopupWindows(UIPopupItem::UIPopupEnum::Achievement, 0);
  } else if (type == EEventType::NotifyNewDailyTask && ui.uiPopupWindows) {
    ui.uiPopupWindows->AddPopupWindows(UIPopupItem::UIPopupEnum::DailyTask, 0);
  }
}

// Shows what a purchase has brought; of several, each in its turn. A super dragon has its own dialog.
static engine::Routine IE_ShowPurchase(std::vector<Msg::ItemExecRet> results) {
  // The results are held by value, because this routine may wait for many frames, long after the
  // event and its argument are gone.
  if (IsDlgOpen<DlgAwardInfo>()) co_await engine::Until([] { return !IsDlgOpen<DlgAwardInfo>(); });
  ShowUnlessDragon(results);
}
void GamePlayScene::OnGameIAPEvent(EEventType type, const GEventArg& arg) {
  if (const auto* bought = IAPGrantResult::Of(type, arg)) Start(IE_ShowPurchase(bought->itemRet));
}

void GamePlayScene::ExecPlayerItem(int32_t index) {
  const auto player = DataSystem::Instance().memPlayer;
  // An index outside the bag sends nothing: with 3 entries, 0 to 2 are accepted.
  if (index < 0 || size_t(index) >= player->items.size()) return;
  Msg::UseItem request;
  auto& use = *request.add_useentity();
  // Index, id and number all describe the same entry. The bag is not changed here; the effects
  // come with the reply and are carried out by ItemSystem.
  use.set_useindex(index);
  use.mutable_item()->set_id(player->items[size_t(index)]->id());
  use.mutable_item()->set_num(player->items[size_t(index)]->num());
  Request(request, [](auto& reply) { ItemSystem::Instance().ExecItems(reply.execret()); });
}

// --- what the rules ask of the board ---

bool GamePlayScene::GetOneEmptyId(int32_t& slot, Vec3& position) {
  // The slot that is found is also taken. Whoever asks has to fill it or give it back with
  // ResetOnePosInGridState, or it stays blocked.
  return gridController->GetOneEmptyId(slot, position);
}
void GamePlayScene::ResetOnePosInGridState(int32_t slot) { gridController->ResetOnePosInGridState(slot); }
Vec3 GamePlayScene::GetPosInDragonRoot(int32_t cell) { return gridController->GetPosInDragonRoot(cell); }
Vec3 GamePlayScene::GetSupDragonPos() { return gridController->GetSupDragonPos(); }
void GamePlayScene::AddMergeJumpEffect(engine::Ref<MemDragonMap> dragon) {
  // Like the calls below, this does nothing when the scene lacks the panel or sound it needs, so
  // the rules needn't ask first.
  if (uiMergeView) uiMergeView->AddMergeJumpEffect(dragon);
}
void GamePlayScene::StopMerge() {
  if (autoMerge) autoMerge->StopMerge();
}
void GamePlayScene::BeginMerge() {
  if (autoMerge) autoMerge->BeginMerge();
}
void GamePlayScene::SetStopAutoMergeIE(bool stop) {
  if (uiMergeView) uiMergeView->SetStopAutoMergeIE(stop);
}
void GamePlayScene::OpenBossWarning(engine::Ref<MemStageChapter> stage) {
  if (uiBossWarning) uiBossWarning->Open(stage);
}
void GamePlayScene::PlayGoldSound() {
  if (!goldAudioClip.empty()) SoundEffectController::PlaySound(goldAudioClip);
}

// --- the battle makes room for the drawer ---

void GamePlayScene::InitTweenMovePanelSupDragon(engine::Ref<UIMergeView> view, float time) {
  // The targets are worked out once, from the sizes at this moment. With a view 400 high, an area
  // 1000 high ends 600 high and anchored at 400, and the formation ends at 0.7 * 400 = 280. Widths
  // and x stay as they are.
  const float height = view->rect().Height();
  const engine::Ref<engine::Object> area = supDragonMoveArea, formation = supDragonGrid->object();
  const engine::Vec2 size = area->rect()->Size();
  seqMoveUpPanelBattle_ = engine::Sequence(this);
  // The two joined moves run along with the resizing, so the whole takes "time", not three times
  // as long.
  seqMoveUpPanelBattle_.Append(engine::SizeTo(area, {size.x, size.y - height}, time))
      .Join(engine::MoveAnchoredTo(area, {area->rect()->Anchored().x, height}, time))
      .Join(engine::MoveAnchoredTo(formation, {formation->rect()->Anchored().x, 0.7f * height}, time));
  // Left paused, so nothing moves until MovePanelBattle plays it; this method has to run before
  // that one.
  seqMoveUpPanelBattle_.Pause();
}
void GamePlayScene::MovePanelBattle(bool isUp) {
  // One sequence serves both ways: closing the drawer is the same movement reversed, not a second
  // set of targets.
  if (isUp)
    seqMoveUpPanelBattle_.PlayForward();
  else
    seqMoveUpPanelBattle_.PlayBackwards();
}

static engine::Ref<engine::Object> IconOf(const GamePlayScene& scene, size_t slot) {
  // Null when there is no money panel or it has too few icons, so callers must check. Slot 0 is
  // the gold and slot 1 the gem.
  if (!scene.uiMoneyInfo || slot >= scene.uiMoneyInfo->imageIcons.size()) return nullptr;
  return scene.uiMoneyInfo->imageIcons[slot]->object();
}
engine::Ref<engine::Object> GamePlayScene::GetMainUIGold() const { return IconOf(*this, 0); }
engine::Ref<engine::Object> GamePlayScene::GetMainUIGem() const { return IconOf(*this, 1); }

bool GamePlayScene::IsBoardBusy() {
  // The controller is cleared when the scene is disabled, and the board then counts as not busy.
  // Otherwise one entering dragon or an active random effect is enough.
  const auto dragons = DragonSystem::Instance().dragonCtrl;
  return dragons &&
         (dragons->EnterDragonNum > 0 || (dragons->randomEffect && dragons->randomEffect->IsActive()));
}
// Guide is also null when its component was disabled at creation, and the answer is then false.
bool GamePlayScene::IsGuideActive() { return Guide && Guide->HasGuideActive(); }

FIELDS(GamePlayScene, msTips, showMoveLitDragonToMS, UIEgg, UIEgg2, Egg3DRoot, UIEagg2Ani, eggAniTime,
       flyEggPos, panelAlter, panelDlg, uiPopupWindows, uiottomGPInfo, litDragonMoveArea, supDragonMoveArea,
       virDragonMoveArea, mergeLitDragonArea, saveRewardBox, btnSRBox, camera3DUI, dragon3DController,
       supDragonGrid, gridController, uiMergeView, uiTopGPInfo, uiMoneyInfo, levelBarController, panelMenu,
       showUILoot, goldAudioClip, touchList, panelTapTap, btnEgg, guideMergeDragon, uiQuestTips, goldDragon,
       adAwardObj, tipsIAP, autoMerge, uiBossWarning, bossBloodCtrl, PrintBossPower,
       PrintChallengeTowerBattlePower, PrintBossInfo)

}  // namespace VelGame
