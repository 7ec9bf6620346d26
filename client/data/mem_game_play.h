#pragma once
#include "client/core/mem_table.h"
#include "client/data/formations.h"
#include "client/data/mem_bullet.h"
#include "client/data/mem_dragon_map.h"
#include "client/data/mem_item.h"

namespace VelGame {

class MemStageChapter;
struct TeamCampNum;

// The dragons of one dragon scene, by role, and the rules of hatching, merging and lining up. The scene makes
// the table, sets memType, fills it and deletes it; the dragons, bullets and items it still lists go with it.
// It tells of every dragon that comes, moves, merges or goes, and passes on what the dragons raise.
class MemGamePlay : public MemTableBase {
  COMPONENT(MemGamePlay)
 public:
  enum class MemGamePlayType { Null, PlayScene, BattleScene, StorySetScene };  // tower and arena: BattleScene
  using Dragon = engine::Ref<MemDragonMap>;
  using DragonList = std::vector<Dragon>;

  static inline engine::Ref<MemGamePlay> live;    // of the scene made last
  static engine::Ref<MemGamePlay> OfPlayScene();  // none while another scene runs

  // Of each size, in the play scene. Far more than a board holds; any beyond stay in the account, unseen.
  static constexpr size_t mostStanding = 24;

  MemGamePlayType memType = MemGamePlayType::Null;
  DragonList playerDragonList;       // all that stand in the scene; no board cards
  DragonList playerLitDragonList;    // little ones in the scene
  DragonList playerSupDragonList;    // super dragons; in a fight the whole player's side
  DragonList playerMergeDragonList;  // cards on the merge board
  DragonList playerVLitDragonList;   // copies of cards in cells of the formation
  DragonList npcDragonList;
  std::vector<engine::Ref<MemBullet>> bulletList;
  std::vector<engine::Ref<MemItem>> mergeRandomItem;  // what a draw has brought, until the scene applies it
  Dragon VMemDragon;                                  // one that stands there only as a preview
  std::vector<int32_t> gridIndexs{1, 4, 0, 3, 2, 5};  // formation cells in the order they are given away

  void Init() override { live = this; }

  // --- filling the scene ---
  void InitGamePlayDragons();
  void InitGameBattleDragons(const ChallengeTowerData& data);
  void InitGameArenaDragons(const ArenaFormationData& data, int32_t arenaStep);  // of one round, from 1
  DragonList InitStroySetDragons(const std::vector<StorySetPlayerDragon>& dragons);
  Dragon InitOneStroySetDragons(const StorySetPlayerDragon& dragon);

  Dragon CreateNewPlayerDragon(int32_t id, float x, float y, int32_t gridIndex);
  Dragon CreateNewPlayerMergeDragon(int32_t id, int32_t gridIndex);
  Dragon CreateNewBattleDragon(int32_t id, int32_t level, int32_t star, int32_t index,
                               EBattleUnitCharacter character, int32_t breakLv);
  Dragon CreateNewArenaDragon(int32_t id, int32_t level, int32_t star, int32_t index,
                              EBattleUnitCharacter character, int32_t breakLv);
  Dragon CreateNewNPCDragon(int32_t id, const std::string& skin, int32_t chapterIdx, float x, float y,
                            std::shared_ptr<TrackEngine> trackEngine);
  Dragon CreateNPCDragonEvent(int32_t id, const std::string& skin, int32_t chapterIdx, float x, float y,
                              std::shared_ptr<TrackEngine> trackEngine);
  Dragon CreateDebugDragonEvent(int32_t id, float x, float y, int32_t gridIndex, int32_t uiIdx);

  // Out of the lists; its table lives on until its objects are removed. False for none.
  bool RemoveMemData(Dragon dragon);
  void RemoveMemDataEvent(Dragon dragon);

