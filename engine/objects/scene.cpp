/*
 * Turns JSON documents into trees of objects, and into data assets and layer names. Build runs a
 * Loader over one or more documents, which makes objects and components first and fills their
 * fields afterwards; then the tree is hung below its parent and woken. Templates and scenes both
 * take that path, and Create clones what Template keeps. Scene loads wait in a queue that
 * AfterFrame works off in order. Templates, assets and layer names are read once and kept, scene
 * files anew for each load.
 */
#include "engine/objects/scene.h"

#include <array>

#include "engine/objects/rect.h"
#include "engine/system/resources.h"

namespace engine {

// None, with an error, when the file is missing or no JSON.
static std::shared_ptr<const Document> ReadDocument(const std::string& path,
                                                    std::vector<std::string>& errors) {
  const auto text = Resources::Text(path);
  if (!text) {
    errors.push_back(path + ": there is no such file below the content folder");
    return nullptr;
  }
  try {
    return std::make_shared<Document>(path, *text);
  } catch (const JsonError& error) {
    errors.push_back(error.what());
    return nullptr;
  }
}
static std::shared_ptr<const Document> TemplateDocument(std::string_view path,
                                                        std::vector<std::string>& errors) {
  // A failed read is kept as well, so a missing or broken template is looked for once and its file
  // error reported once. Nothing is ever dropped, which lets a Loader hold plain pointers into
  // these documents.
  static std::map<std::string, std::shared_ptr<const Document>, std::less<>> known;
  const auto found = known.find(path);
  if (found != known.end()) return found->second;
  return known[std::string(path)] = ReadDocument("templates/" + std::string(path) + ".json", errors);
}

static std::optional<int> FindLayer(std::string_view name);

// From JSON to objects: first every object and component, then every field, so that all references can be
// met, then the places in the interface from the top down.
class Loader {
 public:
  Loader(std::vector<std::string>& errors, bool inScene) : errors_(errors), inScene_(inScene) {}

  // Merges json into an object that may already hold what a template or an earlier document put
  // there. Depth grows with each template within a template, not with children, so one that
  // contains itself ends with a complaint once depth passes 30.
  void Build(Object& object, const Json& json, const Document& document, int depth = 0) {
    const Reader reader{document, errors_, &object};
    if (json.kind != Json::record) return reader.Complain(json, "expected an object: { ... }");
    if (auto* base = json.Find("template")) {  // read first into the same objects; what follows overrides it
      if (base->kind != Json::list) BuildTemplate(object, *base, reader, depth);
      for (auto& one : *base) BuildTemplate(object, one, reader, depth);
    }
    objects_.push_back(&object);
    const Json* children = nullptr;  // last: only then is it known whether this belongs to the interface
    for (auto& member : json)
      if (member.key == "children")
        children = &member;
      else
        BuildMember(object, member, reader);
    if (children) BuildChildren(object, *children, reader, depth);
  }

  // Fills in reading order, so a field given by a later document replaces an earlier one. Waiting
  // until every object exists lets a path point to something further down the file.
  void Finish() {
    for (auto& [component, json, document] : fields_)
      Fill(*component, *json, {*document, errors_, component->object_, inScene_});
    for (auto* object : objects_) {
      for (auto& component : object->components_) World::Guard(*component, &Component::OnLoaded);
      // Left until now because Fit adds the stretch to the size that content gave; an anchor or
      // size read afterwards, from an overriding document, would no longer match it.
      if (object->rect_) object->rect_->Fit();
    }
  }

  static void Wake(Object& object) { object.Settle(); }
  static Object& Place(std::unique_ptr<Object> object, Object& parent) {
    return World::Hang(std::move(object), parent);
  }

 private:
  void BuildTemplate(Object& object, const Json& path, const Reader& reader, int depth) {
    if (depth > 30)
      reader.Complain(path, "templates are nested too deeply; does one contain itself?");
    else if (auto known = TemplateDocument(path.value, errors_))
      Build(object, known->Root(), *known, depth + 1);
    else
      reader.Complain(path, "there is no template '" + std::string(path.value) + "'");
  }

