#include "game/monsters/SpawnSkill.h"

#include "engine/content/Words.h"
#include "engine/navigation/Agent.h"
#include "engine/navigation/Navigation.h"
#include "engine/object/World.h"
#include "engine/time/Chance.h"
#include "game/battle/MonsterManage.h"
#include "game/monsters/EliteAnimatorController.h"
#include "game/monsters/EliteMonsterSub.h"

REGISTER(SpawnSkill, EliteSkillBase)
WORDS(SpawnSkill, m_SpawnFunction, "thrown far near")

namespace {
constexpr size_t kMost = 6;
constexpr float kBeside = 6;  // units to either side
constexpr float kNear = 12, kFar = 20, kFarthest = 50;
constexpr float kFlight = .8f, kArc = 16;  // seconds; the height of the control point
constexpr float kLooksRound = 3;           // seconds, until whoever stands nowhere is gone
constexpr int64_t kDeadly = 99999999999999;
}  // namespace

void SpawnSkill::Init(EliteMonsterBase* eliteController) {
  EliteSkillBase::Init(eliteController);
  if (const auto& ids = eliteController->baseAttribute.AllowLoadSkillID; !ids.empty())
    if (const int id = ids[static_cast<size_t>(Chance::Int(0, static_cast<int>(ids.size())))])
      _create_monster_id = id;
}

void SpawnSkill::Update() {
  EliteSkillBase::Update();
  std::erase_if(m_SubElite,
                [](const Ref<EliteMonsterSub>& summon) { return !summon || summon->_is_death; });
  m_SkillEnable = m_SubElite.size() < kMost;
}

void SpawnSkill::PlaySkill() {
  m_EliteMonsterBase->m_EliteAnimatorController->m_SkillAction = [this] { Spawn(); };
  EliteSkillBase::PlaySkill();
}

void SpawnSkill::Spawn() {
  const SceneObject& elite = *m_EliteMonsterBase->object;
  if (m_EliteMonsterBase->m_EliteState == EliteState::Die || !MonsterManage::_instance) return;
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
  if (m_SpawnPrefabs.empty()) return nullptr;
  SceneObject* made =
      MonsterManage::_instance->Send(Chance::Pick(m_SpawnPrefabs), place, _create_monster_id);
  EliteMonsterSub* summon = made ? made->Get<EliteMonsterSub>() : nullptr;
  if (!summon) return nullptr;
  made->SetRotation(m_EliteMonsterBase->object->Rotation());
  summon->_is_vanish = true;
  MonsterManage::_instance->UpdateNumberText();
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

Routine SpawnSkill::Fly(Ref<EliteMonsterSub> summon, vec3 from, vec3 to) {
  summon->Enable(false);
  summon->_mesh_agent->Enable(false);
  if (m_BerTrailPrefab) World::Instantiate(m_BerTrailPrefab, summon->object);
  const vec3 control = (from + to) * .5f + kUp * kArc;
  for (const double start = Time::now; summon && Time::now < start + kFlight;) {
    summon->object->SetPosition(
        Bezier(from, control, to, static_cast<float>(Time::now - start) / kFlight));
    co_await NextFrame();
  }
  if (!summon) co_return;
  summon->object->SetPosition(to);
  summon->Enable(true);
  summon->_mesh_agent->Enable(!summon->_is_death);
  Land(*summon);
}

void SpawnSkill::Land(EliteMonsterSub& summon) {
  m_SubElite.push_back(&summon);
  const Ref<EliteMonsterSub> who = &summon;
  summon.CallLater(
      [who] {
        if (!who->_is_death && !who->_mesh_agent->OnMesh()) who->UpdateHp(-kDeadly);
      },
      kLooksRound);
}
