// A shader program with the uniforms that all programs share in a frame (block "Frame", filled from
// struct FrameValues) and the same texture units.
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
