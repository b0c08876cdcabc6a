#include <gtest/gtest.h>

#include "engine/object/Math.h"
#include "engine/render/Palette.h"
#include "engine/render/ShadowMap.h"
#include "engine/render/View.h"

// Streets are seen from four sides, and from near while a boss is shown. Whoever stands in sight
// has his shadow there, and the map wastes little: else shadows have stairs.
TEST(Shadows, TheMapCoversWhatTheCameraSees) {
  constexpr float kAspect = 9 / 16.f;
  for (const char* place : {"city", "forest.dusk", "desert.night"})
    for (const float yaw : {0, 90, 180, 270})
      for (const float distance : {10.f, 44.f}) {
        SCOPED_TRACE(testing::Message() << place << " yaw " << yaw << " from " << distance);
        const glm::quat turn = glm::angleAxis(glm::radians(yaw), kUp);
        const vec3 captain(31, 0, -17), back = turn * glm::normalize(vec3(0, 40, -27));
        const ViewPoint camera{.eye = captain + back * distance, .target = captain};
        const vec3 sun = glm::normalize(LightSet::Named(place).towardsSun);
        const SunWindow window = SunWindow::InSight(camera, kAspect, sun, 512);
        float outermost = 0;
        for (const float x : {0.f, .5f, 1.f})
          for (const float y : {0.f, .5f, 1.f})
            for (const float height : {0.f, 6.f}) {
              const ViewPoint::Ray ray = camera.Through({x, y}, kAspect);
              const vec3 at = ray.from + ray.direction * ((height - ray.from.y) / ray.direction.y);
              const vec3 texel = glm::abs(vec3(window.view * vec4(at, 1)));
              const float farthest = std::max(texel.x, texel.y);
              EXPECT_LE(farthest, 1);
              EXPECT_LT(texel.z, 1);
              outermost = std::max(outermost, farthest);
            }
        EXPECT_GT(outermost, .75f);
      }
}
