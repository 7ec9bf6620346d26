// What the arena's season pays.
#pragma once
#include "client/arena/player_parts.h"
#include "client/ui/dialog.h"

namespace VelGame {

// The bands of ranks and their rewards, from the table. It only tells: the reward itself comes by mail.
class DlgArenaAward : public Dialog {
  COMPONENT(DlgArenaAward)
 public:
  static constexpr std::string_view DlgName = "DlgArenaAward";

  engine::Ref<UITextCDTimeController> endTimeTxt;
  engine::Ref<engine::Text> rankingTxt;
  engine::Ref<engine::Object> content, arenaAwardItem;

  void SetPlayerInfo(int64_t seasonEndTime, int32_t rank, int32_t integral);  // in seconds from now
  void InitView();

 protected:
  void OnEnabled() override { InitView(); }
};

// One band of ranks.
class ArenaAwardItem : public engine::Component {
  COMPONENT(ArenaAwardItem)
 public:
  engine::Ref<engine::Text> levelTxt, rewardCount;
  engine::Ref<engine::Image> rewardImg, bgImg;
  std::vector<engine::PictureName> bgList;  // of even and of odd rows
  int32_t id = 0;

  // rewardCfg: "item,count"; of several such pairs, the last is shown.
  void Init(int32_t position, const std::string& key, const std::string& rewardCfg);
};

}  // namespace VelGame
