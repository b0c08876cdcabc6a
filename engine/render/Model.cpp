/*
 * Builds models out of XML recipes: bones, rigid parts on them and named points. The recipes are
 * read once into maps; for a new combination of name, wear and parameters, Model::Get runs a
 * ModelBuilder. It lines up the recipe with its ancestors, merges their parameters, makes the
 * skeleton and then walks through slots, groups and parts. The skeleton must come before the
 * slots, because parts and points look up their bones in it by name. A Spot carries bone, place
 * and visibility down the walk, and a use element starts the same walk for another model.
 */
#include "engine/render/Model.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <map>
#include <memory>
#include <optional>

#include "engine/content/Reading.h"
#include "engine/platform/Files.h"

namespace {

using recipe::Complain, recipe::Parameters, recipe::Reading;

constexpr const char* kPartAttributes =
    "name at turn size color bone mirror only shadow when round taper lean sides hole arc";

// The nodes are handles that own nothing: the documents behind them have to live as long as these
// maps.
struct ModelRecipes {
  std::map<std::string, pugi::xml_node> models, skeletons, wear;

  ModelRecipes() {
    recipe::ReadFolder(ContentPath("world/models"), [&](pugi::xml_node node) {
      const std::string kind = node.name(), name = node.attribute("name").value();
      const Reading here(node);
      auto* all = kind == "model"      ? &models
                  : kind == "skeleton" ? &skeletons
                  : kind == "wear"     ? &wear
                                       : nullptr;
      if (!all) return Complain("does not belong here: expected model, skeleton or wear");
      // emplace leaves the first recipe of a name in place, so the second one is reported and
      // ignored.
      if (!all->emplace(name, node).second) Complain("'{}' stands twice", name);
    });
  }
  // Read at the first call, and just once even if several threads come at the same time.
  static const ModelRecipes& Get() {
    static const ModelRecipes recipes;
    return recipes;
  }
};

bool IsOneOf(std::string_view word, std::initializer_list<std::string_view> words) {
  return std::find(words.begin(), words.end(), word) != words.end();
}

glm::mat4 Placed(const pugi::xml_node& node, const Parameters& parameters, bool mirrored) {
  const auto turns = parameters.Numbers(node.attribute("turn").value());
  const glm::vec3 turn = turns.size() == 1 ? glm::vec3(0, turns[0], 0)  // a single turn is about y
                                           : recipe::Vector(node, "turn", parameters, glm::vec3(0));
  const glm::vec3 at = recipe::Vector(node, "at", parameters, glm::vec3(0));
  // The mirroring is applied last, so it flips both the position and the turn: what was put at 2 0
  // 0 lands at -2 0 0 of the parent.
  return glm::scale(glm::mat4(1), glm::vec3(mirrored ? -1 : 1, 1, 1)) *
         glm::translate(glm::mat4(1), at) * Turned(turn);
}

// Where the elements of a recipe stand while it is read: handed down from slot to group to part.
struct Spot {
  // Kept as a name until a part or point is made, so that OtherSide can still swap it.
  std::string bone;
  glm::mat4 place{1};
  // Tells whether the mirrorings on the way down are odd in number; one inside another cancels
  // out.
  bool mirrored = false;
  Seen seen = Seen::Always;
  bool shadow = true;
};

class ModelBuilder {
 public:
  explicit ModelBuilder(Model& model) : model_(model) {}

