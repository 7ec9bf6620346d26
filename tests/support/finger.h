#pragma once
#include "tests/support/thing.h"

namespace VelGame {

// What a test does to the screen and reads from it, through the real pointer. A step that can't be done ends
// the test and says why. Whoever derives from it has the world, and moves it.
class Finger {
 public:
  using Line = Thing::Line;
  using Vec2 = engine::Vec2;
  virtual ~Finger() = default;

  // --- The finger. It waits a moment for a thing that is still on its way. ---
  void Tap(const Thing& thing);
  void Hold(const Thing& thing, float seconds);
  void Drag(const Thing& from, const Thing& to);
  void ScrollTo(const Thing& list, const Thing& thing);    // swipes up, or left, until it can be tapped
  void Type(const Thing& field, const std::string& text);  // in place of what it holds; ends with enter
  void Back();                                             // the key
  void CloseDialogs(Line line = Line::current());          // all, by the back key
  // The same by points of the screen, and in single moves.
  void TapAt(Vec2 point);
  void DragAt(Vec2 from, Vec2 to);
  void Press(const Thing& thing) { PressAt(Aim(thing)); }
  void PressAt(Vec2 point);
  void MoveTo(Vec2 point);
  void MoveTo(Vec2 from, Vec2 to, int frames);
  void Release();

  // --- The eye. ---
  bool Sees(const Thing& thing) const { return !thing.Shown().empty(); }
  bool CanTap(const Thing& thing) const { return thing.WhyNotTouchable().empty(); }
  size_t Count(const Thing& things) const { return things.Shown().size(); }
  engine::Object& At(const Thing& thing) const;
  template <class T>
  T& Get(const Thing& thing) const {  // its component, or the first one below it
    if (const auto found = At(thing).FindBelow<T>()) return *found;
    GiveUp(thing.line, At(thing).Path() + " has no such component");
  }
  Vec2 Middle(const Thing& thing) const { return MiddleOf(At(thing)); }
  std::string Text(const Thing& thing) const;  // all that it shows, with "|" between two texts
  std::vector<std::string> OpenDialogs() const;

  // --- Time. ---
  virtual void Frame() = 0;
  void Run(float seconds);
  void RunUntil(const std::function<bool()>& done, float atMostSeconds = 60, Line line = Line::current());
  void Await(const Thing& thing, float atMostSeconds = 60);  // until it is shown
  virtual void Settle() {}                                   // after each move: until its answer is there

 private:
  Vec2 Aim(const Thing& thing);
};

}  // namespace VelGame
