// Names of values that many materials have, and values for one thing alone.
#pragma once
#include <string>
#include <vector>

#include "engine/render/Visual.h"

namespace MaterialDefine {
inline constexpr const char* mainColor = "_MainColor";
inline constexpr const char* lightColor = "_LightCol";
inline constexpr const char* lightDir = "_LightDir";
inline constexpr const char* saturation = "_Saturation";
inline constexpr const char* brightness = "_Brightness";
}  // namespace MaterialDefine

namespace MaterialHelper {

struct ShaderFloat {
  std::string idShader;
  float valFloat = 0;
};

// Without a material of its own, so that a map of 200 tiles shares one.
inline void GUPInstanceSetFloats(const std::vector<ShaderFloat>& values, Visual& visual) {
  for (const ShaderFloat& value : values)
    visual.SetValue(value.idShader, vec4(value.valFloat, 0, 0, 0));
}
inline void GUPInstanceSetColor(const std::string& name, Color color, Visual& visual) {
  visual.SetValue(name, vec4(color.r, color.g, color.b, color.a));
}

}  // namespace MaterialHelper
