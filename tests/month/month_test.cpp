// A new player plays for a month, some minutes a day, while replies fail, connections break and the program
// is ended. SEED=7 DAYS=365 MINUTES=10 plays another game, in another time zone or season; TRACE=1 prints
// each move.
#include <malloc.h>

#include <iostream>

#include "client/data/data_system.h"
#include "client/data/mem_stage_chapter.h"
#include "client/net/client_system.h"
#include "client/shop/local_purchases.h"
#include "client/startup/game_loading_scene.h"
#include "engine/objects/scene.h"
#include "engine/scene/model.h"
#include "engine/system/clock.h"
#include "engine/system/device.h"
#include "platform/stand_ins.h"
#include "tests/month/mishaps.h"
#include "tests/month/wanderer.h"
#include "tests/support/calendar.h"

namespace VelGame {
namespace {

using engine::Format;
using engine::Scenes;
using server::Fault;

// Ends the move at hand: what it was about is gone.
struct Interrupted {};

class Month : public Wanderer {
 protected:
  Month() {
    enemies = true;
    engine::Device::Get().exit = [this](int) { isEnding_ = true; };
    engine::Device::Get().open = [](auto&) { return true; };
    auto& outside = platform::OutsideServices::Get();
    auto adverts = std::make_unique<platform::StandInRewardedAdverts>();
    adverts->loads = true;
    outside.adverts = std::move(adverts);
    auto social = std::make_unique<platform::StandInSocial>();
    social->userId = "wanderer";
    outside.social = std::move(social);
    const char* const zone = zones[seed % std::size(zones)];
    SetZone(zone);
    if (seed / std::size(zones) % 2 == 1) Skip(julyMorning - Calendar());
    std::cout << "He begins in " << zone << " at " << engine::Clock::Local(int64_t(Calendar())).Text()
              << ".\n";
    BeNewcomer();
    Launch();
  }
  ~Month() override { Quit(); }  // what it logs while it ends is judged, too

  // Of three days one is calm, one has faults that the client can bear, and one has all of them. The program
  // is ended only in every other week, so that it has the time to pile things up in between.
  void PlayDay(int number) {
    std::vector<Fault> faults;
    if (number % 3 != 1) faults = {Fault::refuse, Fault::stall};
    if (number % 3 == 0)
      faults.insert(faults.end(), {Fault::cut, Fault::cutInFrame, Fault::brokenBody, Fault::brokenLength});
    const bool isDeadly = number % 3 == 0 && number / 10 % 2 == 0;

    Wake(number);
    while (diary.second < minutesADay * minute) {
      mishaps.possible = faults;
      mayQuit = isDeadly;
      if (isDeadly && Chance(0.3f)) endsAt_ = diary.second + dice.Float(0, 30);
      For(dice.Float(10, 40), &Month::Wander);
      if (IsHome()) For(dice.Float(5, 20), &Month::Work);
      // No fault is to free him from a screen without a way out.
      mishaps.possible.clear();
      mayQuit = false;
      endsAt_ = never;
      GoHome();
      For(dice.Float(5, 20), &Month::Work);
    }
    ExpectAllKeptOvernight();
  }

  void ExpectNothingPiledUp() const;
  void Report();

  Mishaps mishaps{server, diary, seed};
  const double minutesADay = std::stod(Setting("MINUTES", "8"));

 private:
  static constexpr double never = 1e9;

  // --- time ---

  void OnLaunch() override {
    UseLocalPurchases(server.GrantPort());
    IAPSystem::Instance().grant = mishaps.Till();
    ++starts_;
  }
  void Frame() override {
    mishaps.BetweenFrames();
    LeaveOnGoodNews();
    PlayTest::Frame();
    diary.second += engine::World::stepLength;
    ++frames_;
    if (std::exchange(isEnding_, false) || diary.second > endsAt_) {
      diary.Note("THE PROGRAM ENDS");
      endsAt_ = never;
      Launch();
    }
    WatchScene();
    WatchStageClock();
  }
  void Settle() override {
    mishaps.BookClaims();  // the pupil waits for a gift's grant without letting time pass
    PlayTest::Settle();
    if (world) WatchScene();
  }
  void WatchScene() {
    const std::string& name = Scenes::Get().ActiveName();
    if (scene_ == Scenes::Get().Find(name)) return;
    scene_ = Scenes::Get().Find(name);
    diary.Note("is in " + name);
    if (name == "GamePlayScene") CheckArrival();
    throw Interrupted();
  }
  void WatchStageClock() {
    const auto stage = MemStageChapter::running;
    if (!stage || frames_ % engine::World::frameRate != 0) return;
    if (std::exchange(stageTime_, stage->stageRecordTime) != stage->stageRecordTime ||
        !GuideSystem::Instance().IsCanAddNpc())
      secondsStill_ = 0;
    else if (IsHome() && ++secondsStill_ == 30)
      diary.Complain("The board is free, but its stage stands still.");
  }

