// Every message, filled with the numbers at which sums overflow and lists end. The sanitizers do most of the
// judging. SEED=7 sends others.
#include "server/rules.h"
#include "tests/support/accounts.h"
#include "tests/support/settings.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// Half the draws are edges, a quarter lie in 0 to 3 and a quarter in 0 to 59. Twice 1 << 30 is
// already one more than INT32_MAX, and 5'000'000'001 doesn't fit 32 bits at all.
static int64_t Extreme(std::mt19937& random) {
  constexpr int64_t edges[] = {INT64_MIN, INT32_MIN, -1,        800,       1000,          5009,
                               9999,      1 << 30,   INT32_MAX, INT64_MAX, 5'000'000'001, INT32_MAX - 1};
  // Small ones name things that exist, and so lead past a rule's first checks.
  return random() % 2 ? edges[random() % std::size(edges)] : int64_t(random() % (random() % 2 ? 4 : 60));
}

// Sets each single field and gives each list none, one or two elements, going down into nested
// messages. A type that held itself in a single field would never come to an end here.
static void Fill(Message& message, std::mt19937& random) {
  const auto& access = *message.GetReflection();
  for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
    const FieldDescriptor* field = message.GetDescriptor()->field(i);
    const bool isList = field->is_repeated();
    for (auto count = isList ? random() % 3 : 1; count > 0; --count) {
      const int64_t number = Extreme(random);
      using Access = google::protobuf::Reflection;
      // Reflection aborts when a Set is used on a list or an Add on a single field, so the choice
      // must follow isList.
      const auto put = [&](auto add, auto set, auto value) {
        (access.*(isList ? add : set))(&message, field, value);
      };
      switch (field->cpp_type()) {
        case FieldDescriptor::CPPTYPE_MESSAGE:
          Fill(isList ? *access.AddMessage(&message, field) : *access.MutableMessage(&message, field),
               random);
          break;
        case FieldDescriptor::CPPTYPE_INT32:
          // Only the low 32 bits stay: INT64_MAX becomes -1, INT64_MIN 0 and 5'000'000'001 becomes
          // 705032705.
          put(&Access::AddInt32, &Access::SetInt32, int32_t(number));
          break;
        case FieldDescriptor::CPPTYPE_INT64:
          put(&Access::AddInt64, &Access::SetInt64, number);
          break;
        case FieldDescriptor::CPPTYPE_ENUM:
          // Takes a bare number, so values that the enum doesn't name are sent as well.
          put(&Access::AddEnumValue, &Access::SetEnumValue, int(number));
          break;
        case FieldDescriptor::CPPTYPE_FLOAT:
          // INT32_MAX rounds up to 2147483648 here, which no longer fits an int32 if a rule
          // converts it back.
          put(&Access::AddFloat, &Access::SetFloat, float(number));
          break;
        case FieldDescriptor::CPPTYPE_BOOL:
          put(&Access::AddBool, &Access::SetBool, number % 2 != 0);
          break;
        default:
          break;
      }
    }
  }
}

TEST(Rules, OverflowOnNoNumber) {
  double now = 1.8e9;
  server::Game game(BAKED_FOLDER "/Config", [&] { return now; });
  // The same generator fills the messages and serves the game, so one seed settles both. It is set
  // before BeginAnew so that nothing is drawn ahead of it.
  game.random.seed(VelGame::TestSeed());
  const server::Rules rules;
  rules.BeginAnew(game);
  VelGame::MakeRich(game);
  const auto& schema = *Msg::Ping::descriptor()->file();
  for (int round = 0; round < 40; ++round) {
    if (round == 20) {  // where the loot is greatest
      game.Player().set_stagechapterid(5009);
      game.Player().set_stagechapternum(9999);
    }
    for (int id = 0; id < schema.message_type_count(); ++id) {
      const std::unique_ptr<Message> message(google::protobuf::MessageFactory::generated_factory()
                                                 ->GetPrototype(schema.message_type(id))
                                                 ->New());
      Fill(*message, game.random);
      rules.Answer(game, id, message->SerializeAsString());
      const auto& player = game.Player();
      // The least of the seven balances is checked after each message, while the message that
      // spoiled it can still be printed.
      ASSERT_GE(std::min<int64_t>({player.gold(), player.gem(), player.nowegg(), player.graduatecoin(),
                                   player.dragonlvexp(), player.dragonbreakstone(), player.acscrollnum()}),
                0)
          << message->GetTypeName() << " " << message->ShortDebugString();
      now += game.Random(600);
    }
  }
}
