// The surface of the interface, and what rules over whole branches of it.
#pragma once
#include "engine/objects/rect.h"

namespace engine {

// The root of an interface. It lies over the screen: the world position of an object on it is its pixel, with
// y upwards from the lower edge. Screens are designed for 1080 x 2400; the canvas is scaled so that all of
// that fits, and is wider or higher than the design where the screen is.
class Canvas : public InterfacePart {
  COMPONENT(Canvas)
 public:
  static constexpr Vec2 designSize{1080, 2400};

  int order = 0;  // a higher one lies above; of two of the same order, the one that was shown last

  float ScaleFactor() const { return object().Scale().x; }  // pixels for one unit of the design
  void Fit();                                               // takes on the size of the screen

  static const std::vector<Ref<Canvas>>& All();  // those that are to be seen, the lowest first

 protected:
  void OnLoaded() override { Fit(); }
  void OnCreated() override { Fit(); }
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  Vec2 fitted_{0};
};

// Fades or switches off everything below its object.
class CanvasGroup : public InterfacePart {
  COMPONENT(CanvasGroup)
 public:
  Drawn<float> alpha = 1;
  bool interactable = true;  // false: its buttons and other controls don't answer
  bool takesHits = true;     // false: the pointer passes through all of it
};

// Cuts off what is below its object where it leaves the
// object's rectangle. The pointer doesn't meet it there either.
class Mask : public InterfacePart {
  COMPONENT(Mask)
};

}  // namespace engine
