/*
 * Turns plans read from XML into objects with filled components, in two passes, since a link may
 * name an object that is built later. A Builder first makes the tree and writes plain values at
 * the offsets of their fields, while links and operation calls are put aside; Finish then looks up
 * their targets and calls Loaded. A scene uses one Builder for all its top objects and is woken at
 * the end. Templates are built once, kept in a shared map and handed out as they are, or copied by
 * LoadOwn.
 */
#include "engine/content/Blueprint.h"

#include <algorithm>
#include <map>
#include <set>
#include <unordered_map>

#include "engine/content/Load.h"
#include "engine/content/Plan.h"
#include "engine/content/Reading.h"
#include "engine/content/Recipe.h"
#include "engine/content/Words.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/physics/Layers.h"
#include "engine/platform/Files.h"
#include "engine/platform/ParseNumber.h"

namespace {

using namespace blueprint;
using recipe::kNone, recipe::Parameters, recipe::Reading;

std::string contentFolder = ContentPath();

// The pointers lead into the component and its type, so the memory behind value must not move
// between Set, which adds the entry, and Finish, which writes through it.
struct PendingLink {  // set when the whole tree stands
  Component* component;
  void* value;
  const TypeInfo* type;
  std::string text;
  Place place;
};

// Spaces around a part are cut. Empty parts in the middle stay, but a separator at the end adds
// none: "a; b;" gives "a" and "b", "a;;b" gives "a", "" and "b". Empty text gives no parts.
std::vector<std::string> Split(std::string_view text, char by) {
  std::vector<std::string> parts;
  while (!text.empty()) {
    const size_t end = text.find(by);
    std::string_view part = text.substr(0, end);
    // Without a further separator everything is consumed. npos + 1 would wrap to 0, remove nothing
    // and loop forever.
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
    while (!part.empty() && part.front() == ' ') part.remove_prefix(1);
    while (!part.empty() && part.back() == ' ') part.remove_suffix(1);
    parts.emplace_back(part);
  }
  return parts;
}

// Call Build for each top object, then Finish once. The objects are not owned: whoever uses the
// Builder passes them on or destroys them.
class Builder {
 public:
  // Filled by the caller, not by Build. FindTarget searches it, so an object missing here cannot
  // be linked to from another top object.
  std::vector<SceneObject*> scene;  // the top objects, when it is a scene

  SceneObject* Build(const Plan& plan, SceneObject* parent) {
    const Reading here(plan.place);
    // A missing attribute reads as empty text, so that absent and empty mean the same below.
    const auto own = [&](const char* name) {
      const auto found = plan.own.find(name);
      return found == plan.own.end() ? std::string() : found->second;
    };
    SceneObject* object = World::NewSilent(own("name"), parent);
    places_[object] = plan.place;
    if (const std::string at = own("at"); !at.empty()) object->SetLocalPosition(Vector(at));
    if (const std::string turn = own("turn"); !turn.empty()) {
      // A single number turns about the y axis: "90" gives (0, 90, 0). Vector would have put 90 on
      // all three axes, as is wanted for a scale.
      const std::vector<float> degrees = kNone.Numbers(turn);
      object->SetLocalEuler(degrees.size() == 1 ? vec3(0, degrees[0], 0) : Vector(turn));
    }
    if (const std::string scale = own("scale"); !scale.empty()) object->SetScale(Vector(scale));
    if (const std::string tag = own("tag"); !tag.empty()) object->SetTag(tag);
    if (const std::string layer = own("layer"); !layer.empty()) {
      const int number = LayerNamed(layer);
      number >= 0 ? object->SetLayer(number)
                  : Complain(plan.place, "there is no layer '{}'", layer);
    }
    if (!IsYes("active", own("active"), true)) object->Show(false);
    if (IsYes("keep", own("keep"), false)) object->Keep();
    // A component that could not be added is skipped together with its fields; the rest of the
    // object is still built.
    for (const PlannedComponent& planned : plan.components) {
      Component* component = World::AddSilent(object, *planned.info);
      if (!component) continue;
      if (!IsYes("enabled", planned.enabled, true)) component->Enable(false);
      // The component's own address is passed as the record, because the offsets of its fields
      // count from there.
      Fill(*component, component, planned.info->fields, planned.fields);
      built_.push_back(component);
      places_[component] = planned.place;
    }
    // Entries marked inside make no object.
    for (const Plan& child : plan.children)
      if (!child.inside) Build(child, object);
    return object;
  }

