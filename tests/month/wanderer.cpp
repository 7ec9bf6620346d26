/*
 * Plays the game blindly, one move at a time, by pressing and dragging what a finger can reach.
 * Each move looks around first, which notes the open dialogs and complains of raw placeholders on
 * the screen, and then acts. Controls to press or drag come from a weighted draw that leans
 * towards certain path endings and towards what was tried least, counted in tried_. Wander is the
 * free move, Work follows the lesson and HeadHome clears the way to the board; the latter two hand
 * a move to each other by the state of the board.
 */
#include "tests/month/wanderer.h"

#include "client/net/client_system.h"
#include "client/ui/dlg_prompt.h"

namespace VelGame {

// By the end of a control's path; all others count 1.
static const std::pair<std::string_view, float> likings[] = {{"Menu/Open/Button", 60},
                                                             {"/Team", 6},
                                                             {"/Tower", 4},
                                                             {"/Arena", 4},
                                                             {"/LevelUp", 30},
                                                             {"/Break", 30},
                                                             {"/Take", 10},
                                                             {"/TakeAll", 10},
                                                             {"/Splice", 10},
                                                             {"/Confirm", 10},
                                                             {"/Save", 6},
                                                             {"/Go", 10},
                                                             {"/Start", 10},
                                                             {"/Challenge", 6},
                                                             {"/Free", 3},
                                                             {"/Return", 6},
                                                             {"/Skip", 6},
                                                             {"/Close", 0.3f}};

static bool IsAskedToQuit() {
  const auto canvas = AllSceneCanvasController::Instance;
  return canvas && canvas->dlgColseGame->IsActive();
}

float Wanderer::Liking(engine::Object& control) const {
  const std::string path = control.Path();
  // mayQuit becomes a weight of 1 or 0, and Choose drops a weight of 0, so this Ok is never drawn
  // until mayQuit is set.
  if (control.FindAbove<DlgPrompt>() && path.ends_with("/Ok") &&
      (IsAskedToQuit() || path.find("/Restart/") != path.npos))
    return mayQuit;
  float liking = 1;
  for (auto& [end, weight] : likings)
    if (path.ends_with(end)) liking = weight;
  const auto tried = tried_.find(path);
  // The factor is 9 for an untried path, 5 after one try and 2 after seven. It nears 1 but never
  // 0, so nothing drops out for being well known. An untried "/Close" weighs 0.3 * 9 = 2.7.
  return liking * (1 + 8.f / float(1 + (tried == tried_.end() ? 0 : tried->second)));
}

// One of the objects with such a handler that a finger can reach; none when there is none.
template <class Handler>
engine::Ref<engine::Object> Wanderer::Choose() {
  // A lot is -log(u) / liking, which makes the chance of being smallest proportional to the
  // liking. With u = 0.5, a liking of 9 draws 0.077 and a liking of 1 draws 0.69. The lower bound
  // of u keeps the logarithm finite.
  std::vector<std::pair<float, engine::Ref<engine::Object>>>
      lots;  // the smallest wins, and each as often as it is liked
  for (auto& component : world->Root().FindAllBelow<engine::Component>())
    if (component->IsActiveAndEnabled() && dynamic_cast<Handler*>(component.Get()))
      if (const float liking = Liking(component->object()); liking > 0)
        lots.emplace_back(-std::log(dice.Float(1e-6f, 1)) / liking, component->object());
  std::ranges::sort(lots, {}, [](auto& lot) { return lot.first; });
  for (auto& [lot, object] : lots) {
    // The first hit must lead back to this very object, so a control covered by another is passed
    // over and the next lot has its turn.
    const auto hits = engine::Pointer::Hits(MiddleOf(*object));
    if (!hits.empty() && engine::Pointer::Nearest<Handler>(hits[0]) == object && CanTap(object))
      return object;
  }
  return nullptr;
}

void Wanderer::Poke() {
  const auto control = Choose<engine::PointerDownHandler>();
  if (!control) return;
  const std::string path = control->Path();
  // Taken once, so that repeated taps land on the same spot even if the first has changed the
  // screen.
  const Vec2 place = MiddleOf(*control);
  ++tried_[path];
  diary.Note("presses " + path);
  if (control->Find<engine::InputField>()) {
    static const char* const names[] = {"Ann",         "",         " ",
                                        "<b>Böse</b>", "龙的传人", "A name that is far too long"};
    TapAt(place);
    engine::Pointer::Get().Type(names[dice.Int(0, std::size(names))]);
    engine::Pointer::Get().PressKey(engine::Key::enter);
  } else if (Chance(path.ends_with("/LevelUp") ? 0.7f : 0.05f)) {
    PressAt(place);
    Run(dice.Float(0.3f, 3));
    Release();
  } else {
    do TapAt(place);
    while (Chance(0.15f));
  }
}

// A dragon to another place, a card into a team, a list along.
void Wanderer::Swipe() {
  const auto from = Choose<engine::DragHandler>();
  const auto to = Chance(0.6f) ? Choose<engine::DragHandler>() : nullptr;
  if (!from) return;
  diary.Note("drags " + from->Path() + (to ? " to " + to->Path() : ""));
  // Without a second object, or with the same one drawn twice, the drag ends at a random point.
  DragAt(MiddleOf(*from), to && to != from ? MiddleOf(*to) : Anywhere());
}

void Wanderer::LookAround() {
  ++moves;
  for (auto& name : OpenDialogs()) dialogsMet.insert(name);
  const auto read = [this](const std::string& text) {
    for (const char* raw : {"TEXT_", "{0}", "{1}"})
      if (text.find(raw) != text.npos) diary.Complain("The player reads " + text);
  };
  for (auto& text : world->Root().FindAllBelow<engine::Text>())
    if (text->IsEnabled()) read(*text->text);
  for (auto& alert : Alerts()) read(alert);
}

void Wanderer::Wander() {
  LookAround();
  if (GamePlayScene::Instance && Lesson() && Chance(0.7f)) return Work();
  if (const float lot = dice.Uniform(); lot < 0.8f) {
    Poke();
  } else if (lot < 0.93f) {
    Swipe();
  } else if (lot < 0.96f) {
    diary.Note("taps anywhere");
    TapAt(Anywhere());
  } else {
    diary.Note("presses the back key");
    Back();
  }
  Run(Chance(0.2f) ? 0.04f : dice.Float(0.3f, 0.7f));
}

void Wanderer::Work() {
  LookAround();
  if (!GamePlayScene::Instance || IsAskedToQuit()) return HeadHome();
  if (const auto lesson = Lesson()) diary.Note("follows " + lesson->object().Path());
  Act();
}

std::vector<std::string> Wanderer::DialogsInTheWay() const {
  auto open = OpenDialogs();
  for (const char* banner : {"DlgNewRecord", "DlgPassStage"}) std::erase(open, banner);
  // The quit prompt goes last, so it is the one that HeadHome names in the diary.
  if (IsAskedToQuit()) open.push_back("DlgCloseGame");
  return open;
}

void Wanderer::HeadHome() {
  LookAround();
  // This holds only where Work's test for turning back fails, so the two cannot call each other in
  // circles.
  if (GamePlayScene::Instance && Lesson() && !IsAskedToQuit()) return Work();
  const auto open = DialogsInTheWay();
  // With a dialog open this gives 75% back key, 22.5% press and 2.5% tap anywhere; with none, 90%
  // press and 10% tap.
  if (!open.empty() && Chance(0.75f)) {
    diary.Note("presses the back key in " + open.back());
    Back();
  } else if (Chance(0.9f)) {
    Poke();
  } else {
    TapAt(Anywhere());
  }
  Run(0.4f);
}

bool Wanderer::IsHome() const {
  const auto scene = GamePlayScene::Instance;
  return scene && ClientSystem::Instance().Connected() && DialogsInTheWay().empty() &&
         !scene->IsGuideActive() && TouchController::isCanTouch && DragController::isCanDrag &&
         CanTap(scene->btnEgg->imageTouch);
}

}  // namespace VelGame