  void Build(const std::string& name, const Parameters& wishes, std::vector<std::string> wear) {
    const std::vector<pugi::xml_node> chain = Chain(name);
    // The skeleton is still empty here; Model::Get gives such a model its root bone.
    if (chain.empty()) return;
    const Reading here(chain.back(), {.elements = "slot bone"});
    Parameters parameters = ParametersOf(chain, wishes);
    MakeSkeleton(chain, parameters);
    // The oldest recipe comes first and each attribute falls back on the value so far, so an heir
    // changes just what it names.
    for (const pugi::xml_node& node : chain) {
      if (const auto style = node.attribute("style"))
        model_.skeleton.styles = recipe::Words(style.value());
      model_.onGround = node.attribute("ground").as_bool(model_.onGround);
      model_.smooth = node.attribute("smooth").as_bool(model_.smooth);
      model_.bends = node.attribute("bends").as_bool(model_.bends);
    }
    // Taken from the merged parameters and not from a node, so that a wish can set it too.
    if (parameters.Has("scale")) model_.skeleton.scale = parameters.Number("$scale");
    AddSlots(chain, parameters, wear, {.bone = model_.skeleton.bones[0].name});
  }

 private:
  // The recipe and all it inherits from, the oldest first.
  std::vector<pugi::xml_node> Chain(const std::string& name) {
    std::vector<pugi::xml_node> chain;
    // The limit of 16 ends a circle of recipes that are like each other.
    for (std::string next = name; !next.empty() && chain.size() < 16;) {
      const auto& models = ModelRecipes::Get().models;
      const auto found = models.find(next);
      if (found == models.end()) {
        // The front of the chain is the recipe whose "like" led to the missing name. It is held in
        // an optional so that it lives until the complaint below; a wrong first name has no heir.
        std::optional<Reading> heir;
        if (!chain.empty()) heir.emplace(chain.front());
        Complain("there is no model '{}'", next);
        // One missing ancestor drops the whole chain, not just the part above it.
        return {};
      }
      chain.insert(chain.begin(), found->second);
      next = found->second.attribute("like").value();
    }
    return chain;
  }

  // Later values overwrite earlier ones: with level 1 in the ancestor, 3 in the heir and 7 in the
  // wishes, 7 remains. The attributes listed here describe the recipe itself and do not become
  // parameters.
  static Parameters ParametersOf(const std::vector<pugi::xml_node>& chain,
                                 const Parameters& wishes) {
    Parameters parameters;
    for (const pugi::xml_node& node : chain)
      for (const pugi::xml_attribute a : node.attributes())
        if (!IsOneOf(a.name(), {"name", "like", "skeleton", "wear", "style", "ground"}))
          parameters.Set(a.name(), a.value());
    for (const auto& [name, value] : wishes.All()) parameters.Set(name, value);
    return parameters;
  }

  // Takes bones and points from the skeleton first and then lets the chain change the pose of
  // single bones, again the oldest recipe first. The skeleton named by the youngest recipe counts.
  void MakeSkeleton(const std::vector<pugi::xml_node>& chain, const Parameters& parameters) {
    std::string name;
    for (const pugi::xml_node& node : chain)
      if (const auto own = node.attribute("skeleton")) name = own.value();
    std::vector<Bone>& bones = model_.skeleton.bones;
    if (name.empty()) {
      bones.push_back({"root"});
      return;
    }
    const auto& skeletons = ModelRecipes::Get().skeletons;
    const auto found = skeletons.find(name);
    if (found == skeletons.end()) {
      Complain("no skeleton '{}'", name);
      bones.push_back({"root"});
      return;
    }
    for (const pugi::xml_node b : found->second.children("bone")) {
      const char* parent = b.attribute("in").value();
      // A parent has to stand before its children, since BoneNamed searches just the bones pushed
      // so far. A bone without "in" gets -1.
      bones.push_back({b.attribute("name").value(), *parent ? BoneNamed(parent) : -1});
      PoseAtRest(b, bones.back(), parameters, false);
    }
    for (const pugi::xml_node p : found->second.children("point"))
      AddPoint(p.attribute("name").value(),
               {BoneNamed(p.attribute("bone").value()), Placed(p, parameters, false)});
    for (const pugi::xml_node& node : chain)
      for (const pugi::xml_node b : node.children("bone")) {
        const Reading here(b, {"name at turn size mirror"});
        const std::string bone = b.attribute("name").value();
        PoseAtRest(b, bones[BoneNamed(bone)], parameters, false);
        if (b.attribute("mirror").as_bool())
          PoseAtRest(b, bones[BoneNamed(OtherSide(bone))], parameters, true);
      }
  }

