#include "game/battle/drops/DropItemManage.h"

#include <algorithm>

#include "engine/object/World.h"
#include "game/battle/Mode.h"
#include "game/battle/drops/DropItemData.h"
#include "game/battle/drops/DropKind.h"
#include "game/foundation/tables/ReadChestData.h"

REGISTER(DropItemManage, Component)

SceneObject* DropItemManage::TemplateOf(DropType type, int number) const {
  const DropKind& kind = DropKind::Of(type);
  if (type != DropType::CHEST) return kind.look ? (this->*kind.look).get() : nullptr;
  const auto& chest = ReadChestData::_instance->GetDataByID(number);
  if (chest.Type == DataStruct::ChestType::ROLE_EQ) return _drop_obj_eq;
  switch (chest.Rank) {
    case 2:
      return _drop_obj_chest_2;
    case 3:
      return _drop_obj_chest_3;
    case 4:
      return _drop_obj_chest_4;
    default:
      return _drop_obj_chest_1;
  }
}

void DropItemManage::DropItemByType(DropType type, int number, vec3 position) {
  if (type != DropType::CHEST && DropKind::Of(type).count) {  // others have no amount
    number /= RulesNow().dropDivisor;
    if (number == 0) return;
  }
  const SceneObject* source = TemplateOf(type, number);
  if (!source) {
    DropItemData::Credit(type, number);
    return;
  }
  SceneObject* drop = World::Instantiate(source, position);
  auto& data = *drop->Get<DropItemData>();
  data.SetDataByType(type, number);
  data.OpenBeiserMove(true);
  _drop_list.push_back(drop);
}

void DropItemManage::GameOverDrop() {
  const std::vector<Ref<SceneObject>> left = _drop_list;
  for (SceneObject* drop : left)
    if (drop) drop->Get<DropItemData>()->GameOverDrop();
}

void DropItemManage::RemoveDrop(SceneObject* drop) {
  const auto found = std::find(_drop_list.begin(), _drop_list.end(), drop);
  if (found != _drop_list.end()) _drop_list.erase(found);
}
