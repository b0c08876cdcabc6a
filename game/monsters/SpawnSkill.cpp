#include "game/monsters/SpawnSkill.h"

#include "engine/content/Words.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "game/battle/MonsterManage.h"
#include "game/monsters/EliteAnimatorController.h"
#include "game/monsters/EliteMonsterSub.h"
#include "game/monsters/Prey.h"

REGISTER(SpawnSkill, EliteSkillBase)
WORDS(SpawnSkill, m_SpawnFunction, "thrown far near")

namespace {
constexpr size_t kMost = 6;
constexpr float kBeside = 6;  // units to either side
constexpr float kNear = 12, kFar = 20, kFarthest = 50;
constexpr float kFlight = .8f, kArc = 16;  // seconds; the height of the control point
constexpr float kLooksRound = 3;           // seconds

// Who cannot walk to anybody would keep the battle from ending.
void LookRound(EliteMonsterSub& summon) {
  const SceneObject* prey = Captain();
  if (summon._is_death || !prey || summon._mesh_agent->CanReach(prey->Position())) return;
  summon.UpdateHp(Multiply(summon.CurrentHp, -2));  // twice: large numbers are rounded
}

}  // namespace

void SpawnSkill::Init(EliteMonsterBase* eliteController) {
  EliteSkillBase::Init(eliteController);
  if (const auto& ids = eliteController->baseAttribute.AllowLoadSkillID; !ids.empty())
    if (const int id = ids[static_cast<size_t>(Chance::Int(0, static_cast<int>(ids.size())))])
      _create_monster_id = id;
}

void SpawnSkill::Update() {
  EliteSkillBase::Update();
  for (auto* summons : {&m_SubElite, &m_BerElite})
    std::erase_if(*summons,
                  [](const Ref<EliteMonsterSub>& summon) { return !summon || summon->_is_death; });
  m_SkillEnable = !IsFull();
}

bool SpawnSkill::IsFull() const { return m_SubElite.size() + m_BerElite.size() >= kMost; }

void SpawnSkill::PlaySkill() {
  m_EliteMonsterBase->m_AnimatorController->m_SkillAction = [this] { Spawn(); };
  EliteSkillBase::PlaySkill();
}

void SpawnSkill::Spawn() {
  const SceneObject& elite = *m_EliteMonsterBase->object;
  if (IsFull() || !MonsterManage::_instance) return;
  switch (m_SpawnFunction) {
    case SpawnFunction::BerSpawn:
      if (EliteMonsterSub* summon = Summon(elite.Position()))
        StartRoutine(&SpawnSkill::Fly, Ref<EliteMonsterSub>(summon), elite.Position(),
                     PlaceBeside());
      break;
    case SpawnFunction::FarSpawn: {
      const auto& points = MonsterManage::_instance->_monster_create_point;
      if (!FindPoint(points, kFar, kFarthest)) return;
      if (EliteMonsterSub* summon = Summon(points[static_cast<size_t>(m_LastBirthIndex)]))
        Land(*summon);
      m_LastBirthIndex++;
      break;
    }
    case SpawnFunction::NearSpawn:
      if (!FindPoint(Navigation::Vertices(), 0, kNear)) return;
      if (EliteMonsterSub* summon = Summon(PlaceBeside())) Land(*summon);
      m_LastBirthIndex++;
      break;
  }
}

EliteMonsterSub* SpawnSkill::Summon(vec3 place) {
  SceneObject* source = m_SpawnPrefabs.empty() ? nullptr : Chance::Pick(m_SpawnPrefabs).get();
  if (!source || !source->Get<EliteMonsterSub>()) {
    Error(Where(), "has nobody to call");
    return nullptr;
  }
  SceneObject* made = MonsterManage::_instance->Summon(source, place, _create_monster_id);
  made->SetRotation(m_EliteMonsterBase->object->Rotation());
  EliteMonsterSub* summon = made->Get<EliteMonsterSub>();
  summon->_is_vanish = true;
  return summon;
}

vec3 SpawnSkill::PlaceBeside() const {
  return m_EliteMonsterBase->object->Position() +
         vec3(Chance::Float(-kBeside, kBeside), 0, Chance::Float(-kBeside, kBeside));
}

// From the last one on the last that fits; else the first one before it.
bool SpawnSkill::FindPoint(const std::vector<vec3>& points, float nearest, float farthest) {
  const auto fits = [&](int i) {
    const float distance =
        glm::distance(points[static_cast<size_t>(i)], m_EliteMonsterBase->object->Position());
    return distance > nearest && distance < farthest;
  };
  const int count = static_cast<int>(points.size());
  for (int i = count - 1; i >= m_LastBirthIndex; i--)
    if (fits(i)) {
      m_LastBirthIndex = i;
      return true;
    }
  for (int i = 0; i < std::min(count, m_LastBirthIndex); i++)
    if (fits(i)) {
      m_LastBirthIndex = i;
      return true;
    }
  return false;
}

// If its elite dies meanwhile it comes down where it is.
Routine SpawnSkill::Fly(Ref<EliteMonsterSub> summon, vec3 from, vec3 to) {
  m_BerElite.push_back(summon);
  summon->Enable(false);
  summon->_mesh_agent->Enable(false);
  const Ref<SceneObject> trail =
      m_BerTrailPrefab ? World::Instantiate(m_BerTrailPrefab, summon->object) : nullptr;
  const vec3 control = (from + to) * .5f + kUp * kArc;
  for (const double start = Time::now;
       summon && !m_EliteMonsterBase->_is_death && Time::now < start + kFlight;) {
    summon->object->SetPosition(
        Bezier(from, control, to, static_cast<float>(Time::now - start) / kFlight));
    co_await NextFrame();
  }
  if (!summon) co_return;
  if (trail) trail->Show(false);
  const vec3 place = m_EliteMonsterBase->_is_death ? summon->object->Position() : to;
  summon->object->SetPosition({place.x, to.y, place.z});
  std::erase(m_BerElite, summon);
  Land(*summon);
}

void SpawnSkill::Land(EliteMonsterSub& summon) {
  m_SubElite.push_back(&summon);
  summon.Enable(true);
  summon._mesh_agent->Enable(!summon._is_death);
  summon.CallLater([who = &summon] { LookRound(*who); }, kLooksRound);
}

void SpawnSkill::Destroyed() {
  for (EliteMonsterSub* summon : m_BerElite) {
    if (!summon) continue;
    summon->Enable(true);
    summon->_mesh_agent->Enable(!summon->_is_death);
  }
}
