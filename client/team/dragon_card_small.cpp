/*
 * Draws the small cards of dragons and switches the plain one between dragon, locked and empty.
 * ShowFace fills the pictures that the card variants share and hands back the quality, from which
 * the plain card decides whether to shine. Filling and revealing are separate steps there:
 * InitData sets the content, and ShowParts decides what is visible.
 */
#include "client/team/dragon_card_small.h"

#include "client/data/data_system.h"
#include "client/team/card_parts.h"
#include "client/ui/ui_system.h"

namespace VelGame {

int32_t SmallCardFace::ShowFace(int32_t id, int32_t star, float starSize) {
  const auto& ui = UISystem::Instance();
  staticID = id;
  imageHead->sprite = UISystem::GetDragonSHead(id);
  imageCampIco->sprite = ui.GetDragonCampIco(id);
  CardParts::ShowStars(*panelStar, star == -1 ? DataSystem::Instance().GetHasDragonMaxStar(id) : star,
                       starSize);
  const int32_t quality = CardParts::QualityOf(id);
  CardParts::ShowQuality(imageQualityBg, sprCardBg, quality);
  // The cast turns a negative quality into a huge number, so one test covers both ends. Outside
  // the table the star keeps its colour.
  if (size_t(quality) < ui.uiCfg->dragonQualityColor.size()) imageStar->colour = ui.GetDragonQualityColor(id);
  return quality;
}

void UIDragonCardSmall::InitData(int32_t id, int32_t star) {
  ShowShiny(CardParts::Shines(ShowFace(id, star, 25)));
}

void UIDragonCardSmall::ShowDragon() { ShowParts(true, false); }
void UIDragonCardSmall::Lock() { ShowParts(false, true); }
void UIDragonCardSmall::Emtpy() {
  imageEmptyBg->object().Hide();
  ShowParts(false, false);
}
void UIDragonCardSmall::ShowParts(bool dragon, bool lock) {
  imageLock->object().SetActive(lock);
  for (auto& part : {imageQualityBg, imageHead, imageStar, imageCamp}) part->object().SetActive(dragon);
  // This switches off the touch area too, so a host that wants taps has to call SetTouch,
  // ShowCancel or CanUse after ShowDragon, Lock or Emtpy.
  ShowCancel(false);
  if (dragon) return;
  // Makes HasDragonData false for a locked or empty card. ShowDragon does not bring the id back,
  // so InitData is needed again before it.
  staticID = -1;
  ShowShiny(false);
}

void UIDragonCardSmall::ShowCancel(bool isShow) {
  imageCancel->object().SetActive(isShow);
  SetTouch(isShow);
}
void UIDragonCardSmall::SetTouch(bool isShow) { panelTouch->object().SetActive(isShow); }
void UIDragonCardSmall::CanUse(bool isCanUse) {
  // Touch and the dark cover are opposites here: a card that cannot be used is covered and takes
  // no taps.
  SetTouch(isCanUse);
  imageBlack->object().SetActive(!isCanUse);
}
void UIDragonCardSmall::ShowShiny(bool isShow) {
  for (auto& shine : shinys) shine->SetEnabled(isShow);
}

void UIDragonCardSmallInitDargon::OnStarted() {
  // With no dragon set, the card stays as its template has it.
  if (dragonID == -1) return;
  const auto card = object().Find<UIDragonCardSmall>();
  card->InitData(dragonID);
  card->ShowDragon();
}

void UIDragonCardSmallWithCount::InitData(int32_t id, int32_t dragonCount, int32_t star) {
  textDragonCount->text = "x" + std::to_string(dragonCount);
  // The quality is ignored, as this card has no shine.
  ShowFace(id, star, 20);
}

void UIDragonCardSmallEditFormation::SetLevel(int32_t level) {
  levelTxt->text = "Lv." + std::to_string(level);
}

FIELDS(SmallCardFace, imageEmptyBg, imageQualityBg, imageHead, imageStar, imageCamp, imageCampIco, panelStar,
       sprCardBg)
FIELDS(UIDragonCardSmall, imageLock, imageCancel, imageBlack, panelTouch, shinys, imageSelected1,
       imageSelected2, redPoint, inTeamMark)
FIELDS(UIDragonCardSmallInitDargon, dragonID)
FIELDS(UIDragonCardSmallWithCount, textDragonCount)
FIELDS(UIDragonCardSmallEditFormation, cardSmall, levelTxt)

}  // namespace VelGame