  bool IsAtRest() const {  // client and server hold the same, and no lesson, trip or quick battle has begun
    const auto scene = GamePlayScene::Instance;
    return !scene->IsBoardBusy() && scene->memData->mergeRandomItem.empty() && !scene->IsGuideActive() &&
           MemStageChapter::running->result != Msg::Lost && !mishaps.IsStalling();
  }
  // Now and then he is gone in the second after a win, a new team or a filled scroll. What he was told of is
  // his all the same.
  void LeaveOnGoodNews() {
    const auto scene = GamePlayScene::Instance;
    if (!isPlaying_ || !scene || !MemStageChapter::running) return;
    const auto scroll = DataSystem::Instance().CheckMergeScrollState();
    std::string news = scroll.maxNum > 0 && scroll.nowNum >= scroll.maxNum ? " a full scroll" : "";
    for (auto& place : Player().extInfo.stagesupdragons()) news += ' ' + place.ShortDebugString();
    const bool hasWon = MemStageChapter::running->result == Msg::Win;
    const bool isRare = std::exchange(news_, news) != news, isWin = !std::exchange(hadWon_, hasWon) && hasWon;
    if ((isRare && Chance(0.5f)) || (isWin && Chance(0.1f))) leavesAt_ = diary.second + dice.Uniform();
    if (diary.second < leavesAt_) return;
    leavesAt_ = never;
    if (!mishaps.possible.empty() || mishaps.isClientBehind || !IsAtRest() ||
        engine::Pointer::Get().IsPressed())
      return;
    held_ = Holdings::OfClient();
    diary.Note("LEAVES AT ONCE, with" + news + (hasWon ? " and a won stage" : ""));
    if (const int way = dice.Int(0, 3); way == 0) {
      Launch();
    } else if (way == 1) {
      server.CutConnections();
    } else {
      GameLoadingScene::LoadType = EGameLoadingType::ArenaBackScene;
      Scenes::Get().Load("GameLoadingScene");
      Scenes::Get().AfterFrame();  // now: in a further frame he could still change what he holds
    }
  }

  void Try(const std::function<void()>& move) {
    try {
      move();
    } catch (const Interrupted&) {
      if (engine::Pointer::Get().IsPressed())
        engine::Pointer::Get().Release(engine::Pointer::Get().Position());
    }
  }
  void For(double seconds, void (Wanderer::*move)()) {
    isPlaying_ = true;
    for (const double end = diary.second + seconds; diary.second < end;) Try([&] { (this->*move)(); });
    isPlaying_ = false;
  }
  void GoHome(const std::function<bool()>& isAtRest = [] { return true; }) {
    for (const double end = diary.second + 15 * minute; !IsHome() || !isAtRest();) {
      if (diary.second > end) {
        diary.Complain("No way leads out of " + Scenes::Get().ActiveName() + " with " +
                       testing::PrintToString(OpenDialogs()));
        Try([&] { Look("stuck"); });
        GiveUp(Line::current(), "The player gives up.");
      }
      Try([&] { IsHome() ? Frame() : HeadHome(); });
    }
  }

  // --- morning and evening ---

  // The phone has slept, and its connection is gone. Some days begin just before midnight.
  void Wake(int number) {
    Try([&] { SkipToMidnight(); });
    Try([&] { Skip(number % 10 == 0 ? day - 2 * minute : dice.Float(0, 20) * hour); });
    diary.day = number;
    diary.second = 0;
    server.CutConnections();
    Try([&] { Run(1); });
  }

  void ExpectAllKeptOvernight() {
    GoHome([&] { return IsAtRest() && MemStageChapter::running->result == Msg::Run; });
    if (!mishaps.isClientBehind) held_ = Holdings::OfClient();
    const auto scroll = DataSystem::Instance().CheckMergeScrollState();
    const std::string full = scroll.nowNum >= scroll.maxNum ? Player().mergescrollInfo : "";
    if (std::exchange(fullScroll_, full) == full && !full.empty())
      diary.Complain("A scroll is full since yesterday, and gives no dragon.");
    diary.Note("LOGS IN ANEW");
    server.CutConnections();
    Try([&] { Run(1); });
    Try([&] { Run(0.1f); });
    Weigh();
    for (const double end = diary.second + minute; !GamePlayScene::Instance;) {
      if (diary.second > end) GiveUp(Line::current(), "The login ends in " + Scenes::Get().ActiveName());
      Try([&] { Frame(); });
    }
  }

  void CheckArrival() {
    Holdings shown = Holdings::OfClient();
    bool isNewDay = false;
    if (const auto granted = std::exchange(mishaps.atLogin, {})) {  // else he is back from a fight
      if (const auto changes = granted->ChangesTo(shown.Valuables()); !changes.empty())
        diary.Complain("A login differs from what the server had granted:\n" + changes);
      isNewDay = std::exchange(dayOfLogin_, mishaps.dayOfLogin) != mishaps.dayOfLogin;
    }
    if (auto held = std::exchange(held_, {})) {
      if (isNewDay)  // the client hears of the day's allowance at its login
        for (const char* daily : {"QuickBattleCount"}) held->Forget(daily), shown.Forget(daily);
      ++comparisons_;
      if (const auto changes = held->ChangesTo(shown); !changes.empty())
        diary.Complain("A new login differs from what the client held:\n" + changes);
    }
  }

