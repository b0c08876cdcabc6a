#include "engine/animation/Animator.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/object/World.h"
#include "engine/platform/AtQuit.h"
#include "engine/platform/Log.h"
#include "engine/render/Figure.h"

REGISTER(Animator, Component)

namespace {

constexpr std::string_view kGround = "ground";  // a speed: the feet hold it
constexpr float kSlowest = .3f;                 // held up, it treads on the spot

std::vector<Ref<Animator>> playing;  // the visible ones, in the order in which they were shown
int woken = 0;                       // since the game started
AT_QUIT(woken = 0)

void AdvanceAll() {
  for (size_t i = 0, n = playing.size(); i < n; i++) {
    Animator* animator = playing[i].get();
    if (!animator || !animator->IsRunning() || (Time::paused && !animator->unscaled)) continue;
    World::Guard(*animator, "a clip", [&] {
      animator->Advance(animator->unscaled ? Time::unscaledDelta : Time::delta);
    });
  }
  std::erase_if(playing, [](const Ref<Animator>& animator) {
    return !animator || !animator->object->IsVisible();
  });
}

const bool registered = World::AtPhase(Phase::Animators, AdvanceAll);

// Which round of a loop a time lies in. Division alone may answer a neighbour, just where a round
// ends.
float RoundOf(float time, float length) {
  const float round = std::floor(time / length);
  return (round + 1) * length <= time ? round + 1 : round * length > time ? round - 1 : round;
}

}  // namespace

void Animator::Prepare() {
  if (prepared_ == graph) return;
  prepared_ = graph;
  for (Layer& layer : layers_) GiveBack(layer);
  layers_.clear();
  if (graph)
    for (const AnimatorGraph::Layer& plan : graph->layers) layers_.push_back({&plan});
}

Animator::Layer* Animator::FindLayer(int number) {
  Prepare();
  for (Layer& layer : layers_)
    if (layer.plan->number == number) return &layer;
  return nullptr;
}

void Animator::Enabled() {
  Prepare();
  if (std::find(playing.begin(), playing.end(), this) == playing.end()) playing.push_back(this);
  if (awake_) return;  // only its switch was off: it goes on
  awake_ = true;
  if (ahead_ < 0) ahead_ = float(++woken * 37 % 100) / 100;
  triggers_.clear();
  for (Layer& layer : layers_) Start(layer, layer.plan->Find(layer.plan->start));
  const auto pending = std::move(pending_);
  pending_.clear();
  for (const auto& [layer, state] : pending) Play(state, layer);
}

void Animator::Play(std::string_view state, int number) {
  Layer* layer = FindLayer(number);
  const AnimatorGraph::State* found = layer ? layer->plan->Find(state) : nullptr;
  if (!found && state != "None") {
    static std::set<std::string> told;
    if (told.insert((graph ? graph->path : object->name) + std::to_string(number) +
                    std::string(state))
            .second)
      Warn(Where(), "layer {} has no state '{}'", number, state);
    return;
  }
  if (!layer) return;
  if (awake_) return Start(*layer, found);
  std::erase_if(pending_, [&](const auto& one) { return one.first == number; });
  pending_.emplace_back(number, state);
}

void Animator::SetGraph(const AnimatorGraph* other) {
  graph = other;
  Prepare();
  if (awake_)
    for (Layer& layer : layers_) Start(layer, layer.plan->Find(layer.plan->start));
}

void Animator::Start(Layer& layer, const AnimatorGraph::State* state) {
  layer.state = state;
  layer.time = 0;
  layer.fresh = true;
  layer.written = false;
  layer.plays++;
  layer.bound.clear();
  if (!state) return GiveBack(layer);
  for (const AnimatorGraph::Track& track : state->tracks) Bind(layer, track);
  Write(layer);
}