  // --- looking up ---
  // uid: the Id() of the object that the dragon's table sits on.
  Dragon GetMemPlayerDargon(int64_t uid) const;
  Dragon GetMemNPCDragon(int64_t uid) const;
  Dragon GetMemDragon(int64_t uid) const;
  Dragon GetMainDragon() const;                 // the super dragon in cell 0
  int32_t GetPlayerIndex(Dragon dragon) const;  // among the cards, or among the super dragons; -1: none
  int32_t GetPlayerLitDragonCount() const { return int32_t(playerLitDragonList.size()); }
  int32_t GetPlayerMergeDragonCount() const { return int32_t(playerMergeDragonList.size()); }
  int32_t GetPlayerSupDragonCount() const { return int32_t(playerSupDragonList.size()); }
  Dragon GetLitDragon(int32_t gridID) const;
  int32_t GetSupDragonIndex(int32_t id) const;
  bool HasSupDragonGrid(int32_t gridIdx) const;
  Dragon GetSupDragonGridData(int32_t supGridIdx) const;
  int32_t GetFreeSupDragonGridIndex() const;  // -1: all are taken
  bool IsVLitDragon(Dragon dragon) const;

  // --- hatching and merging ---
  bool IsCanHatch(bool showUI, bool showAlert);
  bool IsCanHatchCustomEgg();
  // For an egg and a hatch charge; none when there is too little or no room.
  Dragon HatchCreateNewDragonEvent(int32_t id, float x, float y, int32_t gridIndex);
  Dragon HatchCreateNewDragonEvent(int32_t id, int32_t gridIndex);  // as a card of the merge board
  void HatchCreateNewCustomDragonEvent(int32_t id, float x, float y, int32_t gridIndex);
  Dragon CreateNewItemDragonEvent(int32_t id, float x, float y, int32_t gridIndex);
  Dragon ItemCreateNewPlayerDragon(int32_t id, float x, float y, int32_t gridIndex) {
    return CreateNewItemDragonEvent(id, x, y, gridIndex);
  }
  // False when these two don't merge.
  bool MergeDragonEvent(Dragon first, Dragon second, Msg::EMergeDragonType mType);
  int32_t GetNewMergeDragonID(int32_t nowStep);
  void MoveDragonMap(const engine::Vec3& position, Dragon dragon, int32_t oldGridIdx);

  // --- the super dragons' formation ---
  void InitGridNum(int32_t superDragonUnits);
  Dragon CreateVStageLitDragon(int32_t id, int32_t supGridIndex, int32_t mergeGridIndex);
  void CreateVStageLitDragonEvent(int32_t id, int32_t supGridIndex, int32_t mergeGridIndex);
  void DelVStageLitDragon(int32_t supGridIndex);
  void DelVMemDragon();
  void ResetStageSupDragon(const std::vector<Msg::DragonPosEntity>& newSupDragon);

  Dragon CreateSceneDragon(int32_t dragonID, float x, float y, int32_t grid);
  // The little dragon on that cell becomes the next step.
  void LevelSceneDragonEvent(int32_t uiIdx, int32_t sceneIdx);

  // Listeners that the scene adds to the player's table and, in the play scene, to the stage.
  void OnGameDataEvent(EEventType type, const GEventArg& arg);
  void OnGameStageEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnDestroyed() override;

 private:
  Dragon NewDragon(std::string_view name, const std::function<void(MemDragonMap&)>& init);
  Dragon NewFighter(int32_t id, EBattleUnitCharacter character,
                    const std::function<void(MemDragonMap&)>& init);
  void DeleteFromScene(Dragon dragon);
  Dragon PlaceStageDragon(const Msg::DragonPosEntity& place);
  void ApplyTeamAura(const TeamCampNum& camps);
  bool PayHatch();
  void CountLimitedMerge();
  void OnGameEvent(EEventType type, const GEventArg& arg);  // on each dragon
  void ShowWonStage(const MemStageChapter& stage);
};

}  // namespace VelGame