  // All links are set before the first Loaded, so a component can use its own links there and
  // finds those of the others set as well. Loaded runs in the order of building: an object's
  // components before those of its children.
  void Finish() {
    for (const PendingLink& link : links_) Resolve(link);
    for (Component* component : built_) {
      const Reading here(places_.at(component));
      World::Guard(*component, "Loaded", [&] { component->Loaded(); });
    }
  }

  // Goes depth first, an object's components before its children. The object must come from this
  // Builder, since at() throws for an entity without a recorded place.
  void ShowEach(const SceneObject& object, const std::function<void(Component&)>& look) const {
    const Reading here(places_.at(&object));
    for (Component* component : object.Components()) {
      const Reading there(places_.at(component));
      look(*component);
    }
    for (const SceneObject* child : object.Children()) ShowEach(*child, look);
  }

 private:
  // Empty text silently gives the default. Anything else but yes or no gives it too, with a
  // complaint.
  static bool IsYes(std::string_view name, const std::string& text, bool otherwise) {
    if (text == "yes" || text == "no") return text == "yes";
    if (!text.empty()) recipe::Complain("{}=\"{}\": expected yes or no", name, text);
    return otherwise;
  }

  // "2" gives (2, 2, 2) and "1 2" gives (1, 2, 0). Four or more numbers are complained of, but the
  // first three count; no numbers give zero after a complaint.
  static vec3 Vector(const std::string& text) {
    const std::vector<float> n = kNone.Numbers(text);
    if (n.size() == 1) return vec3(n[0]);
    if (n.size() == 2) return {n[0], n[1], 0};
    if (n.size() != 3) recipe::Complain("'{}': expected three numbers", text);
    return n.size() >= 3 ? vec3(n[0], n[1], n[2]) : vec3(0);
  }

  // The offsets in known count from record, which is the component or a record inside it. The
  // component is passed down unchanged for messages and links. An unknown field is complained of
  // and skipped, the others are still filled.
  void Fill(Component& component, void* record, const std::vector<Field>& known,
            const std::vector<PlannedField>& given) {
    for (const PlannedField& field : given) {
      const auto found = std::find_if(known.begin(), known.end(),
                                      [&](const Field& f) { return f.name == field.name; });
      if (found == known.end()) {
        Complain(field.place, "{} has no field '{}'", component.Class().name, field.name);
        continue;
      }
      void* value = static_cast<char*>(record) + found->offset;
      if (!field.isRecord) {
        Set(component, value, *found->type, field.text, field);
      } else if (found->type->kind == Kind::Record) {
        Fill(component, value, *found->type->fields(), field.inner);
      } else if (found->type->kind == Kind::List && found->type->element->kind == Kind::Record) {
        // Room for all entries at once, so that links into the list stay where they are.
        const auto entries = std::count_if(given.begin(), given.end(), [&](const PlannedField& f) {
          return f.name == field.name;
        });
        // How many fields of this name came before. The subtraction gives the index of field,
        // which works only because field refers into given itself. For item, speed, item, item the
        // last has index 3 and place 2; the first has place 0 and makes room for 3.
        const size_t place =
            std::count_if(given.begin(), given.begin() + (&field - given.data()),
                          [&](const PlannedField& f) { return f.name == field.name; });
        if (place == 0) found->type->resize(value, entries);
        Fill(component, found->type->at(value, place), *found->type->element->fields(),
             field.inner);
      } else {
        Complain(field.place, "{}.{} is no record", component.Class().name, field.name);
      }
    }
  }

