// A program that knows of the picture what all of them share: the block "Frame", which struct
// FrameValues fills, and where each texture is bound.
#pragma once
#include <string>

#include "engine/render/Gpu.h"
#include "engine/render/Shaders.h"

class FramedProgram : public gpu::Program {
 public:
  FramedProgram(const char* vertex, const char* pixel, const std::string& options = "")
      : Program(options + shaders::kFrame + vertex, options + shaders::kFrame + pixel) {
    BindBlock("Frame", 0);
    Use();
    int unit = 0;
    for (const char* texture : {"shade", "picture", "still", "passing"}) Set(Find(texture), unit++);
  }
};
