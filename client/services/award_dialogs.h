// What the player has received.
#pragma once
#include "client/data/scene_hooks.h"
#include "client/ui/dialog.h"

namespace VelGame {

class ShowUILootItemController;

// Lets copies of a reward's icon fly to where such rewards are counted in the play scene. Nothing for one
// that has no such place, and elsewhere. They fly in front of all dialogs, unless a layer is named.
void FlyReward(int32_t itemID, engine::Ref<engine::Object> icon, int32_t copies, float delay,
               bool pops = true, engine::Ref<ShowUILootItemController> layer = nullptr);

// Lets copies of a picture, below that parent, fly one after the other, each on one of the paths.
void FlyAlong(const std::vector<std::vector<engine::Vec3>>& paths, const engine::Object& picture,
              engine::Object& parent, int32_t copies, float delay);
// False, with the image hidden, for an item that this version of the game doesn't know.
bool ShowItemIcon(engine::Ref<engine::Image> image, int32_t itemID);

// Shows the items of a server's reply, one cell for each; applying them is the caller's. When it closes, by
// whatever way, they fly to where they are counted.
class DlgAwardInfo : public Dialog, public AwardDialog {
  COMPONENT(DlgAwardInfo)
 public:
  static constexpr std::string_view DlgName = "DlgAwardInfo";
  using DelegateCb = std::function<void()>;

  engine::Ref<engine::Object> content;
  engine::Ref<UIItemGridController> itemGrid;  // template of a cell
  engine::Ref<TouchController> btnReward;
  engine::Ref<ShowUILootItemController> showUI;  // where they fly; none: the play scene's own layer

  void InitData(const std::vector<Msg::ItemExecRet>& itemList) override;
  void SetRewardBtnDelegate(DelegateCb cb) { rewardBtnDelegate_ = std::move(cb); }  // for the next press only

 protected:
  void OnCreated() override { OnTap(btnReward, this, &DlgAwardInfo::OnReward); }
  void OnDisabled() override;

 private:
  void OnReward();
  std::vector<engine::Ref<UIItemGridController>> uiItems_;
  DelegateCb rewardBtnDelegate_;
};

// Opens DlgAwardInfo for results that were applied, unless there are none or the first is a super dragon,
// which has its own dialog.
void ShowUnlessDragon(const std::vector<Msg::ItemExecRet>& results);

// Shows what something holds.
class DlgAwardPreview : public Dialog {
  COMPONENT(DlgAwardPreview)
 public:
  static constexpr std::string_view DlgName = "DlgAwardPreview";
  engine::Ref<engine::Object> content;
  engine::Ref<UIItemGridController> itemGrid;

  void InitData(const std::vector<Msg::ItemEntity>& itemList);
};

// A number that appears for two seconds.
class DlgNewReward : public Dialog {
  COMPONENT(DlgNewReward)
 public:
  static constexpr std::string_view DlgName = "DlgNewReward";
  engine::Ref<engine::Text> rewardText;

  void AddReward(int32_t value);
};

}  // namespace VelGame