  void BuildMember(Object& object, const Json& member, const Reader& reader) {
    const auto key = member.key;
    // Templates were dealt with in Build, and a scene's base is read by ReadScene. Anywhere but on
    // a scene's top object, variantOf falls through to the complaint below.
    if (key == "template" || (key == "variantOf" && inScene_ && !object.Parent())) return;
    if (key == "name") return ReadField(object.name, member, reader);
    if (key == "active") return ReadField(object.own_, member, reader);
    if (key == "tag") return ReadField(object.tag, member, reader);
    if (key == "layer") {
      if (const auto layer = FindLayer(member.value))
        object.layer = *layer;
      else
        reader.Complain(member, "there is no layer '" + std::string(member.value) + "' in layers.json");
      return;
    }
    if (key == "position") return ReadField(object.position_, member, reader);
    if (key == "rotation") {
      if (member.kind == Json::number) return ReadField(object.rotation_.z, member, reader);
      return ReadField(object.rotation_, member, reader);
    }
    if (key == "scale") {
      if (member.kind != Json::number) return ReadField(object.scale_, member, reader);
      ReadField(object.scale_.x, member, reader);
      object.scale_ = Vec3(object.scale_.x);
      return;
    }
    if (key == "size") return ReadField(NeedRect(object).size_, member, reader);
    if (key == "pivot") return ReadField(NeedRect(object).pivot, member, reader);
    if (key == "anchor") return ReadAnchor(NeedRect(object), member, reader);
    if (key.empty() || !isupper(static_cast<unsigned char>(key[0])))
      return reader.Complain(member, "an object has no '" + std::string(key) + "'");
    BuildComponent(object, member, reader);
  }

  void BuildChildren(Object& object, const Json& children, const Reader& reader, int depth) {
    for (auto& json : children) {
      const Json* named = json.Find("name");  // a record names its children by key, a list by field
      const auto name = named ? named->value : json.key;
      Ref<Object> known;
      // Only a record can reach into a template's children: a name that is already there is
      // changed in place, a new name adds a child. Entries of a list are added without looking.
      if (children.kind == Json::record && !name.empty()) known = object.Child(name);  // of the template
      Object& child = known ? *known : World::Hang(std::make_unique<Object>(), object);
      if (!known) {
        // Set before Build so that the child's own layer can override it; the parent's is already
        // known because its children are built last. A template's child keeps the layer it has.
        child.layer = object.layer;
      }
      Build(child, json, reader.document, depth);
      if (!name.empty()) child.name = name;  // not the template's
    }
  }

  // "Shop": { ... }; a second one of the same class is "Shop#2".
  void BuildComponent(Object& object, const Json& member, const Reader& reader) {
    // For "Shop#2" the class is Shop and wanted is 2: the loop counts down over components of
    // exactly that class, and the second brings it to 0. With fewer there, no match is found and a
    // new one is attached, whatever the number.
    const auto number = member.key.find('#');
    Json named = member;
    named.key = member.key.substr(0, number);
    const auto known = Classes().find(named.key);
    int wanted =
        number == member.key.npos ? 1 : std::atoi(std::string(member.key.substr(number + 1)).c_str());
    Component* component = nullptr;
    if (known != Classes().end())
      for (auto& one : object.components_)
        if (&one->Type() == &known->second() && --wanted == 0) component = one.get();
    if (!component)
      if (auto made = Make(named, InfoOf<Component>(), reader))
        component = &World::Attach(object, std::move(made));
    // Keeps the address of member, since named is a copy that ends with this call.
    if (component) fields_.push_back({component, &member, &reader.document});
  }

  static Rect& NeedRect(Object& object) {
    if (!object.rect_) World::Attach(object, std::make_unique<Rect>());
    return *object.rect_;
  }

  static void ReadAnchor(Rect& rect, const Json& json, const Reader& reader) {
    // Each is min x, min y, max x, max y, with y upwards: topStretch runs from x 0 to x 1 at y 1.
    // Two numbers in the JSON mean one point for both corners, as 0.5, 1 does for top.
    static const std::map<std::string_view, Vec4> names{
        {"center", {.5f, .5f, .5f, .5f}},    {"top", {.5f, 1, .5f, 1}},
        {"bottom", {.5f, 0, .5f, 0}},        {"left", {0, .5f, 0, .5f}},
        {"right", {1, .5f, 1, .5f}},         {"topLeft", {0, 1, 0, 1}},
        {"topRight", {1, 1, 1, 1}},          {"bottomLeft", {0, 0, 0, 0}},
        {"bottomRight", {1, 0, 1, 0}},       {"stretch", {0, 0, 1, 1}},
        {"topStretch", {0, 1, 1, 1}},        {"bottomStretch", {0, 0, 1, 0}},
        {"leftStretch", {0, 0, 0, 1}},       {"rightStretch", {1, 0, 1, 1}},
        {"middleStretch", {0, .5f, 1, .5f}}, {"centerStretch", {.5f, 0, .5f, 1}}};
    Vec4 anchor{.5f};
    if (json.kind == Json::text) {
      const auto found = names.find(json.value);
      if (found == names.end())
        return reader.Complain(
            json, "'" + std::string(json.value) + "' is no anchor: try center, top, stretch ...");
      anchor = found->second;
    } else if (json.Count() == 2) {
      Vec2 point;
      ReadField(point, json, reader);
      anchor = {point, point};
    } else {
      ReadField(anchor, json, reader);
    }
    rect.anchorMin = {anchor.x, anchor.y};
    rect.anchorMax = {anchor.z, anchor.w};
  }

