#include "game/battle/scenery/TransparentControl.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "engine/render/PostProcess.h"
#include "engine/render/Visual.h"
#include "game/battle/scenery/GlobalConfig.h"
#include "game/foundation/Distance.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/MonsterBase.h"

REGISTER(TransparentControl, Component)

namespace {
constexpr float kBeside = 1.4f;     // one look alone slips between two houses
constexpr float kSeeThrough = .5f;  // what is left of a house
constexpr float kReturn = .2f;      // as fast as it faded
constexpr float kInSight = 32;      // units from the leader
}  // namespace

void TransparentControl::UpdatePostPrecessController() {
  const GlobalConfig* config = GlobalConfig::_instance;
  if (auto post = Get<PostProcess>(); post && config) post->Enable(config->bOpenPerformanceMode);
}

std::vector<Ref<SceneObject>> TransparentControl::Watched() const {
  std::vector<Ref<SceneObject>> watched{targetObject};
  for (const RoleController* hero : SoldierMgr::Squad())
    if (hero->object != targetObject) watched.push_back(hero->object);
  if (const SoldierMgr* squad = SoldierMgr::_instance)
    for (const Ref<Soldier>& waiting : squad->_land_solid_list)
      if (waiting) watched.push_back(waiting->object);
  for (SceneObject* enemy : World::AllWithTag("MonsterBoss"))
    if (const MonsterBase* boss = enemy->Get<MonsterBase>(); boss && boss->IsBoss())
      watched.push_back(enemy);
  std::erase_if(watched, [leader = targetObject->Position()](const Ref<SceneObject>& who) {
    return Distance2(who->Position(), leader) > kInSight * kInSight;
  });
  return watched;
}

void TransparentControl::LookAtNext() {
  const GlobalConfig* config = GlobalConfig::_instance;
  if (!targetObject || (config && config->bShowBuilding)) return watched_.clear();
  if (next_ >= watched_.size()) {
    watched_ = Watched();
    next_ = 0;
    round_++;
  }
  if (const SceneObject* who = watched_[next_++].get()) LookAt(who->Position() + kUp * height);
}

void TransparentControl::LookAt(vec3 place) {
  const vec3 from = object->Position();
  for (const float side : {-kBeside, 0.f, kBeside}) {
    const vec3 way = place + object->Right() * side - from;
    for (const RayHit& hit : Physics::RayAll(from, glm::normalize(way), glm::length(way),
                                             MaskOf(Layer::TransparentObj, Layer::SceneBounds))) {
      Visual* visual = hit.object ? hit.object->Below<Visual>() : nullptr;
      if (!visual) continue;
      auto house =
          std::ranges::find(houses_, visual, [](const House& h) { return h.visual.get(); });
      if (house == houses_.end()) house = houses_.insert(house, {visual});
      house->round = round_;
    }
  }
}

void TransparentControl::Fade(House& house, float step) const {
  const bool hides = !watched_.empty() && house.round >= round_ - 1;
  house.faded = Clamp01(house.faded + (hides ? step : -step * kReturn));
  vec4 color = house.visual->Value("_MainColor", vec4(1));
  color.a = Lerp(1.f, kSeeThrough, house.faded);
  house.visual->SetValue("_MainColor", color);
}

void TransparentControl::LateUpdate() {
  LookAtNext();
  std::erase_if(houses_, [](const House& house) { return !house.visual; });
  for (House& house : houses_) Fade(house, Time::delta / fadeTime);
  std::erase_if(houses_, [](const House& house) { return house.faded <= 0; });
}
