/*
 * Fills five map tiles from two server requests and, after a tap, carries the player into the
 * chosen map. Entering asks for the map first, then repeats both login requests, writes the new
 * stage into the second reply, fetches the stage steps and hands LoadData to the loading scene.
 * That order matters, since later requests use the stage that the first one returned. SelectStage
 * is a separate dialog that works on the running stage alone.
 */
#include "client/stages/select_stage_scene.h"

#include "client/core/lang_system.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/net/requests.h"
#include "client/stages/stage_system.h"
#include "client/startup/game_loading_scene.h"
#include "client/ui/dialog.h"
#include "client/ui/dialog_common.h"
#include "client/ui/net_notices.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"

namespace VelGame {

// --- a map ---

void SelectStageController::SetBestRecord(int64_t record) {
  mRecord->text = TableFormat("TEXT_BEST_RECORD", record);
}
void SelectStageController::UnLockStage() {
  mBgOpen->Show();
  dragonExp->Show();
  mBgClose->Hide();
  mLockObj->Hide();
}

// --- the scene ---

engine::Ref<SelectStageController> SelectStageScene::Tile(int32_t mapID) const {
  const engine::Ref<SelectStageController> tiles[] = {gressObj, fireObj, waterObj, lightObj, darkObj};
  const int32_t index = mapID / 1000 - 1;
  // 4000 gives index 3, which is lightObj. 0, 4001 and 6000 give null, so callers can pass on
  // whatever id the server sends and test the result.
  return mapID % 1000 == 0 && index >= 0 && index < int32_t(std::size(tiles)) ? tiles[index] : nullptr;
}

void SelectStageScene::OnEnabled() {
  ClientSystem::Instance().memData->ListenWhileEnabled(this, &SelectStageScene::OnGameNetEvent);
}
void SelectStageScene::OnStarted() {
  // The loop ends at the first id without a tile, normally 6000. A tile left unset in the scene
  // would end it earlier and leave those after it without a listener.
  for (int32_t mapID = 1000; const auto tile = Tile(mapID); mapID += 1000)
    tile->panelTouch->onClick.Add(this, [this, mapID] { ItemClickListener(mapID); });
  BGMController::PlayTrack(2);
  Start(IE_InitView());
}
void SelectStageScene::OnGameNetEvent(EEventType type, const GEventArg& arg) {
  AnswerNetEvent(type, arg);
  ShowCloseServerNote(type, arg);
}

engine::Routine SelectStageScene::IE_InitView() {
  const WaitScreen wait;
  const auto records = co_await Request(Msg::StageChapterMaxRecords());
  for (int i = 0; records && i < records->records_size(); ++i) {
    const auto tile = Tile(records->records(i).stageid());
    if (!tile) continue;
    tile->SetBestRecord(int64_t(records->records(i).stagenum()) + 1);
    // dragonlvexp is matched to records by index but may be shorter. The tile then keeps the text
    // it has.
    if (i < records->dragonlvexp_size())
      tile->textExpNum->text = engine::Format("{0}/s", records->dragonlvexp(i) * 60);
  }

  const auto maps = co_await Request(Msg::SelectedMapSceneInfo());
  auto& rules = DataSystem::Instance();
  if (maps) {
    for (auto& map : maps->unlockmap()) {
      // chapterindex counts from 0 while tiles go by thousands: 2 becomes 3000, which is waterObj.
      const auto tile = Tile((map.chapterindex() + 1) * 1000);
      if (!tile) continue;
      if (map.unlockstate() == 1) tile->UnLockStage();
      tile->unlockText->text = TableFormat("TEXT_UNLOCK_MAP_STAGE_NUM", int64_t(map.unlockstagenum()) + 1);
    }
    rules.memPlayer->unlockTypes.assign(maps->unlockfunc().begin(), maps->unlockfunc().end());
  }
  // Read before UnlockFunc is called below, because the function still being locked is what marks
  // the first visit.
  const bool isFirstVisit = !rules.IsUnlockFunc(Msg::EUFSelectedMap);
  if (guideSelectMap) guideSelectMap->SetActive(isFirstVisit);
  if (isFirstVisit) rules.UnlockFunc(Msg::EUFSelectedMap);
}

void SelectStageScene::ItemClickListener(int32_t mapID) { Start(IE_LoadingScene(mapID)); }

engine::Routine SelectStageScene::IE_LoadingScene(int32_t mapID) {
  const WaitScreen wait;
  Msg::EnterNewStage enter;
  enter.set_stageid(mapID);
  const auto stage = co_await Request(enter);
  // A -1 in either field counts as a refusal, just like no reply. LoadData is tested here because
  // all that follows reads from it or writes to it.
  if (!stage || stage->stageid() == -1 || stage->stagenum() == -1 || !LoadData) co_return;

  // The game goes on from these two. Those that were handed over are old: what was merged or hatched since
  // then would be done again, and this screen's own guide be lost.
  Msg::PlayerLogin1 first;
  Msg::PlayerLogin2 second;
  // Both ids come from the old loginRes2, so they have to be read before it is replaced further
  // down.
  first.set_playerid(LoadData->loginRes2->id());
  second.set_playerid(LoadData->loginRes2->id());
  const auto extras = co_await Request(first);
  const auto player = co_await Request(second);
  // The map is entered, so after a refusal the title's login leads there.
  if (!extras || !player) co_return engine::Scenes::Get().Load("GameMainScene");
  LoadData->loginRes1 = extras;
  LoadData->loginRes2 = player;
  // The stage goes into the new reply. Written before the assignment above, it would be lost along
  // with the old one.
  LoadData->loginRes2->set_stagechapterid(stage->stageid());
  LoadData->loginRes2->set_stagechapternum(stage->stagenum());

  Msg::StageChapterStepInfo request;
  const auto [begin, end] = StageSystem::GetStageChapterStep(stage->stagenum());
  request.set_stageid(stage->stageid());
  request.set_beginstagenum(begin);
  request.set_endstagenum(end);
  const auto step = co_await Request(request);
  // The player stays on this screen, but LoadData already holds the new replies, so another tap
  // goes on from those.
  if (!step) co_return;
  LoadData->stageStepInfo = step;
  // The loading scene gets its input through these statics, so they are set before Load is called.
  GameLoadingScene::LoadType = EGameLoadingType::EnterGame;
  GameLoadingScene::LoadData = LoadData;
  BGMController::PlayTrack(0);
  engine::Scenes::Get().Load("GameLoadingScene");
}

// --- the list ---

void SelectStage::OnStarted() {
  for (size_t i = 0; i < StageList.size(); ++i)
    StageList[i]->clicked.Add(this, [this, i] { ClickStage(int32_t(i)); });
}
void SelectStage::ClickStage(int32_t id) {
  engine::Log::Info("ClickStage:" + std::to_string(id));
  object().Need<DialogCommon>().Close();
  if (const auto stage = StageSystem::Instance().memData) stage->InitSTData(1001, 1);
}

FIELDS(SelectStage, StageList)
FIELDS(SelectStageController, mBgOpen, mBgClose, mLockObj, mRecord, unlockText, textExpNum, dragonExp,
       panelTouch)
FIELDS(SelectStageScene, gressObj, fireObj, waterObj, lightObj, darkObj, guideSelectMap)

}  // namespace VelGame
