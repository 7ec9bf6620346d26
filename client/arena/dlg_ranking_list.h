// Who has come farthest on each map.
#pragma once
#include "client/arena/player_parts.h"
#include "client/core/mem_table.h"
#include "client/ui/dialog.h"

namespace VelGame {

// The tab of one board.
class DlgRaskListBannerItem : public engine::Component {
  COMPONENT(DlgRaskListBannerItem)
 public:
  engine::Ref<engine::Image> image;
  engine::PictureName normalBg, selectBg;

  void SetSelectState() { image->sprite = selectBg; }
  void SetNorState() { image->sprite = normalBg; }
};

// One player of a board.
class RankingListItem : public RankRow {
  COMPONENT(RankingListItem)
 public:
  void InitView(int32_t rank, int32_t rankChange, const std::string& country, const std::string& name,
                int64_t level) {
    ShowRank(rank, rankChange, country, name, level);
  }
};

// A tab for each board, the player's own place, and the list. It reads no reply to its two requests: what it
// shows comes as pushes.
class DlgRankingList : public Dialog {
  COMPONENT(DlgRankingList)
 public:
  static constexpr std::string_view DlgName = "DlgRankingList";
  struct TurItemData {
    int32_t idx = 0;  // the rank, from 1
    Msg::RankInfoEntity rankInfo;
  };

  engine::Ref<engine::Text> levelText, rankText;
  engine::Ref<engine::Image> countryImg;
  engine::Ref<engine::Text> userName;
  std::vector<engine::Ref<DlgRaskListBannerItem>> bannerItemList;
  engine::Ref<engine::ScrollList> turScrollList;

  int32_t currSelStageId = 0;  // the tab; it outlasts a closing

  void Init();
  engine::Routine GetRanking();
  void ClickTab(int32_t id);
  void OnGameDataEvent(EEventType type, const GEventArg& arg);
  void SetRankAndLevelText(int32_t rank, int32_t stage);  // stages count from 0
  void SetListviewData(const std::vector<Msg::RankInfoEntity>& records);
  void OnItemRender(engine::Object& row, const TurItemData& entry, bool isRefresh);
  engine::Routine ShowPlayerTeamset(TurItemData entry);
  void InitList();  // 600 rows without players, to try the list

 protected:
  void OnCreated() override;
  void OnEnabled() override { Init(); }
};

}  // namespace VelGame
