/*
 * Plays a user's touches and keys through the engine's Pointer and lets the world run on frame by
 * frame. Steps that name a thing find it first, mostly through Aim, which waits until it can be
 * touched, and then work with points of the screen. A finished move passes a frame and then calls
 * Settle, which a derived class may fill. All waiting is counted in frames, not by the clock, and
 * ends in GiveUp when it takes too long.
 */
#include "tests/support/finger.h"

#include "client/ui/dialog_common.h"
#include "engine/objects/rect.h"
#include "engine/ui/pointer.h"

namespace VelGame {

using engine::Key;
using engine::Pointer;

static constexpr int patience = 2 * engine::World::frameRate;  // frames that a thing may take to come

// --- the finger ---

// Where to touch it, once it is in reach.
engine::Vec2 Finger::Aim(const Thing& thing) {
  // Looks before it waits, so a thing already in reach costs no frame. The reason given at the end
  // is the latest one.
  for (int frame = 0;; ++frame) {
    const std::string why = thing.WhyNotTouchable();
    if (why.empty()) return Middle(thing);
    if (frame == patience) GiveUp(thing.line, "Can't touch it: " + why);
    Frame();
  }
}

// Leaves the finger down and doesn't settle. Release does that.
void Finger::PressAt(Vec2 point) {
  Pointer::Get().Press(point);
  Frame();
}

void Finger::MoveTo(Vec2 point) { MoveTo(Pointer::Get().Position(), point, 3); }

void Finger::MoveTo(Vec2 from, Vec2 to, int frames) {
  // Counts from 1 so that the last step lands exactly on the goal: three frames go to 1/3, 2/3 and
  // 1.
  for (int frame = 1; frame <= frames; ++frame) {
    Pointer::Get().Move(glm::mix(from, to, float(frame) / float(frames)));
    Frame();
  }
}

void Finger::Release() {
  Pointer::Get().Release(Pointer::Get().Position());
  Frame();
  Settle();
}

// Down and up within one frame, so that it also meets what moves.
void Finger::TapAt(Vec2 point) {
  Pointer::Get().Press(point);
  Pointer::Get().Release(point);
  Frame();
  Settle();
}

void Finger::DragAt(Vec2 from, Vec2 to) {
  PressAt(from);
  MoveTo(to);
  Release();
}

void Finger::Tap(const Thing& thing) { TapAt(Aim(thing)); }

void Finger::Hold(const Thing& thing, float seconds) {
  Press(thing);
  Run(seconds);
  Release();
}

void Finger::Drag(const Thing& from, const Thing& to) {
  Press(from);
  // Looked up after the press, where the goal is by then. It isn't waited for: if it isn't shown,
  // the test ends.
  MoveTo(Middle(to));
  Release();
}

void Finger::ScrollTo(const Thing& list, const Thing& thing) {
  Aim(list);
  Run(0.4f);  // its dialog has popped up
  const auto corners = At(list).rect()->WorldCorners();
  // On a list of 500 by 1000 the finger starts 100 and 200 off the middle and ends as far on the
  // other side, 200 to the left and 400 up. One slanting swipe thus serves both kinds of list.
  const Vec2 size(corners[2] - corners[0]), way = 0.2f * Vec2(-size.x, size.y);
  for (int swipe = 0; !CanTap(thing); ++swipe) {
    if (swipe == 100) GiveUp(thing.line, "Scrolling doesn't bring it: " + thing.WhyNotTouchable());
    PressAt(Middle(list) - way);
    MoveTo(Middle(list) + way);
    Run(0.2f);  // the list is not to fly on
    Release();
  }
}

void Finger::Type(const Thing& field, const std::string& text) {
  Tap(field);
  auto& keys = Pointer::Get();
  keys.PressKey(Key::end);
  // The length is read once, before the first erase, so the count doesn't depend on when the field
  // takes the keys in.
  for (size_t left = Get<engine::InputField>(field).Content().size(); left > 0; --left)
    keys.PressKey(Key::erase);
  keys.Type(text);
  keys.PressKey(Key::enter);
  Frame();
  Settle();
}

void Finger::Back() {
  Pointer::Get().PressKey(Key::back);
  Pointer::Get().ReleaseKey(Key::back);
  Frame();
  Settle();
}

void Finger::CloseDialogs(Line line) {
  for (int tries = 0; !OpenDialogs().empty(); ++tries) {
    if (tries == 50) GiveUp(line, "The back key doesn't close " + OpenDialogs().back());
    Back();
    Run(0.1f);  // the next may have waited for this one
  }
}

// --- the eye ---

engine::Object& Finger::At(const Thing& thing) const {
  // If several match, the first one shown is taken.
  if (const std::string why = thing.WhyNotShown(); !why.empty()) GiveUp(thing.line, why);
  return *thing.Shown()[0];
}

void Finger::Await(const Thing& thing, float atMostSeconds) {
  for (int frame = 0; !Sees(thing); ++frame) {
    if (float(frame) > atMostSeconds * engine::World::frameRate) GiveUp(thing.line, thing.WhyNotShown());
    Frame();
  }
}

std::string Finger::Text(const Thing& thing) const {
  std::string all;
  for (auto& text : At(thing).FindAllBelow<engine::Text>())
    if (text->IsEnabled() && !text->text->empty()) all += (all.empty() ? "" : "|") + *text->text;
  return all;
}

std::vector<std::string> Finger::OpenDialogs() const {
  std::vector<std::string> names;
  for (auto& dialog : engine::World::Get().Root().FindAllBelow<DialogCommon>())
    names.push_back(dialog->Name());
  return names;
}

// --- time ---

void Finger::Run(float seconds) {
  // Rounds to whole frames, so less than half a frame runs none.
  for (long frames = std::lround(seconds * engine::World::frameRate); frames > 0; --frames) Frame();
}

void Finger::RunUntil(const std::function<bool()>& done, float atMostSeconds, Line line) {
  for (int frame = 0; !done(); ++frame) {
    if (float(frame) > atMostSeconds * engine::World::frameRate)
      GiveUp(line, "what the test waits for didn't happen");
    Frame();
  }
}

}  // namespace VelGame
