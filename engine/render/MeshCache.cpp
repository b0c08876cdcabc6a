// Finished meshes on disk. A file is named after everything its mesh was made from, so it can never
// be out of date: a changed recipe makes another name.
#include <fmt/format.h>
#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "engine/render/Mesh.h"

namespace {

constexpr uint32_t kFormat = 1;  // raise it when the same recipe gives other triangles

class Fingerprint {
 public:
  template <class T>
  Fingerprint& operator<<(const T& value) {
    static_assert(std::is_arithmetic_v<T> || std::is_enum_v<T>);
    return Add(&value, sizeof value);
  }
  Fingerprint& operator<<(const glm::vec3& v) { return *this << v.x << v.y << v.z; }
  Fingerprint& operator<<(const glm::mat4& m) { return Add(&m[0][0], sizeof(float) * 16); }
  uint64_t Value() const { return value_; }

 private:
  Fingerprint& Add(const void* data, size_t size) {
    for (size_t i = 0; i < size; i++)
      value_ = (value_ ^ static_cast<const uint8_t*>(data)[i]) * 1099511628211ull;
    return *this;
  }
  uint64_t value_ = 14695981039346656037ull;
};

std::string FileName(const Model& model, Detail detail) {
  Fingerprint print;
  print << kFormat << detail << model.onGround << model.skeleton.scale;
  for (const Bone& bone : model.skeleton.bones)
    print << bone.parent << bone.at << bone.turn << bone.size;
  for (const ModelPart& p : model.parts)
    print << p.shape << p.bone << p.place << p.size << p.round << p.taper.x << p.taper.y << p.lean.x
          << p.lean.y << p.sides << p.hole << p.arc << p.paint.rgb << p.paint.look << p.paint.dye
          << p.seen << p.shadow;
  return fmt::format("{}-{:016x}.mesh", model.name, print.Value());
}

// The project's own folder cache/, or the user's where the project cannot be written to.
const std::filesystem::path& CacheFolder() {
  static const std::filesystem::path folder = [] {
    std::filesystem::path made = SOURCE_FOLDER "/cache";
    if (access(SOURCE_FOLDER, W_OK) != 0) {
      const char *cache = std::getenv("XDG_CACHE_HOME"), *home = std::getenv("HOME");
      made = cache && *cache ? std::filesystem::path(cache) / "box-squad"
                             : std::filesystem::path(home ? home : "/tmp") / ".cache/box-squad";
    }
    made /= "meshes";
    std::error_code ignored;
    std::filesystem::create_directories(made, ignored);
    return made;
  }();
  return folder;
}

template <class T>
void Write(std::string& out, const std::vector<T>& values) {
  const uint64_t count = values.size();
  out.append(reinterpret_cast<const char*>(&count), sizeof count);
  out.append(reinterpret_cast<const char*>(values.data()), count * sizeof(T));
}

template <class T>
bool Read(std::string_view& in, std::vector<T>& values) {
  uint64_t count;
  if (in.size() < sizeof count) return false;
  std::memcpy(&count, in.data(), sizeof count);
  in.remove_prefix(sizeof count);
  if (count > in.size() / sizeof(T)) return false;
  values.resize(count);
  std::memcpy(values.data(), in.data(), count * sizeof(T));
  in.remove_prefix(count * sizeof(T));
  return true;
}

std::string Packed(const Mesh& mesh) {
  std::string file;
  Write(file, mesh.vertices);
  Write(file, mesh.indices);
  Write(file, mesh.pieces);
  Write(file, mesh.shadow);
  Write(file, std::vector<float>{mesh.height, mesh.reach});
  return file;
}

bool Unpack(std::string_view file, Mesh& mesh) {
  std::vector<float> sizes;
  if (!Read(file, mesh.vertices) || !Read(file, mesh.indices) || !Read(file, mesh.pieces) ||
      !Read(file, mesh.shadow) || !Read(file, sizes) || sizes.size() != 2 || !file.empty())
    return false;
  mesh.height = sizes[0];
  mesh.reach = sizes[1];
  for (const auto* pieces : {&mesh.pieces, &mesh.shadow})
    for (const MeshPiece& piece : *pieces) {
      if (uint64_t(piece.firstIndex) + piece.indexCount > mesh.indices.size()) return false;
      for (uint32_t i = 0; i < piece.indexCount; i++)
        if (uint64_t(mesh.indices[piece.firstIndex + i]) + piece.firstVertex >= mesh.vertices.size())
          return false;
    }
  return true;
}

// Under another name first: two programs may make the same mesh at once.
void Store(const std::filesystem::path& path, const std::string& content) {
  std::filesystem::path part = path;
  part += fmt::format(".{}", getpid());
  std::ofstream file(part, std::ios::binary);
  file.write(content.data(), std::streamsize(content.size()));
  file.close();
  std::error_code failed;  // then it is made again next time
  if (file) std::filesystem::rename(part, path, failed);
  if (!file || failed) std::filesystem::remove(part, failed);
}

}  // namespace

Mesh Mesh::Load(const Model& model, Detail detail) {
  const std::filesystem::path path = CacheFolder() / FileName(model, detail);
  Mesh mesh;
  if (std::ifstream file(path, std::ios::binary); file) {
    const std::string content(std::istreambuf_iterator<char>(file), {});
    if (Unpack(content, mesh)) return mesh;
  }
  mesh = Make(model, detail);
  Store(path, Packed(mesh));
  return mesh;
}
