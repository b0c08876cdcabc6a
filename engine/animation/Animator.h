// Plays the states of an AnimatorGraph: moves parts of the interface, tells a Figure its clips, and
// calls operations of its object's components at the moments the clips name. Runs without a window,
// because clips carry rules.
#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/animation/AnimatorGraph.h"
#include "engine/animation/Gait.h"
#include "engine/object/Component.h"

class Animator : public Component {
 public:
  const AnimatorGraph* graph = nullptr;
  bool unscaled = false;  // plays on in a pause
  float speed = 1;
  FIELDS(graph, unscaled, speed)

  // From its beginning, also when it runs already. On a hidden object: when it is shown. "None"
  // gives back the values that the clips of this layer had found.
  void Play(std::string_view state, int layer = 0);
  void SetGraph(const AnimatorGraph* other);  // start states anew, parameters stay

  void SetBool(std::string_view name, bool on) { parameters_[std::string(name)] = on; }
  void SetFloat(std::string_view name, float value) { parameters_[std::string(name)] = value; }
  void SetTrigger(std::string_view name);      // waits until a way uses it
  void ResetTriggers() { triggers_.clear(); }  // all that still wait
  float GetFloat(std::string_view name) const;

  std::string State(int layer = 0) const;
  float Progress(int layer = 0) const;  // 1 is the clip's end, loops go on counting
  bool IsAtEnd(int layer = 0) const { return Progress(layer) >= 1; }
  float Length(std::string_view clip) const;  // 0 without such a clip
  // Seconds until the running clip calls it; 0: it does not, or has done so.
  float TimeTo(std::string_view call, int layer = 0) const;
  std::vector<std::pair<std::string, float>> Clips() const;
  int LayerCount() const;                        // the highest number and one
  void SetLayerWeight(int layer, float weight);  // kept within 0 and 1

  void Advance(float seconds);   // beside its normal run
  void Complete(int layer = 0);  // to the end of its clip, with all events in order

  struct BodyClip {
    std::string_view name;
    float seconds;  // since its beginning
    float length;
    bool loop;
    float weight;
  };
  void BodyClips(std::vector<BodyClip>& clips) const;  // what a Figure lays over each other

  void Enabled() override;
  void Hidden() override { awake_ = false; }

 private:
  struct Bound {
    const AnimatorGraph::Track* track;
    Ref<SceneObject> object;
  };
  struct Found {  // what a property was before the first clip of the layer changed it
    Ref<SceneObject> object;
    const AnimatedProperty* property;
    vec4 value;
    std::string text;
  };
  struct Layer {
    const AnimatorGraph::Layer* plan;
    const AnimatorGraph::State* state = nullptr;
    float time = 0, weight = 1;
    bool fresh = true, written = false;  // fresh: events at 0 are still to come
    int plays = 0;
    std::vector<Bound> bound;
    std::vector<Found> found;
  };
  void Prepare();
  Layer* FindLayer(int number);
  const Layer* FindLayer(int number) const {
    return const_cast<Animator*>(this)->FindLayer(number);
  }
  void Start(Layer& layer, const AnimatorGraph::State* state);
  void Bind(Layer& layer, const AnimatorGraph::Track& track);
  static void GiveBack(Layer& layer);
  void Advance(Layer& layer, float seconds);
  float SpeedOf(const AnimatorGraph::State& state);
  void RunTo(Layer& layer, float to);  // seconds of its clip
  bool Fire(Layer& layer, float from, float to, bool withStart);
  bool TakeWay(Layer& layer);
  bool IsOpen(const AnimatorGraph::Way& way, const Layer& layer) const;
  static void Write(Layer& layer);

  std::vector<Layer> layers_;
  std::vector<std::pair<int, std::string>> pending_;  // played while hidden
  std::unordered_map<std::string, float> parameters_;
  std::vector<std::string> triggers_;
  const AnimatorGraph* prepared_ = nullptr;
  bool awake_ = false;  // shown, its start states run
  float ahead_ = -1;    // of others who play the same apart, by that part of a round
  Gait gait_;
};
