// What a draw has brought. All of it is the player's already: these dialogs only present it.
#pragma once
#include "client/ui/dialog.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class UIMergeItem;

// Template scrolls/little_card: a drawn little dragon. Its first child is a halo.
class UIGetScrollItem : public engine::Component {
  COMPONENT(UIGetScrollItem)
 public:
  engine::Ref<UIMergeItem> face;

  void SetView(int32_t dragonID);
  engine::Object& GetItem() const { return object(); }
};

// Template scrolls/super_card: the drawn scroll of a super dragon.
class UIGetScrollItem1 : public engine::Component {
  COMPONENT(UIGetScrollItem1)
 public:
  engine::Ref<engine::Text> DragonName;
  engine::Ref<engine::Image> HeadImage, Camp, imageSharder, imageQuality;
  std::vector<engine::PictureName> mList;  // of imageSharder: for quality 1, and for all others
  engine::Ref<engine::Shine> shiny;

  void SetView(int32_t dragonID);
};

// The second before a result: a sealed scroll swells and trembles, and is gone.
class ScrollUnsealing : public engine::Component {
  COMPONENT(ScrollUnsealing)
 public:
  engine::Ref<engine::Object> scroll, light;
  float fury = 1;  // the better the result, the more it trembles

 protected:
  void OnEnabled() override;
  void OnDisabled() override { seq_.Kill(); }

 private:
  engine::Sequence seq_;
};

// Presents one result, or several in turn and then hands over to DlgGetTenScroll. A tap cuts the suspense
// short, the next one goes on.
class DlgGetOneScroll : public Dialog {
  COMPONENT(DlgGetOneScroll)
 public:
  static constexpr std::string_view DlgName = "DlgGetOneScroll";
  engine::Ref<engine::Text> DragonName, DragonRare, textUse;
  engine::Ref<UIGetScrollItem1> SuperDragonObj;
  engine::Ref<UIGetScrollItem> SmallDragonItem;
  engine::Ref<engine::Object> StarObj, SmallDragonObj, tragetObject;
  engine::Ref<engine::Object> EggImage, EggShowBtn;             // where the egg button lies below
  std::vector<engine::Ref<engine::Object>> SpecialEffectsObjs;  // by quality

  void SetShowOneTime();
  void InitView(int32_t dragonID, int32_t star = 3);
  void SetShowNoGetDragonList(std::vector<Msg::ItemEntity> singly, std::vector<Msg::ItemEntity> all);

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;

 private:
  engine::Routine ShowEffect();
  void PlayTween();
  void OnClick();
  void ShowNext();
  void FlyToEgg();

  engine::Ref<engine::Object> specialEffectsObj_;
  std::vector<Msg::ItemEntity> noGetScrolls_, allScrolls_;
  size_t nextIndex_ = 0;
  bool canClose_ = true, isCloseEffect_ = false, isShowLitAnimal_ = false;
  engine::Sequence seq_;
};

// The ten results side by side.
class DlgGetTenScroll : public Dialog {
  COMPONENT(DlgGetTenScroll)
 public:
  static constexpr std::string_view DlgName = "DlgGetTenScroll";
  engine::Ref<engine::Object> GetScrollItem, GetScrollItem1, cards;

  void SetView(const google::protobuf::RepeatedPtrField<Msg::ItemEntity>& results);
  void SetView2(const std::vector<Msg::ItemEntity>& results);  // of known dragons
  static engine::Vec2 GetPositon(int32_t index) { return {index % 5 * 222 - 444, index < 5 ? 280 : -145}; }

 protected:
  void OnDisabled() override;
};

}  // namespace VelGame