  // Changes what the node names and leaves the rest of the pose as it was. For the other side, x
  // of the position and the turns about y and z change sign: at 1 2 0 becomes -1 2 0, and turn 10
  // 20 30 becomes 10 -20 -30.
  static void PoseAtRest(const pugi::xml_node& node, Bone& bone, const Parameters& parameters,
                         bool mirrored) {
    const glm::vec3 at = mirrored ? glm::vec3(-1, 1, 1) : glm::vec3(1);
    const glm::vec3 turn = mirrored ? glm::vec3(1, -1, -1) : glm::vec3(1);
    if (node.attribute("at")) bone.at = recipe::Vector(node, "at", parameters, bone.at) * at;
    if (node.attribute("turn"))
      bone.turn = recipe::Vector(node, "turn", parameters, bone.turn) * turn;
    bone.size = recipe::Vector(node, "size", parameters, bone.size);
  }

  // The last recipe of the chain that has a slot gives its parts; worn pieces come last of all.
  void AddSlots(std::vector<pugi::xml_node> sources, Parameters& parameters,
                const std::vector<std::string>& wear, const Spot& spot) {
    std::string own;
    for (const pugi::xml_node& node : sources)
      if (const auto w = node.attribute("wear")) own = w.value();
    // The wished pieces come first and the recipe's own after them, so where both fill the same
    // slot the recipe's own piece wins.
    std::vector<std::string> pieces = wear;
    for (std::string& piece : recipe::Words(parameters.Word(own))) pieces.push_back(piece);
    for (const std::string& piece : pieces) {
      const auto& known = ModelRecipes::Get().wear;
      const auto found = known.find(piece);
      if (found == known.end()) {
        Complain("nothing to wear called '{}'", piece);
        continue;
      }
      // These overwrite parameters of the same name, wishes included, and hold for all slots,
      // since no slot is read before this loop is done.
      for (const pugi::xml_attribute a : found->second.attributes())
        if (!IsOneOf(a.name(), {"name"})) parameters.Set(a.name(), a.value());
      sources.push_back(found->second);
    }

    // A list and not a map, so that the parts come in the order in which their slots were first
    // named.
    std::vector<std::pair<std::string, std::vector<pugi::xml_node>>> slots;
    for (const pugi::xml_node& source : sources)
      for (const pugi::xml_node slot : source.children("slot")) {
        const std::string name = slot.attribute("name").value();
        auto known = std::find_if(slots.begin(), slots.end(),
                                  [&](const auto& s) { return s.first == name; });
        if (known == slots.end()) known = slots.insert(slots.end(), {name, {}});
        // A slot without "add" throws out what earlier sources put under its name, so an empty
        // slot takes inherited parts away. With "add" both are built.
        if (!slot.attribute("add").as_bool()) known->second.clear();
        known->second.push_back(slot);
      }
    for (const auto& [name, nodes] : slots)
      for (const pugi::xml_node& slot : nodes) {
        const Reading reading(slot, {"name bone shadow add"});
        Spot here = spot;
        if (const auto bone = slot.attribute("bone")) here.bone = parameters.Word(bone.value());
        here.shadow = slot.attribute("shadow").as_bool(spot.shadow);
        AddElements(slot, parameters, here);
      }
  }

