// Achievements, daily tasks, mail, and what the player says of themselves.
#include "server/services.h"

#include <algorithm>

#include "server/rules.h"

namespace server {

enum Status { statusRunning = 0, statusWaiting = 1, statusTaken = 2 };
static constexpr int renamePrice = 200;

static Msg::PlayerAchievementResponse Achievements(Game& game) {
  Msg::PlayerAchievementResponse list;
  for (const auto& goal : game.tables.All<Config::achievement_rewards>().records()) {
    const auto reward = Numbers(goal.rewards());
    if (reward.size() < 2) continue;
    auto& record = *list.add_records();
    record.set_id(goal.id());
    record.set_stage((*game.account.mutable_achievementstaken())[goal.id()] + 1);
    record.set_neednum(std::max(1, goal.count() * record.stage()));
    record.set_num(std::min((*game.account.mutable_deeds())[goal.id()], record.neednum()));
    record.set_status(record.num() >= record.neednum() ? statusWaiting : statusRunning);
    record.mutable_items()->set_id(reward[0]);
    record.mutable_items()->set_num(reward[1]);
  }
  return list;
}

// The "Go" of such a task would lead nowhere.
static bool IsStillLocked(Game& game, Deed deed) {
  static constexpr std::pair<Deed, Msg::EUnlockFuncType> needs[] = {{Deed::levelUp, Msg::EUFDragon},
                                                                    {Deed::stageReturn, Msg::EUFRetrun},
                                                                    {Deed::towerFight, Msg::EUFTower},
                                                                    {Deed::arenaFight, Msg::EUFArena}};
  return std::ranges::any_of(needs, [&](const auto& need) {
    return need.first == deed && !std::ranges::count(game.Player().unlockfunctypes(), need.second);
  });
}

static Msg::PlayerDailyTaskResponse Tasks(Game& game) {
  auto& today = *game.account.mutable_today();
  Msg::PlayerDailyTaskResponse list;
  list.set_pt(today.points());
  for (const auto& task : game.tables.All<Config::daily_task_rewards>().records()) {
    const int done = (*today.mutable_deeds())[task.id()];
    if (done < task.count() && IsStillLocked(game, Deed(task.id()))) continue;
    auto& record = *list.add_records();
    record.set_id(task.id());
    record.set_neednum(std::max(1, task.count()));
    record.set_num(std::min(done, record.neednum()));
    record.set_pt(task.pt());
    const auto& taken = today.taskstaken();
    record.set_status(std::count(taken.begin(), taken.end(), task.id()) ? statusTaken
                      : record.num() >= record.neednum()                ? statusWaiting
                                                                        : statusRunning);
  }
  const auto opened = [&](int box) {
    return int32_t(std::count(today.boxestaken().begin(), today.boxestaken().end(), box));
  };
  list.set_box1(opened(1));
  list.set_box2(opened(2));
  list.set_box3(opened(3));
  list.set_box4(opened(4));
  return list;
}

template <class List>
static int Waiting(const List& records) {
  return int(std::count_if(records.begin(), records.end(),
                           [](const auto& record) { return record.status() == statusWaiting; }));
}

static int WaitingBoxes(Game& game) {
  const auto& today = game.account.today();
  return int(std::ranges::count_if(game.tables.All<Config::daily_task_box>().records(), [&](const auto& box) {
    return today.points() >= box.need_pt() && !std::ranges::count(today.boxestaken(), box.id());
  }));
}

static void AddGoalRules(Rules& rules) {
  rules.OnLogin([](Game& game) {
    game.Player().set_hasachievement(Waiting(Achievements(game).records()));
    game.Player().set_hasdailyquest(Waiting(Tasks(game).records()) + WaitingBoxes(game));
  });

  rules.On<Msg::PlayerAchievement>(
      [](Game& game, const Msg::PlayerAchievement&) { return Achievements(game); });
  rules.On<Msg::GetAchievementRewards>([](Game& game, const Msg::GetAchievementRewards& request) {
    Msg::GetAchievementRewardsResponse reply;
    const auto goals = Achievements(game);
    for (const auto& goal : goals.records())
      if (goal.id() == request.id() && goal.status() == statusWaiting) {
        ++(*game.account.mutable_achievementstaken())[goal.id()];
        *reply.add_itemexecret() = game.Give(goal.items().id(), goal.items().num());
        return reply;
      }
    throw Refused("TEXT_GOAL_NOT_REACHED");
  });

  rules.On<Msg::PlayerDailyTask>([](Game& game, const Msg::PlayerDailyTask&) { return Tasks(game); });
  rules.On<Msg::GetDailyTaskRewards>([](Game& game, const Msg::GetDailyTaskRewards& request) {
    auto& today = *game.account.mutable_today();
    const auto tasks = Tasks(game);
    for (const auto& task : tasks.records())
      if (task.id() == request.id() && task.status() == statusWaiting) {
        today.add_taskstaken(task.id());
        today.set_points(today.points() + task.pt());
        return Msg::GetDailyTaskRewardsResponse();
      }
    throw Refused("TEXT_GOAL_NOT_REACHED");
  });
  rules.On<Msg::GetDailyTaskBoxRewards>([](Game& game, const Msg::GetDailyTaskBoxRewards& request) {
    auto& today = *game.account.mutable_today();
    const auto* box = game.tables.Find<Config::daily_task_box>(request.id());
    const auto& taken = today.boxestaken();
    if (std::count(taken.begin(), taken.end(), request.id())) throw Refused("TEXT_DAILYTASK_HAS_GET");
    if (!box || today.points() < box->need_pt()) throw Refused("TEXT_DAILYTASK_NOT_FINISH_ERR");
    today.add_boxestaken(request.id());
    Msg::GetDailyTaskBoxRewardsResponse reply;
    game.Give(reply.mutable_itemexecret(), Numbers(box->items()));
    return reply;
  });
}

static int32_t UnreadMails(const Game& game) {
  return int32_t(std::ranges::count(game.account.mails(), 0, &Msg::PlayerMailEntity::readstate));
}

static void WriteMail(Game& game, const std::string& title, const std::string& text,
                      const std::vector<int>& items) {
  int64_t last = game.account.lastmailid();
  for (const auto& mail : game.account.mails()) last = std::max(last, mail.mailid());
  game.account.set_lastmailid(last + 1);
  auto& mail = *game.account.add_mails();
  mail.set_mailid(last + 1);
  mail.set_mailtitle(title);
  mail.set_mailtext(text);
  mail.set_createtime(int32_t(game.Now()));
  for (size_t i = 0; i + 1 < items.size(); i += 2) {
    auto& gift = *mail.add_items();
    gift.set_id(items[i]);
    gift.set_num(items[i + 1]);
  }
}

void SendMail(Game& game, const std::string& title, const std::string& text, const std::vector<int>& items) {
  WriteMail(game, title, text, items);
  Msg::NotifyNewMail push;
  push.set_mailnum(UnreadMails(game));
  game.Push(push);
}

static void AddMailRules(Rules& rules) {
  rules.OnNewPlayer([](Game& game) {
    WriteMail(game, "Welcome",
              "The dragons have been waiting for you.\nHere is a little something for the start.",
              {gemItem, 100, drawScrollItem, 3});
  });
  rules.OnLogin([](Game& game) { game.Player().set_newmailnum(UnreadMails(game)); });

  rules.On<Msg::MailList>([](Game& game, const Msg::MailList&) {
    Msg::MailListResponse reply;
    *reply.mutable_mails() = game.account.mails();
    for (auto& mail : *reply.mutable_mails()) mail.set_createtime(int32_t(game.Now() - mail.createtime()));
    return reply;
  });
  rules.On<Msg::GetMailAttach>([](Game& game, const Msg::GetMailAttach& request) {
    Msg::GetMailAttachResponse reply;
    for (auto& mail : *game.account.mutable_mails()) {
      const auto& asked = request.mailid();
      if (mail.readstate() != 0 || !std::count(asked.begin(), asked.end(), mail.mailid())) continue;
      mail.set_readstate(1);
      for (const auto& item : mail.items())
        *reply.add_itemexecret() =
            game.Give(item.id(), item.num(), item.paramint().empty() ? 0 : item.paramint(0));
    }
    return reply;
  });
  rules.On<Msg::NotifyReadMail>([](Game& game, const Msg::NotifyReadMail& read) {
    for (auto& mail : *game.account.mutable_mails())
      if (mail.mailid() == read.mailid()) mail.set_readstate(1);
  });
  rules.On<Msg::DelMail>([](Game& game, const Msg::DelMail& request) {
    Msg::DelMailResponse reply;
    auto& mails = *game.account.mutable_mails();
    for (const int64_t id : request.mailid())
      for (auto mail = mails.begin(); mail != mails.end(); ++mail)
        if (mail->mailid() == id && mail->readstate() != 0) {
          reply.add_mailid(id);
          mails.erase(mail);
          break;
        }
    return reply;
  });
}

// Up to 16 letters of any script, with no blank at either end and nothing that can't be shown.
static bool IsName(const std::string& name) {
  const auto letters = std::ranges::count_if(name, [](unsigned char byte) { return (byte & 0xC0) != 0x80; });
  return letters <= 16 && !name.starts_with(' ') && !name.ends_with(' ') &&
         std::ranges::none_of(name, [](unsigned char byte) { return byte < ' '; });
}

static void AddProfileRules(Rules& rules) {
  rules.On<Msg::NewPlayerName>([](Game& game, const Msg::NewPlayerName& request) {
    auto& player = game.Player();
    if (!IsName(request.newplayername())) throw Refused("TEXT_PROFILE_BAD_NAME");
    if (std::ranges::count(player.unlockfunctypes(), Msg::EUFChangePlayerName))
      game.Charge(gemItem, renamePrice);
    else
      player.add_unlockfunctypes(Msg::EUFChangePlayerName);
    if (!request.newplayername().empty()) player.set_name(request.newplayername());
    if (!request.newcountry().empty()) player.set_region(request.newcountry());
    Msg::NewPlayerNameResponse reply;
    reply.set_newplayername(player.name());
    reply.set_newcountry(player.region());
    return reply;
  });
  rules.On<Msg::NotifyHeadIcon>([](Game& game, const Msg::NotifyHeadIcon& icon) {
    game.Extra().set_headiconid(icon.dragonid());
    game.Extra().set_headiconstar(icon.dragonstar());
  });
  rules.On<Msg::Siginfb>([](Game& game, const Msg::Siginfb& request) {
    auto& player = game.Player();
    Msg::SiginfbResponse reply;
    if (player.fbcount() == 0) *reply.add_itemexecret() = game.Give(gemItem, 100);
    player.set_fbaccountname(request.fbaccountname());
    player.set_fbcount(player.fbcount() + 1);
    reply.set_fbaccountname(player.fbaccountname());
    reply.set_fbcount(player.fbcount());
    return reply;
  });
  rules.On<Msg::Sigoutfb>([](Game& game, const Msg::Sigoutfb&) {
    game.Player().clear_fbaccountname();
    return Msg::SigoutfbResponse();
  });
}

void AddServiceRules(Rules& rules) {
  AddGoalRules(rules);
  AddMailRules(rules);
  AddProfileRules(rules);
}

}  // namespace server
