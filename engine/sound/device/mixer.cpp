#include "engine/sound/device/mixer.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include "engine/sound/sound.h"

namespace engine {

namespace {

class Mixer final : public SoundDevice {
 public:
  ~Mixer() override {
    Mix_HaltChannel(-1);
    for (auto& [file, chunk] : chunks_) Mix_FreeChunk(chunk);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void Play(int voice, const std::string& file, bool loop, float volume) override {
    if (!chunks_.contains(file)) ForgetSilentMusic();
    const auto [place, isNew] = chunks_.try_emplace(file, nullptr);
    if (isNew) place->second = Mix_LoadWAV(file.c_str());
    if (!place->second) {
      if (isNew) Log::Error("Can't play " + file + ": " + Mix_GetError());
      return;
    }
    const int channel = Mix_GroupAvailable(-1);
    if (channel < 0) return;  // dozens at once: nobody would hear one more
    Mix_Volume(channel, Loudness(volume));
    Mix_PlayChannel(channel, place->second, loop ? -1 : 0);
    voices_[size_t(channel)] = voice;
  }

  void SetVolume(int voice, float volume) override {
    if (const int channel = ChannelOf(voice); channel >= 0) Mix_Volume(channel, Loudness(volume));
  }

  void Stop(int voice) override {
    if (const int channel = ChannelOf(voice); channel >= 0) Mix_HaltChannel(channel);
  }

  static constexpr int channels = 48;

 private:
  // Half as loud as the clip, so that several at once are not torn.
  static int Loudness(float volume) { return int(std::lround(volume * MIX_MAX_VOLUME / 2)); }
  // A piece of music takes as much memory as all short sounds together.
  void ForgetSilentMusic() {
    constexpr Uint32 mostKept = 1 << 20;  // bytes
    std::erase_if(chunks_, [](const auto& entry) {
      Mix_Chunk* chunk = entry.second;
      if (!chunk || chunk->alen <= mostKept) return false;
      for (int channel = 0; channel < channels; ++channel)
        if (Mix_Playing(channel) && Mix_GetChunk(channel) == chunk) return false;
      Mix_FreeChunk(chunk);
      return true;
    });
  }
  int ChannelOf(int voice) const {
    const auto found = std::find(voices_.begin(), voices_.end(), voice);
    return found == voices_.end() ? -1 : int(found - voices_.begin());
  }

  std::array<int, channels> voices_{};  // the last one on each channel
  std::unordered_map<std::string, Mix_Chunk*> chunks_;
};

}  // namespace

bool OpenSpeakers() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
    Log::Warning(std::string("No sound: ") + SDL_GetError());
    return false;
  }
  constexpr int rate = 32000;  // that of the clips: others are converted when they are first played
  const bool silent = SDL_GetNumAudioDevices(0) == 0;  // to open none would fill the log
  if (silent || Mix_OpenAudio(rate, MIX_DEFAULT_FORMAT, 2, 1024) != 0) {
    Log::Warning(std::string("No sound: ") + (silent ? "there is no sound card" : Mix_GetError()));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
  }
  Mix_AllocateChannels(Mixer::channels);
  SoundDevice::current = std::make_unique<Mixer>();
  return true;
}

void CloseSpeakers() { SoundDevice::current.reset(); }

}  // namespace engine
