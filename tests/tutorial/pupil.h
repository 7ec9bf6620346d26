// A player who knows only what the tutorial shows him.
#pragma once
#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/hud/panel_game_play_top_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/lang_system.h"
#include "client/shop/iap_system.h"
#include "client/stages/stage_result_dialogs.h"
#include "client/stages/stage_system.h"
#include "client/tutorial/guide_mask_data_controller.h"
#include "client/tutorial/guide_system.h"
#include "client/tutorial/guide_targets.h"
#include "client/tutorial/scripted_masks.h"
#include "tests/support/network.h"
#include "tests/support/player.h"

namespace VelGame {

// He follows the finger, takes what he is given, and otherwise does what lessons and quests tell him: he
// hatches, merges and keeps tapping, and before a boss he fills and levels his team.
class Pupil : public PlayTest {
 protected:
  static int32_t Step() { return GuideSystem::Instance().memData->nowGuideStepID; }
  static bool IsTaught() { return !GuideSystem::Instance().IsGuideStep(); }
  static Vec2 Place(Widget thing) { return Vec2(thing->WorldPosition()); }

  // The mask that holds him; none while he is free, or a function is only being announced.
  static engine::Ref<UIGuideMoreMaskController> Lesson() {
    const auto masks = GamePlayScene::Instance->object().Follow("../Canvas/Masks");
    for (auto& mask : masks->FindAllBelow<UIGuideMoreMaskController>())
      if (masks->Find<engine::CanvasGroup>()->takesHits && mask->object().Find<engine::Image>()->takesHits)
        return mask;
    return nullptr;
  }
  // The key of the hint that it shows.
  static std::string Hint() { return Lesson() ? StepOf(*Lesson()).strText : ""; }

  // From the first start to the board, past the consent and the story.
  void Begin() {
    BeNewcomer();
    Launch();
    Run(2);
    Tap("Consent/Question/Panel/Ok");
    Reach("StorySetScene");
    Run(1);
    Tap("Skip");
    Reach("GamePlayScene");
  }

  void Act() {
    if (const auto lesson = Lesson())
      FollowFinger(*lesson);
    else if (!AnswerDialog())
      PlayBoard();
    // A gift is claimed on a connection of its own, which the frames of a test don't wait for.
    if (const auto& shop = IAPSystem::Instance(); shop.IsGranting())
      WaitForNetwork([&] { return Settle(), !shop.IsGranting(); });
    Run(pause);
  }
  bool PlayUntil(const std::function<bool()>& done, float minutes) {
    for (const double end = Calendar() + minutes * 60; Calendar() < end && !done();) Act();
    return done();
  }

  void ExpectAllUnlocked() {
    using namespace Msg;
    EXPECT_THAT(
        Account().player().unlockfunctypes(),
        testing::IsSupersetOf({EUFRetrun, EUFDragon, EUFGraduate, EUFTower, EUFMergeScroll, EUFIAP,
                               EUFAchievement, EUFDailyQeust, EUFMail, EUFBoosBtn, EUFAddStar, EUFLoginAward,
                               EUFMergeBoard, EUFMarketShop, EUFADAward, EUFGuideAutoMerge, EUFArena}));
  }

  std::set<std::string> followed;  // the keys of the hints that he has obeyed
  float pause = 0.5f;              // seconds between two moves

