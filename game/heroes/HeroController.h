// Legs of a figure that an agent walks: the faster it goes, the more it runs.
#pragma once
#include "engine/object/Component.h"

class Agent;
class Animator;

class HeroController : public Component {
 public:
  Ref<Animator> animator;
  Ref<Agent> agent;

  void Created() override;
  void Update() override;
};
