// A red rim tells where a blow will land. It fills, and is all red just before the blow. Where it
// burns already it is dark. Nothing else is red on the ground. Take the shape that the blow asks
// PreyIn with:
//
//   const Cone blow{object->Position(), object->Forward(), 6, 30};
//   ShowDanger(blow, .8f);
#pragma once
#include "game/monsters/Prey.h"

// It goes by itself, earlier with its wearer, who takes it along.
SceneObject* ShowDanger(const Circle& where, float seconds, SceneObject* wearer = nullptr);
SceneObject* ShowDanger(const Cone& where, float seconds, SceneObject* wearer = nullptr);
SceneObject* ShowDanger(const Box& where, float seconds, SceneObject* wearer = nullptr);

// Where it hurts all the time, in flames or wind: dark.
SceneObject* ShowBurning(const Cone& where, float seconds, SceneObject* wearer);
