// Things by their resource path ("UI/公用/icon-gold", "Prefab/Monster/Monster_1"), without
// extension. Loaded once, alive to the program's end; a missing one answers none and is logged
// once.
#pragma once
#include <memory>
#include <string>
#include <unordered_map>

class SceneObject;

void ReportMissing(const std::string& path, const char* what);

// An asset type T has: static std::unique_ptr<T> T::Read(const std::string& path), none if missing.
template <class T>
const T* Load(const std::string& path) {
  static auto* loaded = new std::unordered_map<std::string, std::unique_ptr<T>>;
  auto [place, isNew] = loaded->try_emplace(path);
  if (isNew) {
    std::unique_ptr<T> asset = T::Read(path);  // may load others, which moves the map's entries
    if (!asset) ReportMissing(path, __PRETTY_FUNCTION__);
    return ((*loaded)[path] = std::move(asset)).get();
  }
  return place->second.get();
}

template <class T>
bool LoadAsset(const T*& asset, const std::string& path) {  // for fields in scene files
  asset = Load<T>(path);
  return asset != nullptr;
}

// The one shared template: nobody writes to it.
const SceneObject* LoadTemplate(const std::string& path);
// A copy of its own for code that writes ids or names into a template. It dies with the scene.
SceneObject* LoadOwn(const std::string& path);
