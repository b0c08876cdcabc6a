// Things by their resource path ("UI/公用/icon-gold", "Prefab/Monster/Monster_1"), without
// extension. Loaded once, alive to the program's end; a missing one answers none and is logged
// once.
#pragma once
#include <string>

class SceneObject;

void ReportMissing(const std::string& path, const char* what);

// What `read` answered for this path the first time.
const void* LoadOnce(const void* type, const std::string& path,
                     const void* (*read)(const std::string&), const char* what);

// An asset type T has: static std::unique_ptr<T> T::Read(const std::string& path), none if missing.
template <class T>
const T* Load(const std::string& path) {
  static const char type = 0;  // its address tells one T from another
  const auto read = [](const std::string& path) -> const void* { return T::Read(path).release(); };
  return static_cast<const T*>(LoadOnce(&type, path, read, __PRETTY_FUNCTION__));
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
