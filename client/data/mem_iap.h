#pragma once
#include <optional>

#include "client/core/mem_table.h"
#include "client/proto/msg.pb.h"

namespace VelGame {

// The server's purchase catalogue and what the player has bought of it. The purchase service owns the table.
class MemIAP : public MemTableBase {
  COMPONENT(MemIAP)
 public:
  std::optional<Msg::IAPInfoResponse> iapRes;  // none until the first login; screens renew its order list

  // For use at once: both point into iapRes. None when there is no such entry.
  const Msg::IAPProductEntity* GetProduct(std::string_view productID) const;
  const Msg::IAPProductEntity* GetProductByOrder(std::string_view productID) const;

  bool CanBuy(std::string_view productID) const;
  // No purchase of this product is running.
  bool IsTimeOut(std::string_view productID) const;
};

}  // namespace VelGame
