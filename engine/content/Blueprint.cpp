#include "engine/content/Blueprint.h"

#include <algorithm>
#include <map>
#include <set>
#include <unordered_map>

#include "engine/content/Load.h"
#include "engine/content/Reading.h"
#include "engine/content/Recipe.h"
#include "engine/content/Words.h"
#include "engine/object/Numbers.h"
#include "engine/object/World.h"
#include "engine/physics/Layers.h"
#include "engine/platform/Files.h"

namespace {

using recipe::Parameters, recipe::Reading;
using Place = pugi::xml_node;  // where something stands, for messages
using Attributes = std::vector<std::pair<std::string, std::string>>;

std::string contentFolder = ContentPath();

// ------------------------------------------------------------------------------------- files
const Parameters kNone;  // for texts that are filled in already

template <class... T>
void Complain(Place place, fmt::format_string<T...> format, T&&... values) {
  const Reading here(place);
  recipe::Complain(format, std::forward<T>(values)...);
}

pugi::xml_node ReadXml(const std::string& path) {  // under content/, without extension
  return recipe::ReadRoot(contentFolder + "/" + path + ".xml");
}

// "Prefab/Hero/{hero}/Weapon/{level}": a {name} stands for anything but a slash.
bool Fits(std::string_view pattern, std::string_view path, Parameters& found) {
  while (!pattern.empty() && pattern[0] != '{') {
    if (path.empty() || path[0] != pattern[0]) return false;
    pattern.remove_prefix(1);
    path.remove_prefix(1);
  }
  if (pattern.empty()) return path.empty();
  const size_t close = pattern.find('}');
  const std::string name(pattern.substr(1, close - 1));
  const std::string_view rest = pattern.substr(close + 1);
  for (size_t length = std::min(path.find('/'), path.size()); length > 0;
       length--) {  // the longest first
    if (!Fits(rest, path.substr(length), found)) continue;
    found.Set(name, std::string(path.substr(0, length)));
    return true;
  }
  return false;
}

// hero="1..14", level="3 5 9": an attribute named like a {name} tells what that may be.
bool AllowsAll(pugi::xml_node pattern, const Parameters& found) {
  return std::ranges::all_of(found.All(), [&](const auto& one) {
    const pugi::xml_attribute allowed = pattern.attribute(one.first.c_str());
    const std::vector<std::string> words = recipe::Words(allowed.value());
    return !allowed || std::ranges::any_of(words, [&](const std::string& word) {
      return std::ranges::count(recipe::Counted(word), one.second) > 0;
    });
  });
}

struct Source {
  pugi::xml_node root;
  Parameters parameters;  // from the pattern
};

Source FindSource(const std::string& path) {
  if (const pugi::xml_node own = ReadXml(path)) return {own, {}};
  for (pugi::xml_node pattern : ReadXml("patterns").children("pattern")) {
    Source source;
    if (!Fits(pattern.attribute("path").value(), path, source.parameters)) continue;
    if (!AllowsAll(pattern, source.parameters)) continue;
    for (pugi::xml_attribute a : pattern.attributes())
      if (const std::string name = a.name();
          name != "path" && name != "file" && !source.parameters.Has(name))
        source.parameters.Set(name, source.parameters.Word(a.value()));
    source.root = ReadXml(source.parameters.Word(pattern.attribute("file").value()));
    if (!source.root) Complain(pattern, "there is no file '{}'", pattern.attribute("file").value());
    return source;
  }
  return {};
}

// ------------------------------------------------------------------------------------- plans
// What will be built: templates resolved, parameters filled in.
struct PlannedField {
  std::string name, text;
  Place place;
  std::vector<PlannedField> inner;  // <rewards id="1" count="2"/>: one record of a list
  bool isRecord = false;
};

struct PlannedComponent {
  const ClassInfo* info;
  Place place;
  std::vector<PlannedField> fields;
  std::string enabled;
};

struct Plan {
  Place place;
  std::map<std::string, std::string> own;  // name, at, turn, ...
  std::vector<PlannedComponent> components;
  std::vector<Plan> children;
  // <inside/>: no object, but the place for what the template's users write into it.
  enum { NoPlace, Closed, Open } inside = NoPlace;
  bool hasInside = false;  // somewhere below
};

const std::set<std::string, std::less<>> kOwnAttributes = {
    "name", "at", "turn", "scale", "tag", "layer", "active", "once", "keep"};

bool IsUpper(std::string_view name) { return !name.empty() && name[0] >= 'A' && name[0] <= 'Z'; }

void PutField(std::vector<PlannedField>& fields, PlannedField field) {
  if (!field.isRecord)
    for (PlannedField& known : fields)
      if (known.name == field.name) return void(known = std::move(field));
  fields.push_back(std::move(field));
}

void ReadFields(pugi::xml_node node, const Parameters& parameters,
                std::vector<PlannedField>& fields) {
  const Reading here(node);
  for (pugi::xml_attribute a : node.attributes())
    PutField(fields, {a.name(), parameters.Word(a.value()), node, {}, false});
  std::set<std::string> replaced;  // a list given again replaces the inherited one
  for (pugi::xml_node entry : node.children()) {
    if (entry.type() != pugi::node_element) continue;
    if (replaced.insert(entry.name()).second)
      std::erase_if(fields,
                    [&](const PlannedField& f) { return f.isRecord && f.name == entry.name(); });
    PlannedField record{entry.name(), {}, entry, {}, true};
    ReadFields(entry, parameters, record.inner);
    fields.push_back(std::move(record));
  }
}

void ReadComponent(pugi::xml_node node, const Parameters& parameters, Plan& plan) {
  const Reading here(node);
  const ClassInfo* info = FindClass(node.name());
  if (!info) return recipe::Complain("is no component: expected a class with REGISTER");
  auto known = std::find_if(plan.components.begin(), plan.components.end(),
                            [&](const PlannedComponent& c) { return c.info == info; });
  if (node.attribute("remove").as_bool()) {
    if (known != plan.components.end()) plan.components.erase(known);
    return;
  }
  if (const std::string_view other = node.attribute("replaces").value(); !other.empty()) {
    known = std::find_if(plan.components.begin(), plan.components.end(),
                         [&](const PlannedComponent& c) { return c.info->name == other; });
    if (known == plan.components.end())
      return recipe::Complain("there is no <{}> to replace", other);
    known->info = info;
    known->place = node;
  }
  if (known == plan.components.end() || node.attribute("add").as_bool())
    known = plan.components.insert(plan.components.end(), {info, node, {}, {}});
  ReadFields(node, parameters, known->fields);
  std::erase_if(known->fields, [&](const PlannedField& field) {
    if (field.name == "enabled" && !info->FindField("enabled"))
      return known->enabled = field.text, true;
    return field.name == "add" || field.name == "replaces";
  });
}

// Once a template is read its place is open, until the element that uses it ends.
bool OpenInside(Plan& plan) {
  bool found = false;
  for (Plan& child : plan.children) {
    if (child.inside == Plan::Closed) child.inside = Plan::Open;
    found |= child.inside == Plan::Open || OpenInside(child);
  }
  return found;
}
void CloseInside(Plan& plan) {
  std::erase_if(plan.children, [](const Plan& child) { return child.inside == Plan::Open; });
  for (Plan& child : plan.children) CloseInside(child);
}
Plan* PutInside(Plan& plan) {
  for (size_t i = 0; i < plan.children.size(); i++) {
    if (plan.children[i].inside == Plan::Open)
      return &*plan.children.emplace(plan.children.begin() + static_cast<ptrdiff_t>(i));
    if (Plan* child = PutInside(plan.children[i])) return child;
  }
  return nullptr;
}
Plan& NewChild(Plan& plan) {
  Plan* inside = plan.hasInside ? PutInside(plan) : nullptr;
  return inside ? *inside : plan.children.emplace_back();
}

void ReadBody(pugi::xml_node node, const Parameters& parameters, Plan& plan);
bool ReadTemplate(const std::string& path, const Parameters& given, Plan& plan,
                  std::set<std::string>& parameterNames);

// Attributes that no template took as parameters are fields of the components.
void ApplyLooseFields(Plan& plan, const Attributes& loose, Place place) {
  for (const auto& [name, text] : loose) {
    const size_t dot = name.find('.');  // Agent.speed
    const std::string field = dot == name.npos ? name : name.substr(dot + 1);
    bool taken = false;
    for (PlannedComponent& c : plan.components) {
      if (dot != name.npos && c.info->name != name.substr(0, dot)) continue;
      if (!c.info->FindField(field)) continue;
      PutField(c.fields, {field, text, place, {}, false});
      taken = true;
      break;
    }
    if (!taken) Complain(place, "nothing here has a field or parameter '{}'", name);
  }
}

void ReadObject(pugi::xml_node node, const Parameters& parameters, Plan& plan) {
  const Reading here(node);
  std::string base =
      node.attribute("use") ? node.attribute("use").value() : node.attribute("like").value();
  base = parameters.Word(base);
  const std::string_view element = node.name();
  if (element != "object" && element != "template" && element != "scene")
    base = "parts/" + std::string(element);
  Parameters given;
  Attributes others;
  for (pugi::xml_attribute a : node.attributes()) {
    const std::string name = a.name();
    if (name == "use" || name == "like" || name == "remove" || name == "when") continue;
    const std::string text = parameters.Word(a.value());
    given.Set(name, text);
    if (!kOwnAttributes.count(name)) others.emplace_back(name, text);
  }
  std::set<std::string> taken;
  if (!base.empty() && !ReadTemplate(base, given, plan, taken))
    recipe::Complain("there is no template '{}'", base);
  plan.place = node;
  for (pugi::xml_attribute a : node.attributes())
    if (kOwnAttributes.count(a.name()) && !taken.count(a.name()))
      plan.own[a.name()] = parameters.Word(a.value());
  ReadBody(node, parameters, plan);
  if (std::exchange(plan.hasInside, false)) CloseInside(plan);
  if (element == "template") return;  // its other attributes are its parameters
  std::erase_if(others, [&](const auto& one) { return taken.count(one.first) != 0; });
  ApplyLooseFields(plan, others, node);
}

void ReadBody(pugi::xml_node node, const Parameters& parameters, Plan& plan) {
  for (pugi::xml_node child : node.children()) {
    if (child.type() != pugi::node_element) continue;
    if (child.attribute("when") && !parameters.Holds(child.attribute("when").value())) continue;
    if (std::string_view(child.name()) == "each") {
      const pugi::xml_attribute each = child.first_attribute();
      for (const std::string& value : recipe::Words(parameters.Word(each.value()))) {
        Parameters inner = parameters;
        inner.Set(each.name(), value);
        ReadBody(child, inner, plan);
      }
      continue;
    }
    if (std::string_view(child.name()) == "inside") {
      NewChild(plan).inside = Plan::Closed;
      continue;
    }
    if (IsUpper(child.name())) {
      ReadComponent(child, parameters, plan);
      continue;
    }
    const std::string name = parameters.Word(child.attribute("name").value());
    auto known = std::find_if(plan.children.begin(), plan.children.end(), [&](const Plan& c) {
      const auto own = c.own.find("name");
      return !name.empty() && own != c.own.end() && own->second == name;
    });
    if (child.attribute("remove").as_bool()) {
      if (known != plan.children.end()) plan.children.erase(known);
      continue;
    }
    const bool changes = known != plan.children.end() &&
                         std::string_view(child.name()) == "object" && !child.attribute("use");
    Plan& target = changes ? *known : NewChild(plan);
    ReadObject(child, parameters, target);
  }
}

// Fills the plan with a template's content. Its parameters are its other attributes, which the
// caller's values replace; their names are told, so that the caller knows what is left over.
bool ReadTemplate(const std::string& path, const Parameters& given, Plan& plan,
                  std::set<std::string>& parameterNames) {
  const Source source = FindSource(path);
  if (!source.root) return false;
  const pugi::xml_node root = source.root;
  static std::vector<std::string> reading;  // this one's user, that one's user, ...
  if (std::find(reading.begin(), reading.end(), path) != reading.end())
    return Complain(root, "the template '{}' contains itself", path), true;
  reading.push_back(path);
  const Reading here(root);
  Parameters parameters = source.parameters;
  for (pugi::xml_attribute a : root.attributes()) {
    const std::string name = a.name();
    if (name == "like" || (kOwnAttributes.count(name) && name != "name")) continue;
    if (name != "name") parameterNames.insert(name);
    if (given.Has(name))
      parameters.Set(name, given.All().at(name));
    else if (!source.parameters.Has(name))
      parameters.Set(name, parameters.Word(a.value()));
  }
  for (const auto& [name, value] : given.All())
    if (!parameters.Has(name)) parameters.Set(name, value);  // for the template it is like
  const std::string base = parameters.Word(root.attribute("like").value());
  if (!base.empty() && !ReadTemplate(base, parameters, plan, parameterNames))
    Complain(root, "there is no template '{}'", base);
  plan.place = root;
  for (pugi::xml_attribute a : root.attributes())
    if (kOwnAttributes.count(a.name())) plan.own[a.name()] = parameters.Word(a.value());
  ReadBody(root, parameters, plan);
  plan.hasInside = OpenInside(plan);
  reading.pop_back();
  return true;
}

// ---------------------------------------------------------------------------------- building
struct PendingLink {  // set when the whole tree stands
  Component* component;
  void* value;
  const TypeInfo* type;
  std::string text;
  Place place;
};

std::vector<std::string> Split(std::string_view text, char by) {
  std::vector<std::string> parts;
  while (!text.empty()) {
    const size_t end = text.find(by);
    std::string_view part = text.substr(0, end);
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
    while (!part.empty() && part.front() == ' ') part.remove_prefix(1);
    while (!part.empty() && part.back() == ' ') part.remove_suffix(1);
    parts.emplace_back(part);
  }
  return parts;
}

class Builder {
 public:
  std::vector<SceneObject*> scene;  // the top objects, when it is a scene

