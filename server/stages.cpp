// The stages of the five maps: where the player stands, what a win brings, the idle-reward box, and the ways
// to another map or a later stage.
#include <algorithm>
#include <cmath>

#include "server/growth.h"
#include "server/rules.h"

namespace server {

static constexpr int stagesPerStep = 10;  // stages that the client asks for at once
static constexpr int mapCount = 5;
// The best stage, over all maps, that opens each map.
static constexpr std::array mapOpensAt{0, 79, 119, 159, 199};

// The idle-reward box gains one win's loot per round and a find per hour. It is brought up to date in steps
// of the clock, each as long as the client hides the box after a use: so it is never empty when it comes
// back.
static constexpr int boxRoundSeconds = 600, boxStepSeconds = 300, boxFindSeconds = 3600;
static constexpr int boxRounds = 48;

// A quick battle wins a stage for every six of the minutes that this lesson of the school gives it.
static constexpr int quickBattleLesson = 8, minutesOfAQuickWin = 6;
static constexpr int firstStageToReturnFrom = 80;

// The maps have no end; this bound, far beyond any team's reach, only keeps the amounts of loot in range.
static constexpr int topStage = 10000;

static bool IsStage(int id, int number) {
  return id >= 1000 && id / 1000 <= mapCount && number >= 0 && number < topStage;
}

static bool IsBoss(int stage) { return stage % stagesPerStep == stagesPerStep - 1; }

int64_t Game::BestStage() {
  const auto& bests = Player().mapmaxstagenum();
  return bests.empty() ? -1 : *std::max_element(bests.begin(), bests.end());
}

static int BestTimeKey(int map, int stage) { return map * 100000 + stage; }

std::vector<int> Game::WinLoot(int map, int stage) {
  const auto* base = tables.Find<Config::stage_map_res>(map);
  if (!base) return {};
  const auto grown = [&](int amount) { return amount + amount * stage / 5; };
  const bool boss = IsBoss(stage);
  std::vector<int> loot{goldItem, grown(base->gold()), dragonExpItem, grown(base->dragon_exp()),
                        eggItem,  boss ? 5 : 1};
  if (boss)
    loot.insert(loot.end(), {breakStoneItem, grown(base->dragon_breakstone()), graduateCoinItem,
                             10 + stage / stagesPerStep});
  return loot;
}

std::vector<int> Game::IdleLoot(int map, int stage) {
  return WinLoot(map, IsBoss(stage) ? stage - 1 : stage);
}

std::vector<int> Game::FirstWinLoot(int map, int stage) {
  const auto* base = tables.Find<Config::stage_map_res>(map);
  if (!base) return {};
  const int gold = base->stage_first_win_gold();
  // The client's banner has one slot for gold and experience: they come in turns, each for two stages.
  const auto [item, amount] = stage % 2 == 0 ? std::pair(goldItem, gold + gold * stage / 5)
                                             : std::pair(dragonExpItem, base->dragon_exp() * (5 + stage));
  std::vector<int> loot{item, 2 * amount, graduateCoinItem, 2 + stage / stagesPerStep};
  if (IsBoss(stage)) loot.insert(loot.end(), {playerExpItem, 3 * (stage + 1)});
  // The eggs keep a beginner's hand busy, and then thin out: from there on he lives on his nest.
  if (const int eggs = std::min(30 - stage, 20); eggs > 0) loot.insert(loot.end(), {eggItem, eggs});
  return loot;
}

// Puts pairs of item id and count into the box, `times` over.
static void Put(Msg::SaveRewardBox& box, const std::vector<int>& pairs, int times = 1) {
  auto& items = *box.mutable_items();
  for (size_t i = 0; i + 1 < pairs.size(); i += 2) {
    auto stack =
        std::find_if(items.begin(), items.end(), [&](const auto& held) { return held.id() == pairs[i]; });
    auto& item = stack == items.end() ? *items.Add() : *stack;
    item.set_id(pairs[i]);
    item.set_num(item.num() + pairs[i + 1] * times);
  }
}

// One find of the box, by the weights of its table.
static std::vector<int> Find(Game& game) {
  const auto& finds = game.tables.All<Config::loot_time_dragon>().records();
  int weights = 0;
  for (const auto& find : finds) weights += find.weight();
  if (weights == 0) return {};
  int drawn = game.Random(weights);
  for (const auto& find : finds)
    if ((drawn -= find.weight()) < 0) return {find.item_id(), 1};
  return {};
}

// The dragon experience that the box gains each second while the player stands at that stage.
static float IdleExpRate(Game& game, int map, int stage) {
  const auto loot = game.IdleLoot(map, stage);
  for (size_t i = 0; i + 1 < loot.size(); i += 2)
    if (loot[i] == dragonExpItem) return float(loot[i + 1]) / boxRoundSeconds;
  return 0;
}

// What to send so that the hoard or a map's tile shows this figure: both show sixty times what they are sent,
// with all its digits. A figure that would come out of that as 0.05999999 gives way to the next thousandth.
static float ToShow(float figure) {
  for (int64_t thousandths = std::llround(figure * 1000);; ++thousandths)
    if (const float shown = float(thousandths) / 1000; shown / 60 * 60 == shown) return shown / 60;
}

// Brings the idle-reward box up to the present, or to an earlier time.
static Msg::SaveRewardBox& FillBox(Game& game, int64_t until = INT64_MAX) {
  auto& player = game.Player();
  auto& box = *game.Extra().mutable_srbox();
  const int map = std::max(1, player.stagechapterid() / 1000);
  if (box.getawardtime() == 0 || box.getawardtime() > game.Now()) {  // new, or from a clock that was ahead
    box.set_getawardtime(game.Now());
    box.set_lastupdategoldtime(game.Now());
    box.set_maxsavetime(game.Now() + boxRoundSeconds * boxRounds);
    box.set_beginstagenum(player.stagechapternum());
  }
  box.set_endstagenum(player.stagechapternum());
  box.set_adddragonexp(ToShow(60 * IdleExpRate(game, map, player.stagechapternum())));  // a minute

  const int64_t from = box.lastupdategoldtime();
  const int64_t to = std::min({game.Now(), until, box.maxsavetime()}) / boxStepSeconds * boxStepSeconds;
  if (to <= from) return box;
  // Counted from 1970, so that no fraction is lost between two collections.
  const auto gained = [&](int64_t amount, int seconds) {
    return int(amount * to / seconds - amount * (from / boxStepSeconds * boxStepSeconds) / seconds);
  };
  const auto loot = game.IdleLoot(map, player.stagechapternum());
  for (size_t i = 0; i + 1 < loot.size(); i += 2)
    if (const int num = gained(loot[i + 1], boxRoundSeconds)) Put(box, {loot[i], num});
  for (int finds = gained(1, boxFindSeconds); finds > 0; --finds) Put(box, Find(game));
  box.set_lastupdategoldtime(to);
  return box;
}

// Every change of the stage: the time spent at the old one goes into the box first, at that stage's rate.
static void MoveTo(Game& game, int id, int stage, int64_t when = INT64_MAX) {
  FillBox(game, when);
  game.Player().set_stagechapterid(id);
  game.Player().set_stagechapternum(stage);
}

// While the player is away the dragons win a stage per round, of those that they have won before.
static void PassStagesWhileAway(Game& game) {
  auto& player = game.Player();
  const int map = player.stagechapterid() / 1000, stage = player.stagechapternum();
  if (game.account.lastseenminute() == 0 || map < 1 || map > player.mapmaxstagenum_size()) return;
  int64_t when = game.account.lastseenminute() * 60;
  const int rounds = int(std::clamp<int64_t>((game.Now() - when) / boxRoundSeconds, 0, boxRounds));
  const int last = std::min(stage + rounds, player.mapmaxstagenum(map - 1));
  for (int next = stage + 1; next <= last; ++next)
    MoveTo(game, map * 1000 + next % stagesPerStep, next, when += boxRoundSeconds);
}

// Counts a win: best time, best stage, loot, and the map that it may open.
static void Win(Game& game, int map, int stage, int seconds) {
  auto& times = *game.account.mutable_besttimes();
  const auto [best, first] = times.insert({BestTimeKey(map, stage), seconds});
  best->second = std::min(best->second, seconds);

  Msg::NotifyStageChaperWinLoot loot;
  game.Give(loot.mutable_itemexecret(), game.WinLoot(map, stage));
  const int64_t bestBefore = game.BestStage();
  if (stage > bestBefore) game.Give(loot.mutable_itemexecret(), game.FirstWinLoot(map, stage));
  game.Push(loot);

  auto& bests = *game.Player().mutable_mapmaxstagenum();
  if (map <= bests.size()) bests[map - 1] = std::max(bests[map - 1], stage);
  for (int index = 1; index < mapCount; ++index)
    if (bestBefore < mapOpensAt[index] && stage >= mapOpensAt[index]) {
      Msg::NotifyUnlockMap opened;
      opened.set_mapidx(index);
      game.Push(opened);
    }
  game.Did(Deed::stageWin);
}

// Gold, dragon experience and break stones for leaving a map: the further the player came, the more.
static std::vector<int> ReturnAward(Game& game) {
  auto& player = game.Player();
  const int map = std::max(1, player.stagechapterid() / 1000);
  const int stage = player.stagechapternum();
  const int bestHere = map <= player.mapmaxstagenum_size() ? player.mapmaxstagenum(map - 1) : -1;
  const int percent = stage > bestHere           ? 120
                      : stage * 5 > bestHere * 4 ? 100
                      : stage * 2 > bestHere     ? 60
                                                 : 25;
  const auto* base = game.tables.Find<Config::stage_map_res>(map);
  if (!base) return {goldItem, 0, dragonExpItem, 0, breakStoneItem, 0};
  // At 100 percent, about what the run's wins have brought: each counts as the one halfway.
  const auto share = [&](int64_t amount, int wins) {
    return int(std::min<int64_t>((amount + amount * stage / 10) * wins * percent / 100, INT32_MAX));
  };
  return {goldItem,       share(base->gold(), stage),
          dragonExpItem,  share(base->dragon_exp(), stage),
          breakStoneItem, share(base->dragon_breakstone(), stage / stagesPerStep)};
}

void AddStageRules(Rules& rules) {
  rules.OnNewPlayer([](Game& game) {
    game.Player().set_stagechapterid(1000);
    for (int map = 0; map < mapCount; ++map) game.Player().add_mapmaxstagenum(-1);
  });
  rules.OnNewDay([](Game& game) {
    auto& player = game.Player();
    const int fromSchool = player.graduateschool_size() > 9 ? player.graduateschool(9).level() : 0;
    player.set_quickbattlecount(1 + fromSchool);
  });
  rules.OnLogin([](Game& game) {
    // A win that the player left the game on is not reported a second time.
    game.account.set_loopwincounted(false);
    // Gold in the box is what makes the client show how the player fared while away.
    auto& away = *game.Player().mutable_offlinereward();
    away.Clear();
    away.set_offstagenum(game.Player().stagechapternum());
    PassStagesWhileAway(game);
    away.set_nowstagenum(game.Player().stagechapternum());
    for (const auto& item : FillBox(game).items())
      if (item.id() == goldItem) away.set_nowgoldnum(item.num());
  });

  rules.On<Msg::StageChapterStepInfo>([](Game& game, const Msg::StageChapterStepInfo& request) {
    const int begin = std::clamp(request.beginstagenum(), 0, topStage);
    const int map = IsStage(request.stageid(), 0) ? request.stageid() / 1000 : 0;
    const auto& bests = game.Player().mapmaxstagenum();
    Msg::StageChapterStepInfoResponse reply;
    reply.set_stageid(request.stageid());  // 0 after a return: the player has to choose a map
    reply.set_beginstagenum(begin);
    reply.set_endstagenum(begin + stagesPerStep - 1);
    const auto show = [](Msg::LootEntity& loot, const std::vector<int>& pairs) {
      for (size_t i = 0; i < pairs.size(); i += 2) {
        auto& item = *loot.add_items();
        item.set_id(pairs[i]);
        item.set_num(pairs[i + 1]);
      }
    };
    for (int stage = begin; stage < begin + stagesPerStep; ++stage) {
      const auto best = game.account.besttimes().find(BestTimeKey(map, stage));
      reply.add_times(best == game.account.besttimes().end() ? -1 : best->second);
      show(*reply.add_stageloots(), game.WinLoot(map, stage));
      show(*reply.add_firstclearloots(), game.FirstWinLoot(map, stage));
    }
    reply.set_maxstagenum(map >= 1 && map <= bests.size() ? bests[map - 1] : -1);
    reply.set_playermaxstagenum(int32_t(game.BestStage()));
    return reply;
  });

  rules.On<Msg::NextStageChapter>([](Game& game, const Msg::NextStageChapter& next) {
    if (!IsStage(next.laststageid(), next.laststagenum())) return;
    const bool won = next.laststageresult() == Msg::Win;
    // A won loop stage is reported when it ends and again when it is left: for itself or for the boss.
    const bool again = won && next.laststagenum() == next.newstagenum();
    const bool counted = won && game.account.loopwincounted();
    game.account.set_loopwincounted(again && !counted);
    if (won && !counted) Win(game, next.laststageid() / 1000, next.laststagenum(), next.laststagetime());
    if (IsStage(next.newstageid(), next.newstagenum())) MoveTo(game, next.newstageid(), next.newstagenum());
  });

  rules.On<Msg::StageChapterMaxRecords>([](Game& game, const Msg::StageChapterMaxRecords&) {
    Msg::StageChapterMaxRecordsResponse reply;
    const auto& bests = game.Player().mapmaxstagenum();
    for (int map = 1; map <= bests.size(); ++map) {
      if (bests[map - 1] < 0) continue;
      auto& record = *reply.add_records();
      record.set_stageid(map * 1000);
      record.set_stagenum(bests[map - 1]);
      reply.add_dragonlvexp(ToShow(IdleExpRate(game, map, bests[map - 1])));
    }
    return reply;
  });
  rules.On<Msg::SelectedMapSceneInfo>([](Game& game, const Msg::SelectedMapSceneInfo&) {
    Msg::SelectedMapSceneInfoResponse reply;
    for (int index = 0; index < mapCount; ++index) {
      auto& map = *reply.add_unlockmap();
      map.set_chapterindex(index);
      map.set_unlockstate(index == 0 || game.BestStage() >= mapOpensAt[index]);
      map.set_unlockstagenum(mapOpensAt[index]);
    }
    *reply.mutable_unlockfunc() = game.Player().unlockfunctypes();
    return reply;
  });
  rules.On<Msg::EnterNewStage>([](Game& game, const Msg::EnterNewStage& request) {
    Msg::EnterNewStageResponse reply;
    const int index = request.stageid() / 1000 - 1;
    const bool open = index == 0 || (index > 0 && index < mapCount && game.BestStage() >= mapOpensAt[index]);
    if (open) MoveTo(game, request.stageid(), 0);
    reply.set_stageid(open ? request.stageid() : -1);
    reply.set_stagenum(open ? 0 : -1);
    return reply;
  });

  rules.On<Msg::ReturnAwardInfo>([](Game& game, const Msg::ReturnAwardInfo&) {
    Msg::ReturnAwardInfoResponse reply;
    const auto award = ReturnAward(game);
    for (size_t i = 0; i < award.size(); i += 2) {
      auto& item = *reply.add_items();
      item.set_id(award[i]);
      item.set_num(award[i + 1]);
    }
    return reply;
  });
  rules.On<Msg::StageReturn>([](Game& game, const Msg::StageReturn&) {
    if (game.Player().stagechapternum() < firstStageToReturnFrom) throw Refused("TEXT_REFUSED");
    Msg::StageReturnResponse reply;
    game.Give(reply.mutable_itemret(), ReturnAward(game));
    MoveTo(game, 0, 0);
    game.Did(Deed::stageReturn);
    return reply;
  });

  // A quick battle leads on by its wins, but never past the map's best, and puts their loot into the box.
  rules.On<Msg::QuickBattle>([](Game& game, const Msg::QuickBattle&) {
    auto& player = game.Player();
    if (player.quickbattlecount() < 1) throw Refused("TEXT_QUICKBATTLE_COUNT_ERR");
    player.set_quickbattlecount(player.quickbattlecount() - 1);
    Msg::QuickBattleResponse reply;
    auto& jump = *reply.mutable_offlinereward();
    const int map = std::max(1, player.stagechapterid() / 1000);
    const int best = map <= player.mapmaxstagenum_size() ? player.mapmaxstagenum(map - 1) : 0;
    const int stage = player.stagechapternum();
    const int wins = int(LessonValue(game, quickBattleLesson)) / minutesOfAQuickWin;
    const int later = std::max(stage, std::min(stage + wins, best));
    jump.set_offstageid(player.stagechapterid());
    jump.set_offstagenum(stage);
    jump.set_nowstageid(map * 1000 + later % stagesPerStep);
    jump.set_nowstagenum(later);
    MoveTo(game, jump.nowstageid(), later);

    Put(FillBox(game), game.IdleLoot(map, later), wins);
    *reply.mutable_srbox() = game.Extra().srbox();
    return reply;
  });

  rules.On<Msg::SRBoxInfo>([](Game& game, const Msg::SRBoxInfo&) {
    Msg::SRBoxInfoResponse reply;
    *reply.mutable_srbox() = FillBox(game);
    return reply;
  });
  rules.On<Msg::ReceiveSRBox>([](Game& game, const Msg::ReceiveSRBox&) {
    Msg::ReceiveSRBoxResponse reply;
    for (const auto& item : FillBox(game).items()) *reply.add_itemret() = game.Give(item.id(), item.num());
    game.Extra().clear_srbox();
    *reply.mutable_srbox() = FillBox(game);
    return reply;
  });
}

}  // namespace server
