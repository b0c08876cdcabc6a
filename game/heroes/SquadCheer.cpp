#include "game/heroes/SquadCheer.h"

#include <algorithm>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "game/foundation/effects/Effects.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/HeroKind.h"
#include "game/heroes/RoleBase.h"
#include "game/heroes/RoleController.h"
#include "game/heroes/Soldier.h"
#include "game/heroes/SoldierMgr.h"
#include "game/monsters/MonsterBase.h"

namespace {

// Facing the player, each at another moment, again and again until the result covers it.
Routine Jump(SoldierMgr& squad) {
  constexpr int kJumps = 3;
  constexpr float kEach = .83f, kRuns = 1;
  const std::vector<Ref<Soldier>> soldiers = squad._soldiers;
  const quat facing =
      squad.cam ? LookRotation(glm::cross(kUp, squad.cam->object->Right())) : kNoTurn;
  for (int jump = 0; jump < kJumps && squad._captain; jump++) {  // a boss's burst may hit them
    ShowEffect(LoadTemplate("Prefab/Effect/FX_Confetti"), squad.HandleOnGetCaptainPosition(), 4,
               facing);
    for (const Ref<Soldier>& soldier : soldiers) {
      RoleController* hero = soldier ? soldier->Get<RoleController>() : nullptr;
      const bool isRunning = soldier && glm::length(soldier->Passes().pace) > kRuns;
      if (hero && !hero->_is_death && hero->_role_base && !isRunning) {
        soldier->object->SetRotation(facing);
        hero->LowerWeapon();  // arms up
        hero->_role_base->SetRoleAction(RoleAnimationType::Upgrade);
      }
      co_await Seconds(kEach / static_cast<float>(soldiers.size()));
    }
  }
}

bool WillBossBurst() {
  return std::ranges::any_of(World::All<MonsterBase>(), &MonsterBase::WillBurst);
}

// One after the other, each with another call, and nobody into a boss's burst.
Routine CallOut() {
  constexpr int kMostHeard = 3;
  constexpr float kApart = .24f, kLongestFall = .9f, kBang = .25f;  // all before the result opens
  std::vector<Ref<RoleController>> heroes;
  for (RoleController* hero : SoldierMgr::Squad())
    if (!hero->_is_death && std::ssize(heroes) < kMostHeard) heroes.push_back(hero);
  float waited = 0;
  for (; waited < kLongestFall && WillBossBurst(); waited += Time::delta) co_await NextFrame();
  if (waited > 0) co_await Seconds(kBang);
  int call = 0;
  for (const Ref<RoleController>& hero : heroes) {
    if (!hero) continue;
    const int first = static_cast<int>(KindOf(hero->_role_type).voice.calls);
    EffectSoundManager::PlaySingleMusic(static_cast<EffectSoundType>(first + call++));
    co_await Seconds(kApart);
  }
}

}  // namespace

void JumpForJoy(SoldierMgr& squad) {
  if (!squad._captain) return;
  for (const Ref<Soldier>& soldier : squad._soldiers) soldier->StayHere();
  squad.StartRoutine(Jump(squad));
}

void CheerAloud(SoldierMgr& squad) { squad.StartRoutine(CallOut()); }
