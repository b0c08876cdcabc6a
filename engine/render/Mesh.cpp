/*
 * Builds a model's triangles in its rest pose, bone by bone, first the pieces that are seen and
 * then those that throw the shadow. MeshMaker places the bones, makes a surface of each part and
 * adds its vertices, while OpenLight measures how much sky each seen vertex has left. Triangles
 * buried in a neighbour are dropped. Positions and normals stay in the space of their bone; light,
 * height and reach are measured with the bones in place. LookFrom has to choose the neighbours of
 * a part before At is asked about its points.
 */
#include "engine/render/Mesh.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <glm/gtc/matrix_transform.hpp>
#include <random>

#include "engine/render/Surface.h"

namespace {

using glm::mat3, glm::mat4, glm::vec2, glm::vec3, glm::vec4;

constexpr float kBattlePixels = 1280 / 45.f, kClosePixels = 200;        // that one unit covers
constexpr Grain kGrains[] = {Grain::Tiny, Grain::Coarse, Grain::Fine};  // by Detail

struct Sphere {
  vec3 centre;
  float radius;
};

// Around a box or ball of size 1 at a place; a little wider than it has to be.
Sphere AroundBody(const mat4& place, bool box) {
  // Half axes, since the body reaches from -.5 to .5.
  const vec3 a = vec3(place[0]) * .5f, b = vec3(place[1]) * .5f, c = vec3(place[2]) * .5f;
  const float aa = glm::dot(a, a), bb = glm::dot(b, b), cc = glm::dot(c, c);
  const float slant =
      std::fabs(glm::dot(a, b)) + std::fabs(glm::dot(b, c)) + std::fabs(glm::dot(a, c));
  const bool square = slant < 1e-4f * (aa + bb + cc);
  // The square of the furthest distance. A box's corner is a ± b ± c, so slanted axes can add
  // twice their products; a ball with square axes reaches only as far as its longest. Half axes of
  // 1, 1 and .5 give a box 1.5 and a ball 1.
  const float reach = box      ? aa + bb + cc + 2 * slant
                      : square ? std::max({aa, bb, cc})
                               : aa + bb + cc;
  return {vec3(place[3]), std::sqrt(reach) * 1.01f + 1e-4f};
}

Sphere AroundPoints(const std::vector<vec3>& points, const mat4& place) {
  vec3 low(1e9f), high(-1e9f);
  for (const vec3 p : points) {
    const vec3 at(place * vec4(p, 1));
    low = glm::min(low, at), high = glm::max(high, at);
  }
  return {(low + high) * .5f, glm::distance(low, high) * .5f + 1e-4f};
}

// Sky that a point sees past the model's own parts, 0 to 1.
class OpenLight {
 public:
  OpenLight(const Model& model, const std::vector<mat4>& bones)
      : ground_(model.onGround),
        reach_(.8f * model.skeleton.scale),
        lift_(.03f * model.skeleton.scale) {
    for (const ModelPart& part : model.parts) {
      if (part.paint.look >= .9f) continue;  // what glows keeps no light away
      const bool dome = part.shape == Shape::Dome;
      // A dome is the upper half of a ball twice its height, whose middle is moved down to the
      // dome's floor: at a height of 1 the middle lies at -.5 and the top at .5.
      const vec3 size = part.size * vec3(1, dome ? 2 : 1, 1);
      const mat4 place =
          glm::translate(bones[part.bone] * part.place, vec3(0, dome ? -part.size.y / 2 : 0, 0));
      // Whatever is neither box nor dome counts as a ball here.
      const Form form = part.shape == Shape::Box ? Form::Box : dome ? Form::UpperHalf : Form::Ball;
      // The least size keeps the matrix of a flat part invertible.
      const mat4 body = glm::scale(place, glm::max(size, vec3(.01f)) * .96f);
      neighbours_.push_back({glm::inverse(body), form, &part, AroundBody(body, form == Form::Box)});
    }
  }

  // Keeps the neighbours that can matter to a part: most stand too far away.
  void LookFrom(const ModelPart& part, const Sphere& around) {
    // A part never shades itself, and spheres further apart than the reach of the rays can't touch
    // any of its points.
    near_.clear();
    for (const Neighbour& n : neighbours_)
      if (n.part != &part && glm::distance(n.around.centre, around.centre) <
                                 n.around.radius + around.radius + reach_ + lift_)
        near_.push_back(&n);
  }

