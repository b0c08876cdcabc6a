/*
 * Each call of Strike does one of three things: nothing while the chain of lightning shows, the
 * squad's shield if that is ready, or else a shock at enemies near the aim point. Healing runs
 * apart from this, on a repeating timer set up in Started. Flashes sit in lists whose indexes
 * match those of the struck enemies, so Update can redraw the lines as their ends move. Delayed
 * calls take the flashes away again.
 */
#include "game/heroes/kinds/DoctorLogic.h"

#include "engine/object/World.h"
#include "engine/platform/AtQuit.h"
#include "engine/render/Marks.h"
#include "game/battle/StageDataManage.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/Enemies.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/SoldierMgr.h"

REGISTER(DoctorLogic, RoleBase)
AT_QUIT(DoctorLogic::_shield = {{DoctorLogic::_shield._skill_cd}})

namespace {

constexpr float kFlashShows = 0.25f, kHealShows = 3;  // seconds
const vec3 kHeart{0, 2, 0};                           // above an enemy's feet

// With the enemy gone, the line keeps its last points until it is cleared away.
void DrawLine(SceneObject* flash, vec3 from, const SceneObject* to) {
  Line* line = flash && to ? flash->Get<Line>() : nullptr;
  if (!line) return;
  line->SetPoint(0, from);
  line->SetPoint(1, to->Position() + kHeart);
}

void DestroyAll(std::vector<Ref<SceneObject>>& objects) {
  for (const Ref<SceneObject>& one : objects) World::Destroy(one.get());
  objects.clear();
}

}  // namespace

void DoctorLogic::SetRoleData(RoleType type) {
  RoleBase::SetRoleData(type);
  _hfz_time = SkillValue(EqSkill_Type::Time);
  _shield.OfferTo(*this);
}

// Delay and interval are equal, so the first healing comes after five seconds, not at once.
void DoctorLogic::Started() { CallRepeating(&DoctorLogic::AddHPSkill, _add_hp_cd, _add_hp_cd); }

void DoctorLogic::Update() {
  _shield.AdvanceFor(*this);
  KeepFlashesOnTargets();
}

// The lines of a shock all begin at the weapon, those of the chain at the enemy before. If that
// one is gone, `from` stays at the last one still there: with A, a lost B and C, the third line
// runs from A to C. The loops count lines, not targets, because clearing up empties the lists of
// lines and leaves the targets.
void DoctorLogic::KeepFlashesOnTargets() {
  const vec3 hands = _weapon_obj->Position();
  for (size_t i = 0; i < _attack_line_list.size(); i++)
    DrawLine(_attack_line_list[i], hands, _attack_target_list[i]);
  vec3 from = hands;
  for (size_t i = 0; i < _skill_line_list.size(); i++) {
    DrawLine(_skill_line_list[i], from, SkillTargets[i]);
    if (SkillTargets[i]) from = SkillTargets[i]->Position() + kHeart;
  }
}

// -------------------------------------------------------------------------------------- shocks
float DoctorLogic::Strike() {
  if (!Is_Skill) {
    if (_shield.IsReadyFor(*this))
      SKill_FHZ();
    else
      Shock();
  }
  return _role_data.Attack_Rate;
}

void DoctorLogic::Shock() {
  ClearUpAttack();
  _attack_target_list.clear();
  if (_launch_target_point)
    for (SceneObject* enemy :
         LiveEnemiesWithin(_launch_target_point->Position(), _role_data.Boom)) {
      // Counts those struck, not those looked at: with Shot at 3, an enemy who is already dead
      // uses up no place.
      if (static_cast<int>(_attack_target_list.size()) >= _role_data.Shot) break;
      if (!IsLiveEnemy(*enemy)) continue;  // one that burst took it along
      Strike(*enemy);
      _attack_target_list.push_back(enemy);
      _attack_line_list.push_back(Flash(_weapon_obj->Position(), *enemy));
    }
  CallLater(&DoctorLogic::ClearUpAttack, kFlashShows);
  SetRoleAction(RoleAnimationType::Attack);
  PlayShot(EffectSoundType::武器_电击);
}

// Shock and chain both come through here, so a jump hurts as much as a shock and loses nothing on
// the way.
void DoctorLogic::Strike(SceneObject& enemy) {
  HitEnemy(enemy, {_role_data.Attack, RoleType::Role_Medic});
  ShowEffectOn(enemy, _target_effect, kFlashShows, kHeart);
}

SceneObject* DoctorLogic::Flash(vec3 from, const SceneObject& enemy) {
  SceneObject* flash = ShowEffect(_weapon_obj, from, kFlashShows);
  // Drawn at once, so the line has its right ends before the next Update.
  DrawLine(flash, from, &enemy);
  return flash;
}

void DoctorLogic::ClearUpAttack() { DestroyAll(_attack_line_list); }

void DoctorLogic::Skill() {
  PlaySkillEffectSound(Female);
  SkillTargets.clear();
  DestroyAll(_skill_line_list);
  vec3 from = _weapon_obj->Position();
  // The circle is around her, not around the aim point. The gap between two targets isn't checked:
  // with a range of 15, a jump can cross almost 30 units.
  for (SceneObject* enemy : LiveEnemiesWithin(object->Position(), _skill_range)) {
    if (static_cast<int>(SkillTargets.size()) >= _skill_attack_number) break;
    if (!IsLiveEnemy(*enemy)) continue;
    Strike(*enemy);
    SkillTargets.push_back(enemy);
    _skill_line_list.push_back(Flash(from, *enemy));
    from = enemy->Position() + kHeart;
  }
  // If nobody was in reach, Strike isn't held back.
  Is_Skill = !SkillTargets.empty();
  CallLater(&DoctorLogic::CloseSkillParticle, kFlashShows);
}

// Disabled calls this too: a flag left on would keep Strike idle.
void DoctorLogic::CloseSkillParticle() {
  DestroyAll(_skill_line_list);
  Is_Skill = false;
}

// --------------------------------------------------------------------------------- care for all
void DoctorLogic::AddHPSkill() {
  // The timer runs on regardless, so one who joins later heals from the next tick.
  if (!_is_join || _is_death || StageDataManage::IsOver()) return;
  bool somebody = false;
  for (RoleController* hero : SoldierMgr::Squad()) {
    if (hero->_role_hp >= hero->_role_max_hp) continue;
    hero->RestoreHP(_role_data.Recovery_Pro);
    hero->AddBuffByObj(_add_hp_effect, kHealShows);
    somebody = true;
  }
  if (somebody) EffectSoundManager::PlaySingleMusic(EffectSoundType::医务兵加血);
}

void DoctorLogic::SKill_FHZ() {
  OpenSkill();
  // The cooldown is static, so this sets it back for all doctors. It counts from the shield's
  // beginning, not from its end.
  _shield.Restart();
  PlaySkillEffectSound(Female);
  for (RoleController* hero : SoldierMgr::Squad()) hero->Protect(_hfz_effect, _hfz_time);
  ReportSkill(RoleType::Role_Medic);
}