  // --- what could pile up ---

  // On the title screen, where nothing of the day's play has a right to be.
  void Weigh() {
    size_t listeners = 0;
    for (auto& table : world->Root().FindAllBelow<MemTableBase>(true)) listeners += table->ListenerCount();
    objects_.push_back(int(world->Root().FindAllBelow<engine::Component>(true).size()));
    listeners_.push_back(int(listeners));
    routines_.push_back(int(engine::RoutineCount()));
    tweens_.push_back(int(engine::TweenCount()));
    engine::Model::ForgetUnusedMeshes();  // of which an evening may leave none or a dozen
    const auto memory = mallinfo2();
    kilobytes_.push_back(int((memory.uordblks + memory.hblkhd) >> 10));
  }

  engine::Ref<engine::Object> scene_;
  bool isEnding_ = false;
  double endsAt_ = never, leavesAt_ = never;
  bool isPlaying_ = false, hadWon_ = false;
  std::string news_, fullScroll_;
  float stageTime_ = 0;
  int secondsStill_ = 0, dayOfLogin_ = 0, starts_ = 0, comparisons_ = 0;
  int64_t frames_ = 0;
  std::optional<Holdings> held_;
  std::vector<int> objects_, listeners_, routines_, tweens_, kilobytes_;  // of each evening
};

void Month::ExpectNothingPiledUp() const {
  // The leeway is for the services that are made on first use, and for a last alert.
  for (auto& [name, counts, leeway] : {std::tuple("objects", objects_, 25),
                                       {"listeners", listeners_, 6},
                                       {"routines", routines_, 5},
                                       {"tweens", tweens_, 5}}) {
    const auto [least, most] = std::ranges::minmax(counts);
    std::cout << Format("{0} to {1} {2}, ", least, most, name);
    EXPECT_LE(most, least + leeway) << name << " pile up: " << testing::PrintToString(counts);
  }
  std::cout << Format("{0} MB halfway and {1} MB at the end.\n", kilobytes_[kilobytes_.size() / 2] >> 10,
                      kilobytes_.back() >> 10);

  // Models and templates are read when they are first needed, and kept. A leak grows on every day.
  std::vector<int> gains;
  for (size_t i = 15; i < kilobytes_.size(); ++i) gains.push_back(kilobytes_[i] - kilobytes_[i - 1]);
  if (gains.size() < 15) return;
  std::ranges::sort(gains);
  EXPECT_LT(gains[gains.size() / 3], 32) << "memory piles up: " << testing::PrintToString(kilobytes_);
  EXPECT_LT(kilobytes_.back(), 150 << 10);
}

void Month::Report() {
  const auto player = server.State().player();
  int faults = 0, messages = 0;
  for (auto& [fault, times] : mishaps.planted) faults += times;
  for (auto& [type, times] : mishaps.met) messages += times;
  std::cout << Format(
                   "{0} days, {1} minutes, {2} moves, {3} messages, {4} faults, {5} starts, {6} returns "
                   "compared.\n",
                   diary.day, frames_ / engine::World::frameRate / 60, moves, messages, faults, starts_,
                   comparisons_)
            << Format("Best stage {0}, tower floor {1}, tutorial step {2}.\n",
                      std::ranges::max(player.mapmaxstagenum()) + 1, player.challengetowerlevel(),
                      player.guideid());

  LaunchEmpty();
  std::set<std::string> dialogs;
  for (auto& scene : Scenes::Names())
    for (auto& dialog : Scenes::BuildAsleep(scene)->FindAllBelow<DialogCommon>(true))
      dialogs.insert(dialog->Name());
  std::cout << "Dialogs never met:";
  for (auto& name : dialogs)
    if (!dialogsMet.contains(name)) std::cout << ' ' << name;

  std::cout << "\nMessages never sent:";
  const server::Rules rules;
  for (int id = 0; id <= Msg::MsgType_MAX; ++id)
    if (Msg::MsgType type = Msg::MsgType(id), reply;
        (rules.Has(id) || Packer::Req2ResMsgType(type, reply)) && !mishaps.met.contains(type))
      std::cout << ' ' << Msg::MsgType_Name(type).substr(3);
  std::cout << '\n';
}

TEST_F(Month, LosesNothingAndAlwaysLeadsOn) {
  const int days = std::stoi(Setting("DAYS", "30"));
  for (int number = 1; number <= days; ++number) PlayDay(number);
  ExpectNothingPiledUp();
  Report();
}

}  // namespace
}  // namespace VelGame
