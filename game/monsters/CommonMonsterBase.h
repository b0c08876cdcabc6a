// An ordinary zombie. It climbs out of the ground, when nothing can hurt it yet, hunts the heroes
// (or the tower), bites, and is gone three seconds after its death.
//   CommonMonsterBase.cpp       its life: set-up, one frame, stuns and slows
//   CommonMonsterBase_Hunt.cpp  finding prey, walking, biting, jumping in
//   CommonMonsterBase_Hurt.cpp  hits, knock-back, death
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/foundation/tables/RoleType.h"
#include "game/monsters/Enemy.h"

class Agent;
class AudioSource;
class ClipPlayer;
class Collider;
class Figure;
struct EnemyStats;

class CommonMonsterBase : public Enemy {
 public:
  using RoleType = DataStruct::RoleType;

  // set in the template
  int _monster_id = 0;         // row of the monster table
  float _monster_scale = 1;    // times the row's size
  bool is_walk_state = false;  // strolls around its place until somebody wakes it
  bool _is_jump = false;       // jumps in along a curve instead of climbing out
  Ref<SceneObject> _hit_effect, _monster_die_effect, _climb_up_effect;
  Ref<SceneObject> _shadow_obj;  // the template's own shadow, never shown
  std::vector<Color> _coats;     // one of them by chance: a crowd is no army
  std::string _card;             // of its kind, at the first meeting: see Zombie.xml
  std::string _falls;            // always by this clip; else as its killer's weapon wants
  bool _may_be_summoned = true;  // comes when a boss calls any zombie
  FIELDS(_monster_id, _monster_scale, is_walk_state, _is_jump, _hit_effect, _monster_die_effect,
         _climb_up_effect, Optional(_shadow_obj), _coats, _card, _falls, _may_be_summoned)

  // Spawners: make it, set it up, wake it.
  virtual void SetMonsterData();         // from the row it has
  virtual void SetMonsterData(int _id);  // from another one
  void ActivationMonster() override;
  void ChangeRunState(int pace) { _is_run_state = pace; }
  void SetTargetAndMove(vec3 target);  // before the set-up: it jumps in and lands there
  void SetUIState();                   // shown in a menu: it only stands there

  // Heroes and what they throw. A negative attack takes a share of its life.
  virtual void MonsterBeHit(int64_t _attack_hp, RoleType _type, float _repel_number);
  void EnemyRepel(float _repel);  // away from its prey, at most once a second
  void Repel(vec3 from, float units, SceneObject* sign) override;
  void RepelAll(vec3 from, float units, SceneObject* sign) { Repel(from, units, sign); }
  void AddBuffEffect(SceneObject* effect) { AddBuffByObj(effect); }
  void SetOnlyOneTarget(SceneObject* _obj);  // lures it, once
  void SleepMonster() override;
  void SetTargetObj(SceneObject* target) { _target_obj = target; }

  // Hunting
  virtual void StartDetectionPlayer();
  virtual Routine DetectionPlayer();
  Routine SeekPlayer();
  Routine FreeMove();
  void FindPlayer();
  void StopFind();
  void StopMove();
  void StartMove();
  void StartMoveJump();
  void PlayInAction();

  virtual bool MonsterDie(RoleType _type, bool _no_boom);  // true: it burst
  void DropItem();
  void DieSink();
  void SetflyPoint();

  void Created() override;
  void Started() override;
  void Update() override;

  // State
  Ref<SceneObject> _target_obj;
  bool _is_Crawl = false;             // climbing out
  bool _is_InEscape_Suspend = false;  // waits for a squad that is far away, in escapes
  int _is_run_state = 0;              // without prey: 0 walks, 1 runs, 2 sprints
  int64_t _max_hp = 1, _hp = 1, _attack_number = 1;
  float _attack_range = 5, _track_range = 20;
  float _max_speed = 15, _min_speed = 5, _attack_rate = 1;
  float _add_speed = 0;  // grows the longer it lives, outside of chapters