  void AddElements(const pugi::xml_node& parent, const Parameters& parameters, const Spot& spot) {
    for (const pugi::xml_node node : parent.children()) {
      if (node.type() != pugi::node_element) continue;
      const bool passesOn = std::string_view(node.name()) == "use";  // its attributes are wishes
      const Reading reading(node, {passesOn ? nullptr : kPartAttributes});
      // Asked before anything is built, so a condition that fails leaves out the children and the
      // mirrored copy as well.
      if (const auto when = node.attribute("when"); when && !parameters.Holds(when.value()))
        continue;
      Spot here = spot;
      if (const auto bone = node.attribute("bone")) {
        here.bone = parameters.Word(bone.value());
        // Recipes name the bone of the unmirrored side, so inside a mirrored group it has to be
        // swapped.
        if (spot.mirrored) here.bone = OtherSide(here.bone);
      }
      // Just the first letter is looked at: n is near, anything else is far.
      if (const auto only = node.attribute("only"))
        here.seen = *only.value() == 'n' ? Seen::Near : Seen::Far;
      here.shadow = node.attribute("shadow").as_bool(spot.shadow);
      here.place = spot.place * Placed(node, parameters, false);
      AddElement(node, parameters, here);
      if (!node.attribute("mirror").as_bool()) continue;
      // Inside a used model, the copy of an element without its own bone stays on the same bone
      // and just its place is mirrored, so both halves of a tool remain together. Elsewhere the
      // copy goes to the opposite bone.
      const bool isTool = depth_ > 0 && !node.attribute("bone");  // it stays in its hand
      if (!isTool) here.bone = OtherSide(here.bone);
      here.mirrored = !spot.mirrored;
      here.place = spot.place * Placed(node, parameters, true);
      AddElement(node, parameters, here);
    }
  }

  void AddElement(const pugi::xml_node& node, const Parameters& parameters, Spot spot) {
    const std::string_view kind = node.name();
    if (kind == "point") {
      // A second flip, along the point's own x, leaves the position mirrored but makes the axes
      // right-handed again.
      if (spot.mirrored) spot.place = glm::scale(spot.place, glm::vec3(-1, 1, 1));
      AddPoint(parameters.Word(node.attribute("name").value()), {BoneNamed(spot.bone), spot.place});
    } else if (kind == "group" || kind == "use") {
      // On a group or a used model, size stretches everything inside; on a part it is the bounding
      // box.
      spot.place = glm::scale(spot.place, recipe::Vector(node, "size", parameters, glm::vec3(1)));
      if (kind == "group")
        AddElements(node, parameters, spot);
      else
        AddModel(node, parameters, spot);
    } else {
      AddPart(node, parameters, spot);
    }
  }

  // <use>: another model's parts and points, with parameters of its own
  void AddModel(const pugi::xml_node& node, const Parameters& parameters, const Spot& spot) {
    const std::string name = parameters.Word(node.attribute("model").value());
    // An empty name or "none" lets a parameter switch the element off.
    if (name.empty() || name == "none") return;
    // Eight levels may be nested; the limit is what ends a circle of models that use each other.
    if (depth_ == 8) return Complain("'{}' uses itself", name);
    Parameters wishes;
    for (const pugi::xml_attribute a : node.attributes())
      if (!IsOneOf(a.name(),
                   {"model", "at", "turn", "size", "bone", "mirror", "only", "shadow", "when"}))
        wishes.Set(a.name(), parameters.Word(a.value()));
    const std::vector<pugi::xml_node> chain = Chain(name);
    Parameters own = ParametersOf(chain, wishes);
    depth_++;
    // The parts go straight into the model being built. The used recipe's skeleton is not read, so
    // the bones it names must exist in this one.
    AddSlots(chain, own, {}, spot);
    depth_--;
  }