void Animator::Bind(Layer& layer, const AnimatorGraph::Track& track) {
  SceneObject* target = track.of.empty() ? object : object->Child(track.of);
  if (!target)
    return Warn(Where(), "clip {} moves '{}', which is not there", layer.state->name, track.of);
  layer.bound.push_back({&track, target});
  const bool known = std::any_of(layer.found.begin(), layer.found.end(), [&](const Found& f) {
    return f.object == target && f.property == track.property;
  });
  if (known || !track.property) return;
  Found found{target, track.property, vec4(0), {}};
  if (track.property->count)
    found.value = track.property->read(*target);
  else
    found.text = track.property->readText(*target);
  layer.found.push_back(std::move(found));
}

void Animator::GiveBack(Layer& layer) {
  const std::vector<Found> found = std::move(layer.found);
  layer.found.clear();
  for (const Found& one : found) {
    if (!one.object) continue;
    if (one.property->count)
      one.property->write(*one.object, one.value);
    else
      one.property->writeText(*one.object, one.text);
  }
}

void Animator::Write(Layer& layer) {
  if (!layer.state || layer.written) return;
  const AnimatorGraph::State& state = *layer.state;
  const float length = std::max(state.length, 0.0001f);
  const float percent = 100 * (state.loop ? std::fmod(layer.time, length) / length
                                          : std::min(layer.time / length, 1.f));
  // The last values once; then code may change them.
  layer.written = !state.loop && layer.time >= length;
  const std::vector<Bound> bound = layer.bound;  // showing an object may call back into the layer
  for (const Bound& one : bound) {
    if (!one.object) continue;
    const AnimatorGraph::Track& track = *one.track;
    if (!track.property) {
      if (writeMaterialValue)
        writeMaterialValue(*one.object, track.material, track.ValueAt(percent).x);
    } else if (track.property->count) {
      track.property->write(*one.object, track.ValueAt(percent));
    } else {
      track.property->writeText(*one.object, track.TextAt(percent));
    }
  }
}

// Events after `from`, up to and with `to`. False: a call played something else or hid the object.
bool Animator::Fire(Layer& layer, float from, float to, bool withStart) {
  const AnimatorGraph::State& state = *layer.state;
  const int plays = layer.plays;
  const AnimatorGraph* before = prepared_;  // another one brings other layers
  for (const AnimatorGraph::Event& event : state.events) {
    if (event.at > to || event.at < from || (event.at == from && !withStart)) continue;
    object->Send(event.call, event.argument);
    if (IsGone() || !awake_ || prepared_ != before || layer.plays != plays) return false;
  }
  return true;
}

void Animator::Advance(Layer& layer, float seconds) {
  if (!layer.state) return void(TakeWay(layer));
  RunTo(layer, layer.time + seconds * SpeedOf(*layer.state));
}

float Animator::SpeedOf(const AnimatorGraph::State& state) {
  if (state.speedParameter.empty()) return state.speed;
  if (state.speedParameter != kGround) return GetFloat(state.speedParameter);
  const Figure* figure = object->Below<Figure>(true);
  const Clip* clip = figure ? figure->Toy().FindClip(state.body.front()) : nullptr;
  const float stride = clip ? StrideOf(figure->Toy().skeleton, *clip) : 0;
  const std::optional<float> ground = gait_.SpeedOf(figure ? *figure->object : *object);
  return stride > 0 && ground ? std::max(*ground / stride * state.length, kSlowest) : 1;
}

void Animator::RunTo(Layer& layer, float to) {
  const AnimatorGraph::State& state = *layer.state;
  const float length = std::max(state.length, 0.0001f);
  float from = std::exchange(layer.time, to);
  bool withStart = std::exchange(layer.fresh, false);
  float round = state.loop ? RoundOf(from, length) : 0;
  while (state.loop && (round + 1) * length <= to) {  // a long frame may hold several rounds
    if (!Fire(layer, from - round * length, length, withStart)) return;
    from = ++round * length;
    withStart = true;
  }
  if (!Fire(layer, from - round * length, to - round * length, withStart)) return;
  if (!TakeWay(layer)) Write(layer);
}

