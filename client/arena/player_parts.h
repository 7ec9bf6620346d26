// How the screens of the arena and the ranking show a player: name, place and dragons.
#pragma once
#include "client/team/dragon_card_small.h"

namespace VelGame {

class UITextCDTimeController;

namespace PlayerParts {

void ShowName(engine::Ref<engine::Image> flag, engine::Ref<engine::Text> label, const std::string& region,
              const std::string& name);
void ShowOwnName(engine::Ref<engine::Image> flag, engine::Ref<engine::Text> label);
std::string PlaceText(int32_t rank);                       // "999+" from 1000 on
std::string ArenaPlaceText(int32_t rank, int32_t points);  // empty without a place or without points
void CountToSeasonEnd(UITextCDTimeController& clock, int64_t seconds);

// An unknown dragon leaves the card and its label empty. A star of -1: the local player's best.
void ShowDragon(UIDragonCardSmall& card, engine::Text& label, int64_t id, int32_t level, int32_t star = -1);

}  // namespace PlayerParts

// What a row of any ranking has. Rows are used again, so each drawing sets every part.
class RankRow : public engine::Component {
  COMPONENT(RankRow)
 public:
  engine::Ref<engine::Image> backgroundImg, rankLevelIcoImg, rankChangeIco, countryImg;
  engine::Ref<engine::Text> rankText, rankChangeText, userName, rankLevelText;
  engine::Ref<engine::Object> rankChange1, rankChange2;  // it has moved; it has stayed
  std::vector<engine::PictureName> bgList;               // ranks 1, 2, 3, and all others
  std::vector<engine::PictureName> rankIco;              // ranks 1, 2, 3
  std::vector<engine::PictureName> rankChangeIcoList;    // up, down

  void setRankIco(int32_t rank);
  void SetItemBg(int32_t rank);
  void SetRankChangeView(int32_t rankChange);
  void setCountryFlag(const std::string& location);

 protected:
  void ShowRank(int32_t rank, int32_t rankChange, const std::string& country, const std::string& name,
                int64_t score);
};

// The tab of one group of a formation.
class ArenaFormationTabBtn : public engine::Component {
  COMPONENT(ArenaFormationTabBtn)
 public:
  engine::Ref<engine::Image> btnBg;
  engine::Ref<TouchController> touchController;

  void SetSelectState(bool b) { btnBg->object().SetActive(b); }
};

// The three tabs and two arrows that choose a formation's group, from 1. It only names its dialog's parts.
struct GroupTabs {
  const std::vector<engine::Ref<ArenaFormationTabBtn>>& tabs;
  engine::Ref<engine::Object> left, right;

  void Bind(engine::Ref<engine::Entity> owner, std::function<void(bool isLeft)> step,
            std::function<void(int32_t group)> jump) const;
  void Show(bool on) const;
  void Select(int32_t group) const;
  static int32_t Beside(int32_t group, bool isLeft);  // the same one at either end
};

}  // namespace VelGame
