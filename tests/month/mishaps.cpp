#include "tests/month/mishaps.h"

#include "client/core/lang_system.h"
#include "client/proto/packer.h"
#include "server/purchases.h"
#include "tests/support/log_watch.h"

namespace VelGame {

using server::Fault;

static const char* const faultNames[] = {"refused", "stalled", "cut", "cut within its reply",
                                         "damaged", "too long"};

// Whoever has missed the reply to one of these may ask again.
static constexpr Msg::MsgType claims[] = {
    Msg::TheGetGuideReward,      Msg::TheGetDailyTaskRewards, Msg::TheGetDailyTaskBoxRewards,
    Msg::TheGetMailAttach,       Msg::TheGetFirstSevenReward, Msg::TheGetMonthlyAward,
    Msg::TheGetIAPSevenDayAward, Msg::TheReceiveSRBox,        Msg::TheChallengeTowerPassLevel,
    Msg::TheStageReturn,         Msg::TheMsgShopBuy};

Mishaps::Mishaps(server::GameServer& server, Diary& diary, uint32_t seed)
    : server_(server),
      diary_(diary),
      dice_(~seed),
      receiver_(engine::Log::AddReceiver([this](engine::LogKind kind, const std::string& line) {
        if (kind == engine::LogKind::error) Hear(line);
      })) {
  AllowError("");  // Hear is the judge
  server.Oversee(std::bind_front(&Mishaps::See, this));
}

Mishaps::~Mishaps() {
  server_.Oversee(nullptr);
  engine::Log::RemoveReceiver(receiver_);
}

std::optional<Fault> Mishaps::See(server::Game& game, Msg::MsgType type, const std::string& content) {
  ++met[type];
  if (type == Msg::ThePlayerLogin1) {
    atLogin = Holdings::ValuablesOf(game.account);
    dayOfLogin = int(game.Now() / server::secondsOfDay);
    isClientBehind = false;
  }
  if (std::ranges::count(claims, type)) ExpectPaidOnce(game, type, content);

  const std::string name = Msg::MsgType_Name(type).substr(3);
  Msg::MsgType reply;
  const bool isRequest = Packer::Req2ResMsgType(type, reply);
  if (type != Msg::ThePing) diary_.Note("  sends " + name);
  if (std::exchange(week_, diary_.day / 7) != diary_.day / 7) dullness_.clear();
  if (possible.empty() || dice_.Int(0, 4 + ++dullness_[type]) > 0) return {};
  const Fault fault = possible[size_t(dice_.Int(0, int(possible.size())))];
  if (!isRequest && fault != Fault::cut && fault != Fault::cutInFrame) return {};

  diary_.Note("FAULT: " + name + " is " + faultNames[int(fault)]);
  dullness_[type] += 5;
  ++planted[fault];
  constexpr int second = engine::World::frameRate;
  // One in ten lasts longer than the client waits, but only on a day when the connection may be lost.
  const bool mayLose = std::ranges::count(possible, Fault::cut);
  if (fault == Fault::stall)
    framesOfStall_ = mayLose && dice_.Int(0, 10) == 0 ? 40 * second : dice_.Int(2, 6 * second);
  if (fault == Fault::refuse) excused_ = "OprateFailed:";
  if (fault == Fault::brokenBody) excused_ = " is damaged";
  if (fault == Fault::brokenLength) excused_ = "the server announced a message of";
  isClientBehind |= fault == Fault::brokenBody;
  return fault;
}

// Tries it twice, and puts all back.
void Mishaps::ExpectPaidOnce(server::Game& game, Msg::MsgType type, const std::string& content) {
  const auto before = std::tuple(game.account, game.random, game.pushes);
  rules_.Answer(game, type, content);
  const Holdings once = Holdings::ValuablesOf(game.account);
  rules_.Answer(game, type, content);
  if (const std::string more = once.ChangesTo(Holdings::ValuablesOf(game.account)); !more.empty())
    diary_.Complain("Asked again, " + Msg::MsgType_Name(type) + " pays again:\n" + more);
  std::tie(game.account, game.random, game.pushes) = before;
}

void Mishaps::Hear(const std::string& error) {
  if (!excused_.empty() && error.find(excused_) != error.npos) return excused_.clear();
  if (error == "OprateFailed:" + TableText("TEXT_PROFILE_BAD_NAME")) return;  // he types such names
  // It asks for what it has got already, uses what it doesn't know of, and notices that its totals are not
  // the server's.
  if (isClientBehind && (error.starts_with("OprateFailed:") || error.starts_with("Cost Item Error") ||
                         error.find(" != Server ") != error.npos))
    return;
  diary_.Complain("An error in the log: " + error);
}

void Mishaps::BetweenFrames() {
  if (framesOfStall_ > 0 && --framesOfStall_ == 0) server_.Release();
  BookClaims();
}
void Mishaps::BookClaims() {
  for (auto& claim : std::exchange(claims_, {}))
    server_.WithGame([&](server::Game& game) { Book(game, claim); });
}

// --- purchases ---

std::unique_ptr<PurchaseGrant> Mishaps::Till() {
  struct Queue : PurchaseGrant {
    std::vector<Claim>& claims;
    explicit Queue(std::vector<Claim>& into) : claims(into) {}
    engine::Answer<IAPGrantResult> Ask(const std::string& product, const std::string& receipt) override {
      return claims.emplace_back(product, receipt).answer;
    }
  };
  return std::make_unique<Queue>(claims_);
}

void Mishaps::Book(server::Game& game, const Claim& claim) {
  Grant::Claim asked;
  asked.set_productid(claim.product);
  asked.set_receipt(claim.receipt);
  const Grant::Verdict verdict = server::GrantPurchase(game, asked);
  diary_.Note("  buys " + claim.product);
  if (!claim.receipt.empty() && !verdict.itemret().empty() && !receiptsPaid_.insert(claim.receipt).second)
    diary_.Complain("One receipt has paid twice for " + claim.product);
  if (!claim.receipt.empty() && verdict.reterr() != 0 && !isClientBehind)
    diary_.Complain("The shop has taken money for " + claim.product + ", which the server refuses.");
  if (std::ranges::count(possible, Fault::cutInFrame) && dice_.Int(0, 4) == 0) {
    diary_.Note("FAULT: its answer is lost");
    isClientBehind = true;
    return claim.answer.Lose();
  }
  claim.answer.Arrive(
      std::make_shared<IAPGrantResult>(IAPGrantResult{verdict.reterr(),
                                                      {verdict.order().begin(), verdict.order().end()},
                                                      {verdict.itemret().begin(), verdict.itemret().end()}}));
}

}  // namespace VelGame
