// What an Animator can play: states on layers, each a clip, and the ways between them.
//
//   <animator>
//     <layer number="9">                              without a start it is empty ("None")
//       <clip name="Open" length=".3">
//         <track of="Card" scale="0 .8; 100 1 back" alpha="0 0; 60 1"/>
//         <event at=".3" call="Opened" with="3"/>     at: seconds; left out: the end
//       </clip>
//     </layer>
//     <layer number="0" start="Idle">
//       <clip name="Run" body="run hold" loop="yes"/>  body: clips of the figure; their length.
//                                                      apart="yes": a squad does not move as one
//       <go from="Idle" to="Run" when="Running"/>      when: Name !Name Name>0.5, several by spaces
//       <go from="Shoot" to="Idle" after="1"/>         after: that part of the clip
//     </layer>
//   </animator>
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Describe.h"
#include "engine/time/Ease.h"

// A value of an object that clips change by name. Systems register theirs while the program starts.
struct AnimatedProperty {
  std::string name;
  int count;  // numbers in it; 0: a text
  vec4 (*read)(SceneObject&) = nullptr;
  void (*write)(SceneObject&, vec4) = nullptr;
  std::string (*readText)(SceneObject&) = nullptr;
  void (*writeText)(SceneObject&, const std::string&) = nullptr;
};
bool AddAnimatedProperty(AnimatedProperty property);

// "_X": a value of the object's own material. The drawing side says how.
inline void (*writeMaterialValue)(SceneObject&, const std::string& name, float value) = nullptr;

struct AnimatorGraph {
  struct Key {
    float percent = 0;
    vec4 value{0};
    std::string text;
    EaseKind ease = InOutQuadratic;
  };
  struct Track {
    std::string of;                              // path below the animator's object; empty: itself
    const AnimatedProperty* property = nullptr;  // none: the material value
    std::string material;
    std::vector<Key> keys;
    vec4 ValueAt(float percent) const;
    const std::string& TextAt(float percent) const;
  };
  struct Event {
    float at;
    std::string call;
    Argument argument;
  };
  struct State {
    std::string name;
    float length = 1, speed = 1;
    std::string speedParameter;
    bool loop = false;
    bool apart = false;  // several who play it are seen at different points of its round
    std::vector<std::string> body;
    std::vector<Track> tracks;
    std::vector<Event> events;  // in time order
  };
  struct Condition {
    std::string parameter;
    char sign;  // '+' is on, '-' is off, '<', '>'
    float value;
  };
  struct Way {
    std::string from, to;  // "*": from any other state
    std::vector<Condition> when;
    float after = -1;
  };
  struct Layer {
    int number = 0;
    std::string start = "None";
    std::vector<State> states;
    std::vector<Way> ways;
    const State* Find(std::string_view name) const;
  };
  std::string path;
  std::vector<Layer> layers;  // by number

  static std::unique_ptr<AnimatorGraph> Read(const std::string& path);
};
