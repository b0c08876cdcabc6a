/*
 * Throws a ball that darkens a circle where it lands, and lets another skill kill whoever stands
 * in it. The clip's action calls Throw, which starts the one MaskBullet of this boss; its Update
 * flies the ball, lands it, and then gathers the prey in the circle anew in each frame. That list
 * drives the markers and the player's view, and MoveKillSkill asks it through Covers when its blow
 * falls. The darkened picture is shared by all bullets, so they agree on it through Darkest.
 */
#include "game/bosses/pieces/MaskSkill.h"

#include <algorithm>

#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/render/PostProcess.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/heroes/RoleController.h"
#include "game/monsters/Danger.h"
#include "game/monsters/SkillAnimator.h"
#include "game/profile/PlayerDataManage.h"

namespace BossNew {

REGISTER(MaskBullet, Component)
REGISTER(MaskSkill, BossSkillBase)
REGISTER(MoveKillSkill, MoveAttackSkill)

namespace {

constexpr vec3 kOverHead{0, 4.2f, 0}, kOverAll{0, 6, 0};
constexpr float kSkullSize = 2.4f;
constexpr float kCloses = 10;  // a second: this part of what is missing
constexpr int kDeadly = 1000;  // times his life: no armour helps

void Kill(SceneObject& hero) {
  if (const auto unit = hero.Get<RoleController>())
    Hurt(hero, Multiply(unit->_role_max_hp, kDeadly));
}

void FaceCamera(SceneObject& sign) {
  if (const Camera* camera = Camera::Main()) sign.LookAt(camera->object->Position());
}

// None where the player wants no visual effects.
PostProcessProfile::Vignette* Vignette() {
  const auto* player = PlayerDataManage::_instance.get();
  const auto* scene = World::First<PostProcess>();
  // Where there is no player data, the effects count as wanted.
  if (!scene || !scene->profile || (player && !player->_save_data._effect)) return nullptr;
  return scene->profile->vignette.get();
}

}  // namespace

// ------------------------------------------------------------------------------------- flight
void MaskBullet::Created() {
  if (m_Bullet) m_Bullet->Show(false);
}

void MaskBullet::Init(float duration, vec3 shootPoint, vec3 targetPoint, float hitDistance) {
  m_Time = 0;
  m_Duration = duration;
  m_ShootPoint = shootPoint;
  m_TargetPoint = targetPoint;
  m_HitDistance = hitDistance;
  m_Bullet->SetPosition(shootPoint);
  m_Bullet->Show(true);
  // The danger sign lasts as long as the flight: at 2 flights a second, half a second.
  ShowDanger(Circle{targetPoint, hitDistance}, 1 / m_MoveSpeed);
}

void MaskBullet::Update() {
  // While the ball is on, it is in flight and nothing below runs. Once it has landed, the rest
  // runs even after the darkness ends, so that the markers get hidden and the view can open.
  if (m_Bullet->IsOn()) return Fly();
  if (m_BoomFlag && m_Time > m_Duration) {
    m_BoomFlag = false;
    m_BoomEffect->Stop();
  }
  m_Checks.clear();
  if (m_BoomFlag) {
    for (SceneObject* hero : PreyIn(Circle{m_TargetPoint, m_HitDistance})) m_Checks.push_back(hero);
    m_Time += Time::delta;
  }
  Mark();
  CloseView(!m_Checks.empty());
}

void MaskBullet::Fly() {
  if (m_Time >= 1) return Land();
  m_Bullet->SetPosition(Lerp(m_ShootPoint, m_TargetPoint, m_Time));
  m_Time += m_MoveSpeed * Time::delta;
}

void MaskBullet::Land() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::敌人召唤);
  // Up to here the time was the part of the flight done; from here it counts the seconds of
  // darkness.
  m_Time = 0;
  m_BoomEffect->object->SetPosition(m_TargetPoint);
  m_BoomEffect->Play();
  m_BoomFlag = true;
  m_Bullet->Show(false);
}

// --------------------------------------------------------------------------------------- mask
bool MaskBullet::Covers(const SceneObject& hero) const {
  return std::ranges::any_of(m_Checks, [&](const auto& one) { return one.get() == &hero; });
}

void MaskBullet::Mark() {
  // Markers are added but not removed, and used again. With three markers and one blind hero, the
  // first stands over him and the other two are hidden.
  while (m_MaskFlag.size() < m_Checks.size())
    m_MaskFlag.push_back(World::Instantiate(m_MaskFlagPrefab, object));
  for (size_t i = 0; i < m_MaskFlag.size(); i++) {
    m_MaskFlag[i]->Show(i < m_Checks.size());
    if (i >= m_Checks.size()) continue;
    m_MaskFlag[i]->SetPosition(m_Checks[i]->Position() + kOverHead);
    FaceCamera(*m_MaskFlag[i]);
  }
}

