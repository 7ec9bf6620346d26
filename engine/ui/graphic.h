// What the interface shows. These classes only know what is to be seen; drawing reads them whenever one of
// their values has changed.
#pragma once
#include "engine/objects/rect.h"
#include "engine/scene/sprite.h"

namespace engine {

class Camera;
class Material;

class Graphic : public InterfacePart {
  COMPONENT(Graphic)
 public:
  Drawn<Colour> colour;
  Drawn<Colour> tint;  // multiplied with it; a control shows with it that it is pressed
  Drawn<std::shared_ptr<Material>> material;  // none: painted plainly
  bool takesHits = true;                      // false: lets the pointer through

  float Alpha() const { return colour->a; }
  void SetAlpha(float alpha) { colour = colour->WithAlpha(alpha); }
};

// Nine places in a rectangle.
enum class Align : int { topLeft, top, topRight, left, center, right, bottomLeft, bottom, bottomRight };
inline Vec2 PartOf(Align align) {  // (0, 0) at the lower left, (1, 1) at the upper right
  return {float(int(align) % 3) / 2, 1 - float(int(align) / 3) / 2};
}

// A picture. "Image": "panel/card" in content; without a size it takes the picture's own.
class Image : public Graphic {
  COMPONENT(Image)
 public:
  enum class FillFrom : int { left, right, bottom, top, clockwise };  // clockwise begins at the top

  Drawn<PictureName> sprite;  // path below content/pictures; empty: a plain rectangle of its colour
  Drawn<float> fill = 1;      // how much of it is there, from 0 to 1
  Drawn<FillFrom> fillFrom = FillFrom::left;
  Drawn<bool> sliced = true;  // a picture with a border keeps it unstretched
  Drawn<bool> grey = false;
  Drawn<bool> shines = false;  // a light sweeps over it; see Shine

  // A control that is pressed puts another picture in its place.
  Drawn<std::string> standIn;
  const std::string& ShownSprite() const { return standIn->empty() ? *sprite : *standIn; }

  void SetNativeSize();

 protected:
  void OnLoaded() override;
};

// Lets a light sweep over the image of its object while it is enabled.
class Shine : public InterfacePart {
  COMPONENT(Shine)
 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

// A picture of which any part may be shown, also many times
// side by side; or what a camera sees that has a pictureSize.
class RawImage : public Graphic {
  COMPONENT(RawImage)
 public:
  Drawn<PictureName> picture;
  Drawn<Ref<Camera>> camera;            // shows what that one sees, in place of a picture
  Drawn<Vec4> part = Vec4(0, 0, 1, 1);  // left, bottom, width and height in the picture; beyond 1 it repeats
};

// A text. Inside it, <color=#FF0000>, <color=white>, <size=40> and <b> hold until their closing tags.
class Text : public Graphic {
  COMPONENT(Text)
 public:
  enum class Flow : int {
    wrap,     // into lines as wide as its rectangle; one without a width never wraps
    oneLine,  // goes on beyond it
    shrink    // like wrap, but smaller until all of it is inside
  };

  Text();
  Drawn<std::string> text;
  Drawn<float> size = 36;
  Drawn<Align> align = Align::center;
  Drawn<Flow> flow = Flow::wrap;
  Drawn<float> outline = 0;  // its width, as a part of the size: 0.1 on coloured ground
  Drawn<Colour> outlineColour = Colour{0x2A / 255.f, 0x1B / 255.f, 0x45 / 255.f, 1};
  Drawn<float> shadow = 0;  // how dark a soft shadow lies below it, from 0 to 1

  // The room it would like, in its own size: all in one line, and as high as its lines are in its rectangle.
  float PreferredWidth() const { return PreferredWidth(*text); }
  float PreferredWidth(std::string_view of) const;
  float PreferredHeight() const { return PreferredHeight(*text); }
  float PreferredHeight(std::string_view of) const;

  // How it is drawn: the size of its font, less than its own
  // where it had to shrink, and where lines end (0: nowhere).
  float ShownSize() const;
  float WrapWidth() const;

 private:
  struct Shrunk {  // the last answer, and for what
    std::string text;
    float size = 0;
    Vec2 room{0};
    float shown = 0;
  };
  mutable Shrunk shrunk_;
};

}  // namespace engine
