#include "game/battle/MonsterManage.h"

#include "engine/object/World.h"

REGISTER(MonsterManage, Component)

void MonsterManage::Created() {
  _instance = this;
  _monster_parent = World::Find("Monster");
  for (SceneObject* point : object->Children()) _monster_create_point.push_back(point->Position());
}

void MonsterManage::Started() {}
