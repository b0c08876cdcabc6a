/*
 * Reads an animator recipe from XML into an AnimatorGraph and works out what its tracks hold at a
 * given percent. Graph::Read fills the parameters, ReadGraph goes down to the base named by "like"
 * first and then adds the layers of the recipe itself, so that later clips replace inherited ones.
 * Within a layer the clips come before the ways, which are checked against them. Tracks point into
 * the shared list of properties, so a property has to be registered before a graph that names it
 * is read.
 */
#include "engine/animation/AnimatorGraph.h"

#include <algorithm>

#include "engine/animation/Clip.h"
#include "engine/content/Blueprint.h"
#include "engine/content/Reading.h"
#include "engine/content/Recipe.h"
#include "engine/object/SceneObject.h"

namespace {

using Graph = AnimatorGraph;
using recipe::Complain, recipe::Reading;

// Made at the first call, so registrations from other sources work in whatever order their statics
// start. It is not deleted, so pointers into it hold until the program ends.
std::vector<AnimatedProperty>& Properties() {
  static auto* properties = new std::vector<AnimatedProperty>;
  return *properties;
}

const AnimatedProperty* FindProperty(std::string_view name) {
  for (const AnimatedProperty& property : Properties())
    if (property.name == name) return &property;
  return nullptr;
}

// Properties that every object has.
[[maybe_unused]] const bool graphsAreRead =
    AddAnimatedProperty({"at", 3, [](SceneObject& o) { return vec4(o.LocalPosition(), 0); },
                         [](SceneObject& o, vec4 v) { o.SetLocalPosition(vec3(v)); }}) &&
    AddAnimatedProperty({"turn", 3, [](SceneObject& o) { return vec4(o.LocalEuler(), 0); },
                         [](SceneObject& o, vec4 v) { o.SetLocalEuler(vec3(v)); }}) &&
    AddAnimatedProperty({"roll", 1, [](SceneObject& o) { return vec4(o.LocalEuler().z, 0, 0, 0); },
                         [](SceneObject& o, vec4 v) {
                           // Replaces the whole rotation: the angles about x and y become 0.
                           o.SetLocalEuler({0, 0, v.x});
                         }}) &&
    AddAnimatedProperty({"scale", 3, [](SceneObject& o) { return vec4(o.Scale(), 0); },
                         [](SceneObject& o, vec4 v) { o.SetScale(vec3(v)); }}) &&
    AddAnimatedProperty({"active", 1, [](SceneObject& o) { return vec4(o.IsOn(), 0, 0, 0); },
                         [](SceneObject& o, vec4 v) { o.Show(v.x > 0.5f); }});

// "100 1 back": percent, value, ease of the way to it.
Graph::Key ReadKey(std::vector<std::string> words, const AnimatedProperty* property) {
  Graph::Key key;
  // An ease is looked for only behind a value, so in "50 back" the second word stays the value.
  // Removing it lets the counts below see only percent and numbers: "100 1 back" leaves two words.
  if (const auto ease = words.size() > 2 ? EaseNamed(words.back()) : std::nullopt)
    key.ease = *ease, words.pop_back();
  key.percent = recipe::Parameters().Number(words[0]);
  const size_t count = property ? property->count : 1;
  // Texts and on/off have nothing in between, so this overrules an ease that was written.
  if (count == 0 || (property && property->name == "active")) key.ease = Hold;
  if (count == 0) {
    key.text = words.size() > 1 ? words[1] : "";
  } else if (property && property->name == "active" && words.size() == 2) {
    // The word "yes" gives 1 and any other 0; the property's writer shows the object above 0.5.
    key.value.x = words[1] == "yes";
  } else if (words.size() == count + 1 || words.size() == 2) {  // one number stands for all
    // For scale, "50 2" gives 2 2 2 and "50 1 2 3" gives each its own. Parts beyond the count stay
    // 0.
    for (size_t i = 0; i < count; i++)
      key.value[i] = recipe::Parameters().Number(words[words.size() == 2 ? 1 : i + 1]);
  } else {
    // The key is still returned, with its percent and the value 0.
    Complain("a key has {} words: expected a percent and {} numbers", words.size(), count);
  }
  return key;
}

// Each attribute except "of" becomes a track of its own: scale and alpha on one node give two
// tracks for the same object.
void ReadTracks(pugi::xml_node node, const recipe::Parameters& parameters, Graph::State& state) {
  const Reading here(node);
  const std::string of = parameters.Word(node.attribute("of").value());
  for (pugi::xml_attribute a : node.attributes()) {
    const std::string name = a.name();
    if (name == "of") continue;
    Graph::Track track{of};
    // A material value leaves the property null, which makes ReadKey expect a single number.
    if (name[0] == '_')
      track.material = name;
    else
      track.property = FindProperty(name);
    if (!track.property && track.material.empty()) {
      Complain("clips change no property '{}'", name);
      continue;
    }
    const std::string text = parameters.Word(a.value());
    // Behind the last key find gives npos; min turns that into the text's end, and end + 1 then
    // ends the loop. Empty pieces, as after a closing semicolon, give no key.
    for (size_t at = 0; at < text.size();) {
      const size_t end = std::min(text.find(';', at), text.size());
      if (const auto words = recipe::Words(text.substr(at, end - at)); !words.empty())
        track.keys.push_back(ReadKey(words, track.property));
      at = end + 1;
    }
    // ValueAt and TextAt read the first key without asking, so a track without keys must not get
    // in.
    if (!track.keys.empty()) state.tracks.push_back(std::move(track));
  }
}

// The length must be final by now: it is the time of an event without "at" and the limit for the
// others.
Graph::Event ReadEvent(pugi::xml_node node, const recipe::Parameters& parameters, float length) {
  const Reading here(node, {"at call with"});
  const float at = recipe::Number(node, "at", parameters, length);
  if (at < 0 || at > length)
    Complain("comes at {} s: expected 0 to {}, the clip's end", at, length);
  return {at, parameters.Word(node.attribute("call").value()),
          ArgumentFrom(parameters.Word(node.attribute("with").value()))};
}

Graph::State ReadState(pugi::xml_node node, const recipe::Parameters& parameters) {
  const Reading here(node, {"name body length loop speed apart", "track event"});
  Graph::State state;
  state.name = parameters.Word(node.attribute("name").value());
  state.body = recipe::Words(parameters.Word(node.attribute("body").value()));
  // Every clip of the body is checked, but only the first gives length and loop.
  for (const std::string& name : state.body) {
    const Clip* clip = Clip::Find(name);
    if (!clip) Complain("figures have no clip '{}'", name);
    if (!clip || name != state.body.front()) continue;
    state.length = clip->length;
    state.loop = clip->loop;
  }
  // Comes after the body's clips, so that the recipe's own length and loop win over theirs.
  if (node.attribute("length")) state.length = parameters.Number(node.attribute("length").value());
  if (node.attribute("loop")) state.loop = node.attribute("loop").as_bool();
  state.apart = node.attribute("apart").as_bool();
  if (const std::string speed = node.attribute("speed").value(); !speed.empty()) {
    // A leading letter means the name of a parameter that gives the speed; the fixed speed then
    // stays 1.
    if (std::isalpha(static_cast<unsigned char>(speed[0])))
      state.speedParameter = speed;
    else
      state.speed = parameters.Number(speed);
  }
  for (pugi::xml_node track : node.children("track")) ReadTracks(track, parameters, state);
  for (pugi::xml_node event : node.children("event"))
    state.events.push_back(ReadEvent(event, parameters, state.length));
  // Stable, so events at the same time keep the order in which they were written.
  std::stable_sort(state.events.begin(), state.events.end(),
                   [](const auto& a, const auto& b) { return a.at < b.at; });
  return state;
}

// "Running !Dead Speed>0.5" gives Running '+', Dead '-' and Speed '>' with 0.5. Only '<' and '>'
// use the number.
std::vector<Graph::Condition> ReadConditions(const std::string& text) {
  std::vector<Graph::Condition> conditions;
  for (const std::string& word : recipe::Words(text)) {
    const size_t sign = word.find_first_of("<>");
    if (word[0] == '!')
      conditions.push_back({word.substr(1), '-', 0});
    else if (sign == word.npos)
      conditions.push_back({word, '+', 0});
    else
      conditions.push_back(
          {word.substr(0, sign), word[sign], recipe::Parameters().Number(word.substr(sign + 1))});
  }
  return conditions;
}

// "None" is the empty state that a layer has without a clip, so it passes everywhere.
void ExpectClip(const Graph::Layer& layer, const std::string& name) {
  if (name != "None" && !layer.Find(name))
    Complain("layer {} has no clip '{}'", layer.number, name);
}

// Without "from" the way leads from "*", and without "after" it keeps -1, which no part of a clip
// can be.
Graph::Way ReadWay(pugi::xml_node node, const recipe::Parameters& parameters,
                   const Graph::Layer& layer) {
  const Reading here(node, {"from to when after"});
  Graph::Way way{parameters.Word(node.attribute("from").as_string("*")),
                 parameters.Word(node.attribute("to").value()),
                 ReadConditions(parameters.Word(node.attribute("when").value())),
                 recipe::Number(node, "after", parameters, -1)};
  if (way.from != "*") ExpectClip(layer, way.from);
  ExpectClip(layer, way.to);
  return way;
}

// A layer whose number is known already, as from the base, is extended instead of added again.
void ReadLayer(pugi::xml_node node, const recipe::Parameters& parameters, Graph& graph) {
  const Reading here(node, {"number start", "clip go"});
  const int number = node.attribute("number").as_int();
  auto layer = std::find_if(graph.layers.begin(), graph.layers.end(),
                            [&](const auto& l) { return l.number == number; });
  if (layer == graph.layers.end()) layer = graph.layers.insert(layer, Graph::Layer{number});
  // Only a start that is written replaces the inherited one.
  if (node.attribute("start")) layer->start = parameters.Word(node.attribute("start").value());
  for (pugi::xml_node clip : node.children("clip")) {
    Graph::State state = ReadState(clip, parameters);
    // A clip of the same name is replaced as a whole; its old tracks and events are not merged in.
    std::erase_if(layer->states, [&](const auto& known) { return known.name == state.name; });
    layer->states.push_back(std::move(state));
  }
  ExpectClip(*layer, layer->start);
  // Ways are only added: inherited ones stay, ahead of the new ones.
  for (pugi::xml_node go : node.children("go"))
    layer->ways.push_back(ReadWay(go, parameters, *layer));
}

// The root's own attributes, for parameters that nobody gave.
void TakeDefaults(pugi::xml_node root, recipe::Parameters& parameters) {
  for (pugi::xml_attribute a : root.attributes())
    if (std::string_view(a.name()) != "like" && !parameters.Has(a.name()))
      parameters.Set(a.name(), a.value());
}

// The depth ends a circle of "like": the recipe itself is 0, and at 9 it complains and goes no
// deeper.
void ReadGraph(pugi::xml_node root, const recipe::Parameters& parameters, Graph& graph,
               int depth = 0) {
  const Reading here(root, {.elements = "layer"});
  if (depth > 8) return Complain("is like itself");
  if (const std::string like = parameters.Word(root.attribute("like").value()); !like.empty()) {
    recipe::Parameters inherited;
    const pugi::xml_node base = FindRecipe(like, inherited);
    // What the heir was given or set by default overrules what came with the base; the base's own
    // attributes then fill only the gaps.
    for (const auto& [name, value] : parameters.All()) inherited.Set(name, value);
    TakeDefaults(base, inherited);
    if (base)
      ReadGraph(base, inherited, graph, depth + 1);
    else
      Complain("there is no animator '{}'", like);
  }
  for (pugi::xml_node node : root.children("layer")) ReadLayer(node, parameters, graph);
}

}  // namespace

