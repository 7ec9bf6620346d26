/*
 * Plays effects by name and music by index, from two controllers that outlive the scenes.
 * SoundEffectController copies its configured effects into a map at the start, adds a child object
 * with a source when an effect plays, and removes silent ones late in the frame. BGMController
 * keeps one looping source and changes its clip. Both read their volume from the preferences once.
 */
#include "client/core/sound_effect_controller.h"

#include "engine/objects/scene.h"
#include "engine/system/preferences.h"

namespace VelGame {

void SoundEffectController::OnCreated() {
  // A later controller destroys its own object and returns before it can replace the first as
  // instance.
  if (instance) return engine::Destroy(object());
  instance = this;
  engine::Scenes::Get().KeepForever(object());
}
void SoundEffectController::OnStarted() {
  // The map holds copies, so the sources are noted there and not in the configuration. Of two
  // effects with one clip the first counts.
  if (soundEffect)
    for (auto& data : soundEffect->soundDatas)
      if (!dicPlayEffect_.emplace(data.clip, data).second) engine::Log::Error("Sound Has Add!" + data.clip);
  volume = engine::Preferences::GetFloat("SoundVolume", 1);
}

SoundEffectCfg::SoundEffectData* SoundEffectController::FindEffect(const std::string& clipName) {
  const auto found = dicPlayEffect_.find(clipName);
  if (found != dicPlayEffect_.end()) return &found->second;
  engine::Log::Error("Not Find Sound Effect!" + clipName);
  return nullptr;
}

void SoundEffectController::PlayEffect(const std::string& clipName) {
  SoundEffectCfg::SoundEffectData* effect = FindEffect(clipName);
  if (!effect) return;
  // An effect with isOnly reuses its source while that exists. Any other gets a new one for each
  // call, so its sounds may overlap, and StopEffect() reaches only the latest.
  if (!effect->source || !effect->isOnly) {
    auto& source = object().AddChild("Sound" + clipName).Add<engine::SoundSource>();
    source.clip = effect->clip;
    source.loop = effect->isLoop;
    effect->source = source;
  }
  // A volume of 0.5 and a vol of 0.8 give 0.4. This is set even if the source is already playing.
  effect->source->SetVolume(volume * effect->vol);
  if (!effect->isOnly || !effect->source->IsPlaying()) effect->source->Play();
}
void SoundEffectController::StopEffect(const std::string& clipName) {
  SoundEffectCfg::SoundEffectData* effect = FindEffect(clipName);
  if (effect && effect->source) effect->source->Stop();
}
void SoundEffectController::ClearSound() {
  for (auto& source : object().FindAllBelow<engine::SoundSource>()) engine::Destroy(source->object());
  // Forgetting the sources makes the next PlayEffect() create a new one instead of reusing one
  // that is being destroyed.
  for (auto& [name, effect] : dicPlayEffect_) effect.source = nullptr;
}
void SoundEffectController::OnLateFrame() {
  for (size_t i = 0; i < object().ChildCount(); ++i)
    if (const auto source = object().Child(i)->Find<engine::SoundSource>(); source && !source->IsPlaying())
      engine::Destroy(source->object());
}

void BGMController::OnCreated() {
  if (instance) return engine::Destroy(object());
  instance = this;
  engine::Scenes::Get().KeepForever(object());
  soundAudio = object().Add<engine::SoundSource>();
  soundAudio->loop = true;
  soundAudio->SetVolume(engine::Preferences::GetFloat("MusicVolume", 1));
}
void BGMController::Stop() {
  if (soundAudio) soundAudio->Stop();
}
void BGMController::Play(int32_t index) {
  // Stopping first means that an index without a clip, such as -1, leaves silence.
  Stop();
  if (index == 1)
    TestSound();
  else
    PlayClip(soundClip, index);
}
void BGMController::TestSound() {
  if (testSound.empty()) return;
  const auto count = int32_t(testSound.size());
  // The stored number may be negative or come from a longer list. With 3 tracks, 7 plays track 1
  // and stores 2 for the next time.
  const int32_t index = std::max(0, engine::Preferences::GetInt("TestSoundIdx")) % count;
  PlayClip(testSound, index);
  engine::Preferences::SetInt("TestSoundIdx", (index + 1) % count);
}
void BGMController::PlayClip(const std::vector<engine::NameOf<engine::SoundKind>>& clips, int32_t index) {
  if (!soundAudio || index < 0 || size_t(index) >= clips.size()) return;
  soundAudio->clip = clips[size_t(index)];
  soundAudio->Play();
}

FIELDS(SoundEffectCfg::SoundEffectData, clip, isLoop, isOnly, vol)
FIELDS(SoundEffectCfg, soundDatas)
FIELDS(SoundEffectController, soundEffect)
FIELDS(BGMController, soundClip, testSound)

}  // namespace VelGame
