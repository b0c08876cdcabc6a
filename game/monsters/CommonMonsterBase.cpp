/*
 * Sets a zombie up, runs its frame, and handles stuns and lures. SetMonsterData fills in the stats
 * and, unless it jumps in, leaves it in the ground counted as dead until StartDetectionPlayer
 * frees it; Started and Appear see to its looks. Update takes its steps in a fixed order and stops
 * early for a dead or sleeping one. The flags _is_death, is_ActivationState and is_attack are
 * shared with the hunt and decide whether it may act. Created has to run before SetMonsterData,
 * which already uses the clip player.
 */
#include "game/monsters/CommonMonsterBase.h"

#include <limits>
#include <utility>

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioSource.h"
#include "engine/navigation/Agent.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/render/Figure.h"
#include "engine/time/Chance.h"
#include "engine/time/Timers.h"
#include "game/battle/Mode.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/tower/DefenseStaticHelper.h"
#include "game/foundation/sound/AnySound.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadMonsterTable.h"
#include "game/monsters/EnemyStats.h"
#include "game/monsters/Prey.h"
#include "game/services/SdkHolder.h"

using DataStruct::MosterBaseAttribute;

REGISTER(CommonMonsterBase, Enemy)

namespace {

constexpr float kUnderground = .5f, kComesOut = 2.7f;  // seconds after the set-up
constexpr float kSizeInMenus = 35;
constexpr float kMostBonusSpeed = 15;
constexpr int kMostGroans = 4;
constexpr float kOverHead = 2.5f;
constexpr float kFromCorners = 2;  // units at most

const MosterBaseAttribute& RowOf(int id) { return ReadMonsterTable::_Instance->GetDataByID(id); }

void UseGreenBlood(Ref<SceneObject>& effect, const char* name) {
  if (effect && effect->name == name)
    effect = const_cast<SceneObject*>(LoadTemplate(std::string("GreenBloodEffect/") + name));
}

}  // namespace

// ------------------------------------------------------------------------------------ set-up
void CommonMonsterBase::Created() {
  _mesh_agent = Get<Agent>();
  _cap_col = Get<Collider>();
  _animation = Get<ClipPlayer>();
  _figure = Get<Figure>();
  _audio = Get<AudioSource>();
}

// Differs from the overload below in the scaling as well: SpawnedZombie here, Zombie there.
void CommonMonsterBase::SetMonsterData() {
  const auto& row = RowOf(_monster_id);
  TakeStats(Scale(row.HP, row.Attack, BattleStrength::Now(), EnemyScaling::SpawnedZombie));
}

void CommonMonsterBase::SetMonsterData(int _id) {
  // Before TakeStats, which looks the row up again by this id.
  _monster_id = _id;
  const auto& row = RowOf(_id);
  TakeStats(Scale(row.HP, row.Attack, BattleStrength::Now(), EnemyScaling::Zombie));
}

void CommonMonsterBase::TakeStats(const EnemyStats& stats) {
  const auto& row = RowOf(_monster_id);
  _hp = _max_hp = stats.hp;
  _attack_number = stats.attack;
  _attack_range = row.Attack_Range;
  _track_range = row.Run_Range;
  _max_speed = row.Run_Speed;
  _min_speed = row.Speed;
  _attack_rate = row.Attack_Rate;
  // A jumper is not put in the ground; StartMoveJump begins its hunt once it has landed.
  if (_is_jump) return;
  // Set as a pair and lifted as a pair by StartDetectionPlayer. Meanwhile Update goes no further
  // than its check for death.
  _is_Crawl = _is_death = true;
  _animation->Restart("Enter");
  _animation->Enable(false);  // waits in the ground
  // The climb begins at 0.5 seconds and the hunt at 2.7, which leaves 2.2 seconds for coming out.
  CallLater(&CommonMonsterBase::PlayInAction, kUnderground);
  CallLater(&CommonMonsterBase::StartDetectionPlayer, kComesOut);
}

void CommonMonsterBase::SetUIState() { _is_ui_mode = _is_death = true; }

void CommonMonsterBase::Started() {
  if (SdkHolder::IsUseGreenBlood()) {
    UseGreenBlood(_monster_die_effect, "FX_Hit_blood");
    UseGreenBlood(_hit_effect, "FX_Hit_gun");
  }
  side_ = Chance::Float(0, 2 * glm::pi<float>());
  _mesh_agent->fromCorners = Chance::Float(0, kFromCorners);
  if (!_coats.empty()) _figure->dye = Chance::Pick(_coats);
  // In menus the table's size does not count; Appear sets a fixed one there.
  if (!_is_ui_mode) object->SetScale(RowOf(_monster_id).Size * _monster_scale);
  StartRoutine(&CommonMonsterBase::Appear);
}

