// The game's own service: what holds for the whole process.
#pragma once
#include "client/core/singleton.h"

namespace VelGame {

// Its first use makes the shared tuning table, and so loads all configuration tables.
class GameSystem : public Singleton<GameSystem> {
 public:
  int32_t loginNum = 0;             // how often the game was loaded; some offers come at the first time only
  bool isPlayOfflineReward = true;  // the idle-reward box has yet to show what was earned while away

  void Init() override;
  // The name by which the server knows this device. Made once; that clears all preferences. Never log it: it
  // is all that a login needs.
  std::string GetUDID();
  // Lets the player touch and drag again, whatever was being played.
  void Reset();
};

// Shows the client's version on the text beside it.
class BuildVerController : public engine::Component {
  COMPONENT(BuildVerController)
 protected:
  void OnStarted() override;
};

// Arranges the whole interface once its scene has started, and wakes its own object's children anew.
class FroceUpdateCanvas : public engine::Component {
  COMPONENT(FroceUpdateCanvas)
 public:
  void ForceUpdate();

 protected:
  void OnStarted() override { ForceUpdate(); }
};

}  // namespace VelGame
