// What the play scene says at the end of a stage. MemGamePlay opens these dialogs.
#pragma once
#include "client/data/mem_stage_chapter.h"
#include "client/data/scene_hooks.h"
#include "client/ui/dialog.h"

namespace VelGame {

class ShowUILootItemController;

// A stage was won: its loot, and that of its first win. Only shows it and lets it fly to where it is counted.
// Goes by itself, like the next one, by the DTFade beside it.
class DlgPassStage : public Dialog, public PassStageDialog {
  COMPONENT(DlgPassStage)
 public:
  static constexpr std::string_view DlgName = "DlgPassStage";
  std::string showClip;
  // 0: gold or dragon experience, 1: eggs, 2: graduate coins
  std::vector<engine::Ref<engine::Object>> winLootObj, firstLootObj;
  std::vector<engine::Ref<engine::Text>> winLootText, firstLootText;
  std::vector<engine::Ref<engine::Image>> winLootImage, firstLootImage;
  engine::Ref<engine::Object> firstPassObj;
  engine::Ref<engine::Text> textCoin, firstTextCoin;  // for gold alone
  engine::Ref<ShowUILootItemController> flights;      // behind whatever dialog the player has open

  void AddReward(const Msg::LootEntity& winLoot, const Msg::LootEntity* firstLoot) override;
  void AddReward(int32_t value, int32_t stageNum, int32_t firstPassReward);  // gold alone, and more briefly
  void AddFirstReward(int32_t value);

 protected:
  void OnEnabled() override;

 private:
  void HideLoot();
};

// It was won faster than ever.
class DlgNewRecord : public Dialog, public NewRecordDialog {
  COMPONENT(DlgNewRecord)
 public:
  static constexpr std::string_view DlgName = "DlgNewRecord";
  engine::Ref<engine::Text> timeText;

  void ShowNewRecord(float seconds) override;
  static std::string FormatTime(float seconds);  // 75.46 becomes "01:15.4"
};

// It was lost. Offers what makes a player stronger, as far as there is something to do. Gives way to the
// tutorial.
class DlgFailureStage : public Dialog, public FailureStageDialog {
  COMPONENT(DlgFailureStage)
 public:
  static constexpr std::string_view DlgName = "DlgFailureStage";
  std::string showClip;
  engine::Ref<engine::Button> ContinueBtn, UpgradeBtn, AdvanceBtn, ReturnBtn, SynthesisBtn;

  void Show() override;
  static void ProhibitBtn(engine::Ref<engine::Button> button);
  static void EnableBtn(engine::Ref<engine::Button> button);

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void Leave(engine::Ref<engine::Button> button, std::string_view dialog);
};

// Why a stage ended.
class DlgFailStage : public Dialog {
  COMPONENT(DlgFailStage)
 public:
  static constexpr std::string_view DlgName = "DlgFailStage";
  std::string showClip;
  engine::Ref<engine::Text> infoText;

  void Show(EStageLostType lostType);

 protected:
  void OnEnabled() override;
};

}  // namespace VelGame
