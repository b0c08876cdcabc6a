#include "game/heroes/SquadRevive.h"

#include "game/battle/StageDataManage.h"
#include "game/battle/hud/ReviveUI.h"
#include "game/foundation/effects/Effects.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/rewards/PublicSettlement.h"

REGISTER(SquadRevive, Component)

bool SquadRevive::Begin() {
  if (!_is_can_revive || _revive_num <= 0) return false;
  _revive_num--;
  _is_can_revive = false;
  SoldierMgr::_is_revive = true;
  StartRoutine(&SquadRevive::Revive);
  return true;
}

Routine SquadRevive::Revive() {
  co_await Seconds(1.5f);
  if (PublicSettlement::IsOver()) co_return;
  if (ReviveUI::_instance) ReviveUI::_instance->PlayReviveFlash();
  co_await Seconds(2.36f);
  if (StageDataManage::IsOver()) co_return;
  ReviveInit();
  if (ReviveUI::_instance) ReviveUI::_instance->Reveal();
}

void SquadRevive::ReviveInit() {
  SoldierMgr& squad = *Get<SoldierMgr>();
  if (!squad.BuildSquad()) return squad.OpenGameOverUI();
  for (const Ref<Soldier>& soldier : squad._soldiers) soldier->Get<RoleController>()->SetRevive();
  squad.InspectScout();
  if (!squad.InspectRoleType(DataStruct::RoleType::Role_Doc))
    SoldierMgr::_is_revive = false;  // nobody is left to show it
}

void SquadRevive::ShowWhereTheyFell(const SceneObject* effect) {
  constexpr float kBegins = .2f, kShows = 8.8f;  // seconds
  CallLater([=, this] { ShowEffect(effect, Get<SoldierMgr>()->_BirthPoint, kShows); }, kBegins);
}

// The flash belongs to the HUD, which outlives a battle that is left in the middle of it.
void SquadRevive::Destroyed() {
  if (ReviveUI::_instance) ReviveUI::_instance->SetIdle();
}
