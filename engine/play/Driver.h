// Plays without a hand: loads scenes, lets frames pass, taps what a finger could tap, reads what
// the screen says. Tests use it, and the game that plays by itself.
//
//   drive::Load("MainUIScene");
//   ASSERT_TRUE(drive::Tap("TopBar/Gems"));          false, and a log line that says what covers it
//   EXPECT_TRUE(drive::Until([] { return World::SceneName() == "Scene_city_01"; }, 5));
#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/object/World.h"
#include "engine/render/Pixels.h"

namespace drive {

// Seconds that a frame takes on a machine that stutters. None: each is one step of the rules.
inline std::function<float()> stutter;

void Load(const std::string& scene);                                 // and its first frame
void Frames(int count);                                              // steps of the rules
void Seconds(float seconds);                                         // real time
bool Until(const std::function<bool()>& done, float atMostSeconds);  // false: it never came

// Objects by path: the first part is looked for anywhere in the scene, hidden ones too.
SceneObject* At(std::string_view path);
bool IsShown(std::string_view path);  // there, visible, and its fade groups let it be seen
// As it is read: without colour marks; of it or below it.
std::string TextAt(std::string_view path);
bool Tap(std::string_view path);  // as soon as a player can have seen it
bool Tap(SceneObject* object);
void Drag(vec2 from, vec2 to, int frames = 6, int rests = 0);  // rests: lists do not glide on
void ScrollTo(SceneObject& object);  // drags its scroll view until it is in sight
void Stick(float x, float y);        // stays pushed until told otherwise
void PressBack();                    // Escape

// What the screen shows now, in any size. Needs a gpu::Context.
Pixels Screenshot(glm::ivec2 pixels, int samples = 0);

}  // namespace drive
