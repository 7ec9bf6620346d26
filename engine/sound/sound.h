// Sound effects and music. What plays is decided here, by the clock, and is the same without speakers; a
// program that has some puts a SoundDevice behind it.
#pragma once
#include <memory>
#include <string>

#include "engine/objects/object.h"
#include "engine/system/resources.h"

namespace engine {

// The speakers. Voices are numbers that never repeat; one that has ended may still be named.
class SoundDevice {
 public:
  virtual ~SoundDevice() = default;
  virtual void Play(int voice, const std::string& file, bool loop, float volume) = 0;
  virtual void SetVolume(int voice, float volume) = 0;
  virtual void Stop(int voice) = 0;

  static std::unique_ptr<SoundDevice> current;  // none: silence
};

struct SoundKind {
  static constexpr std::string_view what = "sound";
  static bool Exists(std::string_view name) {
    return Resources::Exists("sounds/" + std::string(name) + ".wav");
  }
};

// Plays one clip at a time. It falls silent when it is switched off.
class SoundSource : public Component {
  COMPONENT(SoundSource)
 public:
  NameOf<SoundKind> clip;  // content/sounds/<clip>.wav
  bool loop = false;

  void Play();  // from the start, also when it is playing
  void Stop();
  bool IsPlaying() const;
  float Volume() const { return volume_; }
  void SetVolume(float volume);  // 0 to 1; heard at once

 protected:
  void OnDisabled() override { Stop(); }

 private:
  float volume_ = 1;
  int voice_ = 0;   // 0: silent
  double end_ = 0;  // in real time
};

}  // namespace engine
