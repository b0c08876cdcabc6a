/*
 * Runs the life of elites and bosses from set-up to corpse. InitAttribute scales the table row and
 * dresses the body; afterwards UpdateHp takes every change of life and calls Die when none is
 * left. Die either schedules ResurrectionBoss or finishes through BossDie, which hands out loot
 * and clears the body away. The clip of the fall drives the rest by its events: BeginsToFall, then
 * HasFallen. _is_death is the switch they share: while it is set, Update and UpdateHp do nothing.
 */
#include "game/monsters/MonsterBase.h"

#include <cmath>
#include <limits>
#include <numbers>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/render/Figure.h"
#include "engine/render/Marks.h"
#include "engine/render/Visual.h"
#include "engine/time/Chance.h"
#include "engine/time/Timers.h"
#include "engine/time/Tween.h"
#include "game/battle/Mode.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/StageDataManage.h"
#include "game/battle/hud/ArrowUITipControl.h"
#include "game/battle/hud/EnemyDirectTip.h"
#include "game/bosses/BossBlood.h"
#include "game/bosses/BossEntrance.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/effects/Falls.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"
#include "game/menus/GM.h"
#include "game/monsters/Loot.h"
#include "game/monsters/Prey.h"
#include "game/progression/AchievementManager.h"
#include "game/services/SdkHolder.h"

using DataStruct::MonsterType;

REGISTER(MonsterBase, Enemy)

namespace {

constexpr float kSparkPause = .25f;  // seconds
constexpr float kChest = 3;          // height of the sparks
constexpr float kComesBack = 2;      // seconds, in escapes
constexpr int kStrongerThen = 10;
constexpr float kBodyGone = 3;
constexpr float kClimbLasts = 4, kBurstLasts = 4, kPales = .4f;  // seconds
constexpr float kFlat = .45f;                                    // of its height
constexpr vec4 kDeadColor{.36f, .37f, .42f, 1};
constexpr float kBossShadow = 1.9f, kBossShade = .62f;  // wider and darker than any other
constexpr float kFlash = .3f;  // many shots hit it at once: it stays in its colours

// What is about to burst trembles and swells.
void Swell(SceneObject& body, float burstsIn) {
  constexpr float kSwells = .6f;                 // seconds, the last of them
  constexpr float kBy = .16f, kTrembles = .04f;  // of its size
  constexpr float kTimes = 9;                    // to and fro
  // The size is captured before the swelling begins, so the last step can restore it exactly.
  const auto swell = [&body, size = body.Scale()](float part) {
    if (part >= 1) return body.SetScale(size);
    const float tremble = kTrembles * std::sin(part * kTimes * 2 * std::numbers::pi_v<float>);
    body.SetScale(size * (1 + part * kBy + vec3(tremble, -tremble, tremble)));
  };
  // Delayed so that it ends with the burst: if that is 2 seconds away, the swelling starts after
  // 1.4.
  CountTo(&body, 0, 1, kSwells, swell).Ease(Linear).Delay(burstsIn - kSwells);
}

}  // namespace

// ------------------------------------------------------------------------------------ set-up
void MonsterBase::Created() {
  _mesh_agent = Get<Agent>();
  boss_Animator = object->Below<Animator>(true);
}

void MonsterBase::Started() {
  // Only the standard gun effect is exchanged; a template with an effect of its own keeps it.
  if (SdkHolder::IsUseGreenBlood() && _hit_effect && _hit_effect->name == "FX_Hit_gun")
    _hit_effect = const_cast<SceneObject*>(LoadTemplate("GreenBloodEffect/FX_Hit_gun"));
  if (SceneObject* captain = Captain()) PlayerRoleTarget = captain;
}

