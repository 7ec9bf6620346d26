// Puts things in order: children in a row, a column or a grid, and rectangles around what is in them.
#pragma once
#include "engine/ui/graphic.h"

namespace engine {

// Whatever arranges something. It happens by itself before a picture is drawn when anything in the interface
// has changed, the innermost first.
class Layout : public InterfacePart {
  COMPONENT(Layout)
 public:
  virtual void Arrange() {}

  // At once: all that are to be seen; all below an object, also inactive ones.
  static void ArrangeAll();
  static void ArrangeBelow(Object& object);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

// The rectangle of its object takes the size of the text on it.
class FitText : public Layout {
  COMPONENT(FitText)
 public:
  bool width = true, height = true;
  float mostWidth = 0;  // the text wraps there; 0: never
  Vec2 margin{0};       // added to the size

  void Arrange() override;
};

// Base of the three below. Inactive children take no room.
class LayoutGroup : public Layout {
  COMPONENT(LayoutGroup)
 public:
  Vec4 padding{0};  // left, bottom, right, top
  Align align = Align::topLeft;
  bool fitsWidth = false, fitsHeight = false;  // its rectangle takes the size of what is in it

  void Arrange() override;

 protected:
  // Where the children go, each from the upper left corner
  // of the whole, y downwards; answers the whole's size.
  virtual Vec2 Place(const std::vector<Rect*>& children, Vec2 room, std::vector<Vec2>& places);

 private:
  std::vector<Rect*> children_;  // only while it arranges them; kept for their memory
  std::vector<Vec2> places_;
};

// From left to right.
class HorizontalLayout : public LayoutGroup {
  COMPONENT(HorizontalLayout)
 public:
  float spacing = 0;
  bool stretches = false;  // the children are made as high as the room

 protected:
  Vec2 Place(const std::vector<Rect*>& children, Vec2 room, std::vector<Vec2>& places) override;
};

// From top to bottom.
class VerticalLayout : public LayoutGroup {
  COMPONENT(VerticalLayout)
 public:
  float spacing = 0;
  bool stretches = false;  // the children are made as wide as the room

 protected:
  Vec2 Place(const std::vector<Rect*>& children, Vec2 room, std::vector<Vec2>& places) override;
};

// In cells of one size, row by row.
class GridLayout : public LayoutGroup {
  COMPONENT(GridLayout)
 public:
  Vec2 cell{100};
  Vec2 spacing{0};
  int columns = 0;  // 0: as many as there is room for

 protected:
  Vec2 Place(const std::vector<Rect*>& children, Vec2 room, std::vector<Vec2>& places) override;
};

}  // namespace engine
