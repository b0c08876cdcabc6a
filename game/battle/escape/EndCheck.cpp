#include "game/battle/escape/EndCheck.h"

#include "game/battle/escape/EscapeGameRule.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"

REGISTER(EndCheck, Component)

void EndCheck::TriggerStay(SceneObject& other) {
  EscapeGameRule* rule =
      MonsterManage::_instance ? MonsterManage::_instance->Get<EscapeGameRule>() : nullptr;
  const SoldierMgr* squad = SoldierMgr::_instance;
  if (!rule || !rule->m_MoveMiddleEndFlag || !squad || !squad->_captain ||
      squad->_captain->object != &other)
    return;
  rule->Success(object->Children());
  object->Show(false);
}