  // Writes one text as the given kind. Nothing checks that value really points to that kind, so
  // both must come from the same field or list. Lists call this again for each part.
  void Set(Component& component, void* value, const TypeInfo& type, const std::string& text,
           const PlannedField& field) {
    const Reading here(field.place);
    // One number fills every part: "2" for a Vec3 gives 2 2 2. A color is excepted and needs all
    // four. With a wrong count the field keeps what it had.
    const auto numbers = [&](size_t count) {
      const std::vector<float> n = kNone.Numbers(text);
      const bool one = n.size() == 1 && count > 1 && type.kind != Kind::Color;
      if (n.size() != count && !one)
        return Complain(field.place, "{}=\"{}\": expected {} numbers", field.name, text, count);
      for (size_t i = 0; i < count; i++) static_cast<float*>(value)[i] = n[one ? 0 : i];
    };
    switch (type.kind) {
      case Kind::Int32:
        // A field with a list of words stores the position of the word; without one it takes a
        // whole number.
        if (const char* words = WordsFor(component.Class(), field.name))
          *static_cast<int32_t*>(value) = Choice(field.name, text, words);
        else
          *static_cast<int32_t*>(value) = static_cast<int32_t>(Whole(text));
        break;
      case Kind::Int64:
        *static_cast<int64_t*>(value) = Whole(text);
        break;
      case Kind::Float:
        numbers(1);
        break;
      case Kind::Double:
        *static_cast<double*>(value) = kNone.Number(text);
        break;
      case Kind::Bool:
        *static_cast<bool*>(value) = IsYes(field.name, text, false);
        break;
      case Kind::Text:
        *static_cast<std::string*>(value) = text;
        break;
      // Even empty text counts as present here.
      case Kind::OptionalText:
        *static_cast<std::optional<std::string>*>(value) = text;
        break;
      case Kind::Vec2:
        numbers(2);
        break;
      case Kind::Vec3:
        numbers(3);
        break;
      case Kind::Vec4:
        numbers(4);
        break;
      case Kind::Quat:
        *static_cast<quat*>(value) = FromEuler(Vector(text));
        break;
      case Kind::Color:
        // A space tells four numbers from the other ways to write a color, which ColorOf reads.
        if (text.find(' ') != text.npos)
          numbers(4);
        else
          *static_cast<Color*>(value) = recipe::ColorOf(text);
        break;
      case Kind::Asset:
        // Empty text loads nothing and leaves the field as it was.
        if (!text.empty() && !type.load(value, text))
          Complain(field.place, "{}=\"{}\" is missing", field.name, text);
        break;
      case Kind::Link:
      case Kind::Calls:
        // Cannot be looked up yet: the target may be a later child or another top object. Empty
        // text leaves the link unset.
        if (!text.empty()) links_.push_back({&component, value, &type, text, field.place});
        break;
      case Kind::List: {
        // Numbers, yes/no and colors may be parted by spaces alone: "1 2 3" is three entries. A
        // ';' anywhere overrides that, so "1 0 0 1; 0 1 0 1" is two colors. Other kinds need the
        // ';', as their entries may hold spaces. The comparison relies on the numbers and Bool
        // standing first in Kind.
        const bool words = type.element->kind <= Kind::Bool || type.element->kind == Kind::Color;
        const bool bySpace = words && text.find(';') == text.npos;
        const std::vector<std::string> parts = bySpace ? recipe::Words(text) : Split(text, ';');
        // Must come before the entries are set: links among them remember the address of their
        // entry, and a later resize could move it.
        type.resize(value, parts.size());
        for (size_t i = 0; i < parts.size(); i++)
          Set(component, type.at(value, i), *type.element, parts[i], field);
        break;
      }
      case Kind::Record:
      case Kind::Map:
        Complain(field.place, "{} is written as an element of its own", field.name);
        break;
    }
  }

  // With the words "low mid high", "high" gives 2. The match is exact; an unknown word gives 0,
  // thus the first one, after a complaint.
  static int32_t Choice(const std::string& name, const std::string& text, const char* words) {
    const std::vector<std::string> all = recipe::Words(words);
    const auto found = std::ranges::find(all, text);
    if (found != all.end()) return static_cast<int32_t>(found - all.begin());
    recipe::Complain("{}=\"{}\": expected one of {}", name, text, words);
    return 0;
  }

  static int64_t Whole(const std::string& text) {  // exact beyond what a float holds
    // 16777217 has no exact float, so the text is first parsed as an integer. Only what fails
    // there goes through kNone.
    const auto whole = ParseNumber<int64_t>(text);
    return whole ? *whole : ToInt64(kNone.Number(text));
  }