  SceneObject* Build(const Plan& plan, SceneObject* parent) {
    const Reading here(plan.place);
    const auto own = [&](const char* name) {
      const auto found = plan.own.find(name);
      return found == plan.own.end() ? std::string() : found->second;
    };
    SceneObject* object = World::NewSilent(own("name"), parent);
    places_[object] = plan.place;
    if (const std::string at = own("at"); !at.empty()) object->SetLocalPosition(Vector(at));
    if (const std::string turn = own("turn"); !turn.empty()) {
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
    for (const PlannedComponent& planned : plan.components) {
      Component* component = World::AddSilent(object, *planned.info);
      if (!component) continue;
      if (!IsYes("enabled", planned.enabled, true)) component->Enable(false);
      Fill(*component, component, planned.info->fields, planned.fields);
      built_.push_back(component);
      places_[component] = planned.place;
    }
    for (const Plan& child : plan.children)
      if (!child.inside) Build(child, object);
    return object;
  }

  void Finish() {
    for (const PendingLink& link : links_) Resolve(link);
    for (Component* component : built_) {
      const Reading here(places_.at(component));
      World::Guard(*component, "Loaded", [&] { component->Loaded(); });
    }
  }

  void ShowEach(const SceneObject& object, const std::function<void(Component&)>& look) const {
    const Reading here(places_.at(&object));
    for (Component* component : object.Components()) {
      const Reading there(places_.at(component));
      look(*component);
    }
    for (const SceneObject* child : object.Children()) ShowEach(*child, look);
  }

 private:
  static bool IsYes(std::string_view name, const std::string& text, bool otherwise) {
    if (text == "yes" || text == "no") return text == "yes";
    if (!text.empty()) recipe::Complain("{}=\"{}\": expected yes or no", name, text);
    return otherwise;
  }

  static vec3 Vector(const std::string& text) {
    const std::vector<float> n = kNone.Numbers(text);
    if (n.size() == 1) return vec3(n[0]);
    if (n.size() == 2) return {n[0], n[1], 0};
    if (n.size() != 3) recipe::Complain("'{}': expected three numbers", text);
    return n.size() >= 3 ? vec3(n[0], n[1], n[2]) : vec3(0);
  }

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

  void Set(Component& component, void* value, const TypeInfo& type, const std::string& text,
           const PlannedField& field) {
    const Reading here(field.place);
    const auto numbers = [&](size_t count) {
      const std::vector<float> n = kNone.Numbers(text);
      const bool one = n.size() == 1 && count > 1 && type.kind != Kind::Color;
      if (n.size() != count && !one)
        return Complain(field.place, "{}=\"{}\": expected {} numbers", field.name, text, count);
      for (size_t i = 0; i < count; i++) static_cast<float*>(value)[i] = n[one ? 0 : i];
    };
    switch (type.kind) {
      case Kind::Int32:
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
        if (text.find(' ') != text.npos)
          numbers(4);
        else
          *static_cast<Color*>(value) = recipe::ColorOf(text);
        break;
      case Kind::Asset:
        if (!text.empty() && !type.load(value, text))
          Complain(field.place, "{}=\"{}\" is missing", field.name, text);
        break;
      case Kind::Link:
      case Kind::Calls:
        if (!text.empty()) links_.push_back({&component, value, &type, text, field.place});
        break;
      case Kind::List: {
        const bool words = type.element->kind <= Kind::Bool || type.element->kind == Kind::Color;
        const bool bySpace = words && text.find(';') == text.npos;
        const std::vector<std::string> parts = bySpace ? recipe::Words(text) : Split(text, ';');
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

  static int32_t Choice(const std::string& name, const std::string& text, const char* words) {
    const std::vector<std::string> all = recipe::Words(words);
    const auto found = std::ranges::find(all, text);
    if (found != all.end()) return static_cast<int32_t>(found - all.begin());
    recipe::Complain("{}=\"{}\": expected one of {}", name, text, words);
    return 0;
  }

  static int64_t Whole(const std::string& text) {  // exact beyond what a float holds
    char* end = nullptr;
    const long long value = std::strtoll(text.c_str(), &end, 10);
    return end && *end == 0 && !text.empty() ? value : ToInt64(kNone.Number(text));
  }

  // A path is looked for below the component's own object, then below each one above it; at last
  // its first part may be anywhere in the tree.
  static SceneObject* FindObject(SceneObject* from, const std::string& path) {
    if (path == ".") return from;
    for (SceneObject* above = from; above; above = above->Parent()) {
      if (above->name == path) return above;
      if (SceneObject* found = above->Child(path)) return found;
    }
    SceneObject* top = from;
    while (top->Parent()) top = top->Parent();
    const size_t slash = path.find('/');
    SceneObject* first = top->FindDeep(path.substr(0, slash));
    return first && slash != path.npos ? first->Child(path.substr(slash + 1)) : first;
  }

  SceneObject* FindTarget(const PendingLink& link, const std::string& path) {
    if (SceneObject* found = FindObject(link.component->object, path)) return found;
    for (SceneObject* top : scene) {  // another top object of the scene, or something below it
      if (top->name == path.substr(0, path.find('/')))
        if (SceneObject* found =
                path.find('/') == path.npos ? top : top->Child(path.substr(path.find('/') + 1)))
          return found;
      if (SceneObject* found = path.find('/') == path.npos ? top->FindDeep(path) : top->Child(path))
        return found;
    }
    return HasTemplate(path) ? const_cast<SceneObject*>(LoadTemplate(path)) : nullptr;
  }

  void Resolve(const PendingLink& link) {
    if (link.type->kind == Kind::Calls) return ResolveCalls(link);
    SceneObject* target = FindTarget(link, link.text);
    if (!target)
      return Complain(link.place, "{}: there is no object '{}'", link.component->Where(),
                      link.text);
    if (link.type->linksToObject) return void(link.type->set(link.value, target));
    for (Component* component : target->Components())
      if (link.type->set(link.value, component)) return;
    Complain(link.place, "{}: '{}' has no such component", link.component->Where(), link.text);
  }

  // "Panel.Open 3; Close": an operation of another object, or of the nearest one up the tree.
  void ResolveCalls(const PendingLink& link) {
    for (const std::string& part : Split(link.text, ';')) {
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
        SceneObject* object = link.component->object;
        while (object && !has(object)) object = object->Parent();
        call.object = object;
      }
      if (!call.object || !has(call.object)) {
        Complain(link.place, "{}: nobody has the operation '{}'", link.component->Where(), part);
        continue;
      }
      static_cast<Calls*>(link.value)->push_back(call);
    }
  }

  static Argument ArgumentFrom(const std::string& text) {
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    if (end && *end == 0) return Argument(number);
    return Argument(text);
  }

  std::vector<Component*> built_;
  std::vector<PendingLink> links_;
  std::unordered_map<const Entity*, Place> places_;
};

std::string LastPart(const std::string& path) { return path.substr(path.rfind('/') + 1); }

SceneObject* BuildTemplate(const std::string& path, std::map<std::string, SceneObject*>* remember) {
  Plan plan;
  std::set<std::string> parameters;
  if (!ReadTemplate(path, {}, plan, parameters)) return nullptr;
  plan.own["name"] = LastPart(path);
  Builder builder;
  SceneObject* object = builder.Build(plan, nullptr);
  if (remember) (*remember)[path] = object;  // before its links: templates may name each other
  builder.Finish();
  return object;
}

std::map<std::string, SceneObject*>& Templates() {
  static auto* templates = new std::map<std::string, SceneObject*>;
  return *templates;
}

bool ReadScene(const std::string& name, Plan& plan) {
  Source source = FindSource("Scene/" + name);
  if (!source.root) return false;
  source.parameters.Set("scene", name);
  ReadObject(source.root, source.parameters, plan);
  return true;
}

std::vector<SceneObject*> ownCopies;  // until the next scene

[[maybe_unused]] const bool registered = (World::buildScene = BuildScene, true);

}  // namespace

const std::string& ContentFolder() { return contentFolder; }
void UseContentFolder(std::string folder) { contentFolder = std::move(folder); }

pugi::xml_node FindRecipe(const std::string& path, Parameters& parameters) {
  const Source source = FindSource(path);
  if (!source.root) return {};
  parameters = source.parameters;
  return source.root;
}
bool HasTemplate(const std::string& path) { return !FindSource(path).root.empty(); }

const SceneObject* LoadTemplate(const std::string& path) {
  auto known = Templates().find(path);
  if (known != Templates().end()) return known->second;
  SceneObject* object = BuildTemplate(path, &Templates());
  if (!object) {
    ReportMissing(path, "with T = template;");
    Templates()[path] = nullptr;
  }
  return object;
}

SceneObject* LoadOwn(const std::string& path) {
  const SceneObject* shared = LoadTemplate(path);
  if (!shared) return nullptr;
  ownCopies.push_back(World::CopyTemplate(shared));
  return ownCopies.back();
}

bool BuildScene(const std::string& name) {
  for (SceneObject* copy : ownCopies) World::Destroy(copy);
  ownCopies.clear();
  Plan plan;
  if (!ReadScene(name, plan)) return false;
  Builder builder;
  for (const Plan& child : plan.children) {
    const auto once = child.own.find("once"), childName = child.own.find("name");
    const bool isKept =
        once != child.own.end() && childName != child.own.end() &&
        std::any_of(World::Roots().begin(), World::Roots().end(),
                    [&](SceneObject* kept) { return kept->name == childName->second; });
    if (!isKept) builder.scene.push_back(builder.Build(child, nullptr));
  }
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
  for (const Plan& top : isScene ? plan.children : std::vector{plan})
    builder.scene.push_back(builder.Build(top, nullptr));
  builder.Finish();
  for (const SceneObject* top : builder.scene) builder.ShowEach(*top, look);
  for (SceneObject* top : builder.scene) World::Destroy(top);
  return true;
}
