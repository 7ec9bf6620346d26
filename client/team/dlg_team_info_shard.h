// The shard tab of the team's dialog.
#pragma once
#include <map>

#include "client/data/records.h"
#include "client/ui/widgets.h"

namespace VelGame {

// Template team/shard: one kind of shard, and how many of the sixty the player has.
class UIDragonShard : public engine::Component {
  COMPONENT(UIDragonShard)
 public:
  engine::Ref<engine::Text> textName, textNum;
  engine::Ref<TouchController> touchBtn;  // splices; its host binds and shows it
  engine::Ref<engine::Image> imageIcon, imageBg, imageShardIcon, imageQuality, imageBar;
  std::vector<engine::Ref<engine::Shine>> uiShinys;
  engine::Ref<engine::Object> redPoint;

  void Init(const MemItem& item);  // nothing for an item that is no shard

 private:
  void ShowQuality(int32_t quality, int32_t count);
};

// Beside DlgTeamInfo, so that the tab's red dot is right whichever tab shows. Lists the player's shards and
// asks the server to splice them; what they become is the server's word.
class DlgTeamInfoShard : public engine::Component {
  COMPONENT(DlgTeamInfoShard)
 public:
  engine::Ref<engine::Object> itemEmpty, uiShard;  // patterns
  engine::Ref<engine::Object> context, redPoint;
  int32_t minNum = 20;  // cells, with the empty ones

  std::map<int32_t, engine::Ref<UIDragonShard>> uiQualityShard;    // by item id
  std::map<int32_t, engine::Ref<UIDragonShard>> uiSupDragonShard;  // by dragon id
  std::map<int32_t, bool> showPoint;  // which can be spliced, by item id or 100 times the dragon id

  void InitData();
  void InitQualityShard(int32_t itemID);
  void InitDragonShard();
  void InitSupDragonShard(ItemEntityPtr item);
  void UpdateShowPoint();
  void SpliceDragonShard(const Msg::ItemEntity& item, std::function<void()> done);

 protected:
  void OnEnabled() override { InitData(); }

 private:
  // Makes the cell if there is none yet. redraw: after a splice.
  void ShowShard(engine::Ref<UIDragonShard>& cell, int32_t pointKey, ItemEntityPtr item,
                 std::function<void()> redraw);
};

}  // namespace VelGame
