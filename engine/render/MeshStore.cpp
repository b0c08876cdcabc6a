/*
 * Has meshes made by workers and appends them to two shared buffers of the graphics card, where
 * they are found again by piece number. Expect starts a mesh and leaves its future in expected_;
 * Get waits for it as far as workers::patience allows and stores it through Add and Append. With
 * no patience set, Get loads the mesh itself. Get may call OpenGL and so needs the thread that
 * holds the context. When a buffer is replaced, moves_ grows and BindVertices has to run again.
 */
#include "engine/render/MeshStore.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstddef>
#include <memory>

#include "engine/platform/Workers.h"

// Added at each growth, so that the next small meshes fit without another copy of the whole
// buffer.
static constexpr size_t kRoom = 2 << 20;  // bytes for the next meshes

MeshStore::MeshStore() {
  vertices_.kind = GL_ARRAY_BUFFER;
  indices_.kind = GL_COPY_WRITE_BUFFER;  // binding it as indices would change a vertex array
}

MeshStore::~MeshStore() {
  for (const Buffer* buffer : {&vertices_, &indices_})
    if (buffer->id) glDeleteBuffers(1, &buffer->id);
}

MeshStore::Entry& MeshStore::EntryOf(const Model& model, Detail detail) {
  std::vector<Entry>& entries = entries_[int(detail)];
  // Number 70 in an empty list makes room for 134. Growing may move the entries, so pointers that
  // Get gave out earlier for this detail may no longer hold.
  if (size_t(model.number) >= entries.size()) entries.resize(model.number + 64);
  return entries[model.number];
}

void MeshStore::Expect(const Model& model, Detail detail) {
  if (!workers::patience || EntryOf(model, detail).pieces >= 0) return;
  std::future<Mesh>& mesh = expected_[{&model, detail}];
  if (mesh.valid()) return;
  // A packaged_task can be moved but not copied; behind a shared pointer the lambda around it can
  // be copied. The task refers to the model, which must outlive it.
  const auto work = std::make_shared<std::packaged_task<Mesh()>>(
      [&model, detail] { return Mesh::Load(model, detail); });
  mesh = work->get_future();
  workers::Begin([work] { (*work)(); });
}

const MeshStore::Entry* MeshStore::Get(const Model& model, Detail detail) {
  Entry& entry = EntryOf(model, detail);
  if (entry.pieces >= 0) return &entry;
  if (!workers::patience) {
    entry = Add(Mesh::Load(model, detail));
    return &entry;
  }
  Expect(model, detail);
  const Entry* other = nullptr;  // for a picture of the other size, which was drawn until now
  if (detail != Detail::Close) {
    const Entry& known = EntryOf(model, detail == Detail::Small ? Detail::Battle : Detail::Small);
    if (known.pieces >= 0) other = &known;
  }
  const workers::Spending spending;
  const auto expected = expected_.find({&model, detail});
  // With the other size to show there is no waiting, just a look whether the mesh is ready.
  const std::chrono::duration<double> most(other ? 0 : std::max(*workers::patience, 0.));
  if (expected->second.wait_for(most) != std::future_status::ready) return other;
  entry = Add(expected->second.get());
  expected_.erase(expected);
  return &entry;
}

// The buffers keep their memory and names, so moves_ can stay as it is. Meshes still in expected_
// are kept for a later Get.
void MeshStore::Clear() {
  vertices_.used = indices_.used = 0;
  for (std::vector<Entry>& entries : entries_) entries.clear();
  pieces_.clear();
}

MeshStore::Entry MeshStore::Add(const Mesh& mesh) {
  const uint32_t firstVertex = uint32_t(vertices_.used / sizeof(MeshVertex));
  const uint32_t firstIndex = uint32_t(indices_.used / sizeof(uint32_t));
  const bool moved =
      Append(vertices_, mesh.vertices.data(), mesh.vertices.size() * sizeof(MeshVertex));
  if (Append(indices_, mesh.indices.data(), mesh.indices.size() * sizeof(uint32_t)) || moved)
    moves_++;
  // Shadow pieces follow the visible ones: with 100 pieces stored and 5 visible ones in the mesh,
  // they start at 105.
  const Entry entry{PieceCount(), PieceCount() + int(mesh.pieces.size())};
  for (const auto* pieces : {&mesh.pieces, &mesh.shadow})
    for (const MeshPiece& piece : *pieces) {
      glm::vec3 low(1e9f), high(-1e9f);
      for (uint32_t i = piece.firstIndex; i < piece.firstIndex + piece.indexCount; i++) {
        const glm::vec3 corner = mesh.vertices[piece.firstVertex + mesh.indices[i]].position;
        low = glm::min(low, corner);
        high = glm::max(high, corner);
      }
      // The indices themselves stay relative to their mesh; firstVertex is what shifts them to the
      // right place in the shared buffer.
      pieces_.push_back(
          {{piece.firstIndex + firstIndex, piece.indexCount, piece.firstVertex + firstVertex},
           (low + high) * .5f,
           (high - low) * .5f});
    }
  return entry;
}

// Makes room in a full buffer; true when it moved.
bool MeshStore::Append(Buffer& buffer, const void* data, size_t bytes) {
  const bool full = buffer.used + bytes > buffer.size;
  if (full) {
    const unsigned old = buffer.id;
    buffer.size = buffer.used + bytes + kRoom;
    glGenBuffers(1, &buffer.id);
    glBindBuffer(buffer.kind, buffer.id);
    glBufferData(buffer.kind, buffer.size, nullptr, GL_STATIC_DRAW);
    if (old) {
      glBindBuffer(GL_COPY_READ_BUFFER, old);
      glCopyBufferSubData(GL_COPY_READ_BUFFER, buffer.kind, 0, 0, buffer.used);
      glDeleteBuffers(1, &old);
    }
  }
  glBindBuffer(buffer.kind, buffer.id);
  glBufferSubData(buffer.kind, buffer.used, bytes, data);
  buffer.used += bytes;
  return full;
}

void MeshStore::BindVertices() const {
  glBindBuffer(GL_ARRAY_BUFFER, vertices_.id);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_.id);
  const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
  constexpr int step = sizeof(MeshVertex);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, step, at(offsetof(MeshVertex, position)));
  glVertexAttribPointer(1, 4, GL_BYTE, GL_TRUE, step, at(offsetof(MeshVertex, normal)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, step, at(offsetof(MeshVertex, color)));
  for (int i = 0; i < 3; i++) glEnableVertexAttribArray(i);
}
