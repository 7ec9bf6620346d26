// The goods of the three shops that take gold and gems.
#pragma once
#include <map>

#include "client/config/cfg_mgr.h"
#include "client/proto/msg.pb.h"
#include "engine/objects/object.h"

namespace VelGame {

// One offer. It can be bought once until its shop is reset.
struct ShopItemData {
  int32_t cfg_id = 0;
  bool is_buy_end = false;
  bool is_discount = false;  // never cleared: the server keeps to a discount that it has named
  RecordPtr<Config::shop> cfg_shop;
  RecordPtr<Config::item> cfg_item;  // none for an item that this version doesn't know

  bool HasPrice() const { return cfg_shop->cost_item_size() >= 2; }
  int32_t Price() const { return is_discount ? cfg_shop->discount() : cfg_shop->cost_item(1); }
};
using ShopItemDataPtr = std::shared_ptr<ShopItemData>;

struct EventShopBuyOk {
  int32_t shop_id;
};
struct EventShopResetOk {
  int32_t shop_type;
};

// Holds the offers for the life of its scene, sends the requests and applies their replies, whether the shop
// is open or not. It draws nothing.
class DlgShopMediator : public engine::Component {
  COMPONENT(DlgShopMediator)
 public:
  // The events of UINotificationCenter.
  static constexpr int EnumOff = 50000;
  static constexpr int EvnShopBuyOk = EnumOff + 1;    // EventShopBuyOk
  static constexpr int EvnShopResetOk = EnumOff + 2;  // EventShopResetOk
  static constexpr int EvnHeadSelect = EnumOff + 3;
  static constexpr int EvnShopDisCount = EnumOff + 4;
  static constexpr int EvnAdRandomShow = EnumOff + 5;
  static constexpr int EvnAdListAllOk = EnumOff + 6;

  static inline engine::Ref<DlgShopMediator> instance;
  std::map<int32_t, std::vector<ShopItemDataPtr>> ShopDataMap;  // by Msg::TShopType
  bool isDisCountOk = false;                                    // the discounts have arrived once

  std::vector<ShopItemDataPtr> GetShopData(int32_t shopType);
  void InitData();
  void SendMsgShopReset(int32_t shopType, bool isPayGem);  // a free one only fetches the discounts
  void SendMsgShopBuy(const ShopItemData& entry);

  static bool EnoughResByItemID(int32_t itemID, int64_t amount);  // else it tells the player
  static int32_t GetResetCnt(int32_t shopType);
  static void AddBuyIDs(int32_t shopType, int32_t id);
  static std::string GetSpr(const std::string& name) { return "SpriteAtlas/ShopSpriteAtlas/" + name; }

  // For the replies of shops and adverts: the first applies them, the others show what came of them.
  using Results = google::protobuf::RepeatedPtrField<Msg::ItemExecRet>;
  static void ExecItemByShop(const Results& results);
  static void ShowGains(const Results& results);
  static void ShowRefusal(const Results& results);  // unless applying them has told the reason

 protected:
  void OnCreated() override;

 private:
  static void OnResetReply(const Msg::MsgShopResetResponse& reply);
  static void OnBuyReply(const Msg::MsgShopBuyResponse& reply, const Msg::MsgShopBuy& request);
};

}  // namespace VelGame
