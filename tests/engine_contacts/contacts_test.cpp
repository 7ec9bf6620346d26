/*
 * Checks enter, stay and exit messages, shapes, swept movement, layers and rays by ticking a small
 * world. Objects made by the fixture's Add carry a Witness, which appends words such as "b+d " to
 * one shared string: a plus for enter, an equals sign for stay, a minus for exit. Step ticks once
 * and takes the string, so an expectation sees only what was told since the last reading. Told
 * reads it without a tick, which shows the exits that come at once. The fixture has to let the
 * bullet and dragon layers touch before their bodies meet.
 */
#include "engine/contacts/contacts.h"

#include <gtest/gtest.h>

#include <iterator>
#include <set>
#include <sstream>

using namespace engine;

namespace {

constexpr int bullets = 1, dragons = 2, walls = 3;
std::string told;
// Taking the text also empties it, so nothing is counted twice.
std::string Told() { return std::exchange(told, ""); }
// Which of the two hears of a contact first is left open.
std::string Sorted(const std::string& text) {
  std::istringstream in(text);
  // The set sorts the words and drops repeated ones: "d+b b+d " becomes "b+d d+b ".
  const std::set<std::string> words(std::istream_iterator<std::string>(in), {});
  std::string out;
  for (const std::string& word : words) out += word + " ";
  return out;
}

// Notes what it is told, and may use up its object at the first touch, as a bullet does.
class Witness : public Component, public ContactHandler {
  COMPONENT(Witness)
 public:
  bool hides = false;
  Vec2 point{0};
  void OnContactEnter(const Contact& contact) override {
    Note("+", contact);
    point = contact.point;
    // Hiding ends the contact while its enter is still being told, so the exit is noted right
    // behind it. The point is stored before that.
    if (hides) object().Hide();
  }
  void OnContactStay(const Contact& contact) override { Note("=", contact); }
  void OnContactExit(const Contact& contact) override { Note("-", contact); }

 private:
  void Note(const char* what, const Contact& contact) {
    // A handler has to get the contact from its own side, with its own body as own.
    EXPECT_EQ(&contact.own->object(), &object());
    told += Name() + what + contact.other->Name() + " ";
  }
};
FIELDS(Witness)

class ContactsTest : public testing::Test {
 protected:
  ContactsTest() { Contacts::Get().LetTouch(bullets, dragons); }
  ~ContactsTest() override { Told(); }

