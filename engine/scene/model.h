// A model in the world: its shape, its colours and what it is doing.
#pragma once
#include "engine/scene/mesh.h"
#include "engine/scene/shown.h"
#include "engine/system/resources.h"

namespace engine {

// The colours that a model wears, by ColourSlot. Told in content/models/skins.json.
struct Skin {
  std::array<Vec3, colourSlotCount> colours;
  static const Skin* Find(std::string_view name);  // none, logged once, when there is none of that name
};

struct ModelKind {
  static constexpr std::string_view what = "model";
  static bool Exists(std::string_view name) {
    return Resources::Exists("models/" + std::string(name) + ".mesh");
  }
};

// Plays its mesh's movements. Time runs by the world's clock, whether anything is drawn or not.
class Model : public Component {
  COMPONENT(Model)
 public:
  std::string skin;  // empty, or unknown: that of the mesh's own name
  Colour colour;     // multiplies; above 1 the model flashes, alpha below 1 makes it see-through
  bool grey = false;
  bool outline = true;
  float shadow = 0.5f;  // radius of the soft shadow below it; 0: none

  const std::string& MeshName() const { return mesh_; }
  void SetMesh(std::string name);                    // a file models/<name>.mesh, made at build time
  const std::shared_ptr<const Mesh>& Shape() const;  // none when there is no such file
  static void ForgetUnusedMeshes();                  // happens by itself when a dozen have gathered

  // Starts a movement. One that the mesh lacks is ignored.
  void Play(const std::string& state) { PlayFrom(state, 0); }
  void PlayFrom(const std::string& state, float part);  // part of its length, from 0 to 1
  void PlayFromAnywhere(const std::string& state);      // so that many alike don't move in step
  void RestIn(const std::string& state);                // from now on, and after every other movement
  bool HasState(std::string_view state) const;
  const std::string& State() const { return state_; }
  float Length(std::string_view state) const;  // in seconds; 0 when it lacks the state

  // The movement at this moment. Right after a change the one
  // before still shows a little: blend falls from 1 to 0.
  struct Moment {
    const MeshClip* clip = nullptr;
    float time = 0;
  };
  struct Pose {
    Moment now, before;
    float blend = 0;
  };
  Pose Current() const;

 protected:
  void OnCreated() override;
  void OnEnabled() override { Shown<Model>::Add(*this); }
  void OnDisabled() override { Shown<Model>::Remove(*this); }

 private:
  Moment At(double time) const;
  void Scatter();  // with randomStart: somewhere into the movement

  NameOf<ModelKind> mesh_;
  std::string state_ = "idle_wait";
  std::string rest_ = "idle_wait";  // what follows a movement that doesn't repeat
  float speed_ = 1;
  bool randomStart_ = false;
  mutable std::shared_ptr<const Mesh> shape_;
  mutable bool sought_ = false;
  double startedAt_ = 0, changedAt_ = -1;
  float offset_ = 0;  // seconds into the movement at startedAt_
  Moment left_;       // where the last movement was when this one took over
};

}  // namespace engine
