// A clip: keyed turns, moves and sizes of bones over its length, with marks that tell when a step
// falls or a shot leaves. Clips carry rules, so they run without a window.
#pragma once
#include <glm/glm.hpp>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/time/Ease.h"

struct ClipKey {
  float percent = 0;  // of the clip's length
  glm::vec3 value{0};
  EaseKind ease = Smooth;  // shapes the way to this key
};

// What a clip does with one bone, relative to its rest pose. A row without keys leaves it alone.
struct ClipTrack {
  int bone;  // BoneNumber of its name
  std::vector<ClipKey> turn, move, size;
};

struct ClipMark {
  float percent;
  std::string name;
};

struct Clip {
  std::string name;
  float length = 1;  // seconds
  bool loop = false;
  float stride = 0;  // units that a round carries who hops; 0: his feet tell
  std::vector<ClipTrack> tracks;
  std::vector<ClipMark> marks;

  // The clip as a body of these styles plays it: "walk" is walk.spring, else walk.zombie, else
  // walk. Without styles any body's will do: its length and marks. None when nobody has it.
  static const Clip* Find(std::string_view name, std::span<const std::string> styles = {});
};

// Keys wrap round in a loop: the way from the last key leads on to the first.
glm::vec3 ValueAt(const std::vector<ClipKey>& keys, float percent, bool loop);

// "0 10 0 0; 50 -10 0 0 out": percent, one number for all three or each its own, the ease.
std::vector<ClipKey> ReadKeys(std::string_view text, float shift = 0,
                              glm::vec3 sign = glm::vec3(1));

// Every bone name has a number of its own, so that posing compares no texts.
int BoneNumber(std::string_view name);
std::string OtherSide(std::string bone);  // "arm.L" for "arm.R" and back; others stay
