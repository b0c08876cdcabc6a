// What elites and bosses have in common: heroes find them by the tag "MonsterBoss" and hurt them by
// UpdateHp with a NEGATIVE value; a positive one heals.
#pragma once
#include <cstdint>
#include <vector>

#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/monsters/Danger.h"
#include "game/monsters/Enemy.h"
#include "game/monsters/EnemyStats.h"

class Agent;
class Animator;
class Material;

class MonsterBase : public Enemy {
 public:
  // set in the template
  Ref<SceneObject> _blood_obj;                         // where its life bar is
  std::vector<Ref<SceneObject>> _change_material_obj;  // what wears the skin
  std::vector<const Material*> _materials_list;        // the skins
  Ref<SceneObject> _hit_effect, _resurrection_Buff;
  Ref<SceneObject> _climb_effect;  // the ground breaks where it comes out
  Ref<SceneObject> _burst_effect;  // where it lies: bosses go off
  bool _is_vanish = true;          // the body goes 3 s after its death
  bool _is_reward = true;          // drops loot; a boss's copy does not, nor does it come back
  float _size_on_show = 1;         // on the squad screen, times the usual
  FIELDS(_blood_obj, Optional(_change_material_obj), _materials_list, _hit_effect,
         Optional(_resurrection_Buff), Optional(_climb_effect), Optional(_burst_effect), _is_vanish,
         _is_reward, _size_on_show)

  // Spawners: make it, set it up, wake it.
  virtual void InitAttribute(int MonsterID);
  void SleepMonster() override;
  virtual void StopMoveAndAttack() {}
  void SetUIState(int _monster_id, const Material* _new_material);  // only to be looked at

  virtual void UpdateHp(int64_t Value);
  virtual void ResurrectionBoss();  // in escapes it comes back, ten times as strong
  void DownMonsterSpeed(float factor, float seconds, SceneObject* sign) override;
  void DownMonsterSpeed(float factor) { pace_ *= factor; }  // for good
  // Red ground for so long, or until the running clip calls an event. It goes when the blow is off.
  template <class Shape>
  void Warn(const Shape& shape, float seconds, bool goesAlong = false) {
    AddBuffByObj(ShowDanger(shape, seconds, goesAlong ? object : nullptr));
  }
  template <class Shape>
  void Warn(const Shape& shape, const char* event, bool goesAlong = false) {
    Warn(shape, TimeTo(event), goesAlong);
  }
  float TimeTo(const char* event) const;  // seconds
  virtual bool MayAttack() const;         // not behind a result; what it has begun goes on
  bool IsBoss() const { return baseAttribute.Type == DataStruct::MonsterType::Boss; }  // no elite
  void SetOnlyOneTarget(SceneObject* _obj);

  // Below the ground, melted or gone it is no target, and mines, traps and shells let it pass.
  void HideAs(const char* tag);
  void ShowUp();  // then it touches whatever lies there anew

  void StopMove();
  void StartMove();
  void RecoverAttack() { StartMove(); }
  virtual Routine RecoverAttack_Rate();
  Routine SetHitColor();
  void SetColor(float flash);
  void BossDie();
  void ClimbsOut();                              // called by the clip of its arrival
  void BeginsToFall();                           // called by the clip of its fall, as it begins
  void HasFallen();                              // ... and at its end
  bool WillBurst() const { return willBurst_; }  // it falls
  Routine LoseColor();                           // the body stays: nobody takes it for a living one
  void DropItem();

  void Created() override;
  void Started() override;
  void Update() override;

  // Its own row, HP and Attack as scaled for this battle.
  DataStruct::MosterBaseAttribute baseAttribute;
  Ref<SceneObject> PlayerRoleTarget;
  bool IsAttack_Rate = false;
  int64_t TotleHp = 0, CurrentHp = 0, AttackNumber = 0;
  Ref<Animator> boss_Animator;
  Ref<Agent> _mesh_agent;
  double _skill_attack_scale = 1;
  float moveSpeed() const { return baseAttribute.Speed * Pace(); }
  float runSpeed() const { return baseAttribute.Run_Speed * Pace(); }

 protected:
  EnemyScaling scaling_ = EnemyScaling::Boss;
  void WearSkin(size_t index);  // beyond the list: the last
  void MoveBar(int64_t change);
  bool ComesBack() const;
  void Die();
  void Burst();
  void EndWarnings();   // the blow that red ground told of will not come
  void ShowDistance();  // on its arrow, while a scout lives

  bool willBurst_ = false;
  double BeHitTimePass = 0;  // game time; no other spark before it
  Ref<SceneObject> _shadow;
};