Routine CommonMonsterBase::Appear() {
  co_await Seconds(.5f);
  if (_is_ui_mode) {
    _animation->Play("Idle");
    object->SetScale(kSizeInMenus);
    co_return;
  }
  if (SceneObject* captain = Captain()) _target_obj = captain;
  if (_is_jump) {
    Face(_jump_target_position);
    _animation->Play("Drop");
    _mesh_agent->Enable(false);
    _cap_col->Enable(false);
  }
  if (_shadow_obj) _shadow_obj->Show(false);
  // One killed in its first half second gets no shadow. A climbing one counts as dead too, hence
  // the second flag.
  if (_is_death && !_is_Crawl) co_return;
  if (const SceneObject* shadow = LoadTemplate("Prefab/Monster/Shadow/ShadowTexture")) {
    _shadow = World::Instantiate(shadow, object);
    _shadow->SetLocalPosition({0, .2f, 0});
    _shadow->SetLocalEuler({90, 0, 0});
  }
}

// ----------------------------------------------------------------------------------- a frame
void CommonMonsterBase::Update() {
  // Comes before the check for death, as a body may still be flying back.
  if (FlyBack()) return;
  if (_is_death) return;
  // Asleep, its cooldowns, knock-back and jump stand still too.
  if (SleepsOn()) return;
  KeepStatsPositive();
  CoolDown();
  BeKnockedBack();
  JumpIn();
  EyePrey();
  Groan();
  GrowFaster();
}

// A stat that overflowed is as large as can be.
void CommonMonsterBase::KeepStatsPositive() {
  // A life below 0 would become the largest number as well, so a deadly hit has to set _is_death
  // before the next frame gets here.
  for (int64_t* stat : {&_max_hp, &_hp, &_attack_number})
    if (*stat < 0) *stat = std::numeric_limits<int64_t>::max();
}

void CommonMonsterBase::CoolDown() {
  CountDown(_no_attack_time);
  WearOff();
  // The timer is left alone while a bite is ready, so the wait is counted from when the last one
  // was used up.
  if (!_is_can_attack && IsDue(_attack_cd, _attack_rate)) _is_can_attack = true;
}

// With many about, few of them groan.
void CommonMonsterBase::Groan() {
  if (!CountDown(_sound_time)) return;
  _sound_time = Chance::Float(5, 10);
  const int alive = MonsterManage::_instance ? MonsterManage::_instance->monster_life_number() : 0;
  // The inner draw is the upper end of the outer one. With 4 alive or fewer the result cannot pass
  // 4 and it groans each time; with 40, well under half the tries are heard.
  if (Chance::Int(0, Chance::Int(0, alive)) > kMostGroans) return;
  EffectSoundManager::PlaySingleMusic3D(
      AnySound(EffectSoundType::僵尸_游走1, EffectSoundType::僵尸_游走3), _audio);
}

void CommonMonsterBase::GrowFaster() {
  if (!RulesNow().enemiesSpeedUp) return;
  // With the defaults it goes 2, 4 and so on to 14, and the eighth step is cut to 15.
  if (IsDue(_add_speed_time, _add_speed_cd)) _add_speed = std::min(_add_speed + 2, kMostBonusSpeed);
}

// --------------------------------------------------------------------------- asleep and lured
void CommonMonsterBase::SleepMonster() {
  if (!is_ActivationState || _is_death) return;
  _animation->Play("Idle");
  // Also sets is_attack, which ActivationMonster has to clear again.
  StopMove();
  is_ActivationState = false;
  MarkWith("Prefab/Buff/lightning", 0);
}

void CommonMonsterBase::ActivationMonster() {
  Enemy::ActivationMonster();
  if (_target_obj && !_is_Crawl) {  // it first has to come out of the ground
    _mesh_agent->speed = RunSpeed() + _add_speed;
    WalkTo(_target_obj->Position());
  }
  // No mark means that it was neither stunned nor lured, so there is nothing to undo.
  if (!_temporary_effect) return;
  StartMove();
  is_attack = false;
  _target_obj = nullptr;
  World::Destroy(_temporary_effect);
  // The stun's mark had taken the place of the lure's, which still holds and is shown again.
  if (_only_one_target) MarkAsLured();
}

void CommonMonsterBase::SetOnlyOneTarget(SceneObject* _obj) {
  // The first lure wins; another one counts only after ComeToItself.
  if (_is_only_one_target) return;
  _is_only_one_target = true;
  _only_one_target = _obj;
  MarkAsLured();
}

void CommonMonsterBase::MarkAsLured() { MarkWith("Prefab/Buff/Attract", kOverHead); }

// What lured it is gone, and so is the mark that told of it.
void CommonMonsterBase::ComeToItself() {
  _is_only_one_target = false;
  if (_temporary_effect) World::Destroy(_temporary_effect);
}

// One mark at a time: it shows why the zombie does not do what it should.
void CommonMonsterBase::MarkWith(const char* path, float height) {
  if (_temporary_effect) World::Destroy(_temporary_effect);
  const SceneObject* mark = LoadTemplate(path);
  if (mark)
    _temporary_effect =
        World::Instantiate(mark, object->Position() + kUp * height, kNoTurn, object);
}

void CommonMonsterBase::Repel(vec3 from, float units, SceneObject* sign) {
  // Else it would be back where the hit pushed it when it wakes.
  if (std::exchange(is_Repel, false)) _mesh_agent->isStopped = false;
  Enemy::Repel(from, units, sign);
}
