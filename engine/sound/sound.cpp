/*
 * Decides by the clock which sounds are playing and passes each start, stop and change of volume
 * on to SoundDevice::current when there is one. Play gets the clip from ClipNamed, takes a fresh
 * voice number and works out the end from the length in the WAV header; IsPlaying compares that
 * end with Now().real. Nothing is asked back from the device, so the answers are the same without
 * one.
 */
#include "engine/sound/sound.h"

#include <cstring>
#include <limits>

#include "engine/system/files.h"

namespace engine {

FIELDS(SoundSource, clip, loop, volume_, Play, Stop)

std::unique_ptr<SoundDevice> SoundDevice::current;

namespace {

// Seconds of sound in a WAV file; 0 when it is none.
float WavLength(const std::string& file) {
  const auto number = [&](size_t at) {
    uint32_t value = 0;
    std::memcpy(&value, file.data() + at, sizeof value);
    return value;
  };
  if (file.size() < 12 || file.compare(0, 4, "RIFF") != 0 || file.compare(8, 4, "WAVE") != 0) return 0;
  uint32_t bytesPerSecond = 0;
  for (size_t at = 12; at + 8 <= file.size();) {  // chunks: a name of four letters, a size, the contents
    const size_t size = number(at + 4);
    // The byte rate stands 16 bytes into the chunk, after the 8 bytes of name and size and 8 of
    // format, channels and sample rate.
    if (file.compare(at, 4, "fmt ") == 0 && at + 20 <= file.size()) bytesPerSecond = number(at + 16);
    if (file.compare(at, 4, "data") == 0) {
      // A header may promise more than the file holds, so the bytes present are the limit. 88200
      // bytes at 44100 a second last 2 seconds.
      return bytesPerSecond == 0 ? 0 : float(std::min(size, file.size() - at - 8)) / float(bytesPerSecond);
    }
    // Contents of odd size are padded: a chunk of 5 bytes takes 8 + 5 + 1 = 14.
    at += 8 + size + size % 2;
  }
  return 0;
}

struct Clip {
  std::string file;
  float length = 0;
};

// Read once; a clip that is missing is reported then and lasts no time.
const Clip& ClipNamed(const std::string& name) {
  static std::unordered_map<std::string, Clip>& clips = *new std::unordered_map<std::string, Clip>;
  const auto [place, isNew] = clips.try_emplace(name);
  if (!isNew) return place->second;
  const std::string path = "sounds/" + name + ".wav";
  place->second.file = Resources::Find(path).value_or("");
  place->second.length = WavLength(Files::Read(place->second.file).value_or(""));
  if (place->second.length == 0) Log::Error("No sound '" + name + "': put a WAV file at content/" + path);
  return place->second;
}

}  // namespace

void SoundSource::Play() {
  static int lastVoice = 0;
  // Before voice_ is overwritten, or the old voice could no longer be stopped.
  Stop();
  const Clip& playing = ClipNamed(clip);
  if (playing.length == 0) return;
  if (!IsActiveAndEnabled())
    return Log::Warning("Can't play '" + clip + "': " + object().Path() + " is switched off");
  voice_ = ++lastVoice;
  end_ = loop ? std::numeric_limits<double>::infinity() : Now().real + playing.length;
  if (SoundDevice::current) SoundDevice::current->Play(voice_, playing.file, loop, volume_);
}

void SoundSource::Stop() {
  if (IsPlaying() && SoundDevice::current) SoundDevice::current->Stop(voice_);
  voice_ = 0;
}

bool SoundSource::IsPlaying() const { return voice_ != 0 && Now().real < end_; }

void SoundSource::SetVolume(float volume) {
  volume_ = std::clamp(volume, 0.f, 1.f);
  if (IsPlaying() && SoundDevice::current) SoundDevice::current->SetVolume(voice_, volume_);
}

}  // namespace engine
