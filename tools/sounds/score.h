// Sounds and music as text: content/sounds/*.json.
//
// A piece is a few parts that play notes on instruments. One notation serves both: a sound effect is a very
// short tune. Notes are words with spaces between them, each `step` beats long:
//   C5 F#4      a note            C4+E4+G4   several at once
//   1 3 5 8     a tone of the chord of this bar (8: the first, an octave up)
//   x           a stroke of an instrument without pitch
//   .           the note before goes on       -   silence
// Without "tempo" a beat is a second. With "chords" a piece has a bar of four beats for each chord, its parts
// repeat their notes until the end, and it loops.
#pragma once
#include <map>
#include <string>
#include <vector>

namespace sounds {

// Made of pure tones: each has a pitch (a factor on the note's), a strength, and the seconds in which it
// fades; 0 holds it for the length of the note. Noise is a hiss around a pitch that moves.
struct Instrument {
  struct Partial {
    float ratio = 1, strength = 1, fade = 0;
  };
  std::vector<Partial> partials;
  float attack = 0.005f, release = 0.08f;
  float vibrato = 0;                                         // semitones
  float drop = 0;                                            // semitones that a stroke starts above its pitch
  float noise = 0;                                           // strength
  float noiseFrom = 2000, noiseTo = 2000, noiseFade = 0.1f;  // hertz, seconds
};

struct Part {
  std::string instrument, notes;
  float volume = 0.5f, step = 1, length = 0;  // length: seconds that each note sounds; 0: until the next
  float slide = 0;                            // semitones by which each note glides
  float side = 0;                             // -1 left, 1 right
  float at = 0;                               // seconds before the part begins
  int octave = 4;                             // of chord tones
  int from = 1, to = 1000;                    // the bars in which it plays
};

struct Piece {
  float tempo = 60, echo = 0;  // echo: strength of the room
  std::string chords;
  std::vector<Part> parts;
};

struct Book {
  std::map<std::string, Instrument> instruments;
  std::map<std::string, Piece> pieces;
};

// All files of the folder together. Throws with file and line.
Book ReadBook(const std::string& folder);

// What a part plays: frequencies in hertz; 0 for strokes without pitch.
struct Note {
  float start = 0, length = 0, pitch = 0;  // seconds, hertz
};
std::vector<Note> NotesOf(const Piece& piece, const Part& part);
float LengthOf(const Piece& piece);  // of a piece with chords, in seconds

}  // namespace sounds
