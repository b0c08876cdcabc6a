/*
 * Puts a frame together: canvases of low order, the cameras by depth, the other canvases, and last
 * an old picture that fades away. Each camera, and each object on a canvas, fills a View from the
 * visuals that are on and hands it to the one Renderer. The target is whatever framebuffer is
 * bound on entry, so DrawWorld and DrawOnCanvas bind it again after drawing, for the interface
 * that follows. DrawFrame notes its target, and HoldPicture and Dissolve copy the last frame from
 * there.
 */
#include "engine/render/WorldPicture.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <memory>

#include "engine/object/World.h"
#include "engine/platform/AtQuit.h"
#include "engine/render/Camera.h"
#include "engine/render/Fading.h"
#include "engine/render/Figure.h"
#include "engine/render/Light.h"
#include "engine/render/PostProcess.h"
#include "engine/render/Renderer.h"
#include "engine/render/Visual.h"
#include "engine/ui/Canvas.h"

namespace {

// What each level of strain leaves: first what only sharp eyes miss, if there is any of it.
struct Spared {
  bool smooth;  // edges, and the lens
  float scale;
};
const Spared& Left() {
  static constexpr Spared levels[] = {
      {true, 1}, {false, 1}, {false, .7f}, {false, .55f}, {false, .42f}};
  const int strain = pictureQuality.strain;
  // Without samples the level that only drops smoothing would save next to nothing, so strain 1
  // goes straight to a scale of .7. Strain may therefore reach 4, or 3 without samples.
  return levels[strain + (strain > 0 && pictureQuality.samples == 0)];
}
int Samples() { return Left().smooth ? pictureQuality.samples : 0; }

Renderer::Target Bound(glm::ivec2 pixels) {
  GLint framebuffer = 0;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &framebuffer);
  return {unsigned(framebuffer), {0, 0, pixels.x, pixels.y}};
}

// What was seen last, kept for a while. Taken at once: the next frame may have another size.
struct Memory {
  double from = 0, until = 0;
  std::unique_ptr<gpu::Canvas> picture;

  void Keep(const Renderer::Target& lastFrame, float seconds) {
    // No frame was drawn yet, so there is nothing to copy.
    if (lastFrame.area.z == 0) return;
    from = Time::unscaledNow, until = from + seconds;
    const glm::ivec2 size(lastFrame.area.z, lastFrame.area.w);
    picture = std::make_unique<gpu::Canvas>(size.x, size.y, 0, false);
    // Changes both framebuffer bindings. DrawFrame draws into what is bound, so its target must be
    // bound again before it.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, lastFrame.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, picture->Framebuffer());
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  }
  // Also frees the picture once its time is over, or if the clock was set back. Ask this before
  // Left: a kept picture has a span above zero to divide by.
  bool IsKept() {
    if (Time::unscaledNow < from || Time::unscaledNow >= until) picture.reset();
    return picture != nullptr;
  }
  float Left() const { return float((until - Time::unscaledNow) / (until - from)); }  // 1 to 0
};
struct LastSeen {
  Renderer::Target lastFrame{};
  Memory held, fading;
  int belowHeld = 0;
};
// Lets go of the kept pictures at quitting.
AT_QUIT(gpu::Own<LastSeen>() = {})

// Seen by the camera, or near enough for its shadow to fall into the picture.
Frustum Neighbourhood(const View& view, float aspect) {
  ViewPoint wider = view.camera;
  // 50 degrees become 64. A height of 0 stays 0 below, so a perspective camera remains one.
  wider.fieldOfView = std::min(wider.fieldOfView + 14, 170.f);
  wider.height *= 1.2f;
  return Frustum(wider.Matrix(aspect));
}

void ShowAll(View& view, float aspect, const SceneObject* below) {
  static Fading fading;
  const Frustum seen = Neighbourhood(view, aspect);
  for (Visual* visual : Visual::All()) {
    if (below) {
      // Climbs the parents; `below` itself counts as well.
      const SceneObject* up = visual->object;
      while (up && up != below) up = up->Parent();
      if (!up) continue;
    } else if (visual->IsOnCanvas()) {
      continue;
    } else {
      // Must come before Show: it notes where in the list this visual's quads will begin.
      fading.Begins(visual, view.quads.size());
    }
    World::Guard(*visual, "Show", [&] { visual->Show(view, seen); });
  }
  if (!below) fading.Finish(view);
}

