/*
 * Plays small generated WAV files through SoundSource, first without a device and then with one
 * that records its calls. Playing time is counted by the world's ticks, so both rounds must agree
 * on IsPlaying.
 */
#include "engine/sound/sound.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/system/files.h"
#include "engine/system/resources.h"
#include "tests/support/log_watch.h"

using namespace engine;

namespace {

// Gives the low bytes of value first, as WAV wants them; this relies on a little-endian machine.
std::string Number(uint32_t value, size_t size = 4) { return {reinterpret_cast<char*>(&value), size}; }

// Silence of 8,000 bytes a second.
std::string Wav(uint32_t bytes) {
  return "RIFF" + Number(36 + bytes) + "WAVEfmt " + Number(16) + Number(1, 2) + Number(1, 2) + Number(8000) +
         Number(8000) + Number(1, 2) + Number(8, 2) + "data" + Number(bytes) + std::string(bytes, '\x80');
}

struct Speakers : SoundDevice {
  // Static, so that it can be read without reaching into the device that SoundDevice::current
  // owns.
  static inline std::string heard;
  void Play(int, const std::string& file, bool loop, float) override {
    heard += (loop ? "loop " : "play ") + std::filesystem::path(file).stem().string() + " ";
  }
  void SetVolume(int, float volume) override { heard += "volume " + std::to_string(int(volume * 100)) + " "; }
  void Stop(int) override { heard += "stop "; }
};

TEST(Sound, PlaysAsLongAsItsClipWithAndWithoutSpeakers) {
  VelGame::ExpectError("No sound");
  VelGame::ExpectError("Refused the resource name");
  const std::string folder = Files::DataFolder();
  Files::WriteSafely(folder + "/sounds/short.wav", Wav(4000));
  // 30 bytes end inside the format chunk, before any sound data.
  Files::WriteSafely(folder + "/sounds/broken.wav", Wav(4000).substr(0, 30));
  Resources::AddRoot(folder);
  for (const bool speakers : {false, true}) {
    World world;
    if (speakers) SoundDevice::current = std::make_unique<Speakers>();
    auto& source = world.Root().AddChild("source").Add<SoundSource>();
    source.clip = "short";
    source.Play();
    // The clip lasts 4000 / 8000 = 0.5 s: it still plays at 0.4 s and is over at 0.6 s.
    world.Tick(0.4f);
    EXPECT_TRUE(source.IsPlaying());
    world.Tick(0.2f);
    EXPECT_FALSE(source.IsPlaying());

    source.loop = true;
    source.Play();
    source.SetVolume(0.5f);
    world.Tick(10);
    EXPECT_TRUE(source.IsPlaying());
    source.object().Hide();
    EXPECT_FALSE(source.IsPlaying());
    source.object().Show();

    for (const char* bad : {"broken", "missing", "../sounds/short"}) {
      source.clip = bad;
      source.Play();
      EXPECT_FALSE(source.IsPlaying()) << bad;
    }
  }
  // Only the second round is heard. A clip that ends by itself sends no stop, and bad names never
  // reach the device.
  EXPECT_EQ(Speakers::heard, "play short loop short volume 50 stop ");
  SoundDevice::current.reset();
  std::filesystem::remove_all(folder);
}

}  // namespace