  float At(vec3 point, vec3 normal) {
    float open = 0, all = 0;
    // Starts a little off the surface, clear of what merely touches it.
    point += normal * lift_;
    ahead_.clear();
    for (const Neighbour* n : near_) {
      const vec3 way = n->around.centre - point;
      const float radius = n->around.radius, far = radius + reach_;
      // Leaves out spheres beyond the rays' reach and those wholly behind the surface.
      if (glm::dot(way, way) < far * far && glm::dot(way, normal) > -radius)
        ahead_.push_back({n, way, glm::dot(way, way) - radius * radius});
    }
    for (const vec3 ray : Rays()) {
      // Rays count by how squarely they leave the surface; those along it or into it are skipped.
      const float weight = glm::dot(ray, normal);
      if (weight < .05f) continue;
      all += weight;
      float free = reach_;  // what is further away takes no light
      // The way to the ground: from a height of .2, a ray falling by .5 a unit has .4 free.
      if (ground_ && ray.y < -.01f && point.y > 0) free = std::min(free, point.y / -ray.y);
      for (const Ahead& n : ahead_) {
        const float along = glm::dot(n.way, ray);
        // By Pythagoras the ray meets the sphere only if along² is at least way² - radius². This
        // spares most misses the matrix work in Distance.
        if (n.outside > 0 && (along < 0 || along * along < n.outside)) continue;  // passes by
        free = std::min(free, n.neighbour->Distance(point, ray));
      }
      // Something at half the reach takes half of this ray's light.
      open += weight * std::min(1.f, free / reach_);
    }
    return all > 0 ? open / all : 1;
  }

 private:
  enum class Form { Box, Ball, UpperHalf };
  struct Neighbour {
    mat4 inverse;  // makes it a box or ball of size 1
    Form form;
    const ModelPart* part;
    Sphere around;

    float Distance(vec3 point, vec3 ray) const {
      // The ray is not made length 1 again after the matrix, so distances along it remain those of
      // the space outside.
      const vec3 a(inverse * vec4(point, 1)), b = mat3(inverse) * ray;
      if (form == Form::Box) {
        // The ray is inside the box from the last of the three entries to the first of the three
        // exits.
        const vec3 low = (-.5f - a) / b, high = (.5f - a) / b;
        const vec3 near = glm::min(low, high), far = glm::max(low, high);
        const float in = std::max({near.x, near.y, near.z}), out = std::min({far.x, far.y, far.z});
        // A point already inside has its entry behind it and counts as free.
        return in > 0 && out > in ? in : 1e9f;
      }
      // Solves A t² + 2 B t + C = 0 for a ball of radius .5, whose square is the .25.
      const float A = glm::dot(b, b), B = glm::dot(a, b), C = glm::dot(a, a) - .25f;
      const float root = B * B - A * C;
      if (root <= 0) return 1e9f;
      const float in = (-B - std::sqrt(root)) / A, out = (-B + std::sqrt(root)) / A;
      // A dome is hit if the middle of the ray's way through the whole ball lies in the upper
      // half.
      const bool hit = in > 0 && (form == Form::Ball || (a + b * (in + out) * .5f).y > 0);
      return hit ? in : 1e9f;
    }
  };

  static const std::vector<vec3>& Rays() {
    static const std::vector<vec3> rays = [] {
      std::vector<vec3> made;
      // A fixed seed: each mesh is lit by the same rays.
      std::mt19937 random(5);
      std::uniform_real_distribution<float> one(-1, 1);
      while (made.size() < 40) {
        const float x = one(random), y = one(random), z = one(random);
        const float length = glm::length(vec3(x, y, z));
        // Points outside the ball are thrown away, or directions towards the cube's corners would
        // come up more often.
        if (length < 1 && length > .1f) made.push_back(vec3(x, y, z) / length);
      }
      return made;
    }();
    return rays;
  }

  struct Ahead {  // a neighbour that a point may see
    const Neighbour* neighbour;
    vec3 way;
    float outside;  // above 0: the point lies outside its sphere
  };

