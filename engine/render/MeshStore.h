// The triangles of all models seen so far, in one buffer of the graphics card.
#pragma once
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
  // Made, or read from the disk, at the first call.
  const Entry& Get(const Model& model, Detail detail);
  const Stored& Piece(int number) const { return pieces_[number]; }
  int PieceCount() const { return int(pieces_.size()); }

  void BindVertices() const;  // attributes 0 to 2 and the indices, into the bound vertex array
  int Moves() const { return moves_; }  // grows when the buffers moved and must be bound anew

 private:
  struct Buffer {
    unsigned id = 0, kind;
    size_t used = 0, size = 0;
  };
  bool Append(Buffer& buffer, const void* data, size_t bytes);
  Entry Add(const Mesh& mesh);

  Buffer vertices_, indices_;
  std::vector<Entry> entries_[2];  // by Detail and Model::number
  std::vector<Stored> pieces_;
  int moves_ = 0;
};
