#include "engine/physics/Layers.h"

#include <map>

namespace {
std::map<std::string_view, int>& Names() {
  static std::map<std::string_view, int> names = {{"Default", Layer::Default},
                                                  {"UI", Layer::UI},
                                                  {"Grounds", Layer::Grounds},
                                                  {"TransparentObj", Layer::TransparentObj},
                                                  {"SceneBounds", Layer::SceneBounds}};
  return names;
}
}  // namespace

bool NameLayer(std::string_view name, int layer) { return Names().emplace(name, layer).second; }

int LayerNamed(std::string_view name) {
  const auto found = Names().find(name);
  return found == Names().end() ? -1 : found->second;
}
