// Small scripts that each try one thing of the game. Only their scenes know them.
#include "client/battle/weapons/bullet_system.h"
#include "client/battle/weapons/fire_point_controller.h"
#include "client/shop/iap_system.h"
#include "client/team/dragon_card_big.h"
#include "client/team/dragon_card_small.h"
#include "client/ui/ui_system.h"
#include "client/ui/widgets.h"
#include "engine/objects/scene.h"
#include "engine/ui/controls.h"

namespace VelGame {

using engine::Log, engine::Object, engine::Ref;

// Both cards of every super dragon.
class TestCardList : public engine::Component {
  COMPONENT(TestCardList)
 public:
  Ref<UIDragonCardBig> item1;
  Ref<UIDragonCardSmall> item2;

 protected:
  void OnStarted() override {
    item1->object().Hide();
    item2->object().Hide();
    for (int32_t id = 21; id <= 50; ++id) {
      AddRow(item1->object().Parent(), item1).Find<UIDragonCardBig>()->InitData(id);
      const auto small = AddRow(item2->object().Parent(), item2).Find<UIDragonCardSmall>();
      small->InitData(id, -1);
      small->ShowDragon();
    }
  }
};
FIELDS(TestCardList, item1, item2)

// Offers those of its products that the store knows, once that has had time to start.
class TestIAP : public engine::Component {
  COMPONENT(TestIAP)
 public:
  Ref<Object> buyItem, context;
  Ref<engine::Text> itemName, itemID, itemPrice;  // of buyItem
  std::vector<std::string> productIDs{"test001", "test002"};

 protected:
  void OnStarted() override { Start(IE_Offer()); }

 private:
  engine::Routine IE_Offer() {
    const auto& purchases = IAPSystem::Instance();
    co_await engine::Seconds(5);
    for (const std::string& id : productIDs) {
      const auto product = purchases.GetProductData(id);
      if (!product) continue;
      itemName->text = product->title;
      itemID->text = id;
      itemPrice->text = product->priceText;
      OnTap(AddRow(context, buyItem).FindBelow<engine::Button>(), this,
            [id] { IAPSystem::Instance().BuyProductID(id); });
    }
  }
};
FIELDS(TestIAP, buyItem, context, itemName, itemID, itemPrice, productIDs)

// From the world to the interface, once; and back in every frame.
class TestPoint : public engine::Component {
  COMPONENT(TestPoint)
 public:
  Ref<Object> obj3D, objUI;

 protected:
  void OnStarted() override {
    objUI->rect()->SetAnchored(UISystem::Instance().Scene2UIAnchoredPos(obj3D, object()));
  }
  void OnFrame() override { obj3D->SetWorldPosition(UISystem::Instance().UIAnchoredPos2Scene(objUI, 10)); }
};
FIELDS(TestPoint, obj3D, objUI)

// A blank to begin a trial with.
class TestTableScene : public engine::Component {
  COMPONENT(TestTableScene)
};
FIELDS(TestTableScene)

// A table's event with one listener that was added six times, and copies that listen once.
class TestGameEvent : public engine::Component {
  COMPONENT(TestGameEvent)
 public:
  static inline int32_t addNum = 0;
  Ref<engine::Button> btnCreate, btnSend, btnDel;  // a copy has no btnCreate
  int32_t num = 0;

  void OnGameEvent(EEventType, const GEventArg&) { Log::Info("GameEvent:" + std::to_string(num)); }

 protected:
  void OnStarted() override {
    if (!btnCreate) return;
    num = 1;
    addNum = 2;
    table_ = MemTableBase::CreateTable<MemTableBase>("MemTest");
    for (int i = 0; i < 6; ++i) table_->AddListener(this, &TestGameEvent::OnGameEvent);
    OnTap(btnCreate, this, &TestGameEvent::AddCopy);
    OnTap(btnSend, this, [this] { table_->SendEvent(EEventType::CreateNewNPCDragon, ""); });
    OnTap(btnDel, this, [this] { engine::Destroy(object()); });
  }
  void OnDestroyed() override {
    if (table_) table_->Delete();
  }

 private:
  void AddCopy() {
    const auto copy = engine::Clone(Ref(this), *object().Parent());
    copy->btnCreate = nullptr;
    copy->num = addNum++;
    table_->AddListener(copy.Get(), &TestGameEvent::OnGameEvent);
    Log::Info("Lister Num:0");  // of those that a scene's file binds, and it can bind none to a table
  }

  Ref<MemTableBase> table_;
};
FIELDS(TestGameEvent, btnCreate, btnSend, btnDel)

// Fire points without a fight.
class TestBullet : public engine::Component {
  COMPONENT(TestBullet)
 public:
  std::vector<Ref<FirePointController>> fires;

  void Fire() {
    for (const auto& point : fires)
      if (!point->IsFire()) point->SetFireState(true, false);
  }

 protected:
  void OnCreated() override { BulletSystem::Instance().bullet = object().Find<BulletController>(); }
  void OnStarted() override { engine::Scenes::Get().LoadAdditive("GreenScene"); }
};
FIELDS(TestBullet, fires, Fire)

// Lends an unseen dragon to the fire points below it: without one they don't shoot.
class UnseenShooter : public engine::Component {
  COMPONENT(UnseenShooter)
 public:
  int32_t dragonID = 21;

 protected:
  void OnStarted() override {
    dragon_ = MemDragonMap::Create(dragonID);
    for (const auto& point : object().FindAllBelow<FirePointController>()) point->Init(dragon_, nullptr);
  }
  void OnDestroyed() override {
    if (dragon_) dragon_->Delete();
  }

 private:
  Ref<MemDragonMap> dragon_;
};
FIELDS(UnseenShooter, dragonID)

}  // namespace VelGame