// Where the middle of the picture meets the ground: shadows are drawn around it.
vec3 GroundInSight(const ViewPoint& camera) {
  const vec3 forward = glm::normalize(camera.target - camera.eye);
  // Level or upward views meet the ground far away or not at all, so a point 20 units ahead stands
  // in. Otherwise the ray is followed down to y = 0: from a height of 40 with forward.y at -.8
  // that is 50 units.
  if (forward.y > -.05f) return camera.eye + forward * 20.f;
  return camera.eye - forward * (camera.eye.y / forward.y);
}

void DrawCamera(const Camera& camera, const Renderer::Target& target) {
  static View view;
  view.Clear();
  // Clear empties only the lists; the ground of the last camera would stay.
  view.ground = {};
  view.camera = camera.Point();
  // Counts the height really drawn: 1080 rows at a scale of .7 are 756, which makes it Small.
  view.detail = camera.closeUp         ? Detail::Close
                : target.area.w < 1000 ? Detail::Small
                                       : Detail::Battle;
  view.light = Light::Current();
  if (const auto post = camera.Get<PostProcess>(); post && post->profile) {
    if (post->IsEnabled())
      post->Apply(view.light);
    else
      view.light.vignette = 0;
  }
  view.background = camera.clears ? vec4(glm::sqrt(view.light.fog), 1) : vec4(-1);
  const bool strong = pictureQuality.effects && pictureQuality.detailLimit > 500;
  const bool lens = strong && pictureQuality.lens && Left().smooth && camera.lens && camera.clears;
  view.softTop = lens ? .2f : 0;
  view.softBottom = lens ? .15f : 0;
  view.samples = strong ? Samples() : 0;

  const vec3 sight = GroundInSight(view.camera);
  vec3 ahead = vec3(sight.x, 0, sight.z) - vec3(view.camera.eye.x, 0, view.camera.eye.z);
  // Nine units beyond the point in sight, along the ground. An eye at (0, 40, -27) looking at the
  // origin gives (0, 0, 9).
  view.shadowCentre = sight + Normalized(ahead) * 9.f;
  ShowAll(view, float(target.area.z) / target.area.w, nullptr);
  // Set after ShowAll, so it has the last word over the visuals.
  view.shadows = strong;
  gpu::Own<Renderer>().Draw(view, target);
}

void DrawCameraSmaller(const Camera& camera, const Renderer::Target& target, float scale) {
  struct Smaller {
    std::unique_ptr<gpu::Canvas> canvas;
  };
  // One canvas serves all cameras, since each copies its picture out before the next draws. It is
  // made anew only when the size changes.
  auto& small = gpu::Own<Smaller>().canvas;
  const glm::ivec2 size = glm::max(vec2(target.area.z, target.area.w) * scale, 1.f);
  if (!small || small->Width() != size.x || small->Height() != size.y)
    small = std::make_unique<gpu::Canvas>(size.x, size.y);
  DrawCamera(camera, Renderer::Whole(*small));
  small->CopyTo(target.framebuffer, {0, 0, size}, target.area);
}

}  // namespace

void PrepareToDraw() { gpu::Own<Renderer>().PrepareFloor(); }

glm::ivec2 DrawnSize(glm::ivec2 shown) {
  constexpr float kReadable = 540;  // pixels across, as in the window that a new player gets
  // At a scale of .42, 1920 pixels become 806, but 1000 become 540 rather than 420. Pictures
  // narrower than 540 keep their size.
  return vec2(shown) * std::max(Left().scale, std::min(kReadable / float(shown.x), 1.f));
}

float WorldScale(int width, float stretch) {
  constexpr float kLeast = 225;  // pixels across: in fewer one cannot tell who is who
  // Stretching the world alone takes as long as drawing so much more of it.
  constexpr float kWorthStretching = .8f;
  // `stretch` keeps strain from counting twice: a picture already drawn at .7 and shown 1 / .7
  // times as large gives 1 here, before the player's own scale.
  const float scale =
      std::max(pictureQuality.scale * Left().scale * stretch, kLeast / float(width));
  return scale > kWorthStretching ? 1 : scale;
}

void HoldPicture(float seconds, int below) {
  auto& last = gpu::Own<LastSeen>();
  last.held.Keep(last.lastFrame, seconds);
  last.belowHeld = below;
}

