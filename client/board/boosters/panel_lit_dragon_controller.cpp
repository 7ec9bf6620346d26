/*
 * Keeps a row of waiting dragon cards and feeds it into the scene. A tap on the egg buys a card;
 * IE_CheckMerge then makes one move at a time: it sends the first card into the scene, uses a card
 * to level up a standing dragon, or merges two equal cards. Waiting() is the account's list and
 * arrUIGrid holds the cards shown for it, so an index must mean the same dragon in both. Cards in
 * toDelGold_ or tweenShowState_ are not picked for a move. A second class shows recent gains and
 * losses in lines that fade one by one.
 */
#include "client/board/boosters/panel_lit_dragon_controller.h"

#include "client/board/drawer/ui_merge_item.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/data/mem_game_define.h"
#include "client/net/requests.h"
#include "client/ui/dlg_prompt.h"
#include "client/ui/ui_system.h"
#include "client/ui/widgets.h"

namespace VelGame {

using engine::Vec3;
using Thing = PanelLitDragonController::Thing;

static MemGamePlay& Table() { return *GamePlayScene::Instance->memData; }
static const auto& Waiting() { return Player().extInfo.goldlitdragonids(); }
static const auto& Standing() { return Player().extInfo.stagelitdragons(); }
static bool IsStep(int64_t id) { return id >= 1 && id < GameCfg::MaxDragonStep; }
static bool Within(const auto& list, int32_t idx) { return idx >= 0 && idx < std::ssize(list); }

// --- setting it up ---

engine::Routine PanelLitDragonController::IE_Start() {
  OnTap(touchEgg, this, &PanelLitDragonController::HatchEgg);
  OnTap(touchSupDragon, this, &PanelLitDragonController::MergeSupDragon);
  costGold_ = GameCfg::memDefine->GetGoldDragonCost();
  textGoldNum->text = engine::Format("-{0}", costGold_);
  co_await engine::NextFrame();
  InitData();
}

void PanelLitDragonController::InitData() {
  auto& stored = *Player().extInfo.mutable_goldlitdragonids();
  const auto isUnknown = [](auto& entry) { return !IsStep(entry.id()); };  // it would block the row
  stored.erase(std::remove_if(stored.begin(), stored.end(), isUnknown), stored.end());
  int32_t idx = 0;
  for (auto& entry : stored) {
    entry.set_gridindex(idx);  // whatever was stored: the row has no gaps
    // Entries past the last slot get no card but stay in the account; RemoveUILitDragon shows them
    // as slots come free.
    AddUILitDragon(int32_t(entry.id()), idx++);
  }
  for (auto& dragon : Table().playerLitDragonList)
    if (const auto overlay = GamePlayScene::Instance->Dragon->GetDragonUI(dragon);
        overlay && Within(sceneGrid, dragon->GridId))
      overlay->SetUIPos(sceneGrid[size_t(dragon->GridId)]->WorldPosition());
  CheckBtnState();
}

void PanelLitDragonController::OnLateFrame() {
  constexpr float grey = 50 / 255.f;
  textGoldNum->colour = Player().EnoughRes(EPlayerResType::Gold, costGold_)
                            ? engine::Colour{grey, grey, grey, 1}
                            : engine::Colour{1, 0, 0, 1};
}

// --- the buttons ---

void PanelLitDragonController::HatchEgg() {
  seqEgg_.Kill();
  btnEgg->SetScale(1);
  seqEgg_ = engine::Sequence(this);
  seqEgg_.Append(engine::ScaleTo(btnEgg, 1.2f, 0.25f)).Append(engine::ScaleTo(btnEgg, 1, 0.25f));
  if (!Player().EnoughRes(EPlayerResType::Gold, costGold_))
    return UISystem::Instance().ShowAlertTableText("TEXT_GOLD_NUM_ERR");
  // The row has no gaps, so the number of waiting dragons is the first free slot: with 3 waiting,
  // slots 0 to 2 are taken and this gives 3. A full row ends the method on the next line, before
  // gold is spent.
  const int32_t idx = Waiting().size();
  if (!Within(uiGrid, idx)) return;

  Msg::NotifyAddGoldLitDragon notice;
  notice.mutable_newdragon()->set_id(dragonID);
  notice.mutable_newdragon()->set_gridindex(idx);
  Notify(notice);
  Player().CostRes(EPlayerResType::Gold, costGold_);
  AddUILitDragon(dragonID, idx);
  *Player().extInfo.add_goldlitdragonids() = notice.newdragon();
  Table().SendEvent(EEventType::HatchGoldPlayerDragon, notice.newdragon());
}

bool PanelLitDragonController::CheckSupDragon() const {
  return Standing().size() >= std::ssize(uiGrid) &&
         std::ranges::all_of(Standing(), [](auto& place) { return place.id() == maxID; });
}
void PanelLitDragonController::CheckBtnState() {
  const bool isReady = CheckSupDragon();
  btnSupDragon->SetActive(isReady);
  btnEgg->SetActive(!isReady);
}

void PanelLitDragonController::MergeSupDragon() {
  if (!CheckSupDragon()) return;
  const auto dialog = UISystem::Instance().panelDlg->OpenDlg(std::string(DlgTipsName));
  if (!dialog) return;
  OnTap(dialog->object().Find<DlgPrompt>()->touchOk, this, [this, dialog] {
    MergeAll();
    dialog->object().Hide();
  });
}
void PanelLitDragonController::MergeAll() {
  // The event goes out before the dragons are taken off the table. The loop then walks a reversed
  // copy, so removing a dragon cannot upset the iteration.
  Table().SendEvent(EEventType::MergeAllSceneDragon);
  const auto& little = Table().playerLitDragonList;
  for (auto& dragon : MemGamePlay::DragonList(little.rbegin(), little.rend()))
    Table().RemoveMemDataEvent(dragon);
  CheckBtnState();
}

// --- the cards ---

Thing PanelLitDragonController::CardAt(int32_t idx) const {
  return Within(arrUIGrid, idx) ? arrUIGrid[size_t(idx)] : nullptr;
}
int32_t PanelLitDragonController::SlotOf(Thing card) const {
  const auto found = std::find(arrUIGrid.begin(), arrUIGrid.end(), card);
  // Empty slots hold null, so a null card would be found in the first of them; testing the card
  // turns that into -1.
  return card && found != arrUIGrid.end() ? int32_t(found - arrUIGrid.begin()) : -1;
}
bool PanelLitDragonController::IsUIDragonTweenPlay(int32_t idx) const {
  return CardAt(idx) && std::count(tweenShowState_.begin(), tweenShowState_.end(), CardAt(idx));
}
bool PanelLitDragonController::IsAvailable(int32_t idx) const {
  return CardAt(idx) && Within(Waiting(), idx) && !IsUIDragonTweenPlay(idx) &&
         !std::count(toDelGold_.begin(), toDelGold_.end(), CardAt(idx));
}

void PanelLitDragonController::AddUILitDragon(int32_t id, int32_t idx) {
  // This method only draws the card; the account's entry is left to the caller. An unknown step, a
  // slot outside the row or one that already has a card is ignored.
  if (!IsStep(id) || !Within(arrUIGrid, idx) || CardAt(idx)) return;
  const auto card = engine::Clone(mergeItem, *uiGrid[size_t(idx)]);
  card->object().SetAsFirstSibling();
  card->SetStep(id);
  card->SetTouch(false);
  arrUIGrid[size_t(idx)] = card->object();
  TweenShowMerge(card->object());
}

void PanelLitDragonController::UpdateUIDragon(int32_t id, int32_t idx) {
  if (!CardAt(idx) || !Within(Waiting(), idx)) return;
  CardAt(idx)->Find<UIMergeItem>()->SetStep(id);
  Player().extInfo.mutable_goldlitdragonids(idx)->set_id(id);
}

void PanelLitDragonController::RemoveUILitDragon(int32_t idx) {
  const Thing card = CardAt(idx);
  if (!card) return;
  FinishTweens(card);
  Player().RemoveGoldDragon(idx);
  Release(card);
  engine::Destroy(card);
  // The row keeps its length: A B C D without slot 1 becomes A C D and an empty slot. The cards
  // behind the gap are hung below their new slots and slide in from the right.
  arrUIGrid.erase(arrUIGrid.begin() + idx);
  arrUIGrid.emplace_back();
  for (size_t slot = size_t(idx); slot < arrUIGrid.size(); ++slot) {
    const Thing behind = arrUIGrid[slot];
    if (!behind) continue;
    FinishTweens(behind);
    behind->SetParent(uiGrid[slot], false);
    behind->SetAsFirstSibling();
    TweenRemoveUIDragon(behind);
  }
  // An account may hold more of them than the row has slots.
  if (const int32_t last = int32_t(uiGrid.size()) - 1; Within(Waiting(), last))
    AddUILitDragon(int32_t(Waiting()[last].id()), last);
}

// --- what they do by themselves ---

engine::Routine PanelLitDragonController::IE_CheckMerge() {
  co_await engine::Seconds(2.5f);
  while (true) {
    co_await engine::Seconds(0.35f);
    co_await engine::Until([this] { return isCheck; });
    CheckBtnState();
    // The first move that succeeds ends the round, so a merge is tried only when no card could
    // walk in or level up a dragon.
    if (!WalkIntoScene() && !LevelUpSceneDragon()) MergeTwoCards();
  }
}

int32_t PanelLitDragonController::GetEmptySecneIdx() const {
  // The places are tried in this order: with 2 and 6 taken the answer is 7, and with all nine
  // taken it is -1, which CreateSceneDragon refuses.
  for (const int32_t slot : {2, 6, 7, 1, 3, 5, 8, 0, 4})
    if (std::ranges::none_of(Standing(), [&](auto& place) { return place.gridindex() == slot; })) return slot;
  return -1;
}
engine::Ref<MemDragonMap> PanelLitDragonController::CreateSceneDragon(int32_t id, int32_t idx) {
  if (id < 1 || !Within(sceneGrid, idx)) return nullptr;
  const auto& ui = UISystem::Instance();
  const Vec3 place = ui.UIAnchoredPos2Scene(sceneGrid[size_t(idx)], ui.dragonCameraHeight);
  return Table().CreateSceneDragon(id, place.x, place.z, idx);
}
bool PanelLitDragonController::WalkIntoScene() {
  if (Standing().size() >= std::ssize(sceneGrid) || !IsAvailable(0)) return false;
  const auto dragon = CreateSceneDragon(int32_t(Waiting()[0].id()), GetEmptySecneIdx());
  if (!dragon) return false;
  Msg::NotifyAddSceneLitDragon notice;
  *notice.mutable_newdragon() = *dragon->ToDragonPosEn();
  *notice.mutable_golddragon() = Waiting()[0];
  // The notice must have copied the card's entry before this line removes it.
  RemoveUILitDragon(0);
  Notify(notice);
  return true;
}

bool PanelLitDragonController::FindLevelUpSceneDragon(int32_t& uiIdx, int32_t& sceneIdx) {
  // Standing dragons level up only once there are as many of them as card slots. The two indices
  // are meaningful only when the result is true.
  if (Table().playerLitDragonList.size() < uiGrid.size()) return false;
  for (uiIdx = 0; uiIdx < Waiting().size(); ++uiIdx) {
    const int64_t id = Waiting()[uiIdx].id();
    if (id >= maxID || !IsAvailable(uiIdx)) continue;
    for (auto& dragon : Table().playerLitDragonList) {
      if (dragon->stData->id() != id || dragon->toDel || dragon->GridId < 0) continue;
      sceneIdx = dragon->GridId;
      // Reserves the card: IsAvailable refuses it from here on, so a later round cannot pick it
      // while it waits to be used up.
      toDelGold_.push_back(CardAt(uiIdx));
      return true;
    }
  }
  return false;
}
bool PanelLitDragonController::LevelUpSceneDragon() {
  int32_t uiIdx, sceneIdx;
  if (!FindLevelUpSceneDragon(uiIdx, sceneIdx)) return false;
  Table().LevelSceneDragonEvent(uiIdx, sceneIdx);
  return true;
}

bool PanelLitDragonController::FindMergeUIDragon(int32_t& uiIdx1, int32_t& uiIdx2) {
  // Takes the first pair from the left: steps 2 1 3 1 give the indices 1 and 3. MergeTwoCards
  // turns that row into 2 2 3, and the pair of 2 can follow in a later round.
  for (uiIdx1 = 0; uiIdx1 < Waiting().size(); ++uiIdx1) {
    const int64_t id = Waiting()[uiIdx1].id();
    if (id >= maxID || !IsAvailable(uiIdx1)) continue;
    for (uiIdx2 = uiIdx1 + 1; uiIdx2 < Waiting().size(); ++uiIdx2) {
      if (Waiting()[uiIdx2].id() != id || !IsAvailable(uiIdx2)) continue;
      toDelGold_.push_back(CardAt(uiIdx2));
      return true;
    }
  }
  return false;
}
void PanelLitDragonController::MergeTwoCards() {
  int32_t first, second;
  if (!FindMergeUIDragon(first, second)) return;
  const int32_t next = int32_t(Waiting()[first].id()) + 1;
  Msg::NotifyMergeGoldLitDragon notice;
  notice.mutable_newdragon()->set_id(next);
  notice.mutable_newdragon()->set_gridindex(first);
  *notice.mutable_dragon1() = Waiting()[first];
  *notice.mutable_dragon2() = Waiting()[second];
  Notify(notice);
  // The order matters: the tween copies both cards with their old steps, then the first card gets
  // its new step, and the second is removed last. As second lies behind first, its removal does
  // not shift first.
  TweenMergeDragon(first, second);
  UpdateUIDragon(next, first);
  RemoveUILitDragon(second);
}

// --- how the cards move. Each rests at the middle of its slot. ---

void PanelLitDragonController::FinishTweens(Thing card) {
  engine::KillTweens(card);
  card->SetPosition(Vec3(0));
  // A card left in tweenShowState_ after its tween was killed would stay unavailable, so it is
  // taken out here.
  std::erase(tweenShowState_, card);
}
void PanelLitDragonController::TweenShowMerge(Thing card) {
  tweenShowState_.push_back(card);
  card->SetWorldPosition(btnEgg->WorldPosition());
  MoveTo(card, Vec3(0), 0.15f).Then(this, [this, card] { std::erase(tweenShowState_, card); });
}
void PanelLitDragonController::TweenRemoveUIDragon(Thing card) {
  card->SetPosition({card->rect()->Width() * card->Scale().x, 0, 0});
  MoveTo(card, Vec3(0), 0.25f);
}
void PanelLitDragonController::TweenMergeDragon(int32_t a, int32_t b) {
  const Thing slot = uiGrid[size_t(a)];
  FinishTweens(CardAt(a));
  const Thing standing = engine::Clone(*CardAt(a), *slot), flying = engine::Clone(*CardAt(b), *slot);
  // The copy hangs below slot a but starts where card b is seen now. That place must be read
  // before FinishTweens moves b to the middle of its own slot.
  flying->SetWorldPosition(CardAt(b)->WorldPosition());
  FinishTweens(CardAt(b));
  MoveTo(flying, Vec3(0), 0.15f).Then(this, [=, this] {
    engine::Destroy(engine::Clone(*mergeEffect, *slot), 0.5f);
    for (auto& copy : {standing, flying}) engine::Destroy(copy, 0.1f);
  });
}

// --- the list of changes ---

void PanelLDGoldInfoController::AddString(int32_t num) {
  // Without lines the loop below would never find room and would pop from an empty list.
  if (textObj.empty()) return;
  while (textNum_.size() >= textObj.size()) DelTopString();
  textNum_.insert(textNum_.begin(), num);
  // The newest number is in front, so the older ones move on by a line: adding 7 to 5 and -2 shows
  // +7, +5, -2. Setting the colour with full alpha also brings back a line that was half faded.
  for (size_t i = 0; i < textObj.size(); ++i) {
    auto& line = *textObj[i];
    engine::KillTweens(line.object());
    line.object().SetActive(i < textNum_.size());
    if (i >= textNum_.size()) continue;
    const bool isGain = textNum_[i] >= 0;
    line.text = engine::Format(isGain ? "+{0}" : "{0}", textNum_[i]);
    line.colour = isGain ? engine::Colour{0, 1, 0, 1} : engine::Colour{1, 0, 0, 1};
    TweenMoveUp(int32_t(i));
  }
  co_timeDel_.Stop();
  co_timeDel_ = Start(IE_TimeDel());
}
void PanelLDGoldInfoController::DelTopString() {
  textNum_.pop_back();
  // After the pop, the size is the index of the line that lost its number. The list must not be
  // empty when this method is called.
  textObj[textNum_.size()]->object().Hide();
}
engine::Routine PanelLDGoldInfoController::IE_TimeDel() {
  constexpr float fade = 0.25f;
  // The first pause is 2 seconds and the later ones 1.75, so with 0.25 for each fade the lines go
  // after about 2.25, 4.25 and 6.25 seconds.
  for (float pause = 2; !textNum_.empty(); pause = 2 - fade) {
    co_await engine::Seconds(pause);
    co_await engine::Fade(textObj[textNum_.size() - 1], 0, fade);
    DelTopString();
  }
}

void PanelLDGoldInfoController::TweenMoveUp(int32_t idx) {
  if (!Within(textObj, idx)) return;
  auto& line = *textObj[size_t(idx)];
  line.object().SetPosition({0, -line.rect().Height(), 0});
  MoveTo(line.object(), Vec3(0), 0.25f);
}
void PanelLDGoldInfoController::TweenMoveRight(int32_t idx) {
  if (!Within(textObj, idx)) return;
  const auto line = textObj[size_t(idx)];
  line->object().SetPosition({-line->rect().Width(), 0, 0});
  MoveTo(line->object(), Vec3(0), 0.25f);
  // The fade takes half the time of the slide, so the line is fully visible before it comes to
  // rest.
  engine::Fade(line, 1, 0.125f);
}

FIELDS(PanelLitDragonController, sceneGrid, uiGrid, touchEgg, touchSupDragon, btnEgg, btnSupDragon, mergeItem,
       mergeEffect, textGoldNum, dragonID)
FIELDS(PanelLDGoldInfoController, textObj)

}  // namespace VelGame