// Needs the battle's managers to be in place already, since BattleStrength::Now reads them here
// once. The scaled values overwrite those in this monster's own copy of the row, so later readers
// of baseAttribute see them too.
void MonsterBase::InitAttribute(int MonsterID) {
  baseAttribute = ReadMonsterTable::_Instance->GetDataByID(MonsterID);
  const EnemyStats stats =
      Scale(baseAttribute.HP, baseAttribute.Attack, BattleStrength::Now(), scaling_);
  baseAttribute.HP = TotleHp = CurrentHp = stats.hp;
  baseAttribute.Attack = AttackNumber = stats.attack;
  _skill_attack_scale = stats.skillAttackScale;
  RecoverMonsterSpeed();

  if (IsBoss()) {
    baseAttribute.Skin = std::max(baseAttribute.Skin, 0);
    // Skins count from 1 in the table: Skin 3 is index 2, while 0 and 1 both mean the first.
    WearSkin(static_cast<size_t>(std::max(baseAttribute.Skin - 1, 0)));
    // A boss's body stays by default, but BossDie turns this on again where the mode clears bodies
    // away.
    _is_vanish = false;
    if (ArrowUITipControl::_instance)
      ArrowUITipControl::_instance->AddArrowTip(object, ArrowUITipControl::kBoss);
    object->Add<BossBlood>()->InitBlood(TotleHp, false, _blood_obj, 0);
    if (!IsTowerBattle()) object->Add<BossEntrance>();  // there dozens come
  }
  // Asks for the scaling, not the type: a class that sets another scaling_ keeps the size of its
  // template.
  if (scaling_ == EnemyScaling::Boss) object->SetScale(baseAttribute.Size);
  if (const SceneObject* shadow = LoadTemplate("Prefab/Monster/Shadow/ShadowTexture")) {
    _shadow = World::Instantiate(shadow, object);
    _shadow->SetLocalPosition({0, .2f, 0});
    _shadow->SetLocalEuler({90, 0, 0});
    _shadow->SetScale(2.5f);
    if (Decal* spot = _shadow->Get<Decal>(); spot && IsBoss()) {
      spot->radius = kBossShadow;
      spot->color.a = kBossShade;
    }
  }
}

void MonsterBase::WearSkin(size_t index) {
  // Has to come before the clamp: on an empty list size() - 1 would wrap around to a huge index.
  if (_materials_list.empty()) return;
  const Material* skin = _materials_list[std::min(index, _materials_list.size() - 1)];
  for (SceneObject* part : _change_material_obj)
    if (Visual* visual = part ? part->Get<Visual>() : nullptr) visual->SetMaterial(skin);
}

void MonsterBase::SetUIState(int _monster_id, const Material* _new_material) {
  // Counting as dead keeps Update and UpdateHp from touching a mere exhibit. Its row stays
  // unscaled.
  _is_death = true;
  if (_blood_obj) _blood_obj->Show(false);
  baseAttribute = ReadMonsterTable::_Instance->GetDataByID(_monster_id);
  if (!_new_material) return;
  for (SceneObject* part : _change_material_obj)
    if (Visual* visual = part ? part->Get<Visual>() : nullptr) visual->look = _new_material;
}

// ----------------------------------------------------------------------------------- a frame
void MonsterBase::Update() {
  if (_is_death) return;
  // A negative value is taken for an overflow and becomes the largest int64. Death is not mistaken
  // for one, as Die sets CurrentHp to 0.
  for (int64_t* stat : {&TotleHp, &CurrentHp, &AttackNumber})
    if (*stat < 0) *stat = std::numeric_limits<int64_t>::max();
  WearOff();
  ShowDistance();
  SleepsOn();
}

void MonsterBase::ShowDistance() {
  EnemyDirectTip* mark = Get<EnemyDirectTip>();
  const SceneObject* captain = Captain();
  if (!mark || !captain) return;
  const float distance = glm::distance(captain->Position(), object->Position());
  mark->UpdataDistance(static_cast<int>(distance), SoldierMgr::_instance->_Scout_life);
}

void MonsterBase::HideAs(const char* tag) {
  object->SetTag(tag);
  if (Collider* body = Get<Collider>()) body->Enable(false);
}

void MonsterBase::ShowUp() {
  object->SetTag("MonsterBoss");
  // A dead one gets its tag back but not its collider, so a corpse blocks nothing.
  if (Collider* body = Get<Collider>()) body->Enable(!_is_death);
}

void MonsterBase::StopMove() {
  if (!_mesh_agent) return;
  _mesh_agent->speed = 0;
  // Heading for its own place drops the old path; with the speed alone at 0 it would walk on as
  // soon as the speed came back.
  _mesh_agent->SetDestination(object->Position());
}

void MonsterBase::StartMove() {
  if (!_mesh_agent || !_mesh_agent->OnMesh() || !PlayerRoleTarget) return;
  HeadFor(*_mesh_agent, PlayerRoleTarget->Position(), _is_only_one_target);
  _mesh_agent->speed = moveSpeed();
}

