// What most screens do with their parts: hear taps, grey buttons, fill lists, show items, count down.
#pragma once
#include "client/proto/msg.pb.h"
#include "client/ui/touch_controller.h"
#include "client/ui/ui_item_grid_controller.h"
#include "engine/objects/routine.h"
#include "engine/system/text_format.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll_list.h"

namespace VelGame {

// An object of the interface, named by itself or by any of its components.
struct Widget : engine::Ref<engine::Object> {
  Widget(engine::Ref<engine::Object> object) : Ref(object) {}
  Widget(engine::Object& object) : Ref(object) {}
  template <std::derived_from<engine::Component> T>
  Widget(engine::Ref<T> part) : Ref(part ? &part->object() : nullptr) {}
};

inline void SetShown(Widget part, bool on) {  // nothing for a part that this template doesn't have
  if (part) part->SetActive(on);
}

// --- buttons: a TouchController or a Button ---

// Takes the place of what the same owner has bound to it before, so a row may be bound each time it is drawn.
void OnTap(Widget button, engine::Ref<engine::Entity> owner, std::function<void()> action);
template <class C, class B>
void OnTap(Widget button, C* owner, void (B::*action)()) {
  OnTap(button, owner, [owner, action] { (owner->*action)(); });
}

void SetGrey(Widget part, bool grey);    // all its pictures; it still answers, to say what is lacking
void SetUsable(Widget button, bool on);  // off: grey, and deaf to taps

// --- lists ---

// Destroys the children of content and puts the scroll view that moves it, if there is one, back to its
// start.
void ClearRows(Widget content);
// A shown copy of the pattern, which lies outside content: usually a template, "@services/mail_row".
engine::Object& AddRow(Widget content, Widget pattern);

// A short list, laid out by its content: a new row for each piece of data, and draw(Row&, data) for each.
template <class Row, class Data, class Draw>
void FillRows(Widget content, Widget pattern, const Data& data, Draw draw) {
  ClearRows(content);
  for (const auto& one : data) draw(*AddRow(content, pattern).template Find<Row>(), one);
}

// --- items ---

// An item as something to look at, however the server or a table told of it.
struct ShownItem {
  ShownItem(int32_t itemID, int32_t count) : id(itemID), num(count) {}
  ShownItem(const Msg::ItemExecRet& result);
  ShownItem(const Msg::ItemEntity& entity);
  int32_t id, num;
  std::vector<int32_t> paramInt;
};
template <class Numbers>
std::vector<ShownItem> ItemsOfPairs(const Numbers& numbers) {  // a table's id, count, id, count ...
  std::vector<ShownItem> items;
  for (int i = 0; i + 1 < int(numbers.size()); i += 2) items.emplace_back(numbers[i], numbers[i + 1]);
  return items;
}

// False, with a warning and the cell hidden, for an item that this version of the game doesn't know.
bool ShowItem(Widget cell, const ShownItem& item);
// Fills content ("ui/item_row") with a copy of pattern ("@ui/item_cell") for each known item.
template <class Items>
std::vector<engine::Ref<UIItemGridController>> ShowItems(Widget content, Widget pattern, const Items& items) {
  std::vector<engine::Ref<UIItemGridController>> cells;
  ClearRows(content);
  for (const auto& item : items)
    if (engine::Object& cell = AddRow(content, pattern); ShowItem(cell, item))
      cells.push_back(cell.Find<UIItemGridController>());
    else
      engine::Destroy(cell);
  return cells;
}

// --- time ---

// Shows the seconds that are left, in real time, and ends when there are none: Start() it, or co_await it and
// go on with what is due then.
engine::Routine CountDown(engine::Ref<engine::Text> text, int64_t seconds,
                          std::function<std::string(int64_t)> format = engine::TimeText);

}  // namespace VelGame
