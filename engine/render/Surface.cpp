/*
 * Builds the triangles of one model part around its own middle, as fine as its size in pixels and
 * its Grain call for. MakeSurface uses a short-lived SurfaceMaker, whose Make chooses by shape:
 * six grids for a box, a swept tube for a ring or a plain disc for its hull, and for the rest a
 * Profile turned about y. All of these append to result_, and LeanAndTaper comes last because it
 * bends finished points and normals. The result is moved out, so a SurfaceMaker serves for one
 * Make.
 */
#include "engine/render/Surface.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

namespace {

using glm::vec2, glm::vec3;
constexpr float kPi = glm::pi<float>();

// One ring of a turned body. Radius and height count from -1 to 1 of the part's half size.
struct ProfilePoint {
  float radius, height;
  float outward, upward;  // the normal
};
using Profile = std::vector<ProfilePoint>;

class SurfaceMaker {
 public:
  // The rounding stays just below the smallest half size, so a core is left inside. It becomes
  // real geometry only when it shows: .1 at 20 pixels a unit is 2 pixels, enough for Fine but not
  // for coarser grains. bevelled_ reads grain_ and edge_, so it must stay declared after them.
  SurfaceMaker(const ModelPart& part, float pixels, Grain grain)
      : part_(part),
        pixels_(pixels),
        grain_(grain),
        half_(part.size * .5f),
        radius_(std::max(part.size.x, part.size.z) * .5f),
        edge_(std::min(part.round, std::min({half_.x, half_.y, half_.z}) * .98f)),
        bevelled_(!IsHull() && edge_ * pixels > (IsCoarse() ? 9.f : 1.5f)) {}

  Surface Make() {
    if (part_.shape == Shape::Box)
      MakeBox();
    else if (part_.shape == Shape::Ring)
      IsHull() ? MakeDisc() : MakeRing();
    else
      Turn(part_.shape == Shape::Can || part_.shape == Shape::Star ? CanProfile() : RoundProfile());
    LeanAndTaper();
    return std::move(result_);
  }

 private:
  bool IsHull() const { return grain_ == Grain::Hull; }
  bool IsTiny() const { return grain_ == Grain::Tiny; }
  bool IsThinLimb() const {
    return IsTiny() && part_.shape == Shape::Pill && radius_ * pixels_ < 4;
  }
  bool IsCoarse() const { return grain_ != Grain::Fine; }

  // The order decides: a star's points and a part's own sides go before any count by size. A
  // radius of 10 pixels gives 7 segments when coarse and 12 when fine; 50 pixels give 12 and 20.
  int Segments() const {
    const float seen = radius_ * pixels_;
    if (part_.shape == Shape::Star) return (part_.sides ? part_.sides : 5) * 2;
    if (part_.sides) return IsHull() ? std::min(part_.sides, 4) : part_.sides;
    if (IsHull()) return radius_ < .19f ? 3 : 5;
    if (IsThinLimb()) return 3;
    if (IsCoarse()) return seen < 5 ? 4 : std::min(int(4 + .36f * seen), 12);
    return std::clamp(int(10 + .2f * seen), 12, 44);
  }

  void Add(vec3 point, vec3 normal) {
    result_.points.push_back(point);
    result_.normals.push_back(normal);
  }
  void AddTriangle(int a, int b, int c) {
    result_.corners.insert(result_.corners.end(), {a, b, c});
  }
  void AddQuad(int a, int b, int c, int d) { AddTriangle(a, b, c), AddTriangle(a, c, d); }

  // Each face is a grid whose outer rows bend round the edges.
  void MakeBox() {
    std::vector<vec2> rows = {{0, -1}, {0, 1}};  // bend (a tangent), side
    if (bevelled_) {
      rows.clear();
      const int steps = IsCoarse() ? 1 : edge_ * pixels_ > 14 ? 3 : 2;
      // Equal angles from 45 degrees to none: two steps give -1, -.41 and 0, and the second loop
      // mirrors them. At 45 degrees neighbouring faces reach the same points and normals, so no
      // seam shows.
      for (int k = 0; k <= steps; k++)
        rows.push_back({-std::tan(kPi / 4 * (1 - float(k) / steps)), -1});
      for (int k = 0; k <= steps; k++) rows.push_back({std::tan(kPi / 4 * k / steps), 1});
    }
    const int n = int(rows.size());
    for (int face = 0; face < 6; face++) {
      const int a = face / 2, b = (a + 1) % 3, c = (a + 2) % 3, first = int(result_.points.size());
      const float side = face % 2 ? 1 : -1;
      for (vec2 u : rows)
        for (vec2 v : rows) {
          vec3 normal, corner;
          normal[a] = corner[a] = side;
          normal[b] = u.x, corner[b] = u.y;
          normal[c] = v.x, corner[c] = v.y;
          normal = glm::normalize(normal);
          if (bevelled_) {
            // A box shrunk by the edge and swollen again along the normals: flat in the middle,
            // round at the rim.
            Add(corner * (half_ - edge_) + normal * edge_, normal);
          } else {  // normals that lean outwards catch the light as a rounded edge would
            const float soft = IsHull() ? 0 : std::min(.55f, .2f + edge_ * 2);
            Add(corner * half_, glm::normalize(normal + glm::normalize(corner) * soft));
          }
        }
      for (int u = 0; u + 1 < n; u++)
        for (int v = 0; v + 1 < n; v++) {
          const int q = first + u * n + v;
          // The order of corners turns round with the side, so that triangles run
          // counter-clockwise seen from outside on all six faces.
          if (side > 0)
            AddQuad(q, q + n, q + n + 1, q + 1);
          else
            AddQuad(q, q + 1, q + n + 1, q + n);
        }
    }
  }