  // A path is looked for below the component's own object, then below each one above it. Failing
  // that, its first part may be anywhere: the nearest one counts.
  static SceneObject* FindObject(SceneObject* from, const std::string& path) {
    if (path == ".") return from;
    // At every level the object's own name is tried before the path below it, so a near match
    // hides one further up.
    for (SceneObject* above = from; above; above = above->Parent()) {
      if (above->name == path) return above;
      if (SceneObject* found = above->Child(path)) return found;
    }
    // For "Bar/Fill" this looks for "Bar" at any depth, then for "Fill" from there. Once a "Bar"
    // is found no other is tried, even if it lacks "Fill".
    const size_t slash = path.find('/');
    SceneObject* first = nullptr;
    for (SceneObject* above = from; above && !first; above = above->Parent())
      first = above->FindDeep(path.substr(0, slash));
    return first && slash != path.npos ? first->Child(path.substr(slash + 1)) : first;
  }

  // Searches from near to far: the component's surroundings, the scene's other top objects, then
  // templates. An object in the scene thus wins over a template of the same name.
  SceneObject* FindTarget(const PendingLink& link, const std::string& path) {
    if (SceneObject* found = FindObject(link.component->object, path)) return found;
    for (SceneObject* top : scene) {  // another top object of the scene, or something below it
      // The path may start with the top object itself: "Panel/Title" finds "Title" in the top
      // object "Panel".
      if (top->name == path.substr(0, path.find('/')))
        if (SceneObject* found =
                path.find('/') == path.npos ? top : top->Child(path.substr(path.find('/') + 1)))
          return found;
      // A plain name may lie at any depth; a path with a slash must start right below the top
      // object.
      if (SceneObject* found = path.find('/') == path.npos ? top->FindDeep(path) : top->Child(path))
        return found;
    }
    // Asked first because LoadTemplate reports a missing template, while the callers complain
    // about the link themselves. The link gets the shared template, not a copy.
    return HasTemplate(path) ? const_cast<SceneObject*>(LoadTemplate(path)) : nullptr;
  }

  void Resolve(const PendingLink& link) {
    if (link.type->kind == Kind::Calls) return ResolveCalls(link);
    SceneObject* target = FindTarget(link, link.text);
    if (!target)
      return Complain(link.place, "{}: there is no object '{}'", link.component->Where(),
                      link.text);
    // A link to an object takes the target itself. Otherwise its components are offered in order,
    // and the first that set accepts wins.
    if (link.type->linksToObject) return void(link.type->set(link.value, target));
    for (Component* component : target->Components())
      if (link.type->set(link.value, component)) return;
    Complain(link.place, "{}: '{}' has no such component", link.component->Where(), link.text);
  }

  // "Panel.Open 3; Close": an operation of another object, or of the nearest one up the tree.
  void ResolveCalls(const PendingLink& link) {
    for (const std::string& part : Split(link.text, ';')) {
      // In "Panel.Open 3" the space is at 10 and the dot at 5, which gives "Panel", "Open" and
      // "3". The dot is sought only before the space, so the one in "Open 3.5" does not count, and
      // it is the last one, so the object's name may hold dots.
      const size_t space = part.find(' '), dot = part.substr(0, space).rfind('.');
      Call call;
      call.operation =
          part.substr(dot == part.npos ? 0 : dot + 1,
                      space == part.npos ? part.npos : space - (dot == part.npos ? 0 : dot + 1));
      if (space != part.npos) call.argument = ArgumentFrom(part.substr(space + 1));
      const auto has = [&](SceneObject* object) {
        return std::any_of(
            object->Components().begin(), object->Components().end(),
            [&](Component* c) { return c->Class().FindOperation(call.operation) != nullptr; });
      };
      if (dot != part.npos) {
        call.object = FindTarget(link, part.substr(0, dot));
      } else {
        // Starts with the component's own object and ends at null when nobody up the tree has the
        // operation.
        SceneObject* object = link.component->object;
        while (object && !has(object)) object = object->Parent();
        call.object = object;
      }
      // A named object is checked for the operation as well. A bad part is dropped alone; the
      // other calls stay, in the order written.
      if (!call.object || !has(call.object)) {
        Complain(link.place, "{}: nobody has the operation '{}'", link.component->Where(), part);
        continue;
      }
      static_cast<Calls*>(link.value)->push_back(call);
    }
  }