  const bool ground_;
  const float reach_, lift_;
  std::vector<Neighbour> neighbours_;
  // These point into neighbours_, which must not grow after the constructor.
  std::vector<const Neighbour*> near_;
  std::vector<Ahead> ahead_;
};

// Is a point, given in the space of the part's bone, buried in the part?
bool IsInside(const ModelPart& part, const mat4& inverse, vec3 point) {
  // In parts of its size, -.5 to .5; `up` runs from 0 at the bottom to 1 at the top.
  const vec3 q = vec3(inverse * vec4(point, 1)) / part.size;
  const float up = q.y + .5f;
  if (up < .01f || up > .99f || part.shape == Shape::Ring || part.shape == Shape::Star)
    return false;
  // Half the width at this height: a box with taper .5 has .49 at the bottom and about .25 at the
  // top. Staying just under .5 keeps what lies on the surface itself from counting as buried.
  const vec2 half = glm::max(vec2(.01f), 1.f + (part.taper - 1.f) * up) *
                    (part.shape == Shape::Box ? .49f : .47f);
  const vec2 side =
      (vec2(q.x, q.z) - part.lean / vec2(part.size.x, part.size.z) * (up - .5f)) / half;
  switch (part.shape) {
    case Shape::Box:
      return std::fabs(side.x) < 1 && std::fabs(side.y) < 1;
    case Shape::Ball:
      return glm::dot(q, q) < .22f;
    case Shape::Dome:
      return q.x * q.x + q.z * q.z + up * up * .25f < .22f;
    case Shape::Pill:
      // Only the straight middle is tested; the round ends bury nothing.
      return std::fabs(q.y) <= .3f && glm::dot(side, side) < 1;
    default:
      return glm::dot(side, side) < 1;
  }
}

class MeshMaker {
 public:
  MeshMaker(const Model& model, Detail detail)
      : model_(model),
        grain_(kGrains[int(detail)]),
        pixels_((IsCoarse() ? kBattlePixels : kClosePixels) * model.skeleton.scale),
        // a boss is large enough in battle for the parts of the close view
        unseen_(pixels_ < 60 ? Seen::Near : Seen::Far) {
    Pose rest;
    rest.Rest(model.skeleton);
    PlaceBones(model.skeleton, rest, mat4(1), bones_);
  }

  Mesh Make() {
    OpenLight light(model_, bones_);
    for (const bool shadow : {false, true})
      for (size_t bone = 0; bone < bones_.size(); bone++) {
        // Each bone gets a piece, even an empty one, so that a piece's index is its bone's.
        MeshPiece piece{uint32_t(mesh_.indices.size()), 0, uint32_t(mesh_.vertices.size())};
        for (const ModelPart& part : model_.parts)
          if (part.bone == int(bone) && part.seen != unseen_ && (!shadow || ThrowsShadow(part)))
            AddPart(part, piece, shadow ? nullptr : &light);
        piece.indexCount = uint32_t(mesh_.indices.size()) - piece.firstIndex;
        (shadow ? mesh_.shadow : mesh_.pieces).push_back(piece);
      }
    return std::move(mesh_);
  }

 private:
  bool IsCoarse() const { return grain_ != Grain::Fine; }
  bool ThrowsShadow(const ModelPart& part) const {  // small parts have none of their own
    const vec3 s = part.size;
    // Taking the largest and the smallest from the sum leaves the middle one: 1, .3 and .1 give
    // .3.
    const float middle = s.x + s.y + s.z - std::max({s.x, s.y, s.z}) - std::min({s.x, s.y, s.z});
    const bool moves = bones_.size() > 1 || model_.bends;
    // Sizes are in the model's own units, so a scale of 2 halves the limit: .18 becomes .09.
    const float least = !IsCoarse() ? .05f : grain_ == Grain::Tiny && moves ? .31f : .18f;
    return part.shadow && middle >= least / model_.skeleton.scale;
  }

  void AddPart(const ModelPart& part, const MeshPiece& piece, OpenLight* light) {
    // Without a light this is the shadow's pass, where coarse meshes make do with a simpler hull.
    const Surface surface = MakeSurface(part, pixels_, IsCoarse() && !light ? Grain::Hull : grain_);
    const uint32_t first = uint32_t(mesh_.vertices.size()) - piece.firstVertex;
    const mat4& bone = bones_[part.bone];
    // Inverse and transposed, as normals would no longer stand upright on unevenly scaled surfaces
    // otherwise.
    const mat3 toBone = glm::transpose(glm::inverse(mat3(part.place)));
    const mat3 toWorld = glm::transpose(glm::inverse(mat3(bone)));
    if (light) light->LookFrom(part, AroundPoints(surface.points, bone * part.place));
    for (size_t i = 0; i < surface.points.size(); i++) {
      const vec3 point(part.place * vec4(surface.points[i], 1));
      const vec3 normal = glm::normalize(toBone * surface.normals[i]);
      const vec3 world(bone * vec4(point, 1));
      const float open = light ? light->At(world, glm::normalize(toWorld * normal)) : 1;
      if (light) {
        mesh_.height = std::max(mesh_.height, world.y);
        mesh_.reach = std::max({mesh_.reach, std::fabs(world.x), std::fabs(world.z)});
      }
      AddVertex(point, normal, open, part.paint);
    }
    // Mirroring reverses the order of corners, so two are swapped below to keep the front side in
    // front.
    const bool mirrored = glm::determinant(mat3(part.place)) < 0;  // turns the triangles round
    const Neighbours neighbours = NeighboursOf(part, AroundPoints(surface.points, part.place));
    for (size_t k = 0; k < surface.corners.size(); k += 3) {
      const uint32_t a = first + surface.corners[k], b = first + surface.corners[k + 1],
                     c = first + surface.corners[k + 2];
      const vec3 triangle[3] = {PointOf(piece, a), PointOf(piece, b), PointOf(piece, c)};
      // The bottom is dropped only from what is seen; the shadow's piece keeps it.
      if (IsBuried(triangle, neighbours) || (light && LiesOnGround(triangle))) continue;
      mesh_.indices.insert(mesh_.indices.end(), {a, mirrored ? c : b, mirrored ? b : c});
    }
  }

