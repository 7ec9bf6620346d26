// Shapes that notice when they touch. Bodies are moved by code and never pushed.
#pragma once
#include <box2d/b2_circle_shape.h>
#include <box2d/b2_polygon_shape.h>

#include "engine/objects/object.h"

namespace engine {

class Body;

// Two bodies that touch, as one of them sees it.
struct Contact {
  Ref<Body> own, other;
  Vec2 point{0};  // where they touch; at the end of a contact, where they last did
};

// Implemented by the component that wants to know what the body beside it, on the same object, touches. It
// may switch off or destroy any body and start new ones; a body that is switched off in a call gets no more
// calls but the ends of its contacts.
class ContactHandler {
 public:
  virtual ~ContactHandler() = default;
  virtual void OnContactEnter(const Contact&) {}
  virtual void OnContactStay(const Contact&) {}  // every physics step after the first
  virtual void OnContactExit(const Contact&) {}  // also when one of the two is switched off or destroyed
};

// Base of the two shapes. Follows the position, rotation and scale of its object; the object's layer decides
// what it can touch (see Contacts).
class Body : public Component {
  COMPONENT(Body)
 public:
  Vec2 offset{0};      // from the object's place to the middle of the shape
  bool swept = false;  // for what flies fast: also touches what it jumped over since the last step

  // The size of the upright rectangle around the shape, in world units.
  Vec2 BoundsSize();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  // Its figures from content, to compare with those that the shape was made for.
  virtual Vec2 Figures() const = 0;
  virtual void Shape(Vec2 scale) = 0;  // makes the shape anew

  explicit Body(const b2Shape& shape) : shape_(shape) {}

 private:
  friend class Contacts;
  void Follow();
  b2AABB Bounds() const;

  const b2Shape& shape_;
  b2Transform place_;
  b2Vec2 before_{0, 0}, moved_{0, 0};  // its middle at the last step, and its way since, if that is swept
  Vec2 scale_{-1}, figures_{-1};
  // Who hears of its contacts. Looked for whenever one begins; the reference tells whether he still lives.
  ContactHandler* handler_ = nullptr;
  Ref<Entity> handlerLives_;
};

class BoxBody : public Body {
  COMPONENT(BoxBody)
 public:
  BoxBody() : Body(box_) {}
  Vec2 size{100};

 protected:
  Vec2 Figures() const override { return size; }
  void Shape(Vec2 scale) override;

 private:
  b2PolygonShape box_;
};

// Stays round when the scale is uneven: the larger one counts.
class CircleBody : public Body {
  COMPONENT(CircleBody)
 public:
  CircleBody() : Body(circle_) {}
  float radius = 50;

 protected:
  Vec2 Figures() const override { return Vec2(radius); }
  void Shape(Vec2 scale) override;

 private:
  b2CircleShape circle_;
};

}  // namespace engine
