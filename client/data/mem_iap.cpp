/*
 * Looks products up by id in the server's catalogue and in the player's orders, and decides from
 * these entries whether something can be bought and whether a timed gift has run out.
 */
#include "client/data/mem_iap.h"

#include "engine/system/clock.h"

namespace VelGame {

static const Msg::IAPProductEntity* FindProduct(const auto& list, std::string_view productID) {
  for (auto& entry : list)
    if (entry.productid() == productID) return &entry;
  return nullptr;
}
const Msg::IAPProductEntity* MemIAP::GetProduct(std::string_view productID) const {
  return iapRes ? FindProduct(iapRes->products(), productID) : nullptr;
}
const Msg::IAPProductEntity* MemIAP::GetProductByOrder(std::string_view productID) const {
  return iapRes ? FindProduct(iapRes->order(), productID) : nullptr;
}

bool MemIAP::CanBuy(std::string_view productID) const {
  if (!iapRes) return false;
  const auto* product = GetProduct(productID);
  // A deathtime of 0 means no end; otherwise the sale is closed from that very second on.
  if (product && product->deathtime() != 0 && engine::Clock::UnixSeconds() >= product->deathtime())
    return false;
  const auto* order = GetProductByOrder(productID);
  // A deathnum of 0 sets no limit. With 3, a player who has bought 2 may buy again, one with 3 may
  // not.
  return !order || order->deathnum() == 0 || order->num() < order->deathnum();
}

bool MemIAP::IsTimeOut(std::string_view productID) const {
  const auto* order = GetProductByOrder(productID);
  const bool timed =
      order && (order->producttype() == Msg::GiftLimitTime || order->producttype() == Msg::GiftLimitTimeNum);
  // No order, or one of another type, counts as timed out.
  return !timed || order->deathtime() < engine::Clock::UnixSeconds();
}

FIELDS(MemIAP)

}  // namespace VelGame
