/*
 * Turns beams, trails, bars, words, zones and decals into quads, which the Show methods append to
 * the view's lists for others to draw. Place and axes come from the object's matrix or from the
 * camera, age from Time::now. Lines and zones note when they were enabled; a trail gathers places
 * in LateUpdate, and its Show joins them up. Only words are painted here, once each, into canvases
 * that are kept.
 */
#include "engine/render/Marks.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/content/Words.h"
#include "engine/object/Register.h"
#include "engine/render/Gpu.h"
#include "engine/time/Ease.h"
#include "engine/time/Time.h"
#include "engine/ui/Painter.h"

REGISTER(Line, Visual)
REGISTER(Trail, Visual)
REGISTER(WorldBar, Visual)
REGISTER(Decal, Visual)
WORDS(Decal, kind, "soft ring scorch spark")
REGISTER(WorldText, Visual)
REGISTER(Zone, Visual)

namespace {

vec4 Values(const Color& c) { return {c.r, c.g, c.b, c.a}; }

// A quad from a to b that shows the camera its broad side.
Quad Strip(const View& view, vec3 a, vec3 b, float width) {
  const vec3 toEye = view.camera.eye - view.camera.target;
  // At right angles to both the strip and the line of sight, which is what turns the broad side to
  // the camera.
  const vec3 side = glm::cross(b - a, toEye);
  const float length = glm::length(side);
  Quad quad;
  quad.centre = (a + b) * .5f;
  quad.up = (b - a) * .5f;
  // A strip that points straight along the line of sight has no such side: the cross product is
  // zero, and dividing by its length would spoil the quad.
  quad.right = length > 1e-6f ? side * (width / 2 / length) : vec3(width / 2, 0, 0);
  return quad;
}

// Letters in white, each word once: colours come with the quad.
struct Printer {
  // The text alone is the key, which is enough while all words share one size and leave colour to
  // the quad.
  std::map<std::string, std::unique_ptr<gpu::Canvas>> printed;
  Painter painter;  // it has shaders and a sheet of letters of its own
};
const gpu::Texture& Printed(const std::string& text) {
  auto& [printed, painter] = gpu::Own<Printer>();
  std::unique_ptr<gpu::Canvas>& canvas = printed[text];
  if (canvas) return canvas->Color();
  constexpr float kSize = 64;
  TextLook look;
  look.size = kSize;
  const vec2 size = PreferredSize(text, look) + vec2(8, 0);
  // Painting goes to another canvas in the middle of a picture, so the caller's framebuffer and
  // viewport are noted here and put back at the end.
  GLint before = 0, view[4];
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &before);
  glGetIntegerv(GL_VIEWPORT, view);
  canvas = std::make_unique<gpu::Canvas>(int(size.x), int(kSize * 1.2f));
  canvas->Clear(vec4(0));
  const vec2 box(canvas->Width(), canvas->Height());
  painter.Begin(box, box);
  // Turns y round: on a canvas 76 high, 10 becomes 66.
  painter.Text({{1, 0}, {0, -1}, {0, box.y}}, LayOut(text, look, box), {});
  painter.End();
  glBindFramebuffer(GL_FRAMEBUFFER, before);
  glViewport(view[0], view[1], view[2], view[3]);
  return canvas->Color();
}

// Evenly spread, and the same every time: what is only seen takes nothing from the rules' chance.
float Scatter(int seed) {
  const float s = std::sin(seed * 12.9898f) * 43758.547f;
  // Taking off the floor leaves 0 to 1 for negative numbers too: -2.3 gives .7.
  return s - std::floor(s);
}

}  // namespace

void Line::SetPoint(size_t i, vec3 world) {
  // Points skipped on the way also get this place, so that no stretch runs off to the origin.
  if (points.size() <= i) points.resize(i + 1, world);
  points[i] = world;
}

void Line::Enabled() {
  Visual::Enabled();
  began_ = Time::now;
}

