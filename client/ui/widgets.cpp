/*
 * Gives screens their common moves on interface objects: binding taps, greying, filling lists,
 * drawing items and counting down. Nothing is kept here between calls. A list is emptied by
 * ClearRows before AddRow puts copies in, and ShowItem's answer tells the caller whether a copy
 * has anything to show.
 */
#include "client/ui/widgets.h"

#include "client/data/item_system.h"

namespace VelGame {

// --- buttons ---

void OnTap(Widget button, engine::Ref<engine::Entity> owner, std::function<void()> action) {
  const auto touch = button->Find<TouchController>();
  const auto plain = button->Find<engine::Button>();
  if (!touch && !plain) return engine::Log::Error(button->Path() + " needs a TouchController or a Button");
  // If both parts are there, the TouchController alone is bound, so one tap can't run the action
  // twice.
  auto& tapped = touch ? touch->onClick : plain->clicked;
  tapped.Remove(owner);
  tapped.Add(owner, std::move(action));
}

void SetGrey(Widget part, bool grey) {
  for (auto& image : part->FindAllBelow<engine::Image>(true)) image->grey = grey;
}
void SetUsable(Widget button, bool on) {
  if (const auto touch = button->Find<TouchController>()) touch->interactable = on;
  if (const auto plain = button->Find<engine::Control>()) plain->SetInteractable(on);
  SetGrey(button, !on);
}

// --- lists ---

void ClearRows(Widget content) {
  engine::DestroyChildren(*content);
  if (const auto view = content->Parent()->Find<engine::ScrollView>()) {
    view->StopMovement();
    view->ScrollTo(engine::Vec2(0));
  }
}
engine::Object& AddRow(Widget content, Widget pattern) {
  engine::Object& row = engine::Clone(*pattern, *content);
  row.Show();
  return row;
}

// --- items ---

ShownItem::ShownItem(const Msg::ItemExecRet& result)
    : id(result.staticid()),
      num(result.num()),
      paramInt(result.paramint().begin(), result.paramint().end()) {}
ShownItem::ShownItem(const Msg::ItemEntity& entity)
    : id(entity.id()), num(entity.num()), paramInt(entity.paramint().begin(), entity.paramint().end()) {}

bool ShowItem(Widget cell, const ShownItem& item) {
  const bool known = bool(CfgMgr::FindRecord<Config::item>(item.id));
  cell->SetActive(known);
  if (!known) {
    engine::Log::Warning("item " + std::to_string(item.id) + " is not in the table of items: it isn't shown");
    return false;
  }
  const auto table = ItemSystem::Instance().CreateItem(item.id, item.num);
  // Set before InitData, so that the cell is given the complete item, which is deleted right after
  // that call.
  table->paramInt = item.paramInt;
  cell->Find<UIItemGridController>()->InitData(table);
  table->Delete();
  return true;
}

// --- time ---

engine::Routine CountDown(engine::Ref<engine::Text> text, int64_t seconds,
                          std::function<std::string(int64_t)> format) {
  const double end = engine::Now().real + double(seconds);
  // Measured against the fixed end, so slow frames add no drift, and rounded up: 2.6 seconds left
  // show as 3. Zero or less at the start goes straight to format(0).
  for (int64_t left = seconds; left > 0; left = int64_t(std::ceil(end - engine::Now().real))) {
    text->text = format(left);
    co_await engine::NextFrame();
  }
  text->text = format(0);
}

}  // namespace VelGame
