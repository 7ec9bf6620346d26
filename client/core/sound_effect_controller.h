// Sound effects and music of the whole client.
#pragma once
#include "engine/sound/sound.h"

namespace VelGame {

class SoundEffectCfg : public engine::Asset {
  ASSET(SoundEffectCfg)
 public:
  // One effect. Its name is its clip's.
  class SoundEffectData : public engine::Asset {
    ASSET(SoundEffectData)
   public:
    engine::NameOf<engine::SoundKind> clip;
    bool isLoop = false;
    bool isOnly = false;  // has one source at most, and isn't begun anew while it plays
    float vol = 1;
    engine::Ref<engine::SoundSource> source;  // the one that played it last
  };

  std::vector<SoundEffectData> soundDatas;
};

// Plays effects by name, each on a source of its own that goes when it is silent. The first one made stays
// for good.
class SoundEffectController : public engine::Component {
  COMPONENT(SoundEffectController)
 public:
  static inline engine::Ref<SoundEffectController> instance;
  engine::Data<SoundEffectCfg> soundEffect;
  float volume = 1;

  static void PlaySound(const std::string& clipName) {
    if (instance) instance->PlayEffect(clipName);
  }
  void PlayEffect(const std::string& clipName);
  void StopEffect(const std::string& clipName);
  void ClearSound();

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  SoundEffectCfg::SoundEffectData* FindEffect(const std::string& clipName);
  std::map<std::string, SoundEffectCfg::SoundEffectData> dicPlayEffect_;
};

// Plays the music, one track at a time. The first one made stays for good.
class BGMController : public engine::Component {
  COMPONENT(BGMController)
 public:
  static inline engine::Ref<BGMController> instance;
  engine::Ref<engine::SoundSource> soundAudio;
  std::vector<engine::NameOf<engine::SoundKind>>
      soundClip;  // 0: title and loading, 2: map selection, 3: story
  std::vector<engine::NameOf<engine::SoundKind>>
      testSound;  // the fighting scenes take the next one of these each time

  // 1: the next track for a fight; any other index: that one of soundClip.
  void Play(int32_t index);
  static void PlayTrack(int32_t index) {
    if (instance) instance->Play(index);
  }
  void Stop();
  void TestSound();

 protected:
  void OnCreated() override;

 private:
  void PlayClip(const std::vector<engine::NameOf<engine::SoundKind>>& clips, int32_t index);
};

}  // namespace VelGame