void Line::Show(View& view, const Frustum&) {
  constexpr float kFlickers = 27;  // times a second: every other picture
  const float run = Value("_MainTex", 0.f);
  // Stays 0 without `seconds`, so such a line lasts. Half way through a flash, 1 - .25 leaves
  // three quarters of the width.
  const float gone = seconds > 0 ? static_cast<float>(Time::now - began_) / seconds : 0;
  if (gone >= 1) return;
  const auto add = [&](vec3 a, vec3 b, float part) {
    Quad quad = Strip(view, a, b, width * part * (1 - gone * gone));
    quad.kind = Quad::Kind::Beam;
    quad.value = run;
    quad.color = Values(color);
    quad.glow = glows ? .7f : 0;
    view.quads.push_back(quad);
  };
  for (size_t i = 1; i < points.size(); i++) {
    const vec3 from = points[i - 1], to = points[i];
    // A piece for every 1.2 units: 7 units give 5 pieces, 1 unit still gets 2, and 30 units stop
    // at 12.
    const int pieces = zigzag > 0 ? std::clamp(int(glm::distance(from, to) / 1.2f), 2, 12) : 1;
    // The seed changes only 27 times a second; pictures drawn in between show the same bends.
    const int flicker = int(Time::now * kFlickers) * 64 + int(i) * 16;
    vec3 last = from;
    for (int k = 1; k <= pieces; k++) {
      vec3 next = glm::mix(from, to, float(k) / pieces);
      // Only the inner joints are moved. The last piece ends on the point itself, so neighbouring
      // stretches meet.
      if (k < pieces)
        for (int axis = 0; axis < 3; axis++)
          next[axis] += (Scatter(flicker + k * 3 + axis) * 2 - 1) * zigzag;
      // Lightning runs to a point, and its pieces overlap where it bends.
      const float part = pieces > 1 ? glm::mix(1.2f, .4f, float(k - 1) / (pieces - 1)) : 1;
      const vec3 overlap = pieces > 1 ? Normalized(next - last) * (width * part * .2f) : vec3(0);
      add(last - overlap, next + overlap, part);
      last = next;
    }
  }
}

void Trail::Enabled() {
  Visual::Enabled();
  past_.clear();
}

// Not when it is drawn: on a slow machine a bullet has gone far from one picture to the next.
void Trail::LateUpdate() {
  std::erase_if(past_, [&](const Past& p) { return Time::now - p.when > seconds; });
  const vec3 here = object->Position();
  // An object at rest adds no places, and the old ones run out by age.
  if (past_.empty() || glm::distance(past_.back().at, here) > .05f)
    past_.push_back({here, Time::now});
}

void Trail::Show(View& view, const Frustum&) {
  const Past here{object->Position(), Time::now};  // between two steps
  for (size_t i = 1; i <= past_.size() && past_[i - 1].when < here.when; i++) {
    // The newest place that counts is joined to where the object is at this moment, so the trail
    // has no gap behind it.
    const Past& next = i < past_.size() && past_[i].when < here.when ? past_[i] : here;
    // 1 at the object, 0 when its time is up: with `seconds` of .2, a place .05 old has .75 left.
    // Width and alpha both shrink by it.
    const float left = 1 - float(here.when - next.when) / seconds;
    Quad quad = Strip(view, past_[i - 1].at, next.at, width * widthFactor * left);
    quad.kind = Quad::Kind::Streak;
    quad.value = i > 1 ? 1 : 0;
    quad.color = Values(color) * vec4(1, 1, 1, left);
    quad.glow = .5f;
    view.quads.push_back(quad);
  }
}

void WorldBar::Show(View& view, const Frustum& seen) {
  if (!seen.MaySee(object->Position(), size.x)) return;
  // The bar takes its axes from the camera; the object gives only place and scale, so its turning
  // never tilts the bar.
  const vec3 forward = glm::normalize(view.camera.target - view.camera.eye);
  const vec3 right = glm::normalize(glm::cross(view.camera.up, forward));
  const vec2 half = size * object->WorldScale().x / 2.f;
  Quad quad{object->Position(), right * half.x, glm::cross(forward, right) * half.y,
            Quad::Kind::Bar};
  quad.value = glm::clamp(Value("_BloodValue", 1.f), 0.f, 1.f);
  // A "_Fade" of 1 shows `color`, 0 shows `low`.
  quad.color = glm::mix(Values(low), Values(color), Clamp01(Value("_Fade", 1.f)));
  quad.second = Values(trough);
  view.labels.push_back(quad);
}