void MaskBullet::CloseView(bool on) {
  auto* vignette = Vignette();
  // Without a vignette an image covers the screen instead. It is made when first needed, then
  // shown and hidden.
  if (!vignette && on && !m_View) m_View = World::Instantiate(m_MaskImage);
  if (m_View) m_View->Show(on && !vignette);
  if (!vignette || (!on && m_Closed == 0)) return;
  m_Vignette = vignette;
  // While no bullet darkens the picture, its intensity is the open one and worth keeping. Read
  // later, it would be a darkened value, and the picture would never open fully again.
  if (Darkest() == 0) m_OpenIntensity = vignette->intensity.value;
  // Closes by a part of what is missing: at 0.02 seconds a frame from 0 to 0.2, then to 0.36. The
  // limit of 1 keeps a long frame from overshooting.
  const float closed = Lerp(m_Closed, on ? 1.f : 0.f, std::min(1.f, Time::delta * kCloses));
  // Easing alone would only creep towards 0, so the last hundredth is cut off.
  SetView(on || closed > .01f ? closed : 0);
}

float MaskBullet::Darkest() {
  float darkest = 0;
  for (const MaskBullet* one : World::All<MaskBullet>()) darkest = std::max(darkest, one->m_Closed);
  return darkest;
}

void MaskBullet::SetView(float closed) {
  // Set before Darkest is asked, which reads it too. The darkest bullet decides, so one that opens
  // does not brighten what another keeps dark. From an open 0.2, a darkest of 0.5 gives 0.6.
  m_Closed = closed;
  const float darkest = Darkest();
  m_Vignette->intensity.Override(Lerp(m_OpenIntensity, 1.f, darkest));
  m_Vignette->smoothness = {darkest, darkest > 0};
}

void MaskBullet::Destroyed() {
  // The picture outlives this bullet, so its share must be taken back. A value above 0 means
  // CloseView has set m_Vignette.
  if (m_Closed > 0) SetView(0);
  if (m_View) World::Destroy(m_View);
}

// -------------------------------------------------------------------------------------- throw
void MaskSkill::Init(BossController* bossController, int id) {
  BossSkillBase::Init(bossController, id);
  m_MaskBullet->object->SetParent(AllBullet());  // it does not follow the boss
}

void MaskSkill::PlaySkill() {
  Clip().m_SkillAction = [this] { Throw(); };
  BossSkillBase::PlaySkill();
}

void MaskSkill::Update() {
  CoolDown();
  if (!IsActive() || !Target()) return;
  Clip().m_TargetPoint = Target()->Position();
  LookAtTarget();
}

void MaskSkill::Throw() const {
  // The prey may be gone by the time the clip throws; then no ball flies.
  if (Target())
    m_MaskBullet->Init(data.Duration, m_Hand->Position(), Target()->Position(), data.Attack_Range);
}

void MaskSkill::Destroyed() {
  // The bullet hangs under another parent since Init, so it does not go with the boss by itself.
  if (m_MaskBullet) World::Destroy(m_MaskBullet->object);
}

// --------------------------------------------------------------------------------------- kill
void MoveKillSkill::PlaySkill() {
  MoveAttackSkill::PlaySkill();
  // Set after the base class has played, so this action stands whatever that call put there.
  Clip().m_SkillAction = [this] { KillOrHit(); };
}

void MoveKillSkill::Announce() {
  MoveAttackSkill::Announce();
  const auto mask = Get<MaskSkill>();
  if (!mask || !mask->m_MaskBullet->IsDark()) return;
  const Cone blow = Reach();
  // The skull hangs over the middle of the blow: with a reach of 6, 3 units ahead of its tip and 6
  // above it.
  SceneObject* skull = ShowEffect(mask->m_MaskBullet->m_MaskFlagPrefab,
                                  blow.tip + blow.forward * (blow.reach / 2) + kOverAll,
                                  m_BossController->TimeTo(BlowEvent()));
  skull->SetScale(kSkullSize);
  FaceCamera(*skull);
  m_BossController->AddBuffByObj(skull);
}

void MoveKillSkill::KillOrHit() const {
  const auto mask = Get<MaskSkill>();
  for (SceneObject* hero :
       PreyIn(Cone{object->Position(), object->Forward(), data.Attack_Range, m_HitAngle})) {
    // Asked at the moment of the blow: who has left the darkness since the announcement takes just
    // the plain hit below.
    if (mask && mask->m_MaskBullet->Covers(*hero)) Kill(*hero);
    Hurt(*hero, data.Attack);
  }
}

}  // namespace BossNew