void MonsterBase::SleepMonster() {
  if (!is_ActivationState) return;
  StopMove();
  is_ActivationState = false;
}

Routine MonsterBase::RecoverAttack_Rate() {
  co_await Seconds(baseAttribute.Attack_Rate);
  IsAttack_Rate = false;
}

bool MonsterBase::MayAttack() const { return is_ActivationState && !StageDataManage::IsOver(); }

// ------------------------------------------------------------------------- what is done to it
void MonsterBase::UpdateHp(int64_t Value) {
  if (_is_death) return;
  const int64_t change = Felt(Value);
  // In tower battles only healing moves the bar from here.
  if (change >= 0 || !IsTowerBattle()) MoveBar(change);
  // Healing stops at TotleHp, but life already above it is not cut: of 100, 90 plus 30 gives 100,
  // while 150 stays 150.
  CurrentHp = std::min(Add(CurrentHp, change), std::max(TotleHp, CurrentHp));
  if (CurrentHp <= 0) return Die();

  // Restarted on every change, so the flash lasts until a tenth of a second after the latest one.
  StopRoutine(&MonsterBase::SetHitColor);
  StartRoutine(&MonsterBase::SetHitColor);
  if (!_hit_effect || Time::now <= BeHitTimePass ||
      (GM::_instance && GM::_instance->m_HideHitEffect()))
    return;
  // At most one spark in a quarter of a second, however many shots land.
  BeHitTimePass = Time::now + kSparkPause;
  ShowEffect(_hit_effect, object->Position() + kUp * kChest, 3)->SetScale(1.4f);
}

void MonsterBase::MoveBar(int64_t change) {
  const auto bar = Get<BossBlood>();
  if (!bar) return;
  // The bar wants a loss as a positive number.
  if (change < 0)
    bar->ReduceBlood(Multiply(change, -1), _hit_scale > 1, vec3(0));
  else
    bar->AddBlood(change);
}

bool MonsterBase::ComesBack() const { return IsBoss() && _is_reward && RulesNow().bossComesBack; }

void MonsterBase::Die() {
  CurrentHp = 0;
  StageDataManage* battle = StageDataManage::_instance;
  // This death is not final: no loot, no kill counted, no BossDie. The collider is off and
  // _is_death set until ResurrectionBoss undoes both.
  if (ComesBack()) {
    _is_death = true;
    EndBuffs();
    StopMove();
    if (Collider* body = Get<Collider>()) body->Enable(false);
    CallLater(&MonsterBase::ResurrectionBoss, kComesBack);
    return;
  }
  BossDie();
  _is_death = true;
  if (_shadow) _shadow->Show(false);
  if (!battle) return;
  if (baseAttribute.Type == MonsterType::Elite) battle->Kill_ELITE();
  if (!IsBoss()) return;
  battle->Kill_BOSS();
  if (AchievementManager::_instance)
    AchievementManager::_instance->CompleteAchievementByType(
        DataStruct::AchievementType::Kill_Boss_Monster, 1, baseAttribute.Key, true);
}

void MonsterBase::BossDie() {
  if (MonsterManage::_instance) MonsterManage::_instance->MonsterDeath();
  StopMove();
  if (Collider* body = Get<Collider>()) body->Enable(false);
  if (auto mark = Get<EnemyDirectTip>()) mark->DestroyDirect();
  // Detached, so that the body does not go when its former parent does.
  object->SetParent(nullptr);
  if (RulesNow().bodiesVanish || IsEndlessEpic()) _is_vanish = true;
  if (_is_vanish) {
    // Removal and shrinking share the same 3 seconds, so it has dwindled by the time it goes.
    World::Destroy(object, kBodyGone);
    ShrinkBefore(object, kBodyGone);
  }
  EndBuffs();
  if (_is_reward) DropItem();
  const bool isBoss = IsBoss() && _is_reward;  // not his copy
  if (isBoss && IsEpicBattle() && !MonsterManage::IsBattleOver())
    EffectSoundManager::PlayLoopMusic(RulesNow().AnySong(), false);
}

void MonsterBase::ClimbsOut() { ShowEffect(_climb_effect, object->Position(), kClimbLasts); }

