// Small scripts that each try one thing of the engine. Only their scenes know them.
#include "client/ui/widgets.h"
#include "engine/contacts/body.h"
#include "engine/objects/scene.h"
#include "engine/objects/tween.h"
#include "engine/scene/display.h"
#include "engine/system/device.h"
#include "engine/system/text_format.h"
#include "engine/ui/controls.h"

namespace VelGame {

using engine::Format, engine::Log, engine::Object, engine::Ref, engine::Vec3;

// --- contacts ---

// Moves two bodies into and out of each other.
class TestCollision : public engine::Component {
  COMPONENT(TestCollision)
 public:
  Ref<Object> mBtn, mBtn2, mBtn3, mBtn4, mDragon, mBullet;
  int32_t step = 1;

  void ClickOnce() { Shift(mBullet, 147); }
  void ClickOnce2() { Shift(mDragon, 0); }
  // Starts from the scale at the moment of the tap, so full taps multiply: 1, 1.1, 1.21.
  void Bigger() { engine::ScaleTo(mBullet, mBullet->Scale() * 1.1f, 0.1f); }
  void RmDragon() { engine::Destroy(mDragon); }

 protected:
  void OnStarted() override {
    OnTap(mBtn, this, &TestCollision::ClickOnce);
    OnTap(mBtn2, this, &TestCollision::ClickOnce2);
    OnTap(mBtn3, this, &TestCollision::Bigger);
    OnTap(mBtn4, this, &TestCollision::RmDragon);
  }

 private:
  // Odd steps put the body at 70, even ones at the place given. Both bodies share the counter:
  // from step 1, a tap for the bullet puts it at 70 and the next one, for the dragon, puts that at
  // 0.
  void Shift(Ref<Object> body, float onEvenSteps) {
    // The dragon may have been destroyed by RmDragon. The step still counts then.
    if (body) body->SetPosition({step % 2 ? 70 : onEvenSteps, 0, 0});
    ++step;
  }
};
FIELDS(TestCollision, mBtn, mBtn2, mBtn3, mBtn4, mDragon, mBullet, step)

// Logs the contacts of the body beside it. No body pushes another, so a trigger differs in name only.
class ContactLogger : public engine::Component, public engine::ContactHandler {
  COMPONENT(ContactLogger)
 public:
  bool isTrigger = false;

  // The three phases differ only in the word they log; a derived class adds its name through Who.
  void OnContactEnter(const engine::Contact&) override { Note("Enter"); }
  void OnContactStay(const engine::Contact&) override { Note("Stay"); }
  void OnContactExit(const engine::Contact&) override { Note("Exit"); }

 protected:
  virtual const char* Who() const = 0;

 private:
  void Note(const char* phase) const {
    // For the dragon with isTrigger off, the first contact reads "dragon OnCollisionEnter2D".
    Log::Info(Format("{0} On{1}{2}2D", Who(), isTrigger ? "Trigger" : "Collision", phase));
  }
};
FIELDS(ContactLogger, isTrigger)

class TestCollisionDragon : public ContactLogger {
  COMPONENT(TestCollisionDragon)
 protected:
  const char* Who() const override { return "dragon"; }
};
FIELDS(TestCollisionDragon)

// Has the dragon destroyed in the middle of their hundredth contact.
class TestCollisionBullet : public ContactLogger {
  COMPONENT(TestCollisionBullet)
 public:
  Ref<TestCollision> testCollision;
  int32_t count = 0;

  void OnContactStay(const engine::Contact& contact) override {
    // Logged first, so the hundredth contact is written before the dragon goes.
    ContactLogger::OnContactStay(contact);
    // As a trigger it only logs: the test ends there and count stays as it is.
    if (isTrigger || ++count != 100) return;
    testCollision->RmDragon();
    // Far below zero, so that the dragon isn't removed again soon: it would take another 1231331
    // calls to reach 100.
    count = -1231231;
  }

 protected:
  void OnStarted() override { Log::Info("start==="); }
  const char* Who() const override { return "bullet"; }
};
FIELDS(TestCollisionBullet, testCollision)

// --- time ---

class TestTween : public engine::Component {
  COMPONENT(TestTween)
 public:
  Ref<Object> mBullet;

 protected:
  void OnStarted() override {
    // Linear easing keeps the speed even, so half of the 1600 is covered at half time. The log
    // line comes once the move is over.
    engine::MoveAnchoredBy(mBullet, {0, 1600}, 1).With(engine::Ease::linear).Then(this, [] {
      Log::Info("走完了");
    });
  }
};
FIELDS(TestTween, mBullet)

// Shows that a routine's first step runs within the call that starts it.
class TestBezier : public engine::Component {
  COMPONENT(TestBezier)
 public:
  // Static, so the numbers go on across all instances and don't start over when the scene is
  // opened again.
  static inline int32_t count = 1;

  engine::Routine IE_Show() {
    Log::Info(Format("show:{0}", count++));
    // Nothing follows these waits; they only keep the routine running after its first step.
    co_await engine::NextFrame();
    co_await engine::Seconds(2);
  }