  void MakeDisc() {
    for (int i = 0; i < 5; i++) {
      const float a = 2 * kPi * i / 5;
      Add(vec3(std::cos(a), 0, std::sin(a)) * half_, {0, 1, 0});
    }
    // Each triangle is added in both directions, so the disc is there from above and from below.
    for (int i = 1; i < 4; i++) AddTriangle(0, i, i + 1), AddTriangle(0, i + 1, i);
  }

  void MakeRing() {
    int around = std::max(Segments(), IsTiny() ? 5 : IsCoarse() ? 6 : 8);
    const int tube = IsCoarse() ? 3 : 10;
    // An open ring gets its share of the segments but at least 3: a quarter of 12 is 3, and so is
    // a quarter of 8.
    if (part_.arc < 360) around = std::max(3, int(around * part_.arc / 360 + .5f));
    const float thick = half_.y;
    for (int i = 0; i <= around; i++)
      for (int j = 0; j <= tube; j++) {
        // The arc is centred on +z: 180 degrees run from +x through +z to -x.
        const float a = kPi / 2 + glm::radians(part_.arc) * (float(i) / around - .5f);
        const float b = 2 * kPi * j / tube + kPi / tube;
        const vec3 out(std::cos(a), 0, std::sin(a));
        const vec3 normal = out * std::cos(b) + vec3(0, std::sin(b), 0);
        // The tube's thickness is taken off the radius first, so the ring stays within the part's
        // size.
        Add(out * vec3(half_.x - thick, 0, half_.z - thick) + normal * thick, normal);
      }
    for (int i = 0; i < around; i++)
      for (int j = 0; j < tube; j++) {
        const int q = i * (tube + 1) + j;
        AddQuad(q, q + 1, q + tube + 2, q + tube + 1);
      }
  }

  Profile RoundProfile() const {  // ball, dome, pill
    const int around = Segments();
    const bool dome = part_.shape == Shape::Dome, pill = part_.shape == Shape::Pill;
    if (IsThinLimb() || (IsHull() && around < 5 && pill))  // open prisms are enough
      return {{.9f, -.9f, 1, 0}, {.9f, .9f, 1, 0}};
    int steps = IsHull()     ? (around < 5 ? 2 : 3)
                : IsCoarse() ? (around < 6   ? 2
                                : around < 9 ? 3
                                             : 4)
                             : around / 2;
    Profile profile;
    if (dome) {
      // Half a ball needs half the steps. Its two first rings are the flat floor; heights 0 to 1
      // are stretched to -1 to 1, and the normal's upward part is halved to suit.
      steps = (steps + 1) / 2;
      profile = {{0, -1, 0, -1}, {1, -1, 0, -1}};
    }
    // The share of the half height that a round end takes: radius .2 in a half height of .5 gives
    // .4. A pill wider than tall is capped at 1 and has no straight wall.
    const float cap = pill ? std::min(1.f, radius_ / half_.y) : 1, from = dome ? 0 : -kPi / 2;
    for (int k = 0; k <= steps; k++) {
      const float a = from + (kPi / 2 - from) * k / steps, s = std::sin(a), c = std::cos(a);
      // An even number of steps puts a ring on the equator, where a pill needs two with the wall
      // between. The sine may miss zero by a rounding error, hence the tolerance.
      const bool middle = std::fabs(s) < 1e-4f;
      if (dome)
        profile.push_back({c, s * 2 - 1, c, s / 2});
      else if (middle && pill)
        profile.insert(profile.end(), {{c, -1 + cap, c, s}, {c, 1 - cap, c, s}});
      else
        profile.push_back({c, middle ? 0 : s > 0 ? 1 - cap + s * cap : -1 + cap + s * cap, c, s});
    }
    return profile;
  }

