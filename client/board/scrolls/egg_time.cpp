#include "client/board/scrolls/egg_time.h"

#include "client/board/scrolls/hours_text.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/tutorial/guide_system.h"

namespace VelGame {

using Res = EPlayerResType;

static constexpr engine::Colour white{1, 1, 1, 1}, green{0.48f, 0.89f, 0.42f, 1}, red{1, 0.42f, 0.42f, 1};

static float SecondsOfAnEgg() { return float(Player().GetRes(Res::EggCD)) / 100; }
static int64_t MissingEggs() { return Player().GetRes(Res::MaxEgg) - Player().GetRes(Res::NowEgg); }

void PanelEggTime::OnStarted() {
  Player().AddListener(this, &PanelEggTime::OnGameEvent);
  InitEgg();
  leftTimeTouch->onPointerDown.Add(this, [this] {
    object().SetAsLastSibling();  // the bubble reaches over its neighbours
    leftTimeObject->Show();
  });
  leftTimeTouch->onPointerUp.Add(this, [this] { leftTimeObject->Hide(); });
}

void PanelEggTime::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (const auto* seconds = arg.Get<float>(0); seconds && type == EEventType::EggInCD) nowTime_ = *seconds;
  const auto* changed = arg.Get<Res>(0);
  if (type != EEventType::UpdatePlayerRes || !changed) return;
  if (*changed == Res::NowEgg || *changed == Res::MaxEgg) InitEggNum();
  const auto *now = arg.Get<int64_t>(1), *before = arg.Get<int64_t>(2);
  if (*changed == Res::NowEgg && now && before) ShowEggNumTween(*now - *before);
}

void PanelEggTime::InitEgg() {
  if (MissingEggs() > 0 && GuideSystem::Instance().IsCanShowEggTime()) nowTime_ = SecondsOfAnEgg();
  InitEggNum();
}
void PanelEggTime::InitEggNum() {
  const int64_t now = Player().GetRes(Res::NowEgg), max = Player().GetRes(Res::MaxEgg);
  textNowNum->text = engine::Format("{0:N0}", now);
  textMaxNum->text = engine::Format("/{0:N0}", max);
  textNowNum->colour = now < max ? white : green;
  barEggTween_.Kill();
  barEggTween_ = FillTo(barEggTime->bar, now < max && max > 0 ? float(now) / float(max) : 1, 1.5f)
                     .With(engine::Ease::outElastic);
}

void PanelEggTime::ShowEggNumTween(int64_t change) {
  if (change == 0) return;
  const auto number = engine::Clone(textChangeNum, object());
  number->object().Show();
  number->text = engine::Format(change > 0 ? "+{0:N0}" : "{0:N0}", change);
  number->colour = change > 0 ? green : red;
  engine::MoveBy(number->object(), {0, -20, 0}, 1);
  engine::Fade(engine::Ref<engine::Graphic>(number), 0, 1);
  engine::Destroy(number->object(), 1);
}

void PanelEggTime::OnFrame() {
  UpdateTimeText();
  UpateLeftTimeText();
}
void PanelEggTime::UpdateTimeText() {
  if (nowTime_ <= 0 && !isUpdateTimeText_) return;
  isUpdateTimeText_ = nowTime_ > 0;
  textTimeCloseTween_.Kill();
  textTime->SetAlpha(1);
  if (isUpdateTimeText_) {
    nowTime_ = std::max(nowTime_ - engine::Now().delta, 0.f);
    textTime->text = engine::NumberText(nowTime_, "0.0");
  } else {
    textTimeCloseTween_ = engine::Fade(engine::Ref<engine::Graphic>(textTime), 0, 1);
  }
}
void PanelEggTime::UpateLeftTimeText() {
  if (!leftTimeObject->IsActive()) return;
  const double seconds = MissingEggs() > 0 ? SecondsOfAnEgg() * double(MissingEggs() - 1) + nowTime_ : 0;
  textLeftTime->text = TableText("TEXT_LEFT_TIME") + HoursText(int64_t(seconds));
}

// --- the tip ---

void DlgTipsEggEmpty::OnEnabled() {
  textHatchEggTime->text = engine::Format("{0:0.0}s", SecondsOfAnEgg());
  Start(IE_TimeUpClose());
}
engine::Routine DlgTipsEggEmpty::IE_TimeUpClose() {
  co_await CountDown(textTime, timeup, [](int64_t left) { return engine::Format("{0}s", left); });
  Close();
}

FIELDS(PanelEggTime, barEggTime, textNowNum, textMaxNum, textChangeNum, textTime, textLeftTime, leftTimeTouch,
       leftTimeObject)
FIELDS(DlgTipsEggEmpty, touchClose, textTime, textHatchEggTime, timeup)

}  // namespace VelGame
