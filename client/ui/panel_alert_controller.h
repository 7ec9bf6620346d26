// Short floating alerts.
#pragma once
#include "client/ui/dt_tweens.h"

namespace VelGame {

// One alert; made from a template by the panel.
class UIAltertItemController : public engine::Component {
  COMPONENT(UIAltertItemController)
 public:
  engine::Ref<engine::Text> textInfo;
  engine::Ref<engine::Image> imageBg;
  std::string openAudioClip;  // a sound effect; empty: none

 protected:
  void OnStarted() override;
};

// Shows at most maxItemNum alerts, the newest below. Of two live panels the first one stays.
class PanelAlertController : public engine::Component {
  COMPONENT(PanelAlertController)
 public:
  int32_t maxItemNum = 2;
  std::vector<engine::Ref<UIAltertItemController>> alertItem;  // templates: 0 red, 1 green

  static inline engine::Event<std::string> alerted;  // by any panel, with the text

  void ShowAlert(const std::string& text, int32_t itemIdx);

 protected:
  void OnCreated() override;
};

}  // namespace VelGame
