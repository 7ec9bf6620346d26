// The service of purchases.
#pragma once
#include "client/core/singleton.h"
#include "client/data/mem_iap.h"

namespace VelGame {

class IAPSystem : public Singleton<IAPSystem> {
 public:
  engine::Ref<MemIAP> memData;

  void Init() override { memData = MemTableBase::CreateTable<MemIAP>("MemIAP"); }
  void InitProducts(const Msg::IAPInfoResponse& res) { memData->iapRes = res; }  // at each login
};

}  // namespace VelGame
