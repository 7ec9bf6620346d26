// A lesson must not ask for what the player has done already, or cannot do. These sit on its mask.
#pragma once
#include "client/proto/msg.pb.h"
#include "engine/objects/object.h"

namespace VelGame {

// Hides a side guide whose function is open already.
class GuideSkipByFunc : public engine::Component {
  COMPONENT(GuideSkipByFunc)
 public:
  Msg::EUnlockFuncType funcType = Msg::EUFRetrun;

 protected:
  void OnEnabled() override;
};

// Hides a side guide while one of its siblings is shown.
class GuideSkipByRunGuide : public engine::Component {
  COMPONENT(GuideSkipByRunGuide)
 protected:
  void OnLateFrame() override;
};

// Ends the lesson on drawing when there is no scroll to draw with.
class GuideSkipGaScroll : public engine::Component {
  COMPONENT(GuideSkipGaScroll)
 protected:
  void OnEnabled() override;
};

// Ends the lesson on the last merge when there is a super dragon already, or no pair of the top step.
class GuideSkipMergeSup : public engine::Component {
  COMPONENT(GuideSkipMergeSup)
 protected:
  void OnEnabled() override;
};

// Ends the lesson on beginning a merge scroll when one is begun, or the shop lists none.
class GuideSkipActiveScroll : public engine::Component {
  COMPONENT(GuideSkipActiveScroll)
 protected:
  void OnEnabled() override;
};

// The last way out: ends a lesson that has had nothing to touch for a while, because its dialog didn't open,
// its button went away or its pair is no more. A mask takes every tap and the back key, so without this its
// player could only quit, and would meet it again.
class GuideSkipByDeadEnd : public engine::Component {
  COMPONENT(GuideSkipByDeadEnd)
 public:
  float patience = 5;  // seconds

 protected:
  void OnEnabled() override { waited_ = 0; }
  void OnFrame() override;

 private:
  bool IsDeadEnd() const;
  float waited_ = 0;
};

}  // namespace VelGame
