#include "game/heroes/HeroController.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/Agent.h"

REGISTER(HeroController, Component)

void HeroController::Created() {
  animator = object->Below<Animator>();
  agent = Get<Agent>();
}

void HeroController::Update() { animator->SetLayerWeight(1, glm::length(agent->Velocity())); }
