/*
 * Hangs a debug panel on a dragon's overlay and ties it to that dragon's data. The buttons act on
 * the data alone; the bar follows the events that the data sends back.
 */
#include "client/devtools/panel_dragon_info.h"

#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/mem_dragon_map.h"
#include "client/ui/progress_bars.h"
#include "engine/objects/scene.h"

void VelGame::DebugSystem::CreatePanelDragonInfo(engine::Object& parent) {
  const auto panel = engine::Create("Debug/UIDragonInfo/DebugPanelDragonInfo", parent);
  // Must be set before OnStarted, which takes the dragon's data from it once.
  panel->Find<DEVelGame::PanelDragonInfo>()->DragonMap = parent.Find<PanelDragonMapController>();
  panel->SetWorldRotation(engine::Vec3(0));  // an enemy's overlay is upside down
}

namespace DEVelGame {

using VelGame::EEventType;

void PanelDragonInfo::OnStarted() {
  if (DragonMap) memData_ = DragonMap->MemData;
  // Without data there is nothing to listen to, and the buttons stay unbound.
  if (!memData_) return;
  memData_->AddListener(this, &PanelDragonInfo::OnGameEvent);
  hpBar->SetNum(memData_->nowHp, memData_->nowMaxHp);
  const bool isEnemy = memData_->charater == VelGame::EBattleUnitCharacter::NPC;
  textName->text = (isEnemy ? "NPC:" : "Player:") + memData_->stData->name();
  btnSubHp->clicked.Add(this, [this] { memData_->DamageEvent(10); });
  btnRelive->clicked.Add(this, [this] { memData_->ReLiveEvent(); });
}

void PanelDragonInfo::OnGameEvent(EEventType type, const VelGame::GEventArg& arg) {
  // Revival sets the current and the highest life; UpdateHp brings just the current one, as an
  // int64_t in its first argument.
  if (type == EEventType::ReliveDragon) hpBar->SetNum(memData_->nowHp, memData_->nowMaxHp);
  if (const auto* hp = arg.Get<int64_t>(0); hp && type == EEventType::UpdateHp) hpBar->SetNowNum(*hp);
}

FIELDS(PanelDragonInfo, hpBar, textName, btnSubHp, btnRelive)

}  // namespace DEVelGame
