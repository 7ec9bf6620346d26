// Plays the pieces of content/sounds into WAV files.
//
//   sounds TEXTS OUTPUT    folders
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <numbers>
#include <random>

#include "tools/parallel.h"
#include "tools/sounds/score.h"

using namespace sounds;

namespace {

constexpr int rate = 32000;
constexpr float circle = 2 * std::numbers::pi_v<float>;

using Channel = std::vector<float>;
struct Track {
  std::array<Channel, 2> sides;
  void Add(size_t at, float value, float left, float right) {
    for (auto& side : sides)
      if (side.size() <= at) side.resize(at + at / 2 + 1);
    sides[0][at] += value * left;
    sides[1][at] += value * right;
  }
};

void PlayNote(Track& to, const Instrument& on, const Part& part, const Note& note, uint32_t seed) {
  float longest = on.noise > 0 ? on.noiseFade * 5 : 0;
  for (auto& partial : on.partials) longest = std::max(longest, partial.fade > 0 ? partial.fade * 5 : 1e9f);
  float held = std::min(note.length, longest), pitch = note.pitch > 0 ? note.pitch : 110;
  int count = int((held + on.release) * rate);
  float left = std::sqrt(0.5f * (1 - part.side)), right = std::sqrt(0.5f * (1 + part.side));
  auto start = size_t(note.start * rate);

  std::minstd_rand random(seed);
  std::vector<float> phases(on.partials.size());
  float low = 0, band = 0;  // the filter that gives noise its colour
  for (int i = 0; i < count; i++) {
    float time = float(i) / rate, share = std::min(1.0f, time / std::max(0.001f, note.length));
    float bend = part.slide * share + on.vibrato * std::sin(time * 33) * std::min(1.0f, time * 3) +
                 on.drop * std::exp(-time * 28);
    float step = pitch * std::pow(2.0f, bend / 12) / rate, value = 0;
    for (size_t k = 0; k < phases.size(); k++) {
      auto& partial = on.partials[k];
      phases[k] += step * partial.ratio;
      if (step * partial.ratio > 0.45f) continue;  // too high for this file
      float strength = partial.strength * (partial.fade > 0 ? std::exp(-time / partial.fade) : 1);
      value += std::sin(phases[k] * circle) * strength;
    }
    if (on.noise > 0) {
      float hertz =
          on.noiseFrom * std::pow(on.noiseTo / on.noiseFrom, std::min(1.0f, time / (on.noiseFade * 3)));
      float tune = 2 * std::sin(std::min(0.125f, hertz / rate / 2) * circle / 2);
      float hiss = float(random()) / float(std::minstd_rand::max()) * 2 - 1;
      for (int half = 0; half < 2; half++) {  // in half steps it stays calm at high pitches
        low += tune * band;
        band += tune * (hiss - low - 0.9f * band);
      }
      value += (band + 0.4f * low) * on.noise * std::exp(-time / on.noiseFade);
    }
    float loudness =
        std::min(1.0f, time / on.attack) * std::clamp((held + on.release - time) / on.release, 0.0f, 1.0f);
    to.Add(start + size_t(i), value * loudness * part.volume, left, right);
  }
}

// A small room: echoes of different lengths, each softer and duller than the one before.
void AddRoom(Channel& channel, float strength, int shift) {
  Channel wet(channel.size());
  for (int delay : {1187, 1361, 1499, 1693}) {
    Channel line(size_t(delay + shift));
    float dull = 0;
    for (size_t i = 0; i < channel.size(); i++) {
      auto& slot = line[i % line.size()];
      dull += (slot - dull) * 0.55f;
      wet[i] += slot;
      slot = channel[i] + dull * 0.78f;
    }
  }
  for (size_t i = 0; i < channel.size(); i++) channel[i] += wet[i] * strength * 0.25f;
}

Track Play(const Book& book, const Piece& piece) {
  Track track;
  uint32_t seed = 1;
  for (auto& part : piece.parts)
    for (auto& note : NotesOf(piece, part))
      PlayNote(track, book.instruments.at(part.instrument), part, note, ++seed);
  for (auto& side : track.sides) {
    auto length = size_t(LengthOf(piece) * rate);
    if (length > 0) {  // what sounds on past the end belongs to the beginning; the room hears the tune twice
      Channel loop(length);
      for (size_t i = 0; i < side.size(); i++) loop[i % length] += side[i];
      side = loop;
      side.insert(side.end(), loop.begin(), loop.end());
    } else {
      while (!side.empty() && std::abs(side.back()) < 1e-4f) side.pop_back();
      side.resize(side.size() + size_t(piece.echo * rate));
    }
    if (piece.echo > 0) AddRoom(side, piece.echo, &side == &track.sides[0] ? 0 : 37);
    if (length > 0) side.erase(side.begin(), side.begin() + long(length));
  }
  auto size = std::max(track.sides[0].size(), track.sides[1].size());
  for (auto& side : track.sides) side.resize(size);
  return track;
}

void Save(const Track& track, const std::string& path) {
  float loudest = 0.01f;
  for (auto& side : track.sides)
    for (float value : side) loudest = std::max(loudest, std::abs(value));
  float scale = std::min(1.0f, 0.9f / loudest);  // never louder than written, but never torn
  std::string samples;
  for (size_t i = 0; i < track.sides[0].size(); i++)
    for (auto& side : track.sides) {
      auto value = int16_t(std::lround(side[i] * scale * 32767));
      samples.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
  std::string file = "RIFF";
  auto put = [&](auto value) { file.append(reinterpret_cast<const char*>(&value), sizeof value); };
  put(uint32_t(36 + samples.size()));
  file += "WAVEfmt ";
  put(uint32_t(16));
  put(uint16_t(1));  // plain samples
  put(uint16_t(2));
  put(uint32_t(rate));
  put(uint32_t(rate * 4));
  put(uint16_t(4));
  put(uint16_t(16));
  file += "data";
  put(uint32_t(samples.size()));
  std::ofstream stream(path, std::ios::binary);
  stream << file << samples;
  stream.close();
  if (!stream) throw std::runtime_error("can't write " + path);
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("usage: sounds TEXTS OUTPUT");
  std::string output = arguments[2];
  auto book = ReadBook(arguments[1]);
  std::filesystem::remove_all(output);  // else what is no longer written of would stay
  std::filesystem::create_directories(output);

  std::vector<std::string> names;
  for (auto& [name, piece] : book.pieces) names.push_back(name);
  RunForEach(names.size(),
             [&](size_t i) { Save(Play(book, book.pieces.at(names[i])), output + "/" + names[i] + ".wav"); });
} catch (const std::exception& error) {
  std::cerr << "sounds: " << error.what() << "\n";
  return 1;
}
