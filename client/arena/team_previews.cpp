/*
 * Fills two dialogs that show another player's dragons. The arena's dialog gets name and power
 * from the list row and asks the server for the dragons when it opens; the ranking's dialog gets
 * all its data before opening and adds up the power itself. Both draw their cards through
 * PlayerParts::ShowDragon, pairing cards and level labels by index.
 */
#include "client/arena/team_previews.h"

#include "client/data/arena.h"
#include "client/net/requests.h"

namespace VelGame {

// --- in the arena ---

void DlgArenaTeamPreview::SetInfo(const std::string& userName, const std::string& region, int32_t power,
                                  int64_t id) {
  PlayerParts::ShowName(countryImg, userNameTxt, region, userName);
  powerTxt->text = engine::NumberText(power, "N0");
  // IE_GetDefense sends this id once the dialog is enabled, so SetInfo has to come before OpenDlg,
  // as in OpenFor.
  userID = id;
}

engine::Routine DlgArenaTeamPreview::IE_GetDefense() {
  Msg::ArenaDefense request;
  request.set_playerid(userID);
  const auto reply = co_await Request(request);
  // Without a reply the formation is empty, but the loop still runs and redraws every card, so no
  // dragons of an earlier player stay.
  auto defence = reply ? Arena::ByIndex(reply->dragons()) : ArenaFormation();
  for (size_t slot = 0; slot < dragonCardList.size(); ++slot) {
    const auto& dragon = defence[Arena::KeyOf(1, int32_t(slot))];
    PlayerParts::ShowDragon(*dragonCardList[slot], *dragonLvTxtList.at(slot), dragon.id(), dragon.level(),
                            Arena::PossibleStar(dragon.star()));
  }
}

FIELDS(DlgArenaTeamPreview, countryImg, userNameTxt, powerTxt, dragonCardList, dragonLvTxtList)

// --- in the ranking ---

void DlgPlayerTeamSet::InitTeamset(const Msg::RankInfoEntity& player, const Msg::PCDragonDataResponse& data) {
  SetTeamSetMode(TeamSetMode::TeamSetShow);
  SetInfo(player.location(), player.name(), data);
}

void DlgPlayerTeamSet::SetTeamSetMode(TeamSetMode mode) {
  teamSetMode = mode;
  if (mode == TeamSetMode::TeamSetShow)
    for (const auto& part : {typeView, positionView, startbutton}) SetShown(part, false);
}

void DlgPlayerTeamSet::SetInfo(const std::string& location, const std::string& userName,
                               const Msg::PCDragonDataResponse& data) {
  PlayerParts::ShowName(countryImage, userNameText, location, userName);
  int64_t power = 0;
  for (size_t slot = 0; slot < dragonCardList.size(); ++slot) {
    // With 3 records and 5 cards, the last two cards get a default entity with id 0. Records
    // beyond the cards are neither shown nor counted in the power.
    const auto dragon = int(slot) < data.records_size() ? data.records(int(slot)) : Msg::PCDragonEntity();
    auto& card = *dragonCardList[slot];
    auto& label = *dragonLevelList.at(slot);
    PlayerParts::ShowDragon(card, label, dragon.id(), dragon.level(), Arena::PossibleStar(dragon.star()));
    // Has to follow ShowDragon, which sets the label in either case and would overwrite the
    // question marks.
    if (!card.HasDragonData()) label.text = "???";
    power += GetOneDragonPower(int32_t(dragon.id()), dragon.level(), dragon.star());
  }
  powerText->text = engine::NumberText(power, "N0");
}

int32_t DlgPlayerTeamSet::GetOneDragonPower(int32_t id, int32_t level, int32_t star) {
  return Arena::PowerOfAnothers(id, level, star);
}

FIELDS(DlgPlayerTeamSet, countryImage, userNameText, powerText, dragonLevelList, dragonCardList, typeView,
       positionView, startbutton)

}  // namespace VelGame
