/*
 * Delivers a table's events to its listeners, and ends listening when an owner is disabled or the
 * table is deleted.
 */
#include "client/core/mem_table.h"

#include "engine/objects/scene.h"

namespace VelGame {

void GameEvent::Raise(EEventType type, const GEventArg& arg) const {
  const auto now = listeners_.Now();
  if (!now) return;
  for (auto& listener : *now)
    if (listener.owner) (*static_cast<const Function*>(listener.call.get()))(type, arg);
}

engine::Object& MemTableBase::DataRoot() {
  static engine::Ref<engine::Object> root;
  if (!root) root = engine::Scenes::Get().Kept().AddChild(std::string(rootMonoName));
  return *root;
}

void MemTableBase::Listen(engine::Component& owner, const engine::MethodKey& key,
                          GameEvent::Function function) {
  // Removing the pair first keeps a repeated call from entering the same method twice.
  gEvent_.Remove(owner, key);
  gEvent_.Add(owner, key, std::move(function));
  // The table may be deleted before the owner is disabled, hence the Ref and its test.
  owner.WhenDisabled([table = engine::Ref(this), &owner, key] {
    if (table) table->gEvent_.Remove(owner, key);
  });
}

void MemTableBase::Delete() {
  gEvent_.RemoveAll();
  engine::Destroy(object());
  StopRoutines();
}

FIELDS(MemTableBase)

}  // namespace VelGame