void WorldText::Show(View& view, const Frustum& seen) {
  const mat4& m = object->Matrix();
  // The width is not known before printing, so four heights serve as radius. Testing first also
  // means that a word is painted only once it may be seen.
  if (text.empty() || !seen.MaySee(vec3(m[3]), height * 4)) return;
  const gpu::Texture& letters = Printed(text);  // a canvas: its first row is the lowest
  // The width follows the canvas: 152 by 76 pixels at a height of .5 gives half a unit to either
  // side.
  Quad quad{vec3(m[3]), vec3(m[0]) * (height / 2 * letters.Width() / letters.Height()),
            vec3(m[1]) * (-height / 2), Quad::Kind::Picture};
  quad.texture = &letters;
  quad.color = Values(color);
  view.quads.push_back(quad);
}

float Zone::Depth(vec3 place) const {
  const vec3 way = place - object->Position(), flat(way.x, 0, way.z);
  const float away = glm::length(flat), ahead = glm::dot(flat, object->Forward());
  // The nearest of start, far end and sides: in a lane 10 long and 4 wide, a place 3 ahead and 1
  // aside has depth 1.
  if (width > 0)
    return std::min({ahead, reach - ahead, width / 2 - std::abs(glm::dot(flat, object->Right()))});
  if (angle >= 180) return hole > 0 ? std::min(reach - away, away - hole) : reach - away;
  // The angle left to the sector's edge; its sine times the distance is the way to that edge. With
  // `angle` 30 and `reach` 20, a place 10 straight ahead gets 5. The clamp stops short of a
  // quarter turn, beyond which the sine would fall again.
  const float aside = glm::radians(angle - Angle(object->Forward(), flat));
  return std::min(reach - away, away * std::sin(std::clamp(aside, -1.5f, 1.5f)));
}

void Zone::Enabled() {
  Visual::Enabled();
  opened_ = Time::now;
}

void Zone::Show(View& view, const Frustum& seen) {
  constexpr float kRim = .22f, kOpens = .2f, kAtFirst = .3f;  // units; seconds; of its reach
  constexpr float kRed = .3f, kReddens = .08f;                // seconds: before the blow; so fast
  constexpr float kAtLast = .3f;                              // of the embers' heat
  const mat4& m = object->Matrix();
  if (!seen.MaySee(vec3(m[3]), reach + width)) return;
  const auto age = static_cast<float>(Time::now - opened_);
  // Only the drawing opens; Depth counts the full reach from the first moment.
  const float far = reach * Lerp(kAtFirst, 1, Eased(OutQuadratic, Clamp01(age / kOpens)));
  const vec3 right(m[0]), ahead(m[2]), place(m[3]);
  Quad quad{place, right * far, ahead * far, Quad::Kind::Zone, filled, Values(color)};
  // Rim and hole are parts of the reach: dividing by `far` keeps the rim .22 units wide while the
  // zone grows.
  quad.second = {glm::radians(angle), kRim / far, hole / reach, 0};
  if (width > 0) {
    // A quad spreads both ways from its centre, so the lane's centre moves half its length ahead
    // to let it begin at the object.
    quad.centre += ahead * (far / 2);
    quad.right = right * (width / 2);
    quad.up = ahead * (far / 2);
    quad.second = {0, kRim * 2 / far, 0, 0};
  }
  if (fills > 0) {
    // With `fills` 2 the value climbs to 1 at 1.7 seconds, then to 2 within .08. Short warnings
    // keep half their time for filling: .4 turns at .2.
    const float full = fills - std::min(kRed, fills / 2);
    quad.value = age < full ? age / full : 1 + Clamp01((age - full) / kReddens);
  }
  if (burns > 0) quad.second.w = Lerp(1, kAtLast, Clamp01(age / burns));
  view.quads.push_back(quad);
}

void Decal::Show(View& view, const Frustum& seen) {
  const mat4& m = object->Matrix();
  if (!seen.MaySee(vec3(m[3]), radius * glm::length(vec3(m[0])))) return;
  // Indexed by Decal::Kind, so both must keep the same order.
  constexpr Quad::Kind kinds[] = {Quad::Kind::Soft, Quad::Kind::Ring, Quad::Kind::Scorch,
                                  Quad::Kind::Spark};
  Quad quad{vec3(m[3]), vec3(m[0]) * radius, vec3(m[2]) * radius, kinds[int(kind)]};
  quad.value = value;
  quad.color = Values(color);
  quad.glow = glows ? .6f : 0;
  quad.second.x = 1 - Value("_BloodValue", 1.f);
  view.quads.push_back(quad);
  // What shows through is a second, fainter copy in the labels.
  if (through <= 0) return;
  quad.color.a *= through;
  view.labels.push_back(quad);
}