 protected:
  void OnStarted() override {
    // On the first run this logs "1", "show:2", "3". If the routine began only in a later frame,
    // it would be "1", "2", "show:3".
    Log::Info(std::to_string(count++));
    Start(IE_Show());
    Log::Info(std::to_string(count++));
  }
};
FIELDS(TestBezier)

// --- texts ---

// Ever larger numbers, with their thousands marked.
class TestNumber : public engine::Component {
  COMPONENT(TestNumber)
 public:
  Ref<engine::Text> mText;
  Ref<engine::Button> mBtn;
  int32_t testNumber = 1000;
  std::string showTxt;

  void ScaleNumber() {
    // Multiplied in 64 bits, because the product may not fit 32 and signed overflow is undefined.
    // Starting at 1000, the number reaches 1,000,000,000 in six steps; the next would be ten times
    // that, so it is logged and nothing changes.
    const int64_t next = int64_t(testNumber) * 10;
    if (!std::in_range<int32_t>(next)) return Log::Info("ten times as much doesn't fit 32 bits");
    testNumber = int32_t(next);
    // Adds the line to showTxt and then shows all of it, so earlier numbers stay visible.
    mText->text = showTxt += Format("{0:N0}\n", testNumber);
  }

 protected:
  void OnStarted() override {
    // One step before the first tap, so the text begins with 10,000.
    ScaleNumber();
    OnTap(mBtn, this, &TestNumber::ScaleNumber);
  }
};
FIELDS(TestNumber, mText, mBtn, testNumber)

// Toggles, and a text that gets the height it would like.
class MyTests : public engine::Component {
  COMPONENT(MyTests)
 public:
  Ref<engine::Text> text;

 protected:
  void OnStarted() override {
    for (const auto& toggle : object().FindAllBelow<engine::Toggle>())
      toggle->changed.Add(this, [name = toggle->Name()](bool isOn) {
        // The handler is told of switching off as well, which isn't logged. It holds its own copy
        // of the name.
        if (isOn) Log::Info(name + "被选中了");
      });
    text->text =
        "bbbbbbtext.preferredWidth text.preferredWidth text.preferredWidth text.preferredWidth "
        "text.preferredWidth text.preferredWidth End";
    // Asked only after the text is set, as the height depends on what is written and on how it
    // wraps in the current width.
    Log::Info(Format("text.preferredHeight = {0}", text->PreferredHeight()));
    text->rect().SetHeight(text->PreferredHeight());
  }
};
FIELDS(MyTests, text)

// --- scales ---

// Logs how the canvas scales what lies on it.
class TestUIScale : public engine::Component {
  COMPONENT(TestUIScale)
 public:
  Ref<Object> mBlt1, mBg;

  void testFunc1() {
    // Dividing out the parent's world scale should leave the object's own scale, to compare with
    // the localScale logged at the start.
    Log::Info("currScale=" + Written(mBlt1->WorldScale() / mBlt1->Parent()->WorldScale()));
    // Turns 400 of the canvas's units into a world position: at a canvas scale of 0.5 that is x =
    // 200.
    mBlt1->SetWorldPosition({400 * Canvas()->Scale().x, 0, 0});
  }

 protected:
  // The prefix tells these lines from the ones OnStarted logs, so a scale that changes between the
  // two moments shows up.
  void OnCreated() override { LogCanvasScale("22"); }
  void OnStarted() override {
    Log::Info("print corners");
    for (const Vec3 corner : mBg->rect()->WorldCorners()) Log::Info(Written(corner));
    Log::Info("localScale=" + Written(mBlt1->Scale()));
    Log::Info("lossyScale=" + Written(mBlt1->WorldScale()));
    LogCanvasScale("");
    Log::Info("parent scale=" + Written(mBlt1->Parent()->Scale()));
    Log::Info("parent lossyScale=" + Written(mBlt1->Parent()->WorldScale()));
    Log::Info(Format("width:{0},height: {1}", engine::Display::size.x, engine::Display::size.y));
    // Holds only until testFunc1, called next, places the object again, this time by the canvas's
    // scale instead of its own.
    mBlt1->SetWorldPosition({400 * mBlt1->WorldScale().x, 0, 0});
    testFunc1();
  }

 private:
  static Ref<Object> Canvas() { return engine::Scenes::Get().FindObject("Canvas"); }
  static std::string Written(Vec3 v) { return Format("({0}, {1}, {2})", v.x, v.y, v.z); }
  static void LogCanvasScale(const std::string& prefix) {
    // Without a canvas the lines are still logged, with an empty scale.
    const std::string scale = Canvas() ? Written(Canvas()->Scale()) : "";
    Log::Info(prefix + "canvas scale=" + scale);
    Log::Info(prefix + "canvas scale2=" + scale);
  }
};
FIELDS(TestUIScale, mBlt1, mBg)

// --- the end ---

class MyTest : public engine::Component {
  COMPONENT(MyTest)
 public:
  void OnClick() {
    Log::Info("OnCLick");
    // Code 0 reports a normal end to the system.
    engine::Device::Get().Exit(0);
  }
};
FIELDS(MyTest, OnClick)

}  // namespace VelGame
