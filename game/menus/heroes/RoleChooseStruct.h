// What the squad screen shows of one hero.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"

struct RoleChooseStruct {
  DataStruct::RoleType _type{};
  int _level = 0, _rank = 0;
  int _role_quality = 0;       // his rarity
  bool is_lockrole = false;    // must go
  bool is_bannedrole = false;  // may not go
  Ref<SceneObject> _obj;       // his cell
};

class Image;
// The gem on a hero's small card. A missing picture is logged and leaves it as it was.
void ShowRoleQuality(Image& badge, int quality);
Color WindowOfRank(int rank);  // the colour behind an owned hero
