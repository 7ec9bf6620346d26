/*
 * Fills a shop dialog with an invented product and ignores the answer it gives.
 */
#include "client/shop/local_purchases.h"
#include "tests/play/samples.h"

namespace VelGame {

DIALOG_SAMPLE(DlgStandInStore) {
  IAPSystem::Product product;
  product.title = "A pile of gems";
  product.priceText = "$9.99";
  dialog.Ask(product, [](bool) {});
}

}  // namespace VelGame
