#include "game/battle/escape/EndCheck.h"

#include "game/battle/escape/EscapeGameRule.h"
#include "game/monsters/Prey.h"

REGISTER(EndCheck, Component)

void EndCheck::TriggerStay(SceneObject& other) {
  EscapeGameRule* rule =
      MonsterManage::_instance ? MonsterManage::_instance->Get<EscapeGameRule>() : nullptr;
  if (!rule || !rule->m_MoveMiddleEndFlag || Captain() != &other) return;
  rule->Success(object->Children());
  object->Show(false);
}
