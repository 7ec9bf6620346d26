/*
 * Turns names into shared meshes and skins, and works out which clip a model shows at which
 * second. A mesh is decoded when first asked for and shared through one map; each model looks its
 * own up lazily and remembers the answer until SetMesh changes the name. Nothing here ticks: a
 * movement is kept as a start time and an offset, and Current derives the moment from the world's
 * clock, with the movement left behind fading out beside it.
 */
#include "engine/scene/model.h"

#include <set>

#include "engine/system/files.h"
#include "engine/system/random.h"
#include "engine/system/resources.h"

namespace engine {

namespace {

constexpr float changeLength = 0.15f;  // seconds from one movement to the next

std::map<std::string, Skin, std::less<>> ReadSkins() {
  std::map<std::string, Skin, std::less<>> skins;
  const std::string path = "models/skins.json";
  const auto text = Resources::Text(path);
  if (!text) return skins;
  Guarded(path, [&] {
    const Document document(path, *text);
    std::vector<std::string> errors;
    const Reader reader{document, errors};
    for (auto& entry : document.Root()) {
      std::vector<Colour> colours;
      ReadField(colours, entry, reader);
      if (colours.size() != colourSlotCount) {
        reader.Complain(entry, "a skin has " + std::to_string(colourSlotCount) + " colours");
        continue;
      }
      Skin skin;
      // Only red, green and blue are taken over; a skin has no alpha.
      for (size_t i = 0; i < colours.size(); i++)
        skin.colours[i] = {colours[i].r, colours[i].g, colours[i].b};
      skins.emplace(entry.key, skin);
    }
    for (auto& error : errors) Log::Error(error);
  });
  return skins;
}

using Meshes = std::map<std::string, std::shared_ptr<const Mesh>>;
Meshes& KnownMeshes() {
  static Meshes known;
  return known;
}
// A count of 1 means that only the map holds the mesh. A missing one is a null pointer with count
// 0, so it is neither counted nor erased.
bool IsUnused(const Meshes::value_type& entry) { return entry.second.use_count() == 1; }

// Meshes that nobody uses stay for the next wave, until there are too many of them. A missing one is kept
// for good, so that it is reported once.
std::shared_ptr<const Mesh> FindMesh(const std::string& name) {
  constexpr int mostUnused = 12;
  Meshes& known = KnownMeshes();
  if (const auto found = known.find(name); found != known.end()) return found->second;
  // This comes before the new mesh is stored, for until the caller takes it that one has a count
  // of 1 as well and would be erased with the others.
  if (std::ranges::count_if(known, IsUnused) > mostUnused) Model::ForgetUnusedMeshes();
  auto& mesh = known[name];
  const auto file = Resources::Find("models/" + name + ".mesh");
  const auto bytes = file ? Files::Read(*file) : std::nullopt;
  if (!bytes)
    Log::Error("No model '" + name + "'");
  else
    Guarded("model '" + name + "'", [&] { mesh = std::make_shared<Mesh>(Mesh::Decode(*bytes)); });
  return mesh;
}

}  // namespace

const Skin* Skin::Find(std::string_view name) {
  // The map doesn't change once it is read, so the pointers handed out stay valid.
  static const auto skins = ReadSkins();
  if (const auto found = skins.find(name); found != skins.end()) return &found->second;
  static std::set<std::string, std::less<>> reported;
  if (reported.emplace(name).second) Log::Error("No skin '" + std::string(name) + "' in models/skins.json");
  return nullptr;
}

void Model::ForgetUnusedMeshes() { std::erase_if(KnownMeshes(), IsUnused); }

void Model::SetMesh(std::string name) {
  if (name == mesh_) return;
  mesh_ = std::move(name);
  sought_ = false;
  // Its clip points into the old mesh, which may be forgotten once this model lets go of it.
  left_ = {};
  Scatter();
}

const std::shared_ptr<const Mesh>& Model::Shape() const {
  if (!sought_) {
    // Set even when nothing is found, so that a model without a mesh doesn't search at every call.
    sought_ = true;
    shape_ = mesh_.empty() ? nullptr : FindMesh(mesh_);
  }
  return shape_;
}

bool Model::HasState(std::string_view state) const { return Shape() && Shape()->FindClip(state); }

float Model::Length(std::string_view state) const {
  const MeshClip* clip = Shape() ? Shape()->FindClip(state) : nullptr;
  return clip ? clip->Length() : 0;
}

void Model::PlayFrom(const std::string& state, float part) {
  if (!HasState(state)) return;
  const double now = Now().time;
  // Must come before the lines below: At reads the state, start and offset that they overwrite.
  left_ = At(now);
  state_ = state;
  startedAt_ = changedAt_ = now;
  offset_ = part * Length(state);
}

void Model::PlayFromAnywhere(const std::string& state) { PlayFrom(state, Random::Shared().Uniform()); }

void Model::RestIn(const std::string& state) {
  if (!HasState(state)) return;
  state_ = rest_ = state;
  Scatter();
}

void Model::OnCreated() {
  if (startedAt_ == 0) startedAt_ = Now().time;
  Scatter();
}
void Model::Scatter() {
  if (randomStart_) offset_ = Random::Shared().Uniform() * Length(state_);
}

// A clip of 31 frames lasts 1 s. If it doesn't loop, then 1.4 s in, the answer is the rest clip at
// 0.4 s. Without a looping rest clip the time runs on past the end, and Mesh::Pose holds the last
// frame.
Model::Moment Model::At(double time) const {
  const auto& mesh = Shape();
  const MeshClip* clip = mesh ? mesh->FindClip(state_) : nullptr;
  const float inside = offset_ + float(time - startedAt_) * speed_;
  if (clip && !clip->loops && inside > clip->Length())
    if (const MeshClip* rest = mesh->FindClip(rest_); rest && rest->loops)
      return {rest, inside - clip->Length()};
  return {clip, inside};
}

Model::Pose Model::Current() const {
  const double now = Now().time;
  Pose pose{At(now), left_, 0};
  // 0.05 s after a change the blend is 1 - 0.05 / 0.15, about 0.67. A negative changedAt_ means
  // that no movement has been started by PlayFrom yet.
  if (left_.clip && changedAt_ >= 0) pose.blend = std::max(0.f, 1 - float(now - changedAt_) / changeLength);
  return pose;
}

FIELDS(Model, mesh_, skin, colour, grey, outline, shadow, state_, rest_, speed_, randomStart_, Play,
       PlayFromAnywhere)

}  // namespace engine
