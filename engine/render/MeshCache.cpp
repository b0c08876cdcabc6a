// Finished meshes on disk.
#include <fmt/format.h>

#include <cstring>

#include "engine/platform/Files.h"
#include "engine/render/Mesh.h"

namespace {

constexpr uint32_t kFormat = 2;  // raise it when the same recipe gives other triangles

class Print {  // of one value after another
 public:
  // Takes single numbers and enums, since a struct could bring padding bytes of any value and so a
  // different print for equal contents.
  template <class T>
  Print& operator<<(const T& value) {
    static_assert(std::is_arithmetic_v<T> || std::is_enum_v<T>);
    return Add(&value, sizeof value);
  }
  Print& operator<<(const glm::vec3& v) { return *this << v.x << v.y << v.z; }
  Print& operator<<(const glm::mat4& m) { return Add(&m[0][0], sizeof(float) * 16); }
  uint64_t Value() const { return value_; }

 private:
  Print& Add(const void* data, size_t size) {
    value_ = Fingerprint(data, size, value_);
    return *this;
  }
  uint64_t value_ = kNoPrint;
};

// The elements go out as raw bytes, so the layout of MeshVertex and MeshPiece is part of the file
// format: change it, and kFormat must rise too.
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
  // Dividing keeps a damaged count from overflowing a product, and the check comes before resize
  // asks for memory. With 40 bytes left and elements of 4, a count of 10 passes and 11 fails.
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

// Reads in the order of Packed and wants the file used up to its last byte. On false the mesh may
// be half filled; Load then replaces it with a new one.
bool Unpack(std::string_view file, Mesh& mesh) {
  std::vector<float> sizes;
  if (!Read(file, mesh.vertices) || !Read(file, mesh.indices) || !Read(file, mesh.pieces) ||
      !Read(file, mesh.shadow) || !Read(file, sizes) || sizes.size() != 2 || !file.empty())
    return false;
  mesh.height = sizes[0];
  mesh.reach = sizes[1];
  for (const auto* pieces : {&mesh.pieces, &mesh.shadow})
    for (const MeshPiece& piece : *pieces) {
      // Added in 64 bits, 4294967295 + 2 stays too large instead of wrapping round to 1. The loop
      // below relies on this check when it indexes.
      if (uint64_t(piece.firstIndex) + piece.indexCount > mesh.indices.size()) return false;
      for (uint32_t i = 0; i < piece.indexCount; i++)
        if (uint64_t(mesh.indices[piece.firstIndex + i]) + piece.firstVertex >=
            mesh.vertices.size())
          return false;
    }
  return true;
}

}  // namespace

// A value that shapes the triangles has to be hashed here, or Load would take up a file made with
// an older value.
uint64_t Mesh::PrintOf(const Model& model, Detail detail) {
  Print print;
  print << kFormat << detail << model.onGround << model.skeleton.scale;
  for (const Bone& bone : model.skeleton.bones)
    print << bone.parent << bone.at << bone.turn << bone.size;
  for (const ModelPart& p : model.parts)
    print << p.shape << p.bone << p.place << p.size << p.round << p.taper.x << p.taper.y << p.lean.x
          << p.lean.y << p.sides << p.hole << p.arc << p.paint.rgb << p.paint.look << p.paint.dye
          << p.seen << p.shadow;
  return print.Value();
}

Mesh Mesh::Load(const Model& model, Detail detail) {
  const std::filesystem::path path =
      CacheFolder() / "meshes" / fmt::format("{}-{:016x}.mesh", model.name, PrintOf(model, detail));
  Mesh mesh;
  if (const auto file = ReadFile(path); file && Unpack(*file, mesh)) return mesh;
  mesh = Make(model, detail);
  WriteCached(path, Packed(mesh));
  return mesh;
}
