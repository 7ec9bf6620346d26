#include "client/core/mem_table.h"

#include <gtest/gtest.h>

#include "client/core/game_cfg.h"
#include "client/core/singleton.h"

using namespace VelGame;

namespace {
class Screen : public engine::Component {
  COMPONENT(Screen)
 public:
  engine::Ref<MemTableBase> table;
  int heard = 0;
  bool fails = false;
  void OnEvent(EEventType type, const GEventArg& arg) {
    heard += type == EEventType::ItemAdd && arg.Get<int32_t>(0) ? *arg.Get<int32_t>(0) : 1;
    if (fails) throw std::runtime_error("bad screen");
    if (table) table->Delete();
  }
};
FIELDS(Screen)

struct TestSystem : Singleton<TestSystem> {
  int inits = 0;
  void Init() override {
    ++inits;
    EXPECT_EQ(&Instance(), this) << "in place before Init runs";
  }
};
}  // namespace

TEST(MemTable, TellsItsListenersEvenWhenOneDeletesIt) {
  engine::World world;
  auto table = MemTableBase::CreateTable<MemTableBase>("Test");
  EXPECT_NE(table, MemTableBase::CreateTable<MemTableBase>("Test"));
  auto& first = world.Root().AddChild("a").Add<Screen>();
  auto& second = world.Root().AddChild("b").Add<Screen>();
  first.table = table;
  table->AddListener(&first, &Screen::OnEvent);
  table->AddListener(&second, &Screen::OnEvent);
  table->SendEvent(EEventType::ItemAdd, int32_t(5));
  EXPECT_EQ(first.heard, 5);
  EXPECT_EQ(second.heard, 5) << "the raise runs to its end";
  table->SendEvent(EEventType::ItemAdd, int32_t(5));
  EXPECT_EQ(second.heard, 5);
  world.Tick();
  EXPECT_FALSE(table);
}

TEST(MemTable, PassesAListenersExceptionOn) {
  engine::World world;
  auto table = MemTableBase::CreateTable<MemTableBase>("Test");
  auto& screen = world.Root().AddChild("a").Add<Screen>();
  screen.fails = true;
  table->AddListener(&screen, &Screen::OnEvent);
  EXPECT_THROW(table->SendEvent(EEventType::ItemDelete), std::runtime_error);
  table->RmListener(&screen, &Screen::OnEvent);
  table->SendEvent(EEventType::ItemDelete);
}

TEST(Services, AreMadeOncePerWorld) {
  for (int i = 0; i < 2; ++i) {
    engine::World world;
    TestSystem::Instance();
    EXPECT_EQ(TestSystem::Instance().inits, 1);
  }
}
