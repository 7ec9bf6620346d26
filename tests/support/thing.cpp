/*
 * Finds objects by a path of names or texts, and says why a finger couldn't touch one. A path is
 * followed from the world's root, each step keeping all that fit. When nothing is shown, the path
 * is followed again with hidden objects included, to tell a hidden thing from a missing one. An
 * empty reason means that nothing is in the way.
 */
#include "tests/support/thing.h"

#include <sstream>

#include "client/core/lang_system.h"
#include "client/ui/dialog_common.h"
#include "engine/objects/rect.h"
#include "engine/scene/display.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace VelGame {

using engine::Object;
using engine::Pointer;
using engine::Vec2;
using Objects = std::vector<engine::Ref<Object>>;

namespace {

// "Buy" fits objects named "Buy" and "shop/Buy", but not "QuickBuy"; "=Buy" fits a text that reads
// Buy, and a name after "=TEXT_" is looked up in the table first.
bool Bears(const Object& object, const std::string& name) {
  if (!name.starts_with('='))
    return object.name == name || object.name.ends_with('/' + name);  // a template's copy bears its path
  const auto text = object.Find<engine::Text>();
  return text && *text->text == (name.starts_with("=TEXT_") ? TableText(name.substr(1)) : name.substr(1));
}

// Its children of that name, or else the nearest ones below each child.
void Gather(const Object& parent, const std::string& name, bool hiddenToo, Objects& found) {
  const size_t before = found.size();
  for (auto& child : parent.Children())
    if ((hiddenToo || child->IsActive()) && Bears(*child, name)) found.push_back(child.get());
  // Once a child fits, nothing deeper is searched under this parent. Sizes are compared because
  // found may already hold other parents' matches.
  if (found.size() > before) return;
  for (auto& child : parent.Children())
    if (hiddenToo || child->IsActive()) Gather(*child, name, hiddenToo, found);
}

void SortAsOneReads(Objects& objects) {
  std::ranges::sort(objects, {}, [](auto& object) {
    // Whole pixels keep a row together: heights 799.8 and 800.3 both become 800, so x decides.
    // Greater y comes first, being higher up.
    const Vec2 place = glm::round(MiddleOf(*object));
    return std::pair(-place.y, place.x);
  });
}

Objects Follow(const std::string& path, bool hiddenToo) {
  Objects at{engine::World::Get().Root()};
  std::istringstream steps(path);
  for (std::string step; std::getline(steps, step, '/');) {
    const size_t bracket = step.ends_with(']') ? step.rfind('[') : step.npos;
    Objects found;
    for (auto& parent : at) Gather(*parent, step.substr(0, bracket), hiddenToo, found);
    SortAsOneReads(found);
    if (bracket != step.npos) {
      // Counts from 0 over the matches of all parents together. With three, [2] is the last, and
      // [3] leaves nothing for later steps to follow.
      const size_t index = std::stoul(step.substr(bracket + 1));
      found = index < found.size() ? Objects{found[index]} : Objects{};
    }
    at = std::move(found);
  }
  return at;
}

std::string WhyHidden(Object& object) {
  // Climbs to the nearest object that is itself switched off, since an inactive object may be on
  // under a parent that is off.
  engine::Ref<Object> hidden = object;
  while (hidden->ActiveSelf() && hidden->Parent()) hidden = hidden->Parent();
  return object.Path() + " is not shown: " + hidden->name + " is inactive";
}

// Names the last step that leads somewhere, and what lies there.
std::string WhyMissing(const std::string& path) {
  std::string why = "there is no \"" + path + "\"";
  for (size_t end = path.rfind('/'); end && end != path.npos; end = path.rfind('/', end - 1)) {
    const Objects known = Follow(path.substr(0, end), true);
    if (known.empty()) continue;
    why += "; " + known[0]->Path() + " holds";
    for (auto& child : known[0]->Children()) why += " " + child->name;
    break;
  }
  return why;
}

}  // namespace

Objects Thing::Shown() const {
  if (!path_.empty()) return Follow(path_, false);
  return object_ && object_->IsActive() ? Objects{object_} : Objects{};
}

std::string Thing::WhyNotShown() const {
  const Objects shown = Shown();
  if (shown.size() == 1) return "";
  if (shown.size() > 1) {
    std::string why = "\"" + path_ + "\" names several; add a step or an [index]:";
    for (auto& object : shown) why += "\n  " + object->Path();
    return why;
  }
  if (path_.empty()) return object_ ? WhyHidden(*object_) : "the object is gone, or never was";
  for (auto& object : Follow(path_, true))
    if (!object->IsActive()) return WhyHidden(*object);
  return WhyMissing(path_);
}

std::string Thing::WhyNotTouchable() const {
  if (auto why = WhyNotShown(); !why.empty()) return why;
  const auto object = Shown()[0];
  const Vec2 middle = MiddleOf(*object);
  // Clamping changes just a point outside: on a screen 540 wide, 600 becomes 540.
  if (middle != glm::clamp(middle, Vec2(0), engine::Display::size))
    return object->Path() + " is off the screen";
  const Objects hits = Pointer::Hits(middle);
  if (!hits.empty() && hits[0]->IsBelow(*object)) return "";
  // A label or a picture stands for the control that it is part of.
  const auto control = Pointer::Nearest<engine::PointerClickHandler>(object);
  const bool takesHits = object->Find<engine::Graphic>() && object->Find<engine::Graphic>()->takesHits;
  // A dialog doesn't count as such a control, or whatever lies on it would pass for the label
  // beneath.
  if (!hits.empty() && control && !control->Find<DialogCommon>() &&
      Pointer::Nearest<engine::PointerClickHandler>(hits[0]) == control)
    return "";
  if (std::ranges::any_of(hits, [&](auto& hit) { return hit->IsBelow(*object); }))
    return object->Path() + " is covered by " + hits[0]->Path();
  return object->Path() + (takesHits ? " is clipped or too small" : " takes no hits") + "; a finger meets " +
         (hits.empty() ? "nothing" : hits[0]->Path());
}

Vec2 MiddleOf(const Object& object) {
  if (!object.rect()) return Vec2(object.WorldPosition());
  const auto corners = object.rect()->WorldCorners();
  // Corners 0 and 2 lie opposite each other, so their mean is the middle wherever the pivot is.
  return Vec2(corners[0] + corners[2]) / 2.f;
}

void GiveUp(Thing::Line line, const std::string& why) {
  ADD_FAILURE_AT(line.file_name(), int(line.line())) << why;
  // Throwing ends the test from any depth, where an ASSERT would merely leave its own function;
  // googletest doesn't report this exception again.
  throw testing::AssertionException({testing::TestPartResult::kFatalFailure, "", 0, ""});
}

}  // namespace VelGame
