/*
 * Reads the kind and the tag out of product ids, and filters the server's products and orders by
 * kind. KindOf and IsFree take an id apart through PartOf; ProductsOfKind and OrdersOfKind run the
 * catalogue's lists through OfKind, which asks KindOf about each entry. The rest sets the look of
 * prices and buttons.
 */
#include "client/shop/offers.h"

#include <cctype>

#include "client/ui/ui_system.h"

namespace VelGame {

// Empty when the id has no such part.
static std::string_view PartOf(std::string_view id, int index) {
  // Each turn drops one part: with "a.gift.free" and index 2, "gift.free" remains, then "free".
  // When no dot is left the rest becomes empty and stays so.
  for (; index > 0; --index) {
    const size_t stop = id.find('.');
    id = stop == id.npos ? "" : id.substr(stop + 1);
  }
  return id.substr(0, id.find('.'));
}

std::optional<Msg::EIAPProductType> KindOf(std::string_view productID) {
  // tolower is undefined for a negative char, so the letters are taken as unsigned.
  const auto lower = [](unsigned char letter) { return std::tolower(letter); };
  for (int kind = Msg::EIAPProductType_MIN; kind <= Msg::EIAPProductType_MAX; ++kind)
    if (std::ranges::equal(PartOf(productID, 1), Msg::EIAPProductType_Name(kind), {}, lower, lower))
      return Msg::EIAPProductType(kind);
  return {};
}
bool IsFree(std::string_view productID) { return PartOf(productID, 2) == "free"; }

static std::vector<Msg::IAPProductEntity> OfKind(const auto& all, Msg::EIAPProductType kind) {
  std::vector<Msg::IAPProductEntity> found;
  for (auto& entry : all)
    if (KindOf(entry.productid()) == kind) found.push_back(entry);
  return found;
}
static const Msg::IAPInfoResponse& Lists() {
  // Until there is a response, an empty message lets callers loop over nothing.
  return Catalogue().iapRes ? *Catalogue().iapRes : Msg::IAPInfoResponse::default_instance();
}
std::vector<Msg::IAPProductEntity> ProductsOfKind(Msg::EIAPProductType kind) {
  return OfKind(Lists().products(), kind);
}
std::vector<Msg::IAPProductEntity> OrdersOfKind(Msg::EIAPProductType kind) {
  return OfKind(Lists().order(), kind);
}

void ShowPrice(engine::Text& text, std::string_view productID) {
  if (const auto product = IAPSystem::Instance().GetProductData(std::string(productID)))
    text.text = product->priceText;
}
void ShowAvailable(engine::Image& button, engine::Text& caption,
                   const std::vector<engine::PictureName>& backgrounds, bool available) {
  button.sprite = backgrounds.at(available ? 0 : 1);
  caption.colour = UISystem::Instance().uiCfg->BtnTextColor.at(available ? 0 : 1);
}

}  // namespace VelGame