void Animator::Advance(float seconds) {
  Prepare();
  for (size_t i = 0; i < layers_.size() && !IsGone() && awake_; i++)
    Advance(layers_[i], seconds * speed);
}

bool Animator::IsOpen(const AnimatorGraph::Way& way, const Layer& layer) const {
  const std::string_view now = layer.state ? std::string_view(layer.state->name) : "None";
  if (way.from != now && (way.from != "*" || way.to == now)) return false;
  if (way.after >= 0 && layer.state && layer.time < way.after * layer.state->length) return false;
  return std::all_of(way.when.begin(), way.when.end(), [&](const AnimatorGraph::Condition& c) {
    const bool triggered =
        std::find(triggers_.begin(), triggers_.end(), c.parameter) != triggers_.end();
    const float value = GetFloat(c.parameter);
    switch (c.sign) {
      case '+':
        return triggered || value != 0;
      case '-':
        return !triggered && value == 0;
      case '<':
        return value < c.value;
      default:
        return value > c.value;
    }
  });
}

bool Animator::TakeWay(Layer& layer) {
  for (const AnimatorGraph::Way& way : layer.plan->ways) {
    if (!IsOpen(way, layer)) continue;
    for (const AnimatorGraph::Condition& c : way.when) std::erase(triggers_, c.parameter);
    Start(layer, layer.plan->Find(way.to));
    return true;
  }
  return false;
}

void Animator::Complete(int number) {
  Layer* layer = FindLayer(number);
  if (layer && layer->state) RunTo(*layer, std::max(layer->time, layer->state->length));
}

void Animator::SetTrigger(std::string_view name) {
  if (std::find(triggers_.begin(), triggers_.end(), name) == triggers_.end())
    triggers_.emplace_back(name);
}

float Animator::GetFloat(std::string_view name) const {
  const auto found = parameters_.find(std::string(name));
  return found == parameters_.end() ? 0 : found->second;
}

std::string Animator::State(int number) const {
  const Layer* layer = FindLayer(number);
  return layer && layer->state ? layer->state->name : "None";
}

float Animator::Progress(int number) const {
  const Layer* layer = FindLayer(number);
  return layer && layer->state ? layer->time / std::max(layer->state->length, 0.0001f) : 0;
}

float Animator::TimeTo(std::string_view call, int number) const {
  const Layer* layer = FindLayer(number);
  if (!layer || !layer->state) return 0;
  for (const AnimatorGraph::Event& event : layer->state->events)
    if (event.call == call && event.at > layer->time)
      return (event.at - layer->time) / (layer->state->speed * speed);
  return 0;
}

float Animator::Length(std::string_view clip) const {
  if (graph)
    for (const AnimatorGraph::Layer& layer : graph->layers)
      if (const AnimatorGraph::State* state = layer.Find(clip)) return state->length;
  return 0;
}

std::vector<std::pair<std::string, float>> Animator::Clips() const {
  std::vector<std::pair<std::string, float>> clips;
  if (graph)
    for (const AnimatorGraph::Layer& layer : graph->layers)
      for (const AnimatorGraph::State& state : layer.states)
        clips.emplace_back(state.name, state.length);
  return clips;
}

int Animator::LayerCount() const {
  return graph && !graph->layers.empty() ? graph->layers.back().number + 1 : 0;
}

void Animator::SetLayerWeight(int number, float weight) {
  if (Layer* layer = FindLayer(number)) layer->weight = Clamp01(weight);
}

void Animator::BodyClips(std::vector<BodyClip>& clips) const {
  clips.clear();
  for (const Layer& layer : layers_) {
    if (!layer.state || layer.weight == 0) continue;
    const AnimatorGraph::State& state = *layer.state;
    const float seconds = layer.time + (state.apart ? state.length * ahead_ : 0);
    for (const std::string& name : state.body)
      clips.push_back({name, seconds, state.length, state.loop, layer.weight});
  }
}
