// A player who goes everywhere.
#pragma once
#include "engine/system/random.h"
#include "tests/month/diary.h"
#include "tests/tutorial/pupil.h"

namespace VelGame {

// Presses whatever can be pressed, rather what is new to him or makes him stronger. He knows no screen but
// the board, so he also finds those that are added tomorrow.
class Wanderer : public Pupil {
 protected:
  void Wander();        // one move
  void HeadHome();      // one move towards the board
  void Work();          // one move on the board, as the tutorial has taught it
  bool IsHome() const;  // on the board, and free to play
  bool Chance(float share) { return dice.Uniform() < share; }

  engine::Random dice{seed};
  Diary diary;
  bool mayQuit = false;  // by the game's own buttons
  std::set<std::string> dialogsMet;
  int moves = 0;

 private:
  template <class Handler>
  engine::Ref<engine::Object> Choose();
  float Liking(engine::Object& control) const;
  void Poke();
  void Swipe();
  void LookAround();
  std::vector<std::string> DialogsInTheWay() const;
  Vec2 Anywhere() { return screen * Vec2{dice.Uniform(), dice.Uniform()}; }

  std::map<std::string, int> tried_;  // by path
};

}  // namespace VelGame
