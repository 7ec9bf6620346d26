// Scenes and templates from content files, and the loads between frames.
#pragma once
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

namespace engine {

enum class LoadSceneMode { Single, Additive };  // in place of all loaded scenes, or beside them

struct SceneFiles;

// A scene that is loaded over two frames. Its files are read at the end of the first, which brings it to 0.9;
// it is built at the end of a later one, once Activate() allows that. One that is queued behind another load
// follows it at once. Scenes::Load() calls it off.
class SceneLoad {
 public:
  float Progress() const { return state_ ? state_->progress : 1; }
  void Activate() {
    if (state_) state_->allowed = true;
  }

 private:
  friend class Scenes;
  struct State {
    float progress = 0;
    bool allowed = false;
    void End() { progress = 1; }
  };
  std::shared_ptr<State> state_;
};

// The loaded scenes: files content/scenes/<name>.json, to which the files in a folder of the same name add. A
// scene that is a "variantOf" another is read on top of that one, and bears its name once it is loaded.
//
// A load takes effect at the end of the frame; the old scenes are disabled and destroyed before the new one
// wakes. An object that is kept for ever outlives them all.
class Scenes : public WorldPart {
 public:
  static Scenes& Get() { return World::Get().Part<Scenes>(); }

  void Load(std::string name);          // takes the place of all loaded scenes
  void LoadAdditive(std::string name);  // beside them
  SceneLoad LoadAsync(std::string name, LoadSceneMode mode);
  // From now on, whoever loads the one gets the other.
  void Redirect(const std::string& name, std::string other) { redirected_[name] = std::move(other); }

  static bool Exists(std::string_view name);
  static std::vector<std::string> Names();  // of all that there are
  // Its objects below an inactive parent, so that nothing wakes: for checking. What is wrong is logged.
  static Ref<Object> BuildAsleep(const std::string& name);

  const std::string& ActiveName() const { return active_; }
  Ref<Object> Find(std::string_view name);  // a loaded scene; its children are the scene's own top objects
  // An object by name in all loaded scenes and among the kept ones; active ones only.
  Ref<Object> FindObject(std::string_view name);
  template <class T>
  Ref<T> FindFirst(bool inactiveToo = false) {
    return World::Get().Root().FindBelow<T>(inactiveToo);
  }
  void KeepForever(Object& object);
  Object& Kept();  // what KeepForever gathers; new lasting objects are made below it

  Event<std::string> loaded;                      // after the new scene's objects are awake
  Event<std::string, std::string> activeChanged;  // old and new name; not for additive loads

  void AfterFrame() override;

 private:
  struct Queued {
    std::string name;
    bool additive;
    std::shared_ptr<SceneLoad::State> state;
    std::shared_ptr<const SceneFiles> files = {};  // none until they are read
  };
  void ReadFiles(Queued& load) const;
  void Enter(const Queued& load);

  std::vector<Queued> queue_;
  std::map<std::string, std::string> redirected_;
  std::string active_;
  Ref<Object> kept_;
};

// Objects from a content text. Errors name file and line; what is wrong is left out, the rest is built.
Object& BuildObjects(const Document& document, Object& parent, std::vector<std::string>& errors);

// The inactive original that content/templates/<path>.json
// describes, read once; none, logged, when it is missing.
Ref<Object> Template(std::string_view path);
// A copy of it below the parent.
Ref<Object> Create(std::string_view templatePath, Object& parent);

}  // namespace engine
