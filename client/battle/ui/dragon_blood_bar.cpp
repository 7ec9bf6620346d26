/*
 * Shows a dragon's life and lets a second bar trail behind it. Events of the dragon set the fill
 * of ImgBlood through SetPercent, which also brings the bar into view. DragonBloodDamage gets no
 * events: it compares its own fill with that bar in each late frame and starts a fall when they
 * differ.
 */
#include "client/battle/ui/dragon_blood_bar.h"

#include "client/board/scene/panel_dragon_map_controller.h"

namespace VelGame {

using engine::Now;

// --- the bar ---

void DragonBloodBar::init(engine::Ref<PanelDragonMapController> ctrl) {
  dragon_ = ctrl->MemData;
  if (dragon_->charater == EBattleUnitCharacter::Player) {
    ImgBlood->sprite = PlayerSpr;
    autoHide_ = true;
    if (damageBar) damageBar->isRun = false;
  }
  constexpr int32_t bossBody = 3;
  if (dragon_->stData && dragon_->stData->npcbodytype() == bossBody) BloodBigger();
  dragon_->AddListener(this, &DragonBloodBar::OnGameEvent);
  hideBloodBar();
}

void DragonBloodBar::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::UpdateHp) {
    const auto* hp = arg.Get<int64_t>(0);
    // A maximum of zero gives an empty bar in place of a division by zero.
    if (hp) SetPercent(dragon_->nowMaxHp > 0 ? float(double(*hp) / double(dragon_->nowMaxHp)) : 0);
  } else if (type == EEventType::ReliveDragon) {
    SetPercent(1);
    // SetPercent has just shown the bar, so the hiding must come after it.
    hideBloodBar();
  }
}

void DragonBloodBar::SetPercent(float p) {
  showBloodBar();
  ImgBlood->fill = p;
}
void DragonBloodBar::showBloodBar() {
  if (bloodObj->ActiveSelf()) return;  // further hits don't keep it longer
  shownFor_ = 0;
  bloodObj->Show();
}
void DragonBloodBar::hideBloodBar() { bloodObj->Hide(); }

void DragonBloodBar::OnFrame() {
  constexpr float seconds = 1;
  if (!autoHide_ || !bloodObj->ActiveSelf()) return;
  shownFor_ += Now().delta;
  if (shownFor_ >= seconds) hideBloodBar();
}

// --- the trail ---

void DragonBloodDamage::OnEnabled() {
  imageBar_ = object().Find<engine::Image>();
  if (!imageBar_ || !bloodBar) return;
  imageBar_->SetEnabled(isRun);
  imageBar_->fill = *bloodBar->fill;
  // Starts level with the bar and with no fall under way, so a difference from before it was
  // enabled isn't played.
  time_ = -1;
}

// Stays for a moment and falls; then it looks again.
void DragonBloodDamage::OnLateFrame() {
  if (!isRun || !imageBar_ || !bloodBar) return;
  constexpr float stay = 0.25f, fall = 0.25f;
  if (time_ < 0) {
    if (*imageBar_->fill == *bloodBar->fill) return;
    time_ = 0;
    from_ = *imageBar_->fill;
  }
  const bool stood = time_ < stay;
  time_ += Now().delta;
  // The goal is read once, in the frame in which the pause runs out. Hits within that quarter
  // second share one fall: from 1 by way of 0.8 to 0.6, the trail drops from 1 straight to 0.6. A
  // hit during the fall waits for the next round.
  if (stood && time_ >= stay) to_ = *bloodBar->fill;
  if (time_ < stay) return;
  imageBar_->fill =
      std::lerp(from_, to_, engine::Eased(engine::Ease::outQuad, std::min((time_ - stay) / fall, 1.f)));
  if (time_ >= stay + fall) time_ = -1;
}

FIELDS(DragonBloodBar, ImgBlood, PlayerSpr, bloodObj, damageBar)
FIELDS(DragonBloodDamage, bloodBar, isRun)

}  // namespace VelGame
