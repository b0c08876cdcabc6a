/*
 * Turns a scene or template file into a Plan by laying sources over each other, the later one
 * winning: the template it is like, its own attributes and body, then what the template's user
 * writes. FindSource gives the XML and the pattern's parameters, ReadTemplate and ReadObject
 * settle parameters and attributes, and ReadBody walks the children and comes back to ReadObject
 * for nested objects. All write into the same Plan, so the order of calls decides the result. An
 * inside marker is Closed while its template is read, then Open, and is removed when the element
 * using the template ends.
 */
#include "engine/content/Plan.h"

#include <algorithm>
#include <utility>

#include "engine/content/Blueprint.h"
#include "engine/object/Describe.h"

namespace blueprint {

using recipe::Parameters, recipe::Reading;

namespace {

using Attributes = std::vector<std::pair<std::string, std::string>>;

// ------------------------------------------------------------------------------------- files
pugi::xml_node ReadXml(const std::string& path) {  // under content/, without extension
  return recipe::ReadRoot(ContentFolder() + "/" + path + ".xml");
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
  // A name takes at least one character and gives back from the end until the rest fits:
  // {kind}-{id} on a-b-1 gives kind a-b and id 1. Values are set after the rest has matched, so a
  // failed try leaves nothing in found.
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
  // Without such an attribute any value passes. Values are compared as text: 1..14 allows 7 but
  // not 07.
  return std::ranges::all_of(found.All(), [&](const auto& one) {
    const pugi::xml_attribute allowed = pattern.attribute(one.first.c_str());
    const std::vector<std::string> words = recipe::Words(allowed.value());
    return !allowed || std::ranges::any_of(words, [&](const std::string& word) {
      return std::ranges::count(recipe::Counted(word), one.second) > 0;
    });
  });
}

}  // namespace

// The path's own file wins over the patterns. Among these the first that fits and allows the
// values decides, even if its file is missing: then the root is empty.
Source FindSource(const std::string& path) {
  if (const pugi::xml_node own = ReadXml(path)) return {own, {}};
  for (pugi::xml_node pattern : ReadXml("patterns").children("pattern")) {
    Source source;
    if (!Fits(pattern.attribute("path").value(), path, source.parameters)) continue;
    if (!AllowsAll(pattern, source.parameters)) continue;
    // The pattern's other attributes become parameters too. One named like a {name} is skipped,
    // since it lists the allowed values and the path gave the real one.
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
namespace {

const std::set<std::string, std::less<>> kOwnAttributes = {
    "name", "at", "turn", "scale", "tag", "layer", "active", "once", "keep"};

bool IsUpper(std::string_view name) { return !name.empty() && name[0] >= 'A' && name[0] <= 'Z'; }

// A plain field replaces the known one of its name where it stands; records are added, since
// several of one name make up a list.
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
    // The first entry of a name in this node drops the inherited ones, the next ones add up:
    // rewards 1 and 2 in the template and 3 here leave just 3.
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
    // The replaced component keeps its position and fields and changes its class; the fields of
    // this node are laid over them below.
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
  // add and replaces steer this function, and enabled belongs to the component as a whole, so they
  // leave the fields, except an enabled that the class itself declares.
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
  // Closed places stay: they belong to the template still being read, whose own users will fill
  // them.
  std::erase_if(plan.children, [](const Plan& child) { return child.inside == Plan::Open; });
  for (Plan& child : plan.children) CloseInside(child);
}
Plan* PutInside(Plan& plan) {
  // The new child goes in front of the marker, so that several keep their written order. Of
  // several open places the first in depth-first order is used.
  for (size_t i = 0; i < plan.children.size(); i++) {
    if (plan.children[i].inside == Plan::Open)
      return &*plan.children.emplace(plan.children.begin() + static_cast<ptrdiff_t>(i));
    if (Plan* child = PutInside(plan.children[i])) return child;
  }
  return nullptr;
}
Plan& NewChild(Plan& plan) {
  // Adding may move the other children in memory, so don't use older references or iterators into
  // that list afterwards.
  Plan* inside = plan.hasInside ? PutInside(plan) : nullptr;
  return inside ? *inside : plan.children.emplace_back();
}

void ReadBody(pugi::xml_node node, const Parameters& parameters, Plan& plan);

// Attributes that no template took as parameters are fields of the components.
void ApplyLooseFields(Plan& plan, const Attributes& loose, Place place) {
  for (const auto& [name, text] : loose) {
    const size_t dot = name.find('.');  // Agent.speed
    const std::string field = dot == name.npos ? name : name.substr(dot + 1);
    bool taken = false;
    for (PlannedComponent& c : plan.components) {
      // With a dot the class name must agree; without one the first component that has the field
      // takes it.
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
  // Any other element name stands for a template under parts/ and goes before use or like: an
  // element named button reads parts/button.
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
  // Comes after the template, so that this element's place and attributes replace the template's.
  plan.place = node;
  for (pugi::xml_attribute a : node.attributes())
    if (kOwnAttributes.count(a.name()) && !taken.count(a.name()))
      plan.own[a.name()] = parameters.Word(a.value());
  ReadBody(node, parameters, plan);
  // The element ends here, so its open places go. With the flag cleared, later children are simply
  // appended.
  if (std::exchange(plan.hasInside, false)) CloseInside(plan);
  if (element == "template") return;  // its other attributes are its parameters
  // What the template took as a parameter is used already. The rest must be component fields,
  // which is why the body is read first.
  std::erase_if(others, [&](const auto& one) { return taken.count(one.first) != 0; });
  ApplyLooseFields(plan, others, node);
}

void ReadBody(pugi::xml_node node, const Parameters& parameters, Plan& plan) {
  for (pugi::xml_node child : node.children()) {
    if (child.type() != pugi::node_element) continue;
    if (child.attribute("when") && !parameters.Holds(child.attribute("when").value())) continue;
    if (std::string_view(child.name()) == "each") {
      const pugi::xml_attribute each = child.first_attribute();
      // The first attribute names the parameter and lists its values: level="1 2" reads the
      // children twice, with $level 1, then 2. The copy keeps the parameter inside this element.
      for (const std::string& value : recipe::Words(parameters.Word(each.value()))) {
        Parameters inner = parameters;
        inner.Set(each.name(), value);
        ReadBody(child, inner, plan);
      }
      continue;
    }
    if (std::string_view(child.name()) == "inside") {
      // Within an element that uses a template, this marker lands in that template's open place.
      // Being Closed, it survives when that place is removed.
      NewChild(plan).inside = Plan::Closed;
      continue;
    }
    // A capital alone is enough, so that a misspelt class is reported as no component instead of
    // being sought under parts/.
    if (IsUpper(child.name()) || FindClass(child.name())) {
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
    // A plain object element with a known name changes that child; with use, or another element
    // name, it makes a new child even if the name is taken.
    const bool changes = known != plan.children.end() &&
                         std::string_view(child.name()) == "object" && !child.attribute("use");
    Plan& target = changes ? *known : NewChild(plan);
    ReadObject(child, parameters, target);
  }
}

}  // namespace

bool ReadTemplate(const std::string& path, const Parameters& given, Plan& plan,
                  std::set<std::string>& parameterNames) {
  const Source source = FindSource(path);
  if (!source.root) return false;
  const pugi::xml_node root = source.root;
  static std::vector<std::string> reading;  // this one's user, that one's user, ...
  // A circle is told here and answered with true, so that the caller doesn't also report a missing
  // template.
  if (std::find(reading.begin(), reading.end(), path) != reading.end())
    return Complain(root, "the template '{}' contains itself", path), true;
  reading.push_back(path);
  const Reading here(root);
  Parameters parameters = source.parameters;
  for (pugi::xml_attribute a : root.attributes()) {
    const std::string name = a.name();
    if (name == "like" || (kOwnAttributes.count(name) && name != "name")) continue;
    if (name != "name") parameterNames.insert(name);
    // The caller's value goes before the pattern's, and that before the default written here.
    // Defaults see the attributes before them: size="2" height="$size" used with size="5" gives
    // height 5.
    if (given.Has(name))
      parameters.Set(name, given.All().at(name));
    else if (!source.parameters.Has(name))
      parameters.Set(name, parameters.Word(a.value()));
  }
  for (const auto& [name, value] : given.All())
    if (!parameters.Has(name)) parameters.Set(name, value);  // for the template it is like
  const std::string base = parameters.Word(root.attribute("like").value());
  // The base fills the same plan first, so that the attributes and body below can change what it
  // made.
  if (!base.empty() && !ReadTemplate(base, parameters, plan, parameterNames))
    Complain(root, "there is no template '{}'", base);
  plan.place = root;
  for (pugi::xml_attribute a : root.attributes())
    if (kOwnAttributes.count(a.name())) plan.own[a.name()] = parameters.Word(a.value());
  ReadBody(root, parameters, plan);
  // Not before the body is read, or the template's own children would land in its own place.
  // Places left open by the base count as well.
  plan.hasInside = OpenInside(plan);
  reading.pop_back();
  return true;
}

bool ReadScene(const std::string& name, Plan& plan) {
  Source source = FindSource("Scene/" + name);
  if (!source.root) return false;
  source.parameters.Set("scene", name);
  ReadObject(source.root, source.parameters, plan);
  return true;
}

}  // namespace blueprint
