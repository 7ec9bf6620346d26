// Where each character of a text stands. Measuring and drawing both go through here, so they always agree.
//
// Inside a text, <color=#RRGGBB>, <color=#RRGGBBAA>, <color=white>, <size=40> and <b> hold until their
// closing tag. Anything else in angle brackets is text.
#pragma once
#include <string_view>
#include <vector>

#include "engine/objects/types.h"

namespace engine {

struct TextStyle {
  float size = 0;  // of the font
  Colour colour;
  bool coloured = false;  // false: it has the colour of the whole text
  bool bold = false;
};

struct PlacedCharacter {
  char32_t code = 0;
  Vec2 pen{0};  // where it starts on its line's baseline, from the text's top left corner; y upwards
  TextStyle style;
};

class TextLayout {
 public:
  struct Line {
    size_t first = 0;  // its characters end where the next line's begin
    float width = 0;
  };

  // wrapWidth 0: lines end only where the text says so.
  void Set(std::string_view text, float fontSize, float wrapWidth = 0);

  const std::vector<PlacedCharacter>& Characters() const { return characters_; }
  const std::vector<Line>& Lines() const { return lines_; }
  Vec2 Size() const { return size_; }

 private:
  struct OpenTag {
    std::string_view name;
    TextStyle outside;  // comes back when the tag closes
  };
  bool TakeTag(std::string_view& text);
  void Append(char32_t code);
  void Wrap();
  void EndLine(size_t end, float width);

  std::vector<PlacedCharacter> characters_;
  std::vector<Line> lines_;
  std::vector<OpenTag> tags_;
  TextStyle style_;
  Vec2 size_{0};
  float wrapWidth_ = 0;
  float pen_ = 0;       // where the next character starts
  size_t breakAt_ = 0;  // the last character of this line that may stand on the next one
};

}  // namespace engine
