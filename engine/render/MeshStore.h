// The triangles of all models seen so far, in one buffer of the graphics card.
#pragma once
#include <future>
#include <map>
#include <vector>

#include "engine/render/Mesh.h"

class MeshStore {
 public:
  MeshStore();
  ~MeshStore();
  MeshStore(const MeshStore&) = delete;

  struct Entry {
    int pieces = -1, shadow = -1;  // first of the model's pieces, one a bone; -1: not here yet
  };
  struct Stored : MeshPiece {
    glm::vec3 centre, half;  // of the box around it
  };
  // Begins to make it if it is missing: several at once when all are named before the first is got.
  void Expect(const Model& model, Detail detail);
  // None: it is still being made, and the picture cannot wait any longer (workers::patience).
  const Entry* Get(const Model& model, Detail detail);
  void Clear();
  const Stored& Piece(int number) const { return pieces_[number]; }
  int PieceCount() const { return int(pieces_.size()); }

  void BindVertices() const;  // attributes 0 to 2 and the indices, into the bound vertex array
  int Moves() const { return moves_; }  // grows when the buffers moved and must be bound anew

 private:
  struct Buffer {
    unsigned id = 0, kind;
    size_t used = 0, size = 0;
  };
  Entry& EntryOf(const Model& model, Detail detail);
  bool Append(Buffer& buffer, const void* data, size_t bytes);
  Entry Add(const Mesh& mesh);

  Buffer vertices_, indices_;
  std::vector<Entry> entries_[3];  // by Detail and Model::number
  std::vector<Stored> pieces_;
  std::map<std::pair<const Model*, Detail>, std::future<Mesh>> expected_;
  int moves_ = 0;
};