  std::vector<Component*> built_;
  std::vector<PendingLink> links_;
  // Holds objects and components alike, so that complaints after Build can still name the right
  // line.
  std::unordered_map<const Entity*, Place> places_;
};

// Without a slash rfind gives npos, and npos + 1 is 0, so the whole path is returned.
std::string LastPart(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// Made on first use and never deleted, so it is there for other statics at start and at exit. A
// null entry stands for a template known to be missing.
std::map<std::string, SceneObject*>& Templates() {
  static auto* templates = new std::map<std::string, SceneObject*>;
  return *templates;
}

SceneObject* BuildTemplate(const std::string& path) {
  Plan plan;
  std::set<std::string> parameters;
  if (!ReadTemplate(path, {}, plan, parameters)) return nullptr;
  plan.own["name"] = LastPart(path);
  Builder builder;
  SceneObject* object = builder.Build(plan, nullptr);
  // If A links to B and B to A, B's lookup finds A here instead of building it again without end.
  // A may then still lack links and its Loaded.
  Templates()[path] = object;  // before its links: templates may name each other
  builder.Finish();
  return object;
}

std::vector<SceneObject*> ownCopies;  // until the next scene

// The assignment runs while statics are initialized; the comma only supplies a value for the
// variable.
[[maybe_unused]] const bool registered = (World::buildScene = BuildScene, true);

}  // namespace

const std::string& ContentFolder() { return contentFolder; }
void UseContentFolder(std::string folder) { contentFolder = std::move(folder); }

Argument ArgumentFrom(const std::string& written) {
  if (written.empty()) return {};
  Argument argument(written);
  if (const auto number = ParseNumber<double>(written))
    argument.kind = Argument::Number, argument.number = *number;
  return argument;
}

// The parameters are left untouched when there is no recipe.
pugi::xml_node FindRecipe(const std::string& path, Parameters& parameters) {
  const Source source = FindSource(path);
  if (!source.root) return {};
  parameters = source.parameters;
  return source.root;
}
bool HasTemplate(const std::string& path) { return !FindSource(path).root.empty(); }

// Everyone gets the same object, hence const. A failure is stored as null, so a missing template
// is reported only the first time.
const SceneObject* LoadTemplate(const std::string& path) {
  auto known = Templates().find(path);
  if (known != Templates().end()) return known->second;
  SceneObject* object = BuildTemplate(path);
  if (!object) {
    ReportMissing(path, "with T = template;");
    Templates()[path] = nullptr;
  }
  return object;
}

// The copy may be changed freely, but ownCopies keeps it and the next BuildScene destroys it.
SceneObject* LoadOwn(const std::string& path) {
  const SceneObject* shared = LoadTemplate(path);
  if (!shared) return nullptr;
  ownCopies.push_back(World::CopyTemplate(shared));
  return ownCopies.back();
}

bool BuildScene(const std::string& name) {
  // Happens before the scene is read, so these copies are gone even when false is returned.
  for (SceneObject* copy : ownCopies) World::Destroy(copy);
  ownCopies.clear();
  Plan plan;
  if (!ReadScene(name, plan)) return false;
  Builder builder;
  for (const Plan& child : plan.children) {
    // An object with once is left out when a root of its name stands in the world already. Both
    // attributes must be present.
    const auto once = child.own.find("once"), childName = child.own.find("name");
    const bool isKept =
        once != child.own.end() && childName != child.own.end() &&
        std::any_of(World::Roots().begin(), World::Roots().end(),
                    [&](SceneObject* kept) { return kept->name == childName->second; });
    if (!isKept) builder.scene.push_back(builder.Build(child, nullptr));
  }
  // Finish must precede Wake, or components would wake with links unset and before their Loaded.
  builder.Finish();
  World::Wake(builder.scene);
  return true;
}

bool Inspect(const std::string& path, const std::function<void(Component&)>& look) {
  const bool isScene = path.starts_with("Scene/");
  Plan plan;
  std::set<std::string> parameters;
  if (!(isScene ? ReadScene(LastPart(path), plan) : ReadTemplate(path, {}, plan, parameters)))
    return false;
  plan.own["name"] = LastPart(path);
  Builder builder;
  // A template becomes a list of one, so both cases share the loop. Filling scene lets links reach
  // across the top objects here too.
  for (const Plan& top : isScene ? plan.children : std::vector{plan})
    builder.scene.push_back(builder.Build(top, nullptr));
  builder.Finish();
  // Look must not keep the components: they are destroyed right after. They are never woken.
  for (const SceneObject* top : builder.scene) builder.ShowEach(*top, look);
  for (SceneObject* top : builder.scene) World::Destroy(top);
  return true;
}
