// Another player's dragons, only to look at.
#pragma once
#include "client/arena/player_parts.h"
#include "client/ui/dialog.h"

namespace VelGame {

// A player's defence in the normal arena, whichever list it was opened from. It asks at each opening.
class DlgArenaTeamPreview : public Dialog {
  COMPONENT(DlgArenaTeamPreview)
 public:
  static constexpr std::string_view DlgName = "DlgArenaTeamPreview";

  engine::Ref<engine::Image> countryImg;
  engine::Ref<engine::Text> userNameTxt, powerTxt;
  std::vector<engine::Ref<UIDragonCardSmall>> dragonCardList;
  std::vector<engine::Ref<engine::Text>> dragonLvTxtList;
  int64_t userID = 0;

  void SetInfo(const std::string& userName, const std::string& region, int32_t power, int64_t id);
  static void OpenFor(const auto& row) {  // of any of the arena's lists
    GetDlg<DlgArenaTeamPreview>()->SetInfo(row.name(), row.region(), row.defensenum(), row.id());
    OpenDlg<DlgArenaTeamPreview>();
  }

 protected:
  void OnEnabled() override { Start(IE_GetDefense()); }

 private:
  engine::Routine IE_GetDefense();
};

// The stage team of a player of the ranking. It is filled before it opens.
class DlgPlayerTeamSet : public Dialog {
  COMPONENT(DlgPlayerTeamSet)
 public:
  static constexpr std::string_view DlgName = "DlgPlayerTeamSet";
  enum class TeamSetMode : int { TeamSetShow };

  engine::Ref<engine::Image> countryImage;
  engine::Ref<engine::Text> userNameText, powerText;
  std::vector<engine::Ref<engine::Text>> dragonLevelList;
  std::vector<engine::Ref<UIDragonCardSmall>> dragonCardList;
  engine::Ref<engine::Object> typeView, positionView, startbutton;  // of no mode so far; may be missing
  TeamSetMode teamSetMode = TeamSetMode::TeamSetShow;

  void InitTeamset(const Msg::RankInfoEntity& player, const Msg::PCDragonDataResponse& data);
  void SetTeamSetMode(TeamSetMode mode);
  void SetInfo(const std::string& location, const std::string& userName,
               const Msg::PCDragonDataResponse& data);
  static int32_t GetOneDragonPower(int32_t id, int32_t level, int32_t star);  // with the breaks of that level
};

}  // namespace VelGame