 protected:
  // The steps of a frame; one that answers true has used it up.
  bool FlyBack();
  void KeepStatsPositive();
  void CoolDown();
  void BeKnockedBack();
  void JumpIn();
  void EyePrey();
  void Groan();
  void GrowFaster();

  // The steps of the hunt
  struct Prey {
    Ref<SceneObject> target;
    float distance2 = 0;  // squared; to the tower where one is defended
  };
  Prey FindPrey();
  Prey NearestHero() const;
  bool IsInReach(const Prey& prey) const;
  void Roam();  // no prey in sight
  void WindUp(const SceneObject& target);
  // ... in which the kinds differ
  virtual Prey LookRound() const;
  virtual void Chase();  // prey in sight, out of reach
  virtual void Lurk();   // in reach, not ready to bite again
  virtual void Wander();
  virtual bool IsBusy() const { return false; }  // with something that it has to finish first
  virtual Routine Bite(Ref<SceneObject> target);
  virtual void Strike(SceneObject& target);  // the bite lands
  virtual const char* BiteClip(const SceneObject& target) const { return "Attack"; }
  float rest_ = 0;  // seconds it stands after a bite; 0: until the clip is nearly over
  bool IsFarFromSquad() const;
  // By a trap. Asks its pace, as its speed also grows with age.
  bool IsHeld() const { return Pace() == 0; }
  float RunSpeed() const { return _max_speed * Pace(); }
  float WalkSpeed() const { return _min_speed * Pace(); }
  void Go(const char* clip, float speed);
  void WalkTo(vec3 point);
  vec3 PlaceBeside(vec3 prey);
  vec3 PlaceInTheFront(vec3 prey);
  void TryAnotherSide(float away);
  float side_ = 0;             // radians; from where it likes to come at its prey
  float nearest_ = 0;          // units; the closest that it has come from this side
  double patience_ends_ = 0;   // game time; no closer by then: it tries another side
  double straight_until_ = 0;  // game time; walks straight at its prey, as a wall was in its way
  bool is_near_ = false;       // has left the front
  vec3 flank_{0};              // its place in the front, from the prey
  double looks_again_ = 0;     // game time; when it next looks for room there
  void Face(vec3 point);

  void TakeStats(const EnemyStats& stats);
  Routine Appear();
  void MarkWith(const char* path, float height);
  void MarkAsLured();
  void ComeToItself();
  void ReportDeath(RoleType killer) const;
  void ShowSpark(float seconds);
  void ShowHit();                     // flashes; now and then sparks fly
  virtual void ShowWound(int64_t) {}  // as a number, where one has a life bar
  void Flash();
  void EndFlash();
  void Burst();
  void Fall(RoleType killer);
  void DropMeal();

  Ref<Agent> _mesh_agent;
  Ref<Collider> _cap_col;
  Ref<ClipPlayer> _animation;
  Ref<Figure> _figure;
  Ref<AudioSource> _audio;

  bool is_attack = false;  // biting: it stays where it is
  bool _is_can_attack = false;
  float _attack_cd = 0;
  float _no_attack_time = .5f;  // seconds in which nothing hurts it
  double BeHitTimePass = 0;     // game time; no spark of a hit before
  float _sound_time = 5;        // to its next groan
  float _add_speed_time = 0, _add_speed_cd = 20;

  bool is_Repel = false;
  vec3 _repel_point{0}, _repel_startPoint{0};
  float _repel_pro = 0;  // of the way; the flight back after death goes on from it
  float _repel_time = 0;
  bool _is_fly = false;
  vec3 _fly_start_point{0}, _fly_end_point{0};

  vec3 _walk_start_point{0};
  vec3 _jump_target_position{0}, RadianVector{0};
  std::vector<vec3> Points;  // of the jump
  int _point_index = 0;

  Ref<SceneObject> _shadow, _temporary_effect;
  bool _is_ui_mode = false;
};
