#include "game/heroes/ActorCloth.h"

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Figure.h"
#include "game/foundation/tables/ReadRoleEqData.h"
#include "game/foundation/tables/ReadRolesData.h"
#include "game/profile/RolesDataManage.h"

namespace {

using DataStruct::RoleType;

// The part of the model that a piece belongs to: 1 head, 2 hands, 3 body and feet.
int PartOf(int equipment) {
  const DataStruct::RoleEqType type = ReadRoleEqData::_instance->GetDataByID(equipment).Type;
  return static_cast<int>(type == DataStruct::RoleEqType::EQ_FOOT ? DataStruct::RoleEqType::EQ_BODY
                                                                  : type);
}

}  // namespace

ActorCloth& ActorCloth::Instance() {
  static ActorCloth instance;
  return instance;
}

void ActorCloth::ChangeClothDontCombine(SceneObject* figure,
                                        const std::vector<const SceneObject*>& parts,
                                        SceneObject* parent) {
  std::vector<Dress*> worn = parent->AllBelow<Dress>(true);
  // What a skill puts on him for a while lies deeper.
  std::erase_if(worn, [&](const Dress* piece) { return piece->object->Parent() != parent; });
  bool isNew = false;
  for (const SceneObject* part : parts) {
    if (!part) continue;
    for (const Dress* piece : part->AllBelow<Dress>()) {
      Dress* copy = World::New(piece->object->name, parent)->Add<Dress>();
      copy->wear = piece->wear;
      copy->with = piece->with;
      isNew = true;
    }
  }
  for (Dress* old : worn)
    if (isNew || !old->object->IsOn()) World::Destroy(old->object);
  if (auto body = figure->Below<Figure>()) body->Redress();
}

std::vector<const SceneObject*> ActorCloth::PartsOf(RoleType type, const std::string& folder) {
  const RolesDataManage& heroes = *RolesDataManage::_instance;
  const DataStruct::RolesStruct& row = heroes.GetRoleStaticData(type);
  const RolesDataSave* hero = heroes.GetRoleDataByType(type);
  std::vector<int> equipment(row._common_eq_list.begin(), row._common_eq_list.end());
  equipment.push_back(row.Skill_Eq);

  const std::string home = folder + std::to_string(static_cast<int>(type)) + "/";
  std::vector<const SceneObject*> parts;
  for (int part = 1; part <= 3; part++) {
    std::string path =
        home + (hero && hero->_role_rank != 0 ? "Advanced/" : "Normal/") + std::to_string(part);
    for (const int id : equipment)
      if (PartOf(id) == part && heroes.IsRoleEqUnLock(id)) path += "_" + std::to_string(id);
    if (const SceneObject* found = LoadTemplate(path))
      parts.push_back(found);
    else
      Error("heroes", "读取角色模型错误 部位是：{}{}", part, path);
  }
  const std::string weapon = home + "Weapon/" + std::to_string(row.Weapon_Level);
  if (const SceneObject* found = LoadTemplate(weapon)) {
    parts.push_back(found);
    const bool hasTwo =
        row.Type == RoleType::Role_MachineGun && (row.Weapon_Level == 4 || row.Weapon_Level == 8);
    if (hasTwo) parts.push_back(LoadTemplate(weapon + "_2"));
  } else {
    Error("heroes", "读取角色武器错误:{}", weapon);
  }
  return parts;
}
