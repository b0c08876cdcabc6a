/*
 * Turns a joined hero's step into one call on MonsterManage for the zone above, then hides the
 * trigger. Attack ignores the root's name; otherwise that name picks how they are made.
 */
#include "game/battle/escape/TriggerCheck.h"

#include "engine/content/Words.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/escape/EscapeMonstersGroup.h"
#include "game/heroes/RoleController.h"

REGISTER(TriggerCheck, Component)
WORDS(TriggerCheck, m_CheckType, "spawn attack")

void TriggerCheck::TriggerEnter(SceneObject& other) {
  const RoleController* hero = other.HasTag("Player") ? other.Get<RoleController>() : nullptr;
  MonsterManage* rule = MonsterManage::_instance;
  // Returning before the trigger is hidden keeps it ready: whoever is no joined hero does not use
  // it up.
  if (!rule || !hero || !hero->_is_join) return;
  EscapeMonstersGroup& zone = *object->Above<EscapeMonstersGroup>();
  const std::string& root = zone.object->Parent()->name;
  if (m_CheckType == TriggerCheckType::Attack)
    rule->ActiveMonster(zone);
  else if (root == "ZombieKenShi")
    rule->CreateIdleMonster(zone);
  else if (root == "ZombieYouZou")
    rule->CreateWalkMonster(zone);
  else if (root == "ZombieTiaoLou")
    rule->CreateJumpMonster(zone);
  object->Show(false);  // once
}
