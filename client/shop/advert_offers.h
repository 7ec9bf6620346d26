// What the player is offered for watching adverts: the day's list, and after it one offer at a time.
#pragma once
#include "client/ui/dialog.h"

namespace VelGame {

// The board's icon. It opens the list until that is finished, and then shows AdMediator's offer, whose fields
// it never writes.
class AdRandom : public engine::Component {
  COMPONENT(AdRandom)
 public:
  engine::Ref<UIItemGridController> ItemIcon;
  engine::Ref<engine::Text> TimeLabel;
  engine::Ref<engine::Object> RadomContainer, ListContainer;

  // isRandom: the offer's icon, else the list's.
  void ShowAdIcon(bool isRandom);  // hides the other
  void HideAdIcon(bool isRandom);
  void OnClick(bool isRandom);

  void InitItemRandom();
  void OnPerSec();
  void OnAdShow(engine::Ref<engine::Entity>, const engine::Args&) { InitItemRandom(); }
  void OnAdListOk(engine::Ref<engine::Entity>, const engine::Args&) { HideAdIcon(false); }

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  engine::Running countdown_;
};

// Template shop/advert_row: the reward of one advert.
class DlgAdsItem : public engine::Component {
  COMPONENT(DlgAdsItem)
 public:
  engine::Ref<engine::Object> ItemIconPrefab, IconCon;
  std::vector<engine::Ref<engine::Object>> btn_ary;  // by DlgAds::EAdType_...

  void InitItem(const std::string& reward, int32_t state);
  void OnClick();
};

// The day's rewards, taken in their order. The player's AdsIndex says how far; only a login begins them anew.
class DlgAds : public Dialog {
  COMPONENT(DlgAds)
 public:
  static constexpr std::string_view DlgName = "DlgAds";
  static constexpr int32_t EAdType_Recv = 0, EAdType_View = 1, EAdType_Lock = 2, EAdType_Cnt = 3;

  engine::Ref<engine::Object> ScrollContent, AdItem;
  engine::Ref<engine::Text> TimeLabel;
  int64_t EndTime = 0;
  std::string TimeTitleStr;

  void InitDds();
  void InitTime();
  void PlayAd();
  static void SendMsgAdsView();  // needs no dialog: a reward that was earned is claimed in any scene

 protected:
  void OnEnabled() override { InitTime(); }
  void OnStarted() override { InitDds(); }
  void OnLateFrame() override;
};

}  // namespace VelGame
