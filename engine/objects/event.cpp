/*
 * Keeps the two lists behind an event. Listeners added in code sit in a shared vector that Own()
 * replaces before a change if somebody else holds it. Bindings made in content are resolved while
 * loading: class and operation come from the field tables, the target from a path or a search
 * upwards. CallBound() later needs only these stored pointers and constants.
 */
#include "engine/objects/event.h"

#include "engine/objects/object.h"

namespace engine {

std::vector<Listener>& Listeners::Own() {
  if (!all_)
    all_ = std::make_shared<std::vector<Listener>>();
  else if (all_.use_count() > 1)
    all_ = std::make_shared<std::vector<Listener>>(*all_);
  return *all_;
}
void Listeners::Add(Listener listener) {
  auto& all = Own();
  std::erase_if(all, [](const Listener& known) { return !known.owner; });  // so the dead never pile up
  all.push_back(std::move(listener));
}
void Listeners::Remove(Ref<Entity> owner, const MethodKey& key) {
  if (!all_) return;
  const auto is = [&](const Listener& l) { return l.key == key && l.owner.Identity() == owner.Identity(); };
  if (std::find_if(all_->begin(), all_->end(), is) == all_->end()) return;
  // Searched again, as Own() may have moved the list to a new vector; the first search spares that
  // copy when nothing matches.
  auto& all = Own();
  all.erase(std::find_if(all.begin(), all.end(), is));
}

// Walks a copy, as an operation may change the list. Each target is looked up just before its
// call, so one destroyed by an earlier operation is skipped.
void CallBound(const std::vector<Binding>& bound, const std::any& value) {
  for (const auto now = bound; auto& binding : now)
    if (Component* target = binding.target.Get())
      Guarded(binding.operation->name, [&] {
        // A constant wins: "Shop.Buy": 3 on an event raised with 7 calls Buy(3). Without one the
        // event's value must have exactly the parameter's type, or std::any_cast throws.
        binding.operation->call(*target, binding.operation->method,
                                binding.constant.has_value() ? binding.constant : value);
      });
}
void CopyBindings(std::vector<Binding>& to, const std::vector<Binding>& from) {
  to = from;
  // Targets inside the cloned tree become their copies; those outside stay shared.
  for (auto& binding : to) binding.target = TwinOf(binding.target);
}

// "Shop.Buy" or { "Shop.Buy": 3, "Sound.Play": "coin" }: an operation of the nearest such component above, or
// of the object before the last slash: "/Canvas/Shop/GiftDialog.Close".
static void ReadBinding(std::vector<Binding>& to, std::string_view what, const Json* constant,
                        const Json& json, const Reader& reader) {
  // The dot is sought behind the last slash, so those of a "../" path don't count.
  const auto slash = what.rfind('/'), from = slash == what.npos ? 0 : slash + 1, dot = what.find('.', from);
  const auto type = std::string(what.substr(from, dot - from));
  const auto known = Classes().find(type);
  if (dot == what.npos || known == Classes().end())
    return reader.Complain(json, "expected \"Class.Operation\", not '" + std::string(what) + "'");
  const Field* field = known->second().Find(what.substr(dot + 1));
  if (!field || field->type)
    return reader.Complain(json, type + " has no operation '" + std::string(what.substr(dot + 1)) + "'");
  Ref<Component> target;
  if (from) {
    target = static_cast<Component*>(
        ReadTarget(Json{Json::text, json.line, 1, {}, what.substr(0, slash)}, reader, known->second()));
    // Without this return the search below could bind another component of the same class.
    if (!target) return;
  }
  for (Ref<Object> at = reader.at; at && !target; at = at->Parent()) target = at->Find(known->second());
  if (!target) return reader.Complain(json, "found no " + type + " for '" + std::string(what) + "'");
  // The operation lives in a static class table, so its address stays valid.
  to.push_back({target, &field->operation,
                constant && field->operation.readConstant ? field->operation.readConstant(*constant, reader)
                                                          : std::any()});
}
void ReadBindings(std::vector<Binding>& to, const Json& json, const Reader& reader) {
  to.clear();
  if (json.kind == Json::text)
    ReadBinding(to, json.value, nullptr, json, reader);
  else
    for (auto& one : json) ReadBinding(to, one.key, one.kind == Json::null ? nullptr : &one, one, reader);
}

template class Event<>;
template const FieldType& FieldTypeOf<Event<>>();

}  // namespace engine
