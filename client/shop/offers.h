// What the screens of purchases share.
#pragma once
#include "client/shop/iap_system.h"
#include "engine/ui/graphic.h"

namespace VelGame {

inline MemIAP& Catalogue() { return *IAPSystem::Instance().memData; }

// An id reads "platform.kind" or "platform.kind.tag".
std::optional<Msg::EIAPProductType> KindOf(std::string_view productID);
bool IsFree(std::string_view productID);
// Copies, in the server's order.
std::vector<Msg::IAPProductEntity> ProductsOfKind(Msg::EIAPProductType kind);
std::vector<Msg::IAPProductEntity> OrdersOfKind(Msg::EIAPProductType kind);

// The text stays as it is when the store doesn't know the product.
void ShowPrice(engine::Text& text, std::string_view productID);
// A button's look: the first of two backgrounds while there is something to get, else the second.
void ShowAvailable(engine::Image& button, engine::Text& caption,
                   const std::vector<engine::PictureName>& backgrounds, bool available);

}  // namespace VelGame
