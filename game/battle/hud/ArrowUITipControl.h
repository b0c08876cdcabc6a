// Marks at the edge of the screen for what matters and cannot be seen: bosses, the last zombies,
// heroes who wait, crates.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"

class EnemyDirectTip;
class Image;

struct MarkReach {  // from its place to its lower left and upper right corner
  vec2 low{0}, high{0};
};

class ArrowUITipControl : public Component {
 public:
  enum ArrowType { kZombie, kBoss, kElite };
  static inline Ref<ArrowUITipControl> _instance;

  // set in the template
  Ref<SceneObject> Arrow_parent, Arrow_public, Arrow_boss, RoleIcon_tip, AirDrop_tip;
  std::vector<Ref<SceneObject>> keepOff;  // buttons and bars: no mark lies on them
  std::vector<Ref<Image>> bossFaces;      // of the alarms: they show the boss who came last
  FIELDS(Arrow_parent, Arrow_public, Arrow_boss, RoleIcon_tip, AirDrop_tip, keepOff, bossFaces)

  std::vector<Ref<SceneObject>> arrow_list, role_list;

  void Created() override { _instance = this; }
  void Update() override;

  // Once for each target: a second call changes nothing
  void AddArrowTip(SceneObject* target, int type);  // an ArrowType
  void AddRoleIconTip(SceneObject* target, DataStruct::RoleType hero);
  void AddAirDropIconTip(SceneObject* target);
  // The alarm's next second: it shows who comes and from where, elites too.
  void FlashBosses();
  bool IsAlarmed() const { return alarm_ > 0; }
  vec2 BesideTheButtons(vec2 place, const MarkReach& mark) const;  // on the screen
  void DstroyCloneArrow();
  void DstroyCloneRoleIcon();

 private:
  EnemyDirectTip* Mark(SceneObject* target, SceneObject* look, float scale);
  void ShowFace(const SceneObject& enemy, const SceneObject& mark, int type);
  std::vector<Ref<EnemyDirectTip>> enemies_;
  float alarm_ = 0;  // seconds of the player that are left
};