  Profile CanProfile() const {
    const bool star = part_.shape == Shape::Star, bevel = bevelled_ && !star;
    Profile p;
    if (!IsHull()) p.push_back({0, -1, 0, -1});
    if (bevel) {
      const float in = std::min(edge_ / radius_, .9f), up = std::min(edge_ / half_.y, .9f);
      const int steps = IsCoarse() ? 1 : 2;
      p.push_back({1 - in, -1, 0, -1});
      for (int k = 1; k < steps; k++) {
        const float a = kPi / 2 * k / steps, s = std::sin(a), c = std::cos(a);
        p.push_back({1 - in + in * s, -1 + up - up * c, s, -c});
      }
      p.insert(p.end(), {{1, -1 + up, 1, 0}, {1, 1 - up, 1, 0}});
      for (int k = 1; k < steps; k++) {
        const float a = kPi / 2 * k / steps, s = std::sin(a), c = std::cos(a);
        p.push_back({1 - in + in * c, 1 - up + up * s, c, s});
      }
      p.push_back({1 - in, 1, 0, 1});
    } else {
      const float soft = IsHull() || star ? 0 : .25f;
      // Each rim comes twice, once with the lid's normal and once with the wall's. A star keeps
      // them unmixed, as Turn tells its walls by an outward above .5.
      p.insert(p.end(), {{1, -1, soft, -1}, {1, -1, 1, -soft}, {1, 1, 1, soft}, {1, 1, soft, 1}});
    }
    if (!IsHull() || Segments() > 3) p.push_back({0, 1, 0, 1});
    return p;
  }

  // Turns a profile about y. Flat faces get corners of their own on either side.
  void Turn(const Profile& profile) {
    const bool star = part_.shape == Shape::Star;
    const int around = Segments();
    const bool flat = star || (part_.sides && part_.sides < 7 && !IsHull());
    // One column more than there are segments: the last repeats the first and closes the seam.
    const int copies = flat ? 2 : 1, row = (around + 1) * copies;
    // Half a side of turn makes four sides face along the axes; a star has its first tip at +z.
    const float start = star ? kPi / 2 : flat ? kPi / around : 0;
    auto reach = [&](int i) { return star && i % 2 ? part_.hole : 1.f; };
    for (const ProfilePoint& at : profile)
      for (int i = 0; i <= around; i++)
        for (int copy = 0; copy < copies; copy++) {
          const float a = 2 * kPi * i / around + start;
          // The first copy faces the side before the corner, the second the side after it.
          const float facing = flat ? a + (copy ? kPi / around : -kPi / around) : a;
          // Stretching bends normals the other way, so they are divided by the half sizes.
          vec3 normal(std::cos(facing) * at.outward / half_.x, at.upward / half_.y,
                      std::sin(facing) * at.outward / half_.z);
          if (star && at.outward > .5f) {  // square to the star's own edge
            const float next = a + (copy ? 2 : -2) * kPi / around;
            vec2 edge = vec2(std::cos(next), std::sin(next)) * reach(i + 1) -
                        vec2(std::cos(a), std::sin(a)) * reach(i);
            if (!copy) edge = -edge;
            normal = {edge.y, 0, -edge.x};
          }
          const float r = at.radius * reach(i);
          Add(vec3(std::cos(a) * r, at.height, std::sin(a) * r) * half_, glm::normalize(normal));
        }
    for (size_t k = 0; k + 1 < profile.size(); k++) {
      const ProfilePoint &low = profile[k], &high = profile[k + 1];
      // Doubled rings lie in the same place, and triangles between them would have no area.
      if (low.radius == high.radius && low.height == high.height) continue;
      for (int i = 0; i < around; i++) {
        // The second copy at corner i and the first at i + 1 belong to the same flat side.
        const int a = int(k) * row + i * copies + copies - 1, b = int(k) * row + (i + 1) * copies;
        // A ring of radius 0 is a single point, so one of the two triangles would be empty.
        if (low.radius > 0) AddTriangle(a, b + row, b);
        if (high.radius > 0) AddTriangle(a, a + row, b + row);
      }
    }
  }

  void LeanAndTaper() {
    if (part_.taper == vec2(1) && part_.lean == vec2(0)) return;
    for (size_t i = 0; i < result_.points.size(); i++) {
      vec3 &p = result_.points[i], &n = result_.normals[i];
      const float up = p.y / part_.size.y + .5f;
      // The foot keeps its size and the top gets the full taper: .5 gives .75 halfway up. The
      // lower limit keeps a point from collapsing or turning inside out.
      const vec2 scale = glm::max(vec2(.001f), 1.f + (part_.taper - 1.f) * up);
      // Must be worked out before p changes, since it needs the untapered place.
      const vec2 slope = ((part_.taper - 1.f) * vec2(p.x, p.z) + part_.lean) / part_.size.y;
      p = {p.x * scale.x + part_.lean.x * (up - .5f), p.y,
           p.z * scale.y + part_.lean.y * (up - .5f)};
      n = {n.x / std::max(scale.x, .15f), n.y, n.z / std::max(scale.y, .15f)};
      // Where the wall leans outwards going up, its normal tips down, and the other way round.
      n.y -= slope.x * n.x + slope.y * n.z;
      n = glm::normalize(n);
    }
  }

  const ModelPart& part_;
  const float pixels_;
  const Grain grain_;
  const vec3 half_;
  const float radius_, edge_;
  const bool bevelled_;
  Surface result_;
};

}  // namespace

Surface MakeSurface(const ModelPart& part, float pixels, Grain grain) {
  return SurfaceMaker(part, pixels, grain).Make();
}