 private:
  static GuidMaskData StepOf(UIGuideMoreMaskController& overlay) {
    if (const auto steps = overlay.object().Find<GuideMaskDataController>()) return *steps->Step();
    GuidMaskData tap;
    if (const auto script = overlay.object().Find<GuideActiveScroll>())
      for (auto& key : {script->openerText, script->text1, script->text2})
        if (*overlay.textInfo->text == TableText(key)) tap.strText = key;
    return tap;
  }
  void FollowFinger(UIGuideMoreMaskController& overlay) {
    if (overlay.items.empty() || overlay.imageFinger->Alpha() < 1) return;
    const GuidMaskData step = StepOf(overlay);
    if (followed.insert(step.strText).second) {
      Look(engine::Format("{0:D2}_{1:D2}_{2}", Step(), followed.size(), step.strText));
      const auto bubble = overlay.panelInfo->Child("Bubble")->rect();
      for (auto& hole : overlay.items)
        EXPECT_FALSE(hole.target && bubble->Contains(Place(hole.target)))
            << step.strText << " hides its target";
    }
    if (!step.isShowFingerMark)
      TapAt(screen / 2.f);
    else if (step.overType != GuidMaskOverType::MergeLitDragon)
      for (int taps = step.overType == GuidMaskOverType::TapPower ? 3 : 1; taps > 0; --taps)
        TapAt(Place(overlay.imageFinger));
    else if (overlay.items.size() > 1)
      DragAt(Place(overlay.items[0].target), Place(overlay.items[1].target));
  }

  bool AnswerDialog() {
    const auto open = GamePlayScene::Instance->panelDlg->GetOpenDlgArr({"DlgNewRecord", "DlgPassStage"});
    if (open.empty()) return false;
    const engine::Ref<engine::Object> dialog = open.back()->object();  // a tap may end its scene
    if (const auto lost = dialog->Find<DlgFailureStage>())
      TapAt(Place(lost->ContinueBtn));
    else if (const auto take = dialog->FindBelow("Take"); take && tookFrom_ != dialog)
      TapAt(Place(take));
    else if ((open.back()->btnClose || open.back()->isUserCanClose) &&
             !GamePlayScene::Guide->HasGuideActive())
      Back();
    else
      TapAt(screen / 2.f);
    tookFrom_ = dialog && dialog->IsActive() && tookFrom_ != dialog ? dialog : nullptr;
    return true;
  }

  void PlayBoard() {
    const auto& scene = *GamePlayScene::Instance;
    // A boss who has beaten him waits until the stage before has paid for some levels.
    const bool isBeaten = StageSystem::Instance().memData->lastResult == Msg::Lost;
    if (const auto& top = *scene.uiTopGPInfo; top.challengeBoss->IsActive() && !isBeaten) {
      if (followed.contains("TEXT_LESSON_LEVEL")) TrainTeam();
      return TapAt(Place(top.challengeBossBtn));
    }
    if (followed.contains("TEXT_LESSON_TAPS")) TapAt(screen * Vec2(0.5f, 0.72f));
    const auto pair = GuideTargets::FindPair(scene.memData->playerLitDragonList);
    const auto from = GuideTargets::Overlay(pair[0]), to = GuideTargets::Overlay(pair[1]);
    if (from && to && from->IsTouch() && to->IsTouch()) return DragAt(Place(from), Place(to));
    if (scene.memData->IsCanHatch(false, false)) TapAt(Place(scene.btnEgg->imageTouch));
  }

  // A mask or a dialog may come between: he leaves out what he can't reach.
  bool TryTap(const Thing& thing, float seconds = 0) {
    if (!CanTap(thing)) return false;
    Hold(thing, seconds);
    Run(0.5f);
    return true;
  }
  void TrainTeam() {
    if (!TryTap("Menu/Open/Button") || !TryTap("Menu/Team") || !TryTap("DlgTeamInfo/Edit")) return;
    const auto card = [](int index) { return "DlgTeamInfo/Grid/Body[" + std::to_string(index) + "]"; };
    for (int index = 0; index < 6; ++index) TryTap(card(index));
    TryTap("DlgTeamInfo/Confirm");
    for (int index = 0; index < 6 && TryTap(card(index)); ++index) {
      TryTap("DlgDragonMapInfo/Break");
      TryTap("DlgDragonMapInfo/LevelUp", 2);
      TryTap("DlgDragonMapInfo/Close");
    }
    TryTap("DlgTeamInfo/Close");
  }

  engine::Ref<engine::Object> tookFrom_;  // its button left it open
};

}  // namespace VelGame
