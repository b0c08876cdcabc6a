// Sparks, bangs and smoke: copies of a template that go by themselves. Without a template they
// show nothing and answer none.
#pragma once
#include "engine/object/Math.h"

class SceneObject;

SceneObject* ShowEffect(const SceneObject* source, vec3 place, float seconds,
                        const quat& turn = kNoTurn);
// Goes with whom it is on.
SceneObject* ShowEffectOn(SceneObject& wearer, const SceneObject* source, float seconds,
                          vec3 above = vec3(0));

// A ring or a sign grows out of its middle and shrinks back into it: seen at its full size from one
// frame to the next it would seem to blink.
void Unfold(SceneObject* sign);
void FoldUp(SceneObject* sign);

// Whom rules put somewhere else at once is seen on his way.
void ShowFlight(SceneObject* who, vec3 from);

// Who is taken away in so many seconds shrinks before that, and is as good as gone at its end.
inline constexpr float kVanishes = .9f;  // seconds
void ShrinkBefore(SceneObject* body, float seconds);

// The parent of all that flies or burns in a battle, none in the menu.
SceneObject* AllBullet();