// Returns true so that registrations can be chained with && in the initializer of a static.
bool AddAnimatedProperty(AnimatedProperty property) {
  // Up to 100 properties the vector does not move its elements, so the pointers stay valid.
  Properties().reserve(100);  // tracks keep pointers into it
  Properties().push_back(std::move(property));
  return true;
}

// Before the first key and after the last their values hold. Two keys at the same percent make a
// jump: with "50 1; 50 2" the value runs towards 1 and is 2 from 50 on.
vec4 Graph::Track::ValueAt(float percent) const {
  if (percent <= keys.front().percent) return keys.front().value;
  for (size_t i = 1; i < keys.size(); i++) {
    const Key &a = keys[i - 1], &b = keys[i];
    if (percent >= b.percent) continue;
    if (b.percent <= a.percent) return a.value;
    // The ease is that of the key ahead. From .8 at 0 to 1 at 100, percent 50 gives .8 + .2 *
    // Eased(ease, .5).
    return a.value +
           (b.value - a.value) * Eased(b.ease, (percent - a.percent) / (b.percent - a.percent));
  }
  return keys.back().value;
}

// Texts do not blend: the last key at or before the percent counts, and before the first key the
// first one. With "0 A; 50 B" it is A at 49 and B at 50.
const std::string& Graph::Track::TextAt(float percent) const {
  size_t i = 0;
  while (i + 1 < keys.size() && keys[i + 1].percent <= percent) i++;
  return keys[i].text;
}

// The pointer leads into the states and holds only until they change.
const Graph::State* Graph::Layer::Find(std::string_view name) const {
  for (const State& state : states)
    if (state.name == name) return &state;
  return nullptr;
}

// Null when there is no such recipe; other mistakes are complained about while the graph is read.
std::unique_ptr<Graph> Graph::Read(const std::string& path) {
  recipe::Parameters parameters;
  const pugi::xml_node root = FindRecipe(path, parameters);
  if (!root) return nullptr;
  auto graph = std::make_unique<Graph>();
  graph->path = path;
  TakeDefaults(root, parameters);
  ReadGraph(root, parameters, *graph);
  // ReadLayer keeps numbers unique, so no two layers compare equal here.
  std::sort(graph->layers.begin(), graph->layers.end(),
            [](const auto& a, const auto& b) { return a.number < b.number; });
  return graph;
}
