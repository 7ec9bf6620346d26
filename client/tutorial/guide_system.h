// The service of the tutorial.
#pragma once
#include "client/core/singleton.h"
#include "client/data/mem_guide.h"

namespace VelGame {

// Owns the player's guide step and answers whether the tutorial has come far enough for this or that. Each
// gate opens for good once its step is passed.
class GuideSystem : public Singleton<GuideSystem> {
 public:
  engine::Ref<MemGuide> memData;

  void Init() override;
  void Start() {}  // after each loading

  bool IsGuideStep() const { return !memData->GuideOver(); }  // the tutorial isn't over

  bool IsGuideMergeScroll() const { return Step() < 13; }
  bool IsCanShowSRBox() const { return Step() > 13; }
  bool IsCanShowMergeScroll() const { return Step() > 19; }
  bool IsCanShowUITop() const { return Step() > 26; }
  bool IsShowAutoMerge() const;

  // The tutorial holds back neither enemies nor these two.
  bool IsCanAddNpc() const { return true; }
  bool IsCanShowMergeArea(int32_t /*id*/) const { return true; }
  bool IsCanShowEggTime() const { return true; }

  void ShowMergeArea(bool isShow);

 private:
  int32_t Step() const { return memData->nowGuideStepID; }
};

}  // namespace VelGame
