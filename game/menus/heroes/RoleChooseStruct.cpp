#include "game/menus/heroes/RoleChooseStruct.h"

#include "engine/content/Load.h"
#include "engine/platform/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "game/foundation/ui/Icons.h"

void ShowRoleQuality(Image& badge, int quality) {
  if (const Sprite* gem = Load<Sprite>(icons::Quality(quality)))
    badge.sprite = gem;
  else
    Error(badge.Where(), "角色品质图标读取错误");
}

Color WindowOfRank(int rank) {
  return rank > 0 ? Color{0.41f, 0.07f, 0.45f, 1} : Color{0.04f, 0.44f, 0.63f, 1};
}
