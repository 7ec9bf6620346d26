// What the rules announce, as it is seen, entered in the player's account, and told to the server.
#include "client/battle/scenes/movers.h"
#include "client/battle/ui/carmera_shock_controllr.h"
#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/grid_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/board/scenery/scene_effects.h"
#include "client/board/scrolls/scroll_progress.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"
#include "client/ui/dlg_locked_screen.h"
#include "client/ui/ui_system.h"

namespace VelGame {

using Dragon = DragonController::Dragon;
using SceneType = DragonSystem::DragonSceneType;

// An empty clip name means silence, so callers pass their clip fields without a check.
static void Play(const std::string& clip) {
  if (!clip.empty()) SoundEffectController::PlaySound(clip);
}
// ToDragonPosEn may give nothing. An empty entity then goes into the notice, so the senders need
// no branch of their own.
static Msg::DragonPosEntity PlaceOf(Dragon dragon) {
  return dragon->ToDragonPosEn().value_or(Msg::DragonPosEntity());
}
static void ShakeView() { CarmeraShockControllr::ShockMain(); }

// Arguments are read by position and type, and what stands at a position depends on the event: a
// merge has the new dragon first, then the two it came from, then the merge type, while UpdateHp
// has its dragon third. One that is missing comes as null or -1, and each case must allow for
// that.
void DragonController::OnGamePlayEvent(EEventType type, const GEventArg& arg) {
  const auto dragonAt = [&](size_t i) {
    const auto* dragon = arg.Get<Dragon>(i);
    return dragon ? *dragon : nullptr;
  };
  // -1 is also how the grid lookups in this class say that there is no cell.
  const auto numberAt = [&](size_t i) {
    const auto* number = arg.Get<int32_t>(i);
    return number ? *number : -1;
  };
  const Dragon dragon = dragonAt(0), second = dragonAt(1), third = dragonAt(2);

  if (type == EEventType::MergeAllSceneDragon) {
    Draw(Msg::MergeAllSceneLitDragon());
  } else if (type == EEventType::ResetStageSupDragon) {
    // The event brings the dragons of the former formation, because the bodies to delete are
    // theirs. They go before the new formation is set up.
    if (const auto* former = arg.Get<MemGamePlay::DragonList>(0)) {
      for (auto& old : *former) DelDragonMap(old);
      ResetStageSupDragon();
    }
  } else if (type == EEventType::UpdateHp) {
    if (third) DamageEffect(third);
  }
  // The events above need no dragon in first place, so they have to be handled before this return.
  // Everything below relies on a dragon being there.
  if (!dragon) return;

  switch (type) {
    case EEventType::HatchNewPlayerDragon: {
      // A missing flag counts as false, and the hatching is then reported as HatchEgg.
      const auto* isDrawn = arg.Get<bool>(1);
      OnHatched(dragon, isDrawn && *isDrawn);
      break;
    }
    case EEventType::HatchNewPlayerMergeDragon:
      OnHatchedCard(dragon);
      break;
    case EEventType::MergeNewPlayerDragon:
      // Without both parents and the merge type the notice could not be filled, so nothing is
      // shown or entered either.
      if (const auto* mergeType = arg.Get<Msg::EMergeDragonType>(3); mergeType && second && third)
        OnMerged(dragon, second, third, *mergeType);
      break;
    case EEventType::RandomDragon:
      if (second) {
        // No dragon is made here. The two places go to the server, and its reply brings the items
        // that Draw's routine hands out.
        Msg::MergeGetSupDragon request;
        *request.mutable_posentity1() = PlaceOf(dragon);
        *request.mutable_posentity2() = PlaceOf(second);
        Draw(request);
      }
      break;
    case EEventType::CreateNewNPCDragon: {
      // An enemy takes no touch, follows its own track, and is not entered in the player's
      // account.
      const auto enemy = CreateDragon(dragon);
      enemy.ui->SetTouch(false);
      enemy.map->object().Add<NPCMoveController>().Init(dragon->trackEngine);
      break;
    }
    case EEventType::ItemNewPlayerDragon:
      OnItemDragon(dragon);
      break;
    case EEventType::DebugCreateNewDragon:
      Welcome(dragon);
      if (!dragon->IsLitDragon()) GamePlayScene::Instance->supDragonGrid->InitSupDragonPos();
      break;
    case EEventType::VirtualPlayerDragon:
      InitVirtualDragonUI(Welcome(dragon).ui);
      break;
    case EEventType::PlayerVStageLitDragon:
      OnMirrored(dragon, numberAt(1));
      break;
    case EEventType::RemoveDragon:
      // The account changes in the play scene only, but the body goes in every scene.
      if (DragonSystem::Instance().sceneType == SceneType::PlayScene) OnRemoved(dragon);
      DelDragonMap(dragon);
      break;
    case EEventType::RemoveMSLitDragon:
      if (const auto flights = GamePlayScene::Instance->showMoveLitDragonToMS)
        flights->UpdateMSState(CreateShowMSDragon(dragon)->object());
      break;
    case EEventType::DragonMapDead:
      OnDead(dragon);
      break;
    case EEventType::ReliveDragon:
      // Reverses the dimming and the disabled collider that OnDead leaves on a body it keeps.
      SetDragonColorA(dragon, 1);
      SetCollider(dragon, true);
      break;
    case EEventType::DragonMove:
      // The table's VMemDragon may move without the account or the server hearing of it.
      if (!(dragon == table_->VMemDragon)) OnMoved(dragon, numberAt(1));
      break;
    case EEventType::UpdateSupDragonGridData:
      OnFormationChanged(dragon, numberAt(1), numberAt(2));
      break;
    case EEventType::NewSceneDragon: {
      const auto standing = CreateDragon(dragon);
      standing.ui->SetTouch(false);
      // The slot is locked and the dragon entered in the account at once, though the body is still
      // to fly in from the first gold cell.
      GamePlayScene::Instance->gridController->SetOnePosLock(dragon->GridId);
      TweenEnterSceneDragon(standing.map, standing.ui, dragon, 0);
      AddToPlayer(dragon);
      break;
    }
    case EEventType::LevelUpSceneDragon:
      if (second) {
        // The event names the new dragon first and the one it replaces second; the routine takes
        // them the other way round. The old one is marked here because the routine waits before it
        // acts. If the gold dragon turns out to be gone, the routine clears the mark again.
        second->toDel = true;
        Start(IE_GoldDragonEnterScene(second, dragon, numberAt(2)));
      }
      break;
    default:
      break;
  }
}

// The account keeps a dragon in two records, as an entity and as one on the stage. OnRemoved takes
// it out of both, so a dragon that joins fully has to enter both.
void DragonController::AddToPlayer(Dragon dragon) {
  Player().AddDragonEntity(dragon);
  Player().AddStageDragon(dragon);
}
DragonController::Standing DragonController::Welcome(Dragon dragon) {
  const auto standing = CreateDragon(dragon);
  MergeEffect(standing.map);
  return standing;
}

// The notices for a common and a drawn egg have the same fields, so one template fills either.
// Call it after AddToPlayer: NotifyNewDragon goes out at the end, and its listeners should find
// the dragon in the account.
template <class Notice>
static void TellHatched(Dragon dragon) {
  Notice notice;
  *notice.mutable_newentity() = PlaceOf(dragon);
  notice.set_hatcheggnum(int32_t(Player().GetRes(EPlayerResType::NowHatchEggNum)));
  notice.set_time(int32_t(BtnEggController::HatchTime));
  Notify(notice);
  Player().SendEvent(EEventType::NotifyNewDragon);
}

// Account and server learn of the dragon while it is still flying from the egg, so leaving the
// scene during the flight loses nothing. The scroll check comes last, when the new dragon already
// counts.
void DragonController::OnHatched(Dragon dragon, bool isDrawn) {
  const auto standing = CreateDragon(dragon);
  TweenDragonHatch(standing.map, standing.ui, dragon);
  ShakeView();
  Play(eggClip);
  AddToPlayer(dragon);
  if (isDrawn)
    TellHatched<Msg::HatchCustomEgg>(dragon);
  else
    TellHatched<Msg::HatchEgg>(dragon);
  DataSystem::Instance().CheckMergeScroll();
}

static void ShowCard(Dragon card) {
  // Without a drawer the card is just not shown; the callers enter it in the account all the same.
  if (const auto drawer = GamePlayScene::Instance->uiMergeView) drawer->AddOneMergeCard(card);
}

// As a board card. A copy of it takes a free cell of the formation.
void DragonController::OnHatchedCard(Dragon card) {
  ShowCard(card);
  Play(eggClip);
  AddToPlayer(card);
  TellHatched<Msg::HatchEgg>(card);
  // With the formation full the cell is -1, and the card stays on its board without a copy. The
  // same holds for a card already marked toDel.
  const int32_t cell = GamePlayScene::Instance->supDragonGrid->GetEmptyGrid();
  if (!card->toDel && cell != -1)
    GamePlayScene::Instance->memData->CreateVStageLitDragonEvent(card->stData->id(), cell, card->GridId);
}

// The new dragon is shown and entered first, then the server is told where both parents stood and
// what came of them. The parents must still hold their GridId here, since both the notice and the
// search for a cell read it.
void DragonController::OnMerged(Dragon dragon, Dragon first, Dragon second, Msg::EMergeDragonType mergeType) {
  if (dragon->isMergeDragon)
    ShowCard(dragon);
  else
    Welcome(dragon);
  ShakeView();
  Play(mergeClip);
  AddToPlayer(dragon);

  Msg::MergeDragon notice;
  *notice.mutable_posentity1() = PlaceOf(first);
  *notice.mutable_posentity2() = PlaceOf(second);
  const auto place = PlaceOf(dragon);
  notice.set_newid(place.id());
  notice.set_newx(place.x());
  notice.set_newy(place.y());
  notice.set_mergetype(mergeType);
  Notify(notice);
  if (dragon->isMergeDragon) {  // it serves in the formation where one of the two did
    // The second parent's cell is preferred. With copies in cell 5 for the first and cell 2 for
    // the second, the new copy takes 2; if only the first had one, it takes 5; if neither had,
    // none is made.
    int32_t cell = Player().GetVStageDragonSupGrid(second->GridId);
    if (cell == -1) cell = Player().GetVStageDragonSupGrid(first->GridId);
    if (cell != -1) table_->CreateVStageLitDragonEvent(dragon->stData->id(), cell, dragon->GridId);
  }
  Player().SendEvent(EEventType::NotifyNewDragon);
  DataSystem::Instance().CheckMergeScroll();
}

// It leaves the account. A little one takes its copy along, and its slot is free unless another has it now.
void DragonController::OnRemoved(Dragon dragon) {
  Player().RemoveDragonEntity(dragon);
  Player().RmStageDragon(dragon);
  // Super dragons and the copies themselves have no copy to take along and no board slot to free.
  if (!dragon->IsLitDragon() || dragon->isVStageLitDragon) return;
  for (auto& copy : Player().extInfo.stagevdragons())
    if (copy.targetgridindex() == dragon->GridId && copy.id() == dragon->stData->id()) {
      // Slot and id must both match, so the copy of another kind of dragon that now has the slot
      // stays. The loop ends right after the deletion and so does not depend on what that does to
      // the list it walks.
      table_->DelVStageLitDragon(copy.gridindex());
      break;
    }
  if (!dragon->isMergeDragon && !table_->GetLitDragon(dragon->GridId))
    GamePlayScene::Instance->ResetOnePosInGridState(dragon->GridId);
}

void DragonController::OnItemDragon(Dragon dragon) {
  constexpr int32_t mostEntrances = 6;  // with so many on the stage the next one just appears
  const bool isLittle = dragon->IsLitDragon();
  // Exactly mostStanding still counts as room; one more is too many. Then the dragon gets no body:
  // it is entered on the stage and reported, and after that leaves the table and is deleted. The
  // report has to come first, as it reads the dragon.
  if ((isLittle ? table_->playerLitDragonList : table_->playerSupDragonList).size() >
      MemGamePlay::mostStanding) {
    Player().AddStageDragon(dragon);
    OnMoved(dragon, dragon->GridId);
    table_->RemoveMemData(dragon);
    return dragon->Delete();
  }
  // The count is taken before this dragon is entered below. With five super dragons on the stage
  // the new one makes its entrance, with six it just appears.
  if (!isLittle && Player().extInfo.stagesupdragons_size() < mostEntrances)
    Start(IE_CreateEnterDragon(dragon));
  else
    Welcome(dragon);
  Player().AddStageDragon(dragon);
  if (!isLittle) GamePlayScene::Instance->supDragonGrid->InitSupDragonPos();
  // Old and new cell are the same here: the move serves to give the account and the server its
  // place.
  OnMoved(dragon, dragon->GridId);
  if (isLittle) DataSystem::Instance().CheckMergeScroll();
}

void DragonController::OnDead(Dragon dragon) {
  const auto scene = DragonSystem::Instance().sceneType;
  // A player's dragon, and any dragon in battle or arena, keeps its dimmed body, so that
  // ReliveDragon has something to restore. Elsewhere an enemy plays its end and is deleted.
  if (dragon->charater == EBattleUnitCharacter::Player || scene == SceneType::BattleScene ||
      scene == SceneType::ArenaScene) {
    SetDragonColorA(dragon, DragonMapController::deathEffectA);
    SetCollider(dragon, false);
    SetFirePoint(dragon, false);
  } else {
    NPCDragonDieEffect(dragon);
    DelDragonMap(dragon);
  }
}

// A board card fights in the formation, too. Each card has one copy, and each cell one dragon.
void DragonController::OnMirrored(Dragon copy, int32_t boardSlot) {
  InitVirtualDragonUI(Welcome(copy).ui);
  // A copy without a cell has a body but no entry in the formation.
  if (copy->GridId < 0) return;
  const auto table = GamePlayScene::Instance->memData;
  for (auto& other : table->playerVLitDragonList)
    if (!(other == copy) && other->GridId == copy->GridId) {
      table->DelVStageLitDragon(copy->GridId);
      break;
    }
  auto& copies = *Player().extInfo.mutable_stagevdragons();
  // Say the card in slot 7 had its copy in cell 1 and now gets one in cell 4. Whatever copy stood
  // in 4 went above, the one in 1 goes here, and the entry for 4 and 7 is added last. Added
  // sooner, it would match this search by slot itself.
  for (auto& entry : copies)
    if (entry.targetgridindex() == boardSlot) {
      table->DelVStageLitDragon(entry.gridindex());
      break;
    }
  auto& entry = *copies.Add();
  entry.set_id(copy->stData->id());
  entry.set_gridindex(copy->GridId);
  entry.set_targetgridindex(boardSlot);
  GamePlayScene::Instance->supDragonGrid->UpdateGrid(copy, copy->GridId);
}

// The dragon must already have its new GridId, because the notice reads the new place from it;
// only the old cell is passed in.
void DragonController::OnMoved(Dragon dragon, int32_t oldCell) {
  Player().MoveDragon(dragon, oldCell);
  Msg::MoveDragon notice;
  *notice.mutable_newposentity() = PlaceOf(dragon);
  notice.set_oldgrididx(oldCell);
  Notify(notice);
}

void DragonController::OnFormationChanged(Dragon dragon, int32_t oldCell, int32_t targetCell) {
  // One that is about to go is no longer reported.
  if (dragon->toDel) return;
  Msg::NotifySupDragonGridData notice;
  notice.set_oldgrididx(oldCell);
  notice.set_newgrididx(dragon->GridId);
  notice.set_dragonid(dragon->stData->id());
  notice.set_targetgrididx(targetCell);
  Notify(notice);
}

engine::Routine DragonController::IE_AutoMerge() {
  const auto mergeOnePair = [](MemGamePlay& table) {
    // Both are held by value, since the merge may drop the table's own references. The return
    // leaves both loops before they look at the list again.
    for (const Dragon first : table.playerDragonList)
      for (const Dragon second : table.playerDragonList)
        if (first->IsLitDragon() && !(first == second) && first->stData->step() == second->stData->step())
          return table.MergeDragonEvent(first, second, Msg::EMDTAuto);
    return false;
  };
  // At most one merge a second, and the routine ends by itself once there is no play scene.
  while (const auto table = MemGamePlay::OfPlayScene()) {
    mergeOnePair(*table);
    co_await engine::Seconds(1);
  }
}

// --- drawing a super dragon ---

// Hosted by the player's table, so it needs no grant: the items arrive even if the scene is left meanwhile.
template <class M>
void DragonController::Draw(const M& request) {
  Play(mergeClip2);
  // Counted before effect and request start, because the end of the effect looks at this number to
  // learn whether a reply is still due.
  ++openDraws_;
  ShowMerageDragonEffect();
  Player().Start(IE_Draw(engine::Ref<DragonController>(this), Request(request, [](auto&) {})));
  // The effect stands in for the wait screen.
  if (const auto lock = UISystem::Instance().dlgLocked) lock->object().Hide();
}

static void TakeDrawn(engine::Ref<MemItem> item) {
  engine::Guarded("drawn item", [&] { ItemSystem::Instance().ExecItem(item); });
  // The event hands the item itself to its listeners, so it goes out before the item is deleted.
  if (const auto table = MemGamePlay::OfPlayScene()) table->SendEvent(EEventType::MergeNewSupDragon, item);
  if (item) item->Delete();
}
void DragonController::TakeDrawnItems(MemGamePlay& table) {
  // The list is emptied before the first item runs. An item added meanwhile waits for the next
  // call, and none is taken twice.
  for (auto& item : std::exchange(table.mergeRandomItem, {})) TakeDrawn(item);
}

template <class Answer>
engine::Routine DragonController::IE_Draw(engine::Ref<DragonController> scene, Answer answer) {
  // Table and drawer are fetched before the wait, as the scene may be gone when the reply comes.
  // For that reason it is tested again before its counter is touched.
  const auto table = scene->table_;
  const auto drawer = GamePlayScene::Instance ? GamePlayScene::Instance->uiMergeView : nullptr;
  if (drawer) drawer->SetStopAutoMergeIE(true);
  const auto keep = [table](const Msg::ItemExecRet& result) {
    if (result.ret() == Msg::Err) return ItemSystem::Instance().ExecItem(result);  // shows the reason
    const auto item = ItemSystem::Instance().CreateItem(result);
    if (table)
      table->mergeRandomItem.push_back(item);
    else
      TakeDrawn(item);
  };
  if (const auto reply = co_await answer)
    for (auto& result : reply->execret()) engine::Guarded("drawn item", [&] { keep(result); });
  else  // its little dragons have left the board, and only a new login knows what has become of them
    ClientSystem::Instance().Disconnect();
  if (drawer) drawer->SetStopAutoMergeIE(false);
  if (!scene || !table) co_return;
  --scene->openDraws_;
  if (!scene->randomEffectIE_) TakeDrawnItems(*table);  // the reply was slower than the effect
}

void DragonController::ShowMerageDragonEffect() {
  // Draws that begin while the effect runs share it. The handle doubles as the sign that it is
  // running.
  if (!randomEffectIE_) randomEffectIE_ = Start(StartMerageDragonEffect());
}
engine::Routine DragonController::StartMerageDragonEffect() {
  if (randomEffect) {
    const auto effect = randomEffect->Find<MergeSupDragonEffectController>();
    randomEffect->Show();
    effect->PlayList();
    Play(supDragonEffectClip);
    co_await engine::Seconds(effect->allTime);
    randomEffect->Hide();
  }
  // Cleared before the items are taken: from here on a late reply hands out its own items, and a
  // new draw can start the effect again.
  randomEffectIE_ = {};
  Start(IE_ExecMergeRandomItem());
}
engine::Routine DragonController::IE_ExecMergeRandomItem() {
  // The wait ends with items to take, with no draw open, or with no table. If two draws are open
  // and the first reply comes late, it takes its items itself, leaving an empty list and a count
  // of one, so the wait goes on for the second.
  const auto isAnswered = [this] { return !table_ || !table_->mergeRandomItem.empty() || openDraws_ == 0; };
  if (!isAnswered()) {
    if (const auto lock = UISystem::Instance().dlgLocked) lock->object().Show();  // the reply closes it
    co_await engine::Until(isAnswered);
  }
  if (table_) TakeDrawnItems(*table_);
}

}  // namespace VelGame
