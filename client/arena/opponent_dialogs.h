// The two lists from which an arena fight begins: the offered opponents, and the past fights.
#pragma once
#include "client/ui/dialog.h"

namespace VelGame {

// The opponents that the server offers. A fight is paid when it is reported, never here.
class DlgArenaChallenge : public Dialog {
  COMPONENT(DlgArenaChallenge)
 public:
  static constexpr std::string_view DlgName = "DlgArenaChallenge";

  engine::Ref<engine::Object> badgeAddBtn, refreshBtn, scrollviewContent, arenaChallengeItem, emptyNote;
  engine::Ref<engine::Text> challengeNumTxt;

  bool isHigherArena = false;
  Msg::ArenaPlayerInfoResponse playerInfo;

  void SetIsHigherArena(bool b) { isHigherArena = b; }
  void Init();
  engine::Routine GetPlayerInfoAndChallengeList();
  void ShowPlayerData(const Msg::ArenaPlayerInfoResponse& data) { playerInfo = data; }
  void ShowListData(const google::protobuf::RepeatedPtrField<Msg::ArenaPlayerEntity>& records);

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void ShowScrolls();
  void OpenShop();
};

// An opponent. A tap beside the button shows that player's defence.
class ArenaChallengeItem : public engine::Component {
  COMPONENT(ArenaChallengeItem)
 public:
  engine::Ref<engine::Image> countryImg;
  engine::Ref<engine::Text> userNameTxt, powerTxt, rankLevelTxt;
  engine::Ref<engine::Object> btnCost, btnFree;

  Msg::ArenaPlayerEntity cfgData;
  bool isHieger = false;

  void Init(const Msg::ArenaPlayerEntity& cfg, const Msg::ArenaPlayerInfoResponse& playerInfo,
            bool isHigherArena);
  void BattleBtnClick(bool isFree);

 protected:
  void OnCreated() override;
};

// The player's last fights, of both arenas.
class DlgArenaBattleRecords : public Dialog {
  COMPONENT(DlgArenaBattleRecords)
 public:
  static constexpr std::string_view DlgName = "DlgArenaBattleRecords";

  engine::Ref<engine::Object> scrollviewContent, arenaBattleRecordItem, emptyNote;

  bool isHigher = false;  // where a revenge is fought
  int32_t freeBattleCount = 0;

  void Init(bool higher, int32_t freeCount);  // before it opens
  void Init() { Start(IE_GetBattleRecords()); }
  engine::Routine IE_GetBattleRecords();
  void ShowListData(const google::protobuf::RepeatedPtrField<Msg::ArenaRewardsEntity>& records);

 protected:
  void OnEnabled() override { Init(); }
};

// A past fight, with a revenge where the server offers one.
class ArenaBattleRecordItem : public engine::Component {
  COMPONENT(ArenaBattleRecordItem)
 public:
  engine::Ref<engine::Image> countryImg;
  engine::Ref<engine::Text> userNameTxt, powerTxt, rankChangeTxt, timeBefore;
  engine::Ref<engine::Object> winTag, failedTag, btnRevenge, txtRevenge;

  Msg::ArenaRewardsEntity cfgData;
  bool isHigher = false;
  int32_t freeBattleCount = 0;

  void Init(bool higher, const Msg::ArenaRewardsEntity& cfg, int32_t freeCount);
  void RevengeBtnClick();

 protected:
  void OnCreated() override;
};

}  // namespace VelGame