void Dissolve(float seconds) {
  auto& last = gpu::Own<LastSeen>();
  last.fading.Keep(last.lastFrame, seconds);
}

void DrawFrame(glm::ivec2 pixels, float stretch) {
  // These names refer to the kept state itself, so setting lastFrame is what the next HoldPicture
  // or Dissolve will read.
  auto& [lastFrame, held, fading, belowHeld] = gpu::Own<LastSeen>();
  const Renderer::Target target = lastFrame = Bound(pixels);
  if (held.IsKept()) {
    const glm::ivec4 all(0, 0, held.picture->Width(), held.picture->Height());
    held.picture->CopyTo(target.framebuffer, all, target.area);
    // The world is not drawn at all while a picture is held. A dissolve is not shown either,
    // though its time runs on.
    return ui::Draw(pixels, belowHeld);
  }
  gpu::Clear({0, 0, 0, 1});
  ui::Draw(pixels, -1000, -1);
  DrawWorld(pixels, stretch);
  ui::Draw(pixels, 0);
  if (fading.IsKept()) fading.picture->FadeOver(target.framebuffer, target.area, fading.Left());
}

void DrawWorld(glm::ivec2 pixels, float stretch) {
  const Renderer::Target target = Bound(pixels);
  std::vector<Camera*> cameras = World::All<Camera>();
  std::erase_if(cameras, [](Camera* camera) { return !camera->IsEnabled(); });
  // Stable, so cameras of equal depth keep their order from frame to frame as long as the world
  // lists them alike.
  std::stable_sort(cameras.begin(), cameras.end(),
                   [](Camera* a, Camera* b) { return a->depth < b->depth; });
  // A camera that fills the picture hides all that lie under it.
  for (auto last = cameras.rbegin(); last != cameras.rend(); ++last)
    if ((*last)->clears) {
      // base() points one past the camera found, so the camera itself stays: of A, B, C and D,
      // where A and C clear, C and D are left.
      cameras.erase(cameras.begin(), last.base() - 1);
      break;
    }
  const float scale = WorldScale(pixels.x, stretch);
  // Only a camera that clears may go through the small canvas, because copying it back covers the
  // whole target. The others draw over what is there at full size.
  for (const Camera* camera : cameras)
    if (camera->clears && scale < 1)
      DrawCameraSmaller(*camera, target, scale);
    else
      DrawCamera(*camera, target);
  glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
  glViewport(0, 0, pixels.x, pixels.y);
}

void DrawOnCanvas(const SceneObject& object, glm::vec2 canvas, glm::ivec2 pixels,
                  const CanvasWindow& window) {
  if (window.open.x >= window.open.z || window.open.y >= window.open.w) return;
  static View view;
  view.Clear();
  const Renderer::Target target = Bound(pixels);
  view.detail = Detail::Close;
  const Stage* stage = object.Get<Stage>();
  view.light = LightSet::Named(stage ? stage->light : "studio");
  view.light.vignette = 0;
  // Far beyond the farthest depth of 4000, so fog reaches nothing here.
  view.light.fogStart = 1e6f, view.light.fogEnd = 2e6f;
  view.unit = glm::length(vec3(object.Matrix()[1]));
  // No perspective, and the height of the canvas from edge to edge: one unit of the world is one
  // of the canvas. Things show from z -1999 to 2000.
  view.camera.target = vec3(canvas * .5f, 0);
  view.camera.eye = view.camera.target - vec3(0, 0, 2000);
  view.camera.height = canvas.y;
  view.camera.nearest = 1;
  view.camera.farthest = 4000;
  view.shadowCentre = object.Position() + vec3(0, 1.5f * view.unit, 0);
  view.shadowReach = vec2(4.5f * view.unit);
  view.samples = pictureQuality.detailLimit > 500 ? Samples() : 0;
  // From units to parts of the picture: 480 on a canvas 1920 wide is .25.
  view.open = window.open / vec4(canvas, canvas);
  ShowAll(view, canvas.x / canvas.y, &object);
  // The view is filled anew in each call, so the window's alpha is multiplied in just once.
  for (ShownFigure& figure : view.figures) figure.look.alpha *= window.alpha;
  for (Quad& quad : view.quads) quad.color.a *= window.alpha;
  if (!view.figures.empty() || !view.quads.empty()) gpu::Own<Renderer>().Draw(view, target);
  glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
  glViewport(0, 0, pixels.x, pixels.y);
}