  template <class T>
  T& Add(const char* name, int layer, Vec2 at) {
    Object& object = world.Root().AddChild(name);
    object.layer = layer;
    object.SetPosition(Vec3(at, 0));
    // The witness is there before the body, and the body is created at its final place, so the
    // first contact is neither missed nor false.
    object.Add<Witness>();
    return object.Add<T>();
  }
  std::string Step() {
    world.Tick();
    return Told();
  }
  World world;
};

TEST_F(ContactsTest, BothSidesHearOfEnterStayAndExit) {
  auto& bullet = Add<CircleBody>("b", bullets, {0, 0});
  auto& dragon = Add<BoxBody>("d", dragons, {300, 0});
  // The wall lies right on the circle, but their layers were never allowed to touch, so the first
  // step is silent.
  Add<BoxBody>("w", walls, {0, 0});
  EXPECT_EQ(Step(), "");
  // The circle has a radius of 50 and reaches to 260, while the box begins at 300 - 50 = 250.
  bullet.object().SetPosition({210, 0, 0});
  EXPECT_EQ(Sorted(Step()), "b+d d+b ");
  EXPECT_EQ(Sorted(Step()), "b=d d=b ");
  bullet.object().SetPosition({0, 0, 0});
  EXPECT_EQ(Sorted(Step()), "b-d d-b ");

  // However a body goes, its contacts end at once.
  const std::pair<std::function<void()>, std::function<void()>> ways[] = {
      {[&] { dragon.SetEnabled(false); }, [&] { dragon.SetEnabled(true); }},
      {[&] { bullet.object().Hide(); }, [&] { bullet.object().Show(); }},
      {[&] { Destroy(dragon.object()), world.Tick(0); }, [] {}}};
  bullet.object().SetPosition({300, 0, 0});
  // Every round has to begin with an enter, so each way but the last brings its body back. The
  // exit is read without a step, and the step after it must add nothing.
  for (const auto& [leave, comeBack] : ways) {
    EXPECT_EQ(Sorted(Step()), "b+d d+b ");
    leave();
    EXPECT_EQ(Sorted(Told()), "b-d d-b ");
    EXPECT_EQ(Step(), "");
    comeBack();
  }
}

TEST_F(ContactsTest, ShapesFollowTheirObjects) {
  struct Case {
    const char* what;
    Vec2 at;
    float angle;
    Vec3 scale;
    bool touches;
  };
  // The half sizes are 100 by 50 and 50 by 60. Upright they touch below 110 in height, so 111
  // misses, while a quarter turn allows 160 and growth by 1.3 allows 125. Sideways the limit is
  // 150, or 100 when shrunk to half. The turn by -45 swings the near corner away.
  const Case cases[] = {{"above", {0, 111}, 0, Vec3(1), false},
                        {"above, upright", {0, 111}, 90, Vec3(1), true},
                        {"above, grown", {0, 111}, 0, Vec3(1.3f), true},
                        {"beside", {145, 0}, 0, Vec3(1), true},
                        {"beside, shrunk", {145, 0}, 0, Vec3(0.5f, 1, 0), false},
                        {"corner to corner", {140, 105}, 0, Vec3(1), true},
                        {"turned away", {140, 105}, -45, Vec3(1), false},
                        {"mirrored", {145, 0}, 0, Vec3(-1, 1, 1), true},
                        {"no size, inside", {10, 10}, 0, Vec3(0), true}};
  auto& wide = Add<BoxBody>("wide", bullets, {});
  wide.size = {200, 100};
  auto& dragon = Add<BoxBody>("d", dragons, {});
  dragon.size = {100, 120};
  for (const Case& c : cases) {
    wide.object().SetPosition(Vec3(c.at, 0));
    wide.object().SetRotation({0, 0, c.angle});
    wide.object().SetScale(c.scale);
    // What this step tells is dropped. Disabling the body afterwards tells an exit only if the two
    // were touching, so any text at all means contact.
    Step();
    wide.SetEnabled(false);
    EXPECT_EQ(!Told().empty(), c.touches) << c.what;
    wide.SetEnabled(true);
  }
}

TEST_F(ContactsTest, SweptBodiesMeetWhatTheyJumpedOverInOrder) {
  // The far one is created first, so the order of the messages cannot come from the order of
  // creation.
  for (auto& [name, x] : {std::pair("far", 400.f), std::pair("near", 200.f)}) {
    auto& dragon = Add<BoxBody>(name, dragons, {x, 3});
    dragon.size = {10, 100};
    // Without their witnesses the dragons are silent, and only the bullet's words are left to
    // compare.
    dragon.object().Remove(*dragon.object().Find<Witness>());
  }
  for (const bool swept : {false, true}) {
    for (const bool hides : {false, true}) {
      auto& bullet = Add<CircleBody>("b", bullets, {0, 0});
      bullet.radius = 10;
      bullet.swept = swept;
      auto witness = bullet.object().Find<Witness>();
      witness->hides = hides;
      // One step leads from 0 to 600 across boxes at 195 to 205 and 395 to 405. Only a swept body
      // notices them.
      bullet.object().SetPosition({600, 0, 0});
      const std::string all = Step();
      if (!swept) EXPECT_EQ(all, "");
      if (swept && !hides) EXPECT_EQ(all, "b+near b+far ");
      if (swept && hides) {
        EXPECT_EQ(all, "b+near b-near ") << "used up by the first";
        // The bullet is stopped by the near side of the first box, at 200 - 5.
        EXPECT_NEAR(witness->point.x, 195, 1);
      }
      // The next round needs a new bullet at the start. The step carries out the destruction and
      // drops its messages.
      Destroy(bullet.object());
      Step();
    }
  }
}

TEST_F(ContactsTest, ContentSaysWhichLayersTouch) {
  Add<BoxBody>("bullet", Layers::Index("Bullet"), {}).object().Find<Witness>()->hides = true;
  Add<BoxBody>("enemy", Layers::Index("NPCDragonRigidBody"), {});
  Add<BoxBody>("picture", Layers::Index("DragonNPC"), {});
  // Only a part of the text is looked for, since the order of the two sides is open and the
  // bullet's hiding adds exits.
  EXPECT_NE(Step().find("bullet+enemy"), std::string::npos);
}

TEST_F(ContactsTest, RaysHitTheNearestOfTheirLayer) {
  auto& near = Add<BoxBody>("near", dragons, {0, 300});
  auto& far = Add<CircleBody>("far", dragons, {0, 900});
  Add<BoxBody>("other", walls, {0, 100});
  // Angles are in degrees and 90 points up. The wall at 100 lies in the way but on another layer,
  // so the rays pass it.
  const auto cast = [&](Vec2 from, float angle, float length) {
    return Contacts::Get().CastRay(from, angle, length, dragons);
  };
  RayHit hit = cast({10, 0}, 90, 3000);
  ASSERT_EQ(hit.body, Ref<Body>(near));
  EXPECT_NEAR(hit.point.x, 10, 0.1);
  EXPECT_NEAR(hit.point.y, 250, 0.1);
  EXPECT_NEAR(near.BoundsSize().y, 100, 0.1);
  // The box spans 250 to 350 in height, so a ray of 249 ends just below it.
  EXPECT_FALSE(cast({10, 0}, 90, 249));
  EXPECT_FALSE(cast({10, 0}, -90, 3000));
  EXPECT_EQ(cast({0, 310}, 90, 3000).distance, 0) << "from inside";
  // A hidden body stops answering at once, without a tick. The ray then reaches the circle at 900
  // - 50 = 850.
  near.object().Hide();
  hit = cast({0, 0}, 90, 3000);
  ASSERT_EQ(hit.body, Ref<Body>(far));
  EXPECT_NEAR(hit.distance, 850, 0.1);
}

}  // namespace