  void AddVertex(vec3 point, vec3 normal, float open, const Paint& paint) {
    MeshVertex v;
    v.position = point;
    for (int k = 0; k < 3; k++) {
      v.normal[k] = int8_t(normal[k] * 127);
      v.color[k] = uint8_t(std::clamp(paint.rgb[k], 0.f, 1.f) * 255);
    }
    // Starts at 1 because the sign carries the dye, and 0 has none: half open gives 64, or -64
    // with dye.
    v.open = int8_t((paint.dye ? -1 : 1) * int(1 + open * 126));
    v.look = uint8_t(128 + paint.look * 127);
    mesh_.vertices.push_back(v);
  }

  vec3 PointOf(const MeshPiece& piece, uint32_t index) const {
    return mesh_.vertices[piece.firstVertex + index].position;
  }

  using Neighbours = std::vector<std::pair<const ModelPart*, mat4>>;
  // Only parts of the same bone: others move against it and may uncover what they hide at rest.
  Neighbours NeighboursOf(const ModelPart& part, const Sphere& around) const {
    Neighbours result;
    for (const ModelPart& other : model_.parts)
      if (&other != &part && other.bone == part.bone && other.seen != unseen_ &&
          glm::distance(vec3(other.place[3]), around.centre) < around.radius + ReachOf(other))
        result.emplace_back(&other, glm::inverse(other.place));
    return result;
  }

  // From its middle to its furthest corner, however it tapers, leans and is scaled.
  static float ReachOf(const ModelPart& part) {
    const vec2 wide = glm::max(vec2(1), glm::abs(part.taper)) * vec2(part.size.x, part.size.z) +
                      glm::abs(part.lean);
    const mat3 axes(part.place);
    return .5f * (glm::length(axes[0]) * wide.x + glm::length(axes[1]) * part.size.y +
                  glm::length(axes[2]) * wide.y) +
           .01f;
  }

  static bool IsBuried(const vec3 (&triangle)[3], const Neighbours& neighbours) {
    return std::any_of(neighbours.begin(), neighbours.end(), [&](const auto& n) {
      // All three corners must lie in the same neighbour; a triangle hidden by two together stays.
      return std::all_of(triangle, triangle + 3,
                         [&](vec3 p) { return IsInside(*n.first, n.second, p); });
    });
  }

  bool LiesOnGround(const vec3 (&t)[3]) const {  // the bottom of a prop
    // With more bones the bottom might be lifted into view.
    if (bones_.size() != 1 || !model_.onGround) return false;
    // The tiny addition keeps a triangle without area from being divided by zero; its normal then
    // comes out slanted and fails the test below.
    const vec3 normal = glm::normalize(glm::cross(t[1] - t[0], t[2] - t[0]) + 1e-9f);
    return std::max({t[0].y, t[1].y, t[2].y}) < .06f && std::fabs(normal.y) > .9f &&
           std::min({t[0].y, t[1].y, t[2].y}) < .02f;
  }

  const Model& model_;
  const Grain grain_;
  const float pixels_;
  // Parts with this mark are left out. At scale 1 a unit covers 28 pixels in battle, which drops
  // Near; from a scale of about 2.1 it is Far instead.
  const Seen unseen_;
  std::vector<mat4> bones_;
  Mesh mesh_;
};

}  // namespace

// A maker serves for one call, since its Make moves the mesh out.
Mesh Mesh::Make(const Model& model, Detail detail) { return MeshMaker(model, detail).Make(); }
