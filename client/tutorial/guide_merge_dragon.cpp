#include "client/tutorial/guide_merge_dragon.h"

#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/game_cfg.h"
#include "client/data/mem_game_define.h"
#include "client/data/mem_stage_chapter.h"
#include "client/tutorial/guide_system.h"

namespace VelGame {

static bool IsBeginner() {
  const auto guide = GuideSystem::Instance().memData;
  if (!guide->GuideOver()) return guide->nowGuideStepID < GameCfg::memDefine->GetCloseGuideMergeDragonID();
  const auto stage = MemStageChapter::running;
  return !stage || !stage->StageStepRes ||
         stage->StageStepRes->playermaxstagenum() < GameCfg::StageChapterStep - 1;
}

void GuideMergeDragon2::OnStarted() { Restart(); }

void GuideMergeDragon2::Restart() {
  ClearGuide();
  idle_ = 0;
  if (!IsBeginner()) object().Hide();
}
void GuideMergeDragon2::Rest() {
  ClearGuide();
  idle_ = -1;
}
void GuideMergeDragon2::ClearGuide() {
  if (idle_ > 0) idle_ = 0;
  imageFinger->Hide();
  GamePlayScene::Instance->btnEgg->imageFinger->Hide();
}

void GuideMergeDragon2::OnFrame() {
  if (idle_ < 0) return;
  if (GamePlayScene::Instance->Dragon->CurrTouchDragonData) return ClearGuide();
  const bool isEmpty = GamePlayScene::Instance->memData->playerLitDragonList.empty();
  idle_ = isEmpty ? guideTime : idle_ + engine::Now().delta;
  if (idle_ >= guideTime && !(GamePlayScene::Guide && GamePlayScene::Guide->HasGuideActive())) Point();
}

// The overlays of two little dragons that would merge.
static std::array<engine::Ref<PanelDragonMapController>, 2> FindPair() {
  const auto scene = GamePlayScene::Instance;
  const auto isFree = [](auto& dragon) {
    return dragon && dragon->IsLitDragon() && !dragon->toDel && !dragon->foreverDead;
  };
  const auto& all = scene->memData->playerLitDragonList;
  for (auto first = all.begin(); first != all.end(); ++first)
    for (auto second = first + 1; second != all.end(); ++second)
      if (isFree(*first) && isFree(*second) && (*first)->stData->step() == (*second)->stData->step())
        return {scene->Dragon->GetDragonUI(*first), scene->Dragon->GetDragonUI(*second)};
  return {};
}

void GuideMergeDragon2::Point() {
  const auto egg = GamePlayScene::Instance->btnEgg;
  const auto [from, to] = FindPair();
  const bool hasPair = from && to;
  imageFinger->SetActive(hasPair);
  if (!hasPair) return egg->ForceShowFinger();
  egg->imageFinger->Hide();
  constexpr float way = 1.4f, rest = 0.6f;  // seconds
  const float done = std::min(std::fmod(idle_ - guideTime, way + rest) / way, 1.f);
  imageFinger->SetWorldPosition(glm::mix(from->object().WorldPosition(), to->object().WorldPosition(),
                                         glm::smoothstep(0.f, 1.f, done)));
}

// --- what has happened ---

void GuideMergeDragon2::OnGamePlayEvent(EEventType type, const GEventArg&) {
  if (idle_ >= 0 && (type == EEventType::MergeNewPlayerDragon || type == EEventType::HatchNewPlayerDragon))
    Restart();
}
void GuideMergeDragon2::OnStageEvent(EEventType type, const GEventArg& arg) {
  if (type < EEventType::NextStage || type > EEventType::GoBackFiveStage) return;
  const auto* stage = arg.Get<engine::Ref<MemStageChapter>>(0);
  if (stage && *stage && (*stage)->IsBoss())
    Rest();
  else if (idle_ < 0 || !IsBeginner())
    Restart();
}
void GuideMergeDragon2::OnGuideEvent(EEventType type, const GEventArg&) {
  const auto& step = GuideSystem::Instance().memData->stData;
  if (type == EEventType::BeginGuide && step && step->guaid_type() != Msg::Quest) Rest();
  if (type == EEventType::FinishGuideStep) Restart();
}

FIELDS(GuideMergeDragon2, guideTime, imageFinger)

}  // namespace VelGame