// Needs the falling clip to be running already, because TimeTo measures how far off its HasFallen
// event is.
void MonsterBase::BeginsToFall() {
  std::vector<vec3> squad;
  for (const RoleController* hero : SoldierMgr::Squad()) squad.push_back(hero->object->Position());
  FallBeside(squad, *object, *boss_Animator);
  willBurst_ = _burst_effect;
  if (willBurst_) Swell(*boss_Animator->object, TimeTo("HasFallen"));
}

void MonsterBase::HasFallen() {
  // Clearing the flag as it is read allows one burst for each fall. A boss that will come back
  // keeps its colours.
  if (std::exchange(willBurst_, false)) Burst();
  if (!ComesBack()) StartRoutine(&MonsterBase::LoseColor);
}

void MonsterBase::Burst() {
  // Across the ground the body's own point counts, as it may lie away from the object; the height
  // is the object's.
  vec3 place = object->Below<Figure>()->PointAt("aim");  // some fall far
  place.y = object->Position().y;
  ShowEffect(_burst_effect, place, kBurstLasts);
  PlaySoundNamed("boss_bursts");
  if (SoldierMgr::_instance) SoldierMgr::_instance->DOShakePosition();
}

Routine MonsterBase::LoseColor() {
  SceneObject* body = boss_Animator->object;
  vec3 size = body->Scale();
  size.y *= kFlat;
  ScaleTo(body, size, kPales).Ease(Smooth);
  for (float part = 0; part < 1;) {
    // Capped at 1, so the last pass sets the full grey however long the frame was.
    part = std::min(1.f, part + Time::delta / kPales);
    for (Visual* visual : body->AllBelow<Visual>()) {
      visual->SetValue("_Gray", vec4(part));
      visual->SetValue("_GrayColor", kDeadColor);
    }
    co_await NextFrame();
  }
}

float MonsterBase::TimeTo(const char* event) const { return boss_Animator->TimeTo(event); }

void MonsterBase::EndWarnings() {
  // Only effects with a Zone are warnings; other buffs stay.
  for (const auto& effect : _buff_list)
    if (effect && effect->Get<Zone>()) World::Destroy(effect);
}

void MonsterBase::DropItem() { DropLoot(baseAttribute, object->Position()); }

// Builds on the values the last life ended with, so they compound: an attack of 50 becomes 500,
// and 5000 if it returns once more. _is_death is cleared first, since it counts as dead until
// then.
void MonsterBase::ResurrectionBoss() {
  _is_death = false;
  ActivationMonster();
  AttackNumber = Multiply(AttackNumber, kStrongerThen);
  baseAttribute.Attack = Multiply(baseAttribute.Attack, kStrongerThen);
  CurrentHp = TotleHp = Multiply(TotleHp, kStrongerThen);
  if (const auto bar = Get<BossBlood>()) bar->InitBlood(CurrentHp, false, nullptr, 0);
  StartMove();
  if (Collider* body = Get<Collider>()) body->Enable(true);
  if (_resurrection_Buff) _resurrection_Buff->Show(true);
  // WearSkin caps the index, so the draw cannot reach past the list.
  WearSkin(static_cast<size_t>(Chance::Int(0, static_cast<int>(_materials_list.size()))));
}

Routine MonsterBase::SetHitColor() {
  SetColor(kFlash);
  co_await Seconds(.1f);
  SetColor(0);
}

void MonsterBase::SetColor(float flash) {
  for (Visual* visual : object->AllBelow<Visual>()) visual->SetValue("_HitBoss", vec4(flash));
}

// A boss in a rage breaks free of what holds it: it would stand there as long as it rages.
void MonsterBase::DownMonsterSpeed(float factor, float seconds, SceneObject* sign) {
  // Factors multiply, so a pace of .5 slowed by .5 gives .25. From 0 no product would ever rise,
  // so a factor of 1.5 is then passed on by itself.
  const bool breaksFree = factor > 1 && pace_ == 0;
  Enemy::DownMonsterSpeed(breaksFree ? factor : pace_ * factor, seconds, sign);
  // A full stop also drops the path at once.
  if (factor == 0) StopMove();
}

void MonsterBase::SetOnlyOneTarget(SceneObject* _obj) {
  // StartMove passes this flag on to HeadFor along with the new target's place.
  _is_only_one_target = true;
  _only_one_target = PlayerRoleTarget = _obj;
}