  struct Todo {
    Component* component;
    const Json* json;
    const Document* document;
  };
  std::vector<std::string>& errors_;
  const bool inScene_;
  std::vector<Todo> fields_;
  std::vector<Object*> objects_;
};

// Each document is read into the objects of those before it.
static Object& Build(const auto& documents, Object& parent, std::vector<std::string>& errors, bool inScene) {
  Loader loader(errors, inScene);
  auto made = std::make_unique<Object>();
  for (auto& document : documents) loader.Build(*made, document->Root(), *document);
  // Must come before Place: while the tree hangs nowhere, TopOf ends at its own top object, so a
  // path with a leading slash is met within this tree.
  loader.Finish();
  Object& object = Loader::Place(std::move(made), parent);
  // In Finish the top object had no parent and was fitted to a frame of zero; now there is a
  // parent to fit to, and a change goes on to the children.
  if (object.rect()) object.rect()->Fit();
  Loader::Wake(object);
  return object;
}
Object& BuildObjects(const Document& document, Object& parent, std::vector<std::string>& errors) {
  return Build(std::array{&document}, parent, errors, true);
}

static void Report(const std::vector<std::string>& errors) {
  for (auto& error : errors) Log::Error(error);
}

Ref<Object> Template(std::string_view path) {
  Object& all = World::Get().Templates();
  // Built once and then found under its path, which becomes its name below. After a failed read
  // each later call answers none again, without a second report.
  if (auto known = all.Child(path)) return known;
  std::vector<std::string> errors;
  Ref<Object> made;
  if (const auto document = TemplateDocument(path, errors)) {
    made = Build(std::array{document}, all, errors, false);
    made->name = path;
  }
  Report(errors);
  return made;
}
Ref<Object> Create(std::string_view templatePath, Object& parent) {
  const auto original = Template(templatePath);
  if (!original) return nullptr;
  Object& copy = Clone(*original, parent);
  copy.name = templatePath.substr(templatePath.rfind('/') + 1);
  return copy;
}

// While a tree is built it hangs in no scene yet.
static Object& TopOf(Object& object) { return object.Parent() ? TopOf(*object.Parent()) : object; }

// The object or component that a path names, from the object that holds the field.
Entity* ReadTarget(const Json& json, const Reader& reader, const ClassInfo& type) {
  if (json.kind == Json::null) return nullptr;
  const auto path = json.value;
  Ref<Object> object;
  if (json.kind != Json::text)
    reader.Complain(json, "expected the path of an object");
  else if (path.starts_with('@'))
    object = Template(path.substr(1));
  else if (path.starts_with('/'))
    object = TopOf(*reader.at).Follow(path.substr(1));
  else
    object = reader.at->Follow(path);
  if (!object) {
    // A leading slash in a template counts from the top of the tree being built, so a miss is left
    // as none without a complaint; in a scene it is an error.
    if (path.starts_with('/') && !reader.inScene) return nullptr;
    reader.Complain(json, "there is no object '" + std::string(path) + "'");
    return nullptr;
  }
  if (&type == &Object::ClassInfo_()) return object.Get();
  const auto component = object->Find(type);
  if (!component) reader.Complain(json, "'" + std::string(path) + "' has no " + std::string(type.name));
  return component.Get();
}

// --- data assets ---

std::shared_ptr<Asset> ReadAsset(const Json& json, const ClassInfo& type, const Reader& reader) {
  if (json.kind == Json::null) return nullptr;
  if (json.kind == Json::text) {
    auto asset = LoadAsset(json.value, type);
    if (!asset)
      reader.Complain(json, "there is no " + std::string(type.name) + " '" + std::string(json.value) + "'");
    return asset;
  }
  if (json.kind != Json::record || json.span < 2) {
    reader.Complain(json, "expected { \"Class\": { ... } } or the path of a data file");
    return nullptr;
  }
  // Only the first member counts: its key is the class, its value the fields. An asset written in
  // place like this is made anew for each reading, while one given by path is shared with all who
  // load that path.
  const Json& named = *json.begin();
  auto made = Make(named, type, reader);
  if (!made) return nullptr;
  Fill(*made, named, reader);
  return std::shared_ptr<Asset>(static_cast<Asset*>(made.release()));
}

std::shared_ptr<Asset> LoadAsset(std::string_view path, const ClassInfo& type) {
  static std::map<std::string, std::shared_ptr<Asset>, std::less<>> known;
  auto found = known.find(path);
  // Whatever class the file names is loaded and kept, even a failure as null. The wanted type is
  // checked afterwards on each call, so one wrong request doesn't spoil the path for a right one.
  if (found == known.end()) {
    std::vector<std::string> errors;
    std::shared_ptr<Asset> asset;
    if (const auto document = ReadDocument("data/" + std::string(path) + ".json", errors)) {
      asset = ReadAsset(document->Root(), InfoOf<Asset>(), {*document, errors, nullptr});
      if (asset) asset->assetName = path;
    }
    Report(errors);
    found = known.emplace(path, asset).first;
  }
  if (found->second && !found->second->Type().Is(type)) {
    Log::Error("data/" + std::string(path) + ".json is no " + std::string(type.name));
    return nullptr;
  }
  return found->second;
}

// --- layers ---

static std::vector<std::string>& LayerNames() {
  // Default is always 0 and the file's names follow from 1: with Water and Glass listed, Glass is
  // 2. A layers.json that doesn't exist is no error. The list is made on first use and not again.
  static std::vector<std::string> names = [] {
    std::vector<std::string> all{"Default"}, errors;
    if (!Resources::Exists("layers.json")) return all;
    if (const auto document = ReadDocument("layers.json", errors))
      for (auto& name : document->Root()) all.emplace_back(name.value);
    Report(errors);
    return all;
  }();
  return names;
}
static std::optional<int> FindLayer(std::string_view name) {
  const auto& names = LayerNames();
  const auto found = std::find(names.begin(), names.end(), name);
  if (found == names.end()) return {};
  return int(found - names.begin());
}
int Layers::Index(std::string_view name) {
  if (const auto found = FindLayer(name)) return *found;
  Log::Error("there is no layer '" + std::string(name) + "': add it to layers.json");
  return 0;
}
std::string_view Layers::Name(int index) {
  const auto& names = LayerNames();
  return index >= 0 && size_t(index) < names.size() ? names[size_t(index)] : std::string_view();
}
void Layers::SetRecursively(Object& object, int layer) {
  object.layer = layer;
  for (size_t i = 0; i < object.ChildCount(); ++i) SetRecursively(*object.Child(i), layer);
}

// --- scenes ---

static std::string ScenePath(std::string_view name) { return "scenes/" + std::string(name) + ".json"; }
bool Scenes::Exists(std::string_view name) { return Resources::Exists(ScenePath(name)); }

std::vector<std::string> Scenes::Names() {
  std::vector<std::string> names;
  // Files in subfolders are skipped, as they are additions to a scene: "town.json" gives "town",
  // "town/night.json" nothing.
  for (const std::string& file : Resources::List("scenes"))
    if (file.ends_with(".json") && file.find('/') == file.npos)
      names.push_back(file.substr(0, file.size() - 5));
  return names;
}

// What a scene's files say, in the order in which it is read.
struct SceneFiles {
  std::string name;  // that it bears once it is loaded
  std::vector<std::shared_ptr<const Document>> documents;
};

// None, with an error, when it can't be loaded.
static std::optional<SceneFiles> ReadScene(const std::string& name, std::vector<std::string>& errors,
                                           int depth = 0) {
  const auto own = ReadDocument(ScenePath(name), errors);
  if (!own) return {};
  std::optional<SceneFiles> files = SceneFiles{name, {}};
  if (const Json* base = own->Root().Find("variantOf")) {
    // Takes over the base's files and with them its name: if night is a variant of town, the
    // result is called town and holds town, its additions, night and night's additions, in that
    // order. The depth limit ends a circle of variants.
    files = depth < 10 ? ReadScene(std::string(base->value), errors, depth + 1) : std::nullopt;
    if (!files) {
      Reader{*own, errors, nullptr}.Complain(*base,
                                             "it can't be a variant of '" + std::string(base->value) + "'");
      return {};
    }
  }
  files->documents.push_back(own);
  // An addition that can't be read costs only itself; the scene loads without it.
  for (const std::string& file : Resources::List("scenes/" + name))
    if (auto addition = ReadDocument("scenes/" + name + "/" + file, errors))
      files->documents.push_back(addition);
  return files;
}

Ref<Object> Scenes::BuildAsleep(const std::string& name) {
  std::vector<std::string> errors;
  Ref<Object> scene;
  if (const auto files = ReadScene(name, errors)) {
    scene = Build(files->documents, World::Get().Templates(), errors, true);
    scene->name = files->name;
  }
  Report(errors);
  return scene;
}

void Scenes::Load(std::string name) {
  // Pending asynchronous loads are given up, plain ones stay in line. End comes first, since once
  // they leave the queue AfterFrame can't end them.
  for (auto& load : queue_)
    if (load.state) load.state->End();
  std::erase_if(queue_, [](auto& load) { return bool(load.state); });
  queue_.push_back({std::move(name), false, nullptr});
}
void Scenes::LoadAdditive(std::string name) { queue_.push_back({std::move(name), true, nullptr}); }
SceneLoad Scenes::LoadAsync(std::string name, LoadSceneMode mode) {
  SceneLoad load;
  load.state_ = std::make_shared<SceneLoad::State>();
  queue_.push_back({std::move(name), mode == LoadSceneMode::Additive, load.state_});
  return load;
}

Object& Scenes::Kept() {
  // Made on first need. It hangs beside the scenes below the root, and Enter passes it over when
  // it clears the old ones.
  if (!kept_) kept_ = World::Get().Root().AddChild("kept");
  return *kept_;
}
void Scenes::KeepForever(Object& object) { object.SetParent(Kept()); }

Ref<Object> Scenes::Find(std::string_view name) { return World::Get().Root().Child(name); }
Ref<Object> Scenes::FindObject(std::string_view name) {
  Object& root = World::Get().Root();
  for (size_t i = 0; i < root.ChildCount(); ++i)  // the scenes themselves don't count
    for (size_t j = 0; j < root.Child(i)->ChildCount(); ++j)
      if (auto child = root.Child(i)->Child(j); child->IsActive())
        if (auto found = child->FindBelow(name)) return found;
  return nullptr;
}

void Scenes::ReadFiles(Queued& load) const {
  std::vector<std::string> errors;
  const auto other = redirected_.find(load.name);
  const auto files = ReadScene(other == redirected_.end() ? load.name : other->second, errors);
  // Set even when reading failed: an empty record marks the load as read, so AfterFrame doesn't
  // try again and Enter turns it away.
  load.files = std::make_shared<SceneFiles>(files.value_or(SceneFiles()));
  if (load.state) load.state->progress = 0.9f;
  Report(errors);
}

void Scenes::Enter(const Queued& load) {
  const SceneFiles& files = *load.files;
  if (files.documents.empty()) return;  // it could not be read
  const std::string before = active_;
  Object& root = World::Get().Root();
  if (!load.additive) {
    for (size_t i = 0; i < root.ChildCount(); ++i)
      if (!(root.Child(i) == kept_)) World::Get().Destroy(root.Child(i));
    World::Get().DestroyDoomed();
    active_ = files.name;
  }
  std::vector<std::string> errors;
  Build(files.documents, root, errors, true).name = files.name;
  if (!load.additive) activeChanged(before, files.name);
  loaded(files.name);
  Report(errors);
}

void Scenes::AfterFrame() {
  bool wereRead = false;
  for (auto& load : queue_)
    if (load.state && !load.files) {
      ReadFiles(load);
      wereRead = true;
    }
  while (!queue_.empty()) {
    Queued next = queue_.front();
    // An asynchronous load needs files from an earlier call, so its handle can show 0.9 for a
    // while before it enters; until allowed is set it holds up all behind it. A plain load is read
    // and entered in this same pass.
    if (next.state && (wereRead || !next.files || !next.state->allowed)) return;  // later loads wait for it
    // Taken out before Enter, whose events may call Load and change the queue; next is a copy for
    // the same reason.
    queue_.erase(queue_.begin());
    if (!next.files) ReadFiles(next);
    Enter(next);
    if (next.state) next.state->End();
  }
}

}  // namespace engine