  void AddPart(const pugi::xml_node& node, const Parameters& parameters, const Spot& spot) {
    // A roof is a box and a cone is a can; the taper set further down makes the difference.
    static const std::map<std::string_view, Shape> shapes = {
        {"box", Shape::Box},   {"roof", Shape::Box},  {"can", Shape::Can},
        {"cone", Shape::Can},  {"ball", Shape::Ball}, {"dome", Shape::Dome},
        {"pill", Shape::Pill}, {"ring", Shape::Ring}, {"star", Shape::Star}};
    const auto shape = shapes.find(node.name());
    if (shape == shapes.end())
      return Complain("is no shape: expected box, roof, can, cone, ball, dome, pill, ring or star");

    ModelPart part{shape->second, BoneNamed(spot.bone), spot.place};
    part.size = recipe::Vector(node, "size", parameters, glm::vec3(1));
    part.round = recipe::Number(node, "round", parameters, part.shape == Shape::Box ? .04f : .03f);
    const auto taper = parameters.Numbers(node.attribute("taper").value());
    // One number counts for both directions: .5 gives .5 and .5, while 0 1 gives 0 in x and 1 in
    // z.
    if (!taper.empty()) part.taper = {taper.front(), taper.back()};
    const auto lean = parameters.Numbers(node.attribute("lean").value());
    // Unlike taper, a single number shifts the top in x and leaves z at 0.
    if (!lean.empty()) part.lean = {lean[0], lean.size() > 1 ? lean[1] : 0};
    // Set after the attribute was read, so it wins over it. A cone closes to a point; a roof
    // closes in x alone and keeps a ridge along z.
    if (shape->first == "cone") part.taper = {0, 0};
    if (shape->first == "roof") part.taper = {0, 1};
    part.sides = int(recipe::Number(node, "sides", parameters, 0));
    part.hole = recipe::Number(node, "hole", parameters, part.hole);
    part.arc = recipe::Number(node, "arc", parameters, part.arc);
    const auto color = node.attribute("color");
    part.paint = Paint::Named(parameters.Word(color ? color.value() : "$main"));
    part.seen = spot.seen;
    part.shadow = spot.shadow;
    model_.parts.push_back(part);
  }

  // A known name is overwritten in place, so heirs, worn pieces and used models can move a point
  // that the skeleton set.
  void AddPoint(const std::string& name, const ModelPoint& point) {
    for (auto& [known, old] : model_.points)
      if (known == name) {
        old = point;
        return;
      }
    model_.points.emplace_back(name, point);
  }

  // An unknown name is reported and answered with the first bone, so the part is still built.
  int BoneNamed(const std::string& name) {
    const std::vector<Bone>& bones = model_.skeleton.bones;
    for (size_t i = 0; i < bones.size(); i++)
      if (bones[i].name == name) return int(i);
    std::string known;
    for (const Bone& bone : bones) known += " " + bone.name;
    Complain("no bone '{}': expected one of{}", name, known);
    return 0;
  }

  Model& model_;
  // How many used models the walk is inside of; 0 in the model's own recipes.
  int depth_ = 0;
};

template <class Map>
std::vector<std::string> NamesOf(const Map& map) {
  std::vector<std::string> names;
  for (const auto& [name, value] : map) names.push_back(name);
  return names;
}

}  // namespace

const Model& Model::Get(std::string_view name, const Parameters& parameters,
                        std::string_view wear) {
  static std::map<std::string, std::unique_ptr<Model>> models;
  // The words of wear count in their order, so "vest cape" and "cape vest" are two models.
  std::string key = std::string(name) + "|" + std::string(wear);
  for (const auto& [parameter, value] : parameters.All()) key += "|" + parameter + "=" + value;
  std::unique_ptr<Model>& model = models[key];
  if (!model) {
    model = std::make_unique<Model>();
    model->name = name;
    // The lookup above has already added the empty entry, so the first model finds a size of 1 and
    // gets number 0.
    model->number = int(models.size()) - 1;
    ModelBuilder(*model).Build(model->name, parameters, recipe::Words(wear));
    if (model->skeleton.bones.empty()) model->skeleton.bones.push_back({"root"});
    // Comes last, when bones, pose and scale are settled.
    model->skeleton.Finish();
  }
  return *model;
}

std::vector<std::string> Model::Names() { return NamesOf(ModelRecipes::Get().models); }
std::vector<std::string> Model::WearNames() { return NamesOf(ModelRecipes::Get().wear); }

const ModelPoint* Model::Point(std::string_view name) const {
  for (const auto& [known, point] : points)
    if (known == name) return &point;
  return nullptr;
}
