#include "tools/sounds/score.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <sstream>

#include "engine/objects/json.h"

namespace sounds {

using engine::Document;
using engine::Json;

namespace {

constexpr int beatsInBar = 4;

struct Source {
  const Document& file;
  [[noreturn]] void Fail(const Json& at, const std::string& what) const {
    throw std::runtime_error(file.Name() + ":" + std::to_string(at.line) + ": " + what);
  }
  float Number(const Json& json) const {
    if (json.kind != Json::number) Fail(json, "\"" + std::string(json.key) + "\" must be a number");
    return std::stof(std::string(json.value));
  }
};

Instrument ReadInstrument(const Source& source, const Json& record) {
  Instrument instrument;
  const std::map<std::string_view, float Instrument::*> numbers = {
      {"attack", &Instrument::attack},   {"release", &Instrument::release},
      {"vibrato", &Instrument::vibrato}, {"drop", &Instrument::drop},
      {"noise", &Instrument::noise},     {"noiseFrom", &Instrument::noiseFrom},
      {"noiseTo", &Instrument::noiseTo}, {"noiseFade", &Instrument::noiseFade}};
  for (auto& field : record) {
    if (field.key == "partials") {
      for (auto& partial : field) {
        std::vector<float> values;
        for (auto& value : partial) values.push_back(source.Number(value));
        if (values.size() != 3) source.Fail(partial, "a partial has a ratio, a strength and a time to fade");
        instrument.partials.push_back({values[0], values[1], values[2]});
      }
    } else if (auto found = numbers.find(field.key); found != numbers.end()) {
      instrument.*found->second = source.Number(field);
    } else {
      source.Fail(field, "instruments have no \"" + std::string(field.key) + "\"");
    }
  }
  return instrument;
}

Part ReadPart(const Source& source, const Json& record) {
  Part part;
  const std::map<std::string_view, float Part::*> numbers = {
      {"volume", &Part::volume}, {"step", &Part::step}, {"length", &Part::length},
      {"slide", &Part::slide},   {"side", &Part::side}, {"at", &Part::at}};
  const std::map<std::string_view, int Part::*> counts = {
      {"octave", &Part::octave}, {"from", &Part::from}, {"to", &Part::to}};
  for (auto& field : record) {
    if (field.key == "play") {
      part.instrument = field.value;
    } else if (field.key == "notes") {  // one text, or one for each line of the tune
      for (auto& line : field) part.notes += std::string(line.value) + " ";
      if (field.kind == Json::text) part.notes = field.value;
    } else if (auto number = numbers.find(field.key); number != numbers.end()) {
      part.*number->second = source.Number(field);
    } else if (auto count = counts.find(field.key); count != counts.end()) {
      part.*count->second = int(source.Number(field));
    } else {
      source.Fail(field, "parts have no \"" + std::string(field.key) + "\"");
    }
  }
  if (part.step <= 0) source.Fail(record, "a step must be longer than nothing");
  return part;
}

std::vector<std::string> Words(const std::string& text, char between = ' ') {
  std::vector<std::string> words;
  std::istringstream stream(text);
  for (std::string word; std::getline(stream, word, between);)
    if (!word.empty()) words.push_back(word);
  return words;
}

// The number of a key on the piano: "C4" is 60. Sets `used` to how much of the word it was.
int KeyOf(const std::string& word, size_t& used) {
  static const std::string letters = "C D EF G A B";
  used = 1;
  auto key = letters.find(word[0]);
  if (word[0] == ' ' || key == letters.npos) throw std::runtime_error("no note called \"" + word + "\"");
  if (word.size() > used && (word[used] == '#' || word[used] == 'b')) key += word[used++] == '#' ? 1 : -1;
  return int(key);
}

float Pitch(int key) { return 440 * std::pow(2.0f, float(key - 69) / 12); }

// "Am", "F", "G7": the keys of its tones above the root, by 1, 3, 5, 7.
int ChordTone(const std::string& chord, int tone, int octave) {
  size_t used;
  int root = KeyOf(chord, used) + 12 * (octave + 1);
  bool minor = chord.size() > used && chord[used] == 'm';
  const int steps[] = {0, 2, minor ? 3 : 4, 5, 7, 9, minor || chord.back() == '7' ? 10 : 11};
  return root + steps[(tone - 1) % 7] + 12 * ((tone - 1) / 7);
}

}  // namespace

float LengthOf(const Piece& piece) {
  return float(Words(piece.chords).size()) * beatsInBar * 60 / piece.tempo;
}

std::vector<Note> NotesOf(const Piece& piece, const Part& part) {
  auto words = Words(part.notes), chords = Words(piece.chords);
  float step = part.step * 60 / piece.tempo, bar = beatsInBar * 60 / piece.tempo;
  size_t count = words.size();
  int first = 0;
  if (!chords.empty()) {
    first = std::max(0, part.from - 1);
    int bars = std::min(int(chords.size()), part.to) - first;
    count = size_t(std::max(0L, std::lround(float(bars) * bar / step)));
  }
  std::vector<Note> notes;
  size_t together = 0;  // notes of the last word, which a dot makes longer
  for (size_t i = 0; i < count && !words.empty(); i++) {
    const auto& word = words[i % words.size()];
    float start = float(i) * step + float(first) * bar + part.at;
    if (word == ".") {
      for (size_t k = 0; k < together; k++) notes[notes.size() - 1 - k].length += step;
      continue;
    }
    together = 0;
    if (word == "-") continue;
    for (auto& name : Words(word, '+')) {
      float pitch = 0;
      if (std::isdigit(static_cast<unsigned char>(name[0]))) {
        int tone = std::stoi(name);
        if (chords.empty() || tone < 1) throw std::runtime_error("no chord for the tone " + name);
        pitch = Pitch(
            ChordTone(chords[size_t((start - part.at) / bar + 0.001f) % chords.size()], tone, part.octave));
      } else if (name != "x") {
        size_t used;
        int key = KeyOf(name, used);
        pitch = Pitch(key + 12 * (std::stoi(name.substr(used)) + 1));
      }
      notes.push_back({start, step, pitch});
      together++;
    }
  }
  if (part.length > 0)
    for (auto& note : notes) note.length = part.length;
  return notes;
}

Book ReadBook(const std::string& folder) {
  Book book;
  for (auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().extension() != ".json") continue;
    std::ifstream stream(entry.path(), std::ios::binary);
    Document file(entry.path().string(), std::string(std::istreambuf_iterator<char>(stream), {}));
    Source source{file};
    if (auto* instruments = file.Root().Find("instruments"))
      for (auto& record : *instruments)
        book.instruments[std::string(record.key)] = ReadInstrument(source, record);
    auto* pieces = file.Root().Find("pieces");
    if (!pieces) continue;
    for (auto& record : *pieces) {
      Piece piece;
      for (auto& field : record) {
        if (field.key == "tempo")
          piece.tempo = std::max(1.0f, source.Number(field));
        else if (field.key == "echo")
          piece.echo = source.Number(field);
        else if (field.key == "chords")
          piece.chords = field.value;
        else if (field.key == "parts")
          for (auto& part : field) piece.parts.push_back(ReadPart(source, part));
        else
          source.Fail(field, "pieces have no \"" + std::string(field.key) + "\"");
      }
      book.pieces[std::string(record.key)] = std::move(piece);
    }
  }
  for (auto& [name, piece] : book.pieces)
    for (auto& part : piece.parts) {
      if (!book.instruments.contains(part.instrument))
        throw std::runtime_error(name + ": no instrument called \"" + part.instrument + "\"");
      try {
        NotesOf(piece, part);
      } catch (const std::exception& error) {
        throw std::runtime_error(name + ", " + part.instrument + ": " + error.what());
      }
    }
  return book;
}

}  // namespace sounds
