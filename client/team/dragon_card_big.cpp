/*
 * Fills the big cards of super dragons from the player's data. Both cards draw their common part
 * with ShowFace and stop if it refuses the dragon. The collection's card also levels up while its
 * button is held: run_ takes the steps, the power follows each one, and the end of the press
 * reports them. The main card instead redraws itself on the player's events.
 */
#include "client/team/dragon_card_big.h"

#include "client/core/common_utils.h"
#include "client/data/data_system.h"
#include "client/data/dragon_figures.h"
#include "client/team/card_parts.h"
#include "client/ui/ui_system.h"
#include "engine/system/text_format.h"

namespace VelGame {

bool BigCardFace::ShowFace(int32_t id) {
  if (MemDragonMap::IsLitDragon(id)) {
    // After this the card is on its way out, so a caller must return at once when it gets false.
    engine::Destroy(object());
    return false;
  }
  const auto& rules = DataSystem::Instance();
  dragonID = id;
  dragonName->text = UISystem::GetDragonName(id);
  imageCampIco->sprite = UISystem::Instance().GetDragonCampIco(id);
  imageHead->sprite = UISystem::GetDragonLHead(id);
  CardParts::ShowStars(*panelStar, rules.GetHasDragonMaxStar(id), 30);
  uiLevel->SetLevel(rules.GetDragonNowLv(id));
  const int32_t quality = CardParts::QualityOf(id);
  CardParts::ShowQuality(imageCardBg, sprCardBgQuality, quality);
  CardParts::ShowQuality(imageQuality, sprQuality, quality);
  CardParts::ShowQuality(imageQualityLevel, sprQualityLevel, quality);
  return true;
}

// --- UIDragonCardBig ---

void UIDragonCardBig::OnStarted() {
  const auto button = imageUpgrade->object().Find<TouchController>();
  button->onPointerDown.Add(this, &UIDragonCardBig::PointDown);
  button->onPointerUp.Add(this, &UIDragonCardBig::PointUp);
}

void UIDragonCardBig::InitData(int32_t id) {
  // Comes first because it ends a press that is still held, so its steps are reported before run_
  // begins on another dragon. It also leaves dragonID at -1 if ShowFace refuses.
  InitEmpty(false);
  if (!ShowFace(id)) return;
  const auto& rules = DataSystem::Instance();
  // Must precede the progress and the power, which are both read from run_.
  run_.Begin(id);
  uiLevel->InitProgress(run_.Progress());
  imageTeamMark->object().SetActive(rules.SupDragonInTeam(id));
  for (auto& shine : shinys) shine->SetEnabled(CardParts::Shines(CardParts::QualityOf(id)));
  int32_t copies = rules.GetSupDragonNum(id);
  // The first copy is the card itself. With 2 copies the count falls to 1 and then 0, so one line
  // shows; with 3 both do; with 1 or none, neither.
  for (auto& line : imageLine) line->SetActive(--copies > 0);
  UpdateDragonPower();
}
void UIDragonCardBig::InitEmpty(bool isEmpty) {
  DropPress();
  imageEmpty->SetActive(isEmpty);
  dragonID = -1;
  for (auto& line : imageLine) line->Hide();
}
void UIDragonCardBig::UpdateDragonPower() {
  // Uses the level reached in run_, which during a press can be ahead of what has been reported.
  dragonPower = DragonFigures::Of(dragonID, run_.nowLevel).power;
  textBattlePower->text = CommonUtils::AbbreviateNumber1(dragonPower);
}

void UIDragonCardBig::PointDown() {
  if (hold_.IsPressed() || dragonID == -1) return;
  // A fade left from the last press would go on dimming the line that is lit here.
  seqLine_.Kill();
  imageLevelUpLine->SetAlpha(1);
  imageLevelUpLine->object().Show();
  hold_.Press(*this, [this] { return UILevelUp(); });
}
void UIDragonCardBig::PointUp() {
  if (hold_.Release()) EndPress();
}
void UIDragonCardBig::DropPress() {
  // EndPress runs only if hold_ confirms that there was a press to cancel, so refilling or
  // disabling an idle card reports nothing.
  if (hold_.Cancel()) EndPress();
}
void UIDragonCardBig::EndPress() {
  ClickLevelUp();
  seqLine_.Kill();
  seqLine_ = engine::Fade(engine::Ref<engine::Graphic>(imageLevelUpLine), 0, 0.5f);
}
bool UIDragonCardBig::UILevelUp() {
  // A step that is refused leaves the power as it was, and the false tells hold_ so.
  if (!run_.StepForGold()) return false;
  UpdateDragonPower();
  return true;
}

// --- UIDragonCardBigMainCard ---

void UIDragonCardBigMainCard::InitData(int32_t id) {
  if (!ShowFace(id)) return;
  Player().ListenWhileEnabled(this, &UIDragonCardBigMainCard::OnPlayerEvent);
  dragonPower = DragonFigures::Of(id).power;
  textBattlePower->text = engine::NumberText(dragonPower, "N0");
}
void UIDragonCardBigMainCard::OnPlayerEvent(EEventType type, const GEventArg& arg) {
  // A break event brings the id to show, which replaces the current one. A level-up makes the card
  // redraw the dragon it already has.
  if (const auto* id = arg.Get<int32_t>(0); id && type == EEventType::DragonMapBreak) InitData(*id);
  if (type == EEventType::DragonMapLevelUp) InitData(dragonID);
}

FIELDS(BigCardFace, dragonName, textBattlePower, imageCardBg, imageQuality, imageQualityLevel, imageCampIco,
       imageHead, sprCardBgQuality, sprQuality, sprQualityLevel, panelStar, uiLevel, panelTouch)
FIELDS(UIDragonCardBig, imageTeamMark, imageUpgrade, imageLevelUpLine, imageLine, shinys, imageEmpty,
       canLevelUp, canAddStar, canBreak)
FIELDS(UIDragonCardBigMainCard, imageCancel)

}  // namespace VelGame
