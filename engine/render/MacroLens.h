// The top and the bottom of the picture go soft, as under a macro lens: this makes the miniature.
#pragma once
#include <memory>

#include "engine/render/Gpu.h"

class MacroLens {
 public:
  MacroLens();
  void Soften(const gpu::Canvas& picture, float top, float bottom);  // parts of its height

 private:
  gpu::Program program_;
  int band_, texel_;
  std::unique_ptr<gpu::Canvas> half_, quarter_;
};
