// The spawner of the running battle: base of one class for each battle mode. It sits on the object
// "MonsterPoint", whose children are the places where the dead come out.
#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Component.h"

class EscapeMonstersGroup;
class Soldier;

class MonsterManage : public Component {
 public:
  static inline Ref<MonsterManage> _instance;  // the one created last
  using Templates = std::vector<Ref<SceneObject>>;

  virtual void InitMonsterData(int stageId) {}
  virtual void AddNormalMonster() {}
  virtual void AddEliteMonster() {}
  virtual void AddBOSSMonster() {}
  virtual void StarGame() {}
  virtual void CreateNormalMonster();  // the next of the wave, of any kind that it has
  virtual void CreateEliteMonster();
  virtual void CreateBossMonster();
  virtual void CreateJumpMonster() {}
  virtual void MonsterDeath() { _monster_life_number--; }
  // Nobody is left to kill. The battle may take some seconds to end.
  virtual bool IsDecided() const { return is_create_over && _monster_life_number <= 0; }
  virtual void CountClearedLevel() {}  // in modes with levels, once all its enemies are dead

  // Escapes: their spawner belongs to the scene, whose zones and exit call it.
  virtual void Init(int stageId) {}
  virtual void Success(const std::vector<SceneObject*>& way) {}
  virtual void CreateIdleMonster(EscapeMonstersGroup& zone) {}
  virtual void CreateWalkMonster(EscapeMonstersGroup& zone) {}
  virtual void CreateJumpMonster(EscapeMonstersGroup& zone) {}
  virtual void ActiveMonster(EscapeMonstersGroup& zone) {}

  // Summoned in the middle of a fight. None when there is no place or no template.
  virtual SceneObject* CreateMonsterByID(int id);                  // a zombie or boss, far away
  virtual SceneObject* CreateMonsterByType(int kind, vec3 point);  // the only kind is 0, a zombie
  SceneObject* CreateMonsterByNormal(vec3 point);  // any zombie of this battle, near the point

  // Makes an enemy that stands still until Wake. None without a place or template. id: its row of
  // the monster table; 0: that of a template from AddTemplates.
  SceneObject* Make(const SceneObject* source, std::optional<vec3> place, int id = 0);
  static void Wake(SceneObject* enemy);
  // Make and Wake.
  SceneObject* Send(const SceneObject* source, std::optional<vec3> place, int id = 0);
  // Send, for one more than the wave has: the HUD's counter rises at once.
  SceneObject* Summon(const SceneObject* source, std::optional<vec3> place, int id = 0);

  void UpdateCreatePoint();  // which points are near the leader, which are far
  void CreateDownPlayer();   // a hero who waits to be picked up
  void UpdateNumberText();
  int monster_life_number() const { return _monster_life_number; }
  // Also behind the result and the loading screen, where the squad fights on.
  static bool IsBattleOver();

  void Created() override;
  void Started() override;

  Ref<SceneObject> _monster_parent;         // of all enemies, bodies included
  std::vector<vec3> _monster_create_point;  // all
  std::vector<vec3> _monster_point_far, _monster_point_near;
  int _monster_life_number = 0;
  int _monster_max_number = 100;  // alive at a time; the others wait
  Ref<Soldier> _target_obj;       // the leader
  bool is_create_over = false, is_game_over = false;
  float _create_cd_time = .1f;
  int _stage_id = 0;
  int _n_number = 10, _e_number = 0, _b_number = 0, _down_number = 0;  // still to come in this wave
  Templates _n_monster, _e_monster, _b_monster;
  int _wave = 0, _max_wave = 0;
  float _all_create_number = 0, _create_number = 0;
  int _play_chapter = 1, _play_level = 1;
  int _play_difficulty = 1;  // of the epic challenge; endless: the level at which this run began
  Ref<SceneObject> _jump_point_start;
  std::vector<Ref<SceneObject>> _jump_point_end;

 protected:
  // Loads a template for each monster id, from path + model: "Prefab/Monster/Monster_1001". Leaves
  // out id 0 and, with an error in the log, whatever is missing.
  void AddTemplates(const std::vector<int>& ids, const std::string& path, Templates& templates);
  template <class Weighted>  // rows of `_monster_id` and `_weight`, which SendAny goes by
  void AddTemplates(const List<Weighted>& rows, const std::string& path, Templates& templates) {
    std::vector<int> ids;
    for (const Weighted& row : rows) {
      ids.push_back(row._monster_id);
      weights_.emplace(row._monster_id, row._weight);
    }
    AddTemplates(ids, path, templates);
  }
  SceneObject* SendAny(const Templates& kinds, std::optional<vec3> place);
  void CreateOneOfEach();                      // zombie, elite, boss, if the wave still has some
  void SendLeaping(vec3 from, vec3 to);        // any zombie of this battle
  static int IdOf(const SceneObject* source);  // of such a template
  void PointAtAll() const;  // arrows to the last zombies; elites and bosses always have one
  bool MayCome() const;     // the street is not full, and a place is far enough from the leader
  std::optional<vec3> FarPlace() const;  // from the leader; a nearer one if there is none
  std::optional<vec3> AnyPlace(float nearbyChance) const;

 private:
  std::map<int, int> weights_;  // of monster ids; without one: 1
};
