// How a test names what it sees.
#pragma once
#include <source_location>
#include <string>

#include "engine/objects/object.h"

namespace VelGame {

// Something on the screen: an object, one of its components, or a path. The steps of a path lie below one
// another, at any depth, so name only as many as make it clear:
//   "DlgNote/Close"            by names
//   "DlgMailList/mail_row[2]"  the third that is shown, as one reads; a template's copy bears its file's name
//   "DlgShop/=TEXT_BUY"        by the text that it shows, or by that text's key
class Thing {
 public:
  using Line = std::source_location;  // of the test, for its failure

  Thing(std::string path, Line at = Line::current()) : line(at), path_(std::move(path)) {}
  Thing(const char* path, Line at = Line::current()) : line(at), path_(path) {}
  Thing(engine::Object& object, Line at = Line::current()) : line(at), object_(object) {}
  Thing(engine::Ref<engine::Object> object, Line at = Line::current()) : line(at), object_(object) {}
  template <std::derived_from<engine::Component> C>
  Thing(engine::Ref<C> component, Line at = Line::current()) : line(at) {
    if (component) object_ = component->object();
  }

  // All that are shown and bear this name.
  std::vector<engine::Ref<engine::Object>> Shown() const;
  // Why there isn't exactly one of them; empty when there is.
  std::string WhyNotShown() const;
  // Why a finger on its middle would not meet it; empty when it would.
  std::string WhyNotTouchable() const;

  Line line;

 private:
  std::string path_;
  engine::Ref<engine::Object> object_;
};

engine::Vec2 MiddleOf(const engine::Object& object);  // on the screen

// Fails the test at that line, and ends it.
[[noreturn]] void GiveUp(Thing::Line line, const std::string& why);

}  // namespace VelGame
