/*
 * Runs the note's countdown and the bubble that explains a held control. Pressing a control hands
 * its texts to the one DlgDetails, which sizes the bubble to them and places it beside the
 * control; the release closes it. DlgDetails also checks the hold in its late frame, so a missed
 * release closes it too.
 */
#include "client/ui/dlg_note.h"

#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/ui/touch_controller.h"
#include "engine/scene/display.h"

namespace VelGame {

void DlgNote::OnLateFrame() {
  textTime->object().Parent()->SetActive(noteTime != 0);
  const int64_t now = DataSystem::GetNowTimeStamp();
  // A time that has passed counts as now: 90 seconds ahead gives 90, 5 seconds ago gives 0.
  textTime->text = engine::TimeText(std::max(noteTime, now) - now);
}

void DlgDetails::OnCreated() {
  // A second instance keeps DlgContainer_ empty, which makes ShowDetails() and OnClose() return at
  // once on it.
  if (instance) return;
  instance = this;
  DlgContainer_ = BackSpr->object().Parent();
  DlgContainer_->Hide();
  SetCatcher(false);
}
void DlgDetails::SetCatcher(bool on) {
  if (auto image = object().Find<engine::Image>()) image->SetEnabled(on);
  if (auto button = object().Find<engine::Button>()) button->SetEnabled(on);
}

void DlgDetails::ShowDetails(engine::Object& parent, const std::string& titleStr,
                             const std::string& textStr) {
  if (!DlgContainer_) return;
  control_ = parent;
  engine::Log::Info(engine::Format("Screen:{0}x{1}", engine::Display::size.x, engine::Display::size.y));
  engine::Log::Info(engine::Format("Parent:{0},{1}", parent.WorldPosition().x, parent.WorldPosition().y));
  if (auto button = object().Find<engine::Button>()) button->SetEnabled(true);
  Title->text = titleStr;
  std::string widest = textStr;  // the wider of its first line and the rest decides the width
  if (const auto end = textStr.find('\n'); end != std::string::npos) {
    const auto first = textStr.substr(0, end), rest = textStr.substr(end + 1);
    widest = Text->PreferredWidth(first) > Text->PreferredWidth(rest) ? first : rest;
  }
  const float wanted = widest.empty() ? Title->PreferredWidth() : Text->PreferredWidth(widest);
  DlgContainer_->Show();
  Text->text = textStr;
  Text->object().rect()->SetSize({wanted + 10, 172});
  // A wanted width of 200 gives a bubble of 260; one of 40 would give 100 and is raised to 120.
  const float width = wanted + 60 < 110 ? 120 : wanted + 60;
  engine::Rect& bubble = *DlgContainer_->rect();
  bubble.SetSize({width, Title->PreferredHeight() + 282});
  // It lies to the left of its point, or mirrored to the right of it where the screen ends.
  const float scale = DlgContainer_->WorldScale().x, left = width - 110;
  engine::Vec3 place = parent.WorldPosition() + engine::Vec3(-20, 60, 0);
  // Unmirrored, the bubble reaches width - 110 to the left of its point and 110 to the right. At
  // width 260 and scale 1 a point at x 100 would put the left edge at -50, so it is mirrored: now
  // 110 lies to the left, and x is raised to 110 to keep that part on the screen.
  const bool mirrored = left * scale > place.x;
  if (mirrored) place.x = std::max(place.x, 110 * scale);
  bubble.SetPivot({mirrored ? 1 - left / width : left / width, 0});
  DlgContainer_->SetWorldPosition(place);
  BackSpr->object().SetRotation({0, mirrored ? -180.f : 0.f, 0});
}
void DlgDetails::OnClose() {
  if (!DlgContainer_ || !DlgContainer_->IsActive()) return;
  SetCatcher(false);
  DlgContainer_->Hide();
}
// A control that is gone or switched off hears no release.
void DlgDetails::OnLateFrame() {
  if (!control_ || !control_->IsActive() || !engine::Pointer::Get().IsPressed()) OnClose();
}

void ShowDlgDetailsController::OnStarted() {
  const auto touch = object().Find<TouchController>();
  touch->onPointerDown.Add(this, &ShowDlgDetailsController::OnHeld);
  touch->onPointerUp.Add(this, &ShowDlgDetailsController::OnReleased);
}
void ShowDlgDetailsController::OnHeld() {
  // The keys are looked up at each hold, not once at the start.
  if (DlgDetails::instance)
    DlgDetails::instance->ShowDetails(object(), TableText(strTitle), TableText(strInfo));
}
void ShowDlgDetailsController::OnReleased() {
  if (DlgDetails::instance) DlgDetails::instance->OnClose();
}

FIELDS(DlgNote, textNote, textTime)
FIELDS(DlgDetails, BackSpr, Title, Text)
FIELDS(ShowDlgDetailsController, strTitle, strInfo)

}  // namespace VelGame
