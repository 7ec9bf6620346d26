// The arena's lobby.
#pragma once
#include "client/arena/player_parts.h"
#include "client/core/mem_table.h"
#include "client/ui/dialog.h"

namespace VelGame {

// The player's standing, the leaders, and the way to all else in the arena. It asks anew at each opening. In
// the arena's scene nothing lies behind it: closing it leads back to the board.
class DlgArena : public Dialog {
  COMPONENT(DlgArena)
 public:
  static constexpr std::string_view DlgName = "DlgArena";
  struct TurItemData {
    int32_t idx = 0;  // the rank, from 1
    Msg::ArenaPlayerEntity rankInfoEntity;
  };

  bool isHigherArena = false;  // the content's choice
  engine::Ref<engine::Image> countryImg;
  engine::Ref<engine::Text> userName, rankingTxt, powerTxt, ArenaScoreTxt;
  engine::Ref<engine::Object> rewordBtn, challengeBtn, recordsBtn, defenceBtn;
  engine::Ref<UITextCDTimeController> refreshTime;
  engine::Ref<engine::ScrollList> scrollRect;

  std::optional<Msg::ArenaPlayerInfoResponse> playerData;  // none until this opening's reply

  void Init();
  engine::Routine GetArenaRanking();
  void ShowPlayerData(const Msg::ArenaPlayerInfoResponse& data);
  void ShowPlayerRankData(int32_t rank);
  void SetPlayerPowerTxt(int32_t DefenseNum);
  void SetRankingListData(const std::vector<Msg::ArenaPlayerEntity>& list);
  void OnGameDataEvent(EEventType type, const GEventArg& arg);
  void OnItemRender(engine::Object& row, const TurItemData& data, bool isRefresh);
  void CloseDlg();  // only acts in the arena's scene

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OpenAward();
  void OpenChallenge();
  void OpenDefence();
  void OpenRecords();
};

// One of the leaders. A tap shows that player's defence.
class ArenaItem : public RankRow {
  COMPONENT(ArenaItem)
 public:
  engine::Ref<engine::Text> powerText;
  DlgArena::TurItemData data;

  void InitView(const DlgArena::TurItemData& shown);

 protected:
  void OnCreated() override;
};

}  // namespace VelGame
