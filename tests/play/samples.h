// What the test of every dialog can't find out by itself. Each subject says it in its own
// SUBJECT_samples.cpp.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

struct Samples {
  static inline std::vector<std::function<void(engine::Object&)>> ofDialogs;  // each knows its own
  static inline std::map<std::string, std::function<void()>> ofScenes;

  template <class T>
  static bool Add(void (*fill)(T&)) {
    ofDialogs.push_back([fill](engine::Object& object) {
      if (const auto dialog = object.Find<T>()) fill(*dialog);
    });
    return true;
  }
};

}  // namespace VelGame

// What the dialog's opener hands it, right after opening it:
//   DIALOG_SAMPLE(DlgNewRecord) { dialog.ShowNewRecord(12); }
#define DIALOG_SAMPLE(Class)                                                     \
  static void Fill##Class(Class& dialog);                                        \
  static const bool knows##Class = ::VelGame::Samples::Add<Class>(&Fill##Class); \
  static void Fill##Class([[maybe_unused]] Class& dialog)

// What must be done on the board before this scene can be loaded.
#define SCENE_SAMPLE(Name)                                                                            \
  static void Prepare##Name();                                                                        \
  static const bool knows##Name = ::VelGame::Samples::ofScenes.emplace(#Name, &Prepare##Name).second; \
  static void Prepare##Name()
