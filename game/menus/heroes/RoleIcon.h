// A hero's pack: portrait, level, fragments. Unpainted plastic until he is owned. The same pack
// hangs on his page, where it changes before the player's eyes at a rank-up.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"
#include "game/menus/heroes/RoleStruct.h"

class Image;
class Material;
class Sprite;
class Text;

class RoleIcon : public Component {
 public:
  // set in the template
  Ref<Image> roleIcon, roleIcon_Advanced;  // the portrait, and the one that a rank-up fades in
  const Material* roleIcon_material = nullptr;
  Ref<Text> roleLevel, roleFragment;
  Ref<Image> roleState_Up, roleState_Down;  // the window, and the trough of the bar
  Ref<Image> upgradeProgress, streamer_effect;
  Ref<Image> role_level_icon;  // the gem
  Ref<SceneObject> upquality_effect;
  // Can rise, how to get him, something new to wear.
  Ref<SceneObject> arrow_tip, lock_tip, red_point;
  const Sprite *Locked_Up = nullptr, *Locked_Down = nullptr;
  const Sprite *Unadvanced_Up = nullptr, *Unadvanced_Down = nullptr, *Unadvanced_Progress = nullptr;
  const Sprite *Advanced_Up = nullptr, *Advanced_Down = nullptr, *Advanced_Progress = nullptr;
  const Sprite *Satisfy_Down = nullptr, *Satisfy_Progress = nullptr;
  const Sprite *Max_Up = nullptr, *Max_Down = nullptr, *Max_Progress = nullptr;
  FIELDS(roleIcon, roleIcon_Advanced, roleIcon_material, roleLevel, roleFragment, roleState_Up,
         roleState_Down, upgradeProgress, streamer_effect, role_level_icon, upquality_effect,
         Optional(arrow_tip), Optional(lock_tip), Optional(red_point), Locked_Up, Locked_Down,
         Unadvanced_Up, Unadvanced_Down, Unadvanced_Progress, Advanced_Up, Advanced_Down,
         Advanced_Progress, Satisfy_Down, Satisfy_Progress, Max_Up, Max_Down, Max_Progress)
  OPERATIONS(Onclick, OpenRoleIntroduction)

  DataStruct::RoleType roleType{};
  int _role_rank = 0, _role_quality = 0;
  bool Role_Unlock = false, Role_Max = false;
  bool Role_Fragment = false, Role_CanUp = false;  // has the fragments; has all of the price
  bool is_StreamerAnimation = false;

  void Started() override;
  void Update() override;
  void Disabled() override;
  void SetData(const RoleStruct& hero);
  void UpdataRoleRedPoint();
  void Onclick();
  void OpenRoleIntroduction();
  void AdvancedRoleIcon();         // the new portrait comes out of the light
  Routine UpQualityRoleIcon_An();  // the gem shrinks and comes back in its new colour

 private:
  bool IsFinished() const { return _role_rank >= 1 && Role_Max; }
  int PlaceIn(int level) const;
  void UpdateLockTip(int level);
  void UpdateRoleIcon();
  void UpdateRoleState();
  void UpdateProgress(const RoleStruct& hero);
  const Sprite* Portrait(int rank) const;
  Routine AdvancedRoleIcon_An();

  float temp = 1, difference = 0;  // where the shine is, and how it gathers speed
};
