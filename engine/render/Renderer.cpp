/*
 * Draws a view with OpenGL, with the bones of all figures gathered into instanced batches by mesh.
 * A picture goes through DrawAll: fill the values for the shaders, see whether the shadows of
 * still things can be kept, sort what is seen, draw the shadow map, light the floor, draw the
 * scene. The lists of sightings, instances and batches are shared by the still and the moving
 * pass, so the first must be drawn before the second refills them. An OpenGL context must be
 * current throughout.
 */
#include "engine/render/Renderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstddef>
#include <functional>
#include <utility>

#include "engine/platform/Files.h"
#include "engine/render/FramedProgram.h"
#include "engine/render/LitFloor.h"
#include "engine/render/MacroLens.h"
#include "engine/render/MeshStore.h"
#include "engine/render/ShadowMap.h"

namespace {

using glm::mat4, glm::vec2, glm::vec3, glm::vec4;

constexpr int kShadowSize = 1024;
constexpr float kSoftEdge = 1.1f;    // texels
constexpr float kStillTimes = 1.5f;  // so much more, each way, the map of still things covers
constexpr int kStillSize = int(kShadowSize * kStillTimes);
// The CPU renderer works out corners on one core: the others fill pixels meanwhile, if they get
// any.
constexpr int kTrianglesAtOnce = 20'000;

// The shaders' block "Frame", in its order.
struct FrameValues {
  // Nothing but mat4 and vec4, so that the shader's layout needs no padding and the struct can be
  // sent as it is.
  mat4 view, sunView;
  vec4 sun, sunColor, sky, earth, fogColor, toEye, halfway, fog, grade, area, vignette, floorGrade,
      snow, window, stillScale, stillShift;
};

// One bone of one figure.
struct Instance {
  // Three rows are enough: the fourth of such a matrix is 0, 0, 0, 1.
  vec4 rows[3];
  vec4 dye;       // a: flash
  vec4 multiply;  // a: saturation
  vec4 add;
};

struct QuadInstance {
  vec4 centre, right, up, color, second;
};

// With a buffer bound, OpenGL reads these pointers as offsets in bytes.
const void* At(size_t offset) { return reinterpret_cast<const void*>(offset); }

// Files the bones of many figures under their meshes, so that each mesh is drawn once.
// Counts first, then fills: no list per mesh, no memory taken in a usual frame.
class Batches {
 public:
  struct Batch {
    int piece, first, count;
  };

  void Begin(int pieces) {
    if (slots_.size() < size_t(pieces)) slots_.resize(pieces, -1);
    // Resets just the slots that the last round used, which is cheaper than wiping the whole
    // table.
    for (const Batch& batch : batches_) slots_[batch.piece] = -1;
    batches_.clear();
  }
  void Count(int piece) {
    int& slot = slots_[piece];
    if (slot < 0) {
      slot = int(batches_.size());
      batches_.push_back({piece, 0, 0});
    }
    batches_[slot].count++;
  }
  // Turns counts into ranges: counts of 3 and 2 from place 5 on become 5 to 7 and 8 to 9, and 10
  // is returned. The counts go back to 0 because Next counts them up again.
  int Place(int first) {  // returns the place after the last
    for (Batch& batch : batches_) {
      batch.first = first;
      first += batch.count;
      batch.count = 0;
    }
    return first;
  }
  // To be called as often as Count was for this piece; more calls would run into the next batch's
  // range.
  int Next(int piece) {
    Batch& batch = batches_[slots_[piece]];
    return batch.first + batch.count++;
  }
  const std::vector<Batch>& All() const { return batches_; }

 private:
  std::vector<Batch> batches_;
  std::vector<int> slots_;  // by piece
};

}  // namespace

class Renderer::Work {
 public:
  Work();
  ~Work();
  void Draw(const View& view, const Target& target);
  void PrepareFloor();

  MeshStore meshes_;
  Cost cost_;

 private:
  void DrawAll(const View& view, const Target& target);
  void Fill(const View& view, const Target& target);
  // How a figure is drawn. Each group but the last lights it with a program of its own.
  enum Group : int8_t {
    kPlain,    // at its corners
    kColored,  // with colours of its own
    kSmooth,   // at every pixel
    kFront,    // with colours of its own, over whatever hides it
    kCasting,  // into the shadow map
    // The number of groups that are batched. Those after it have no entry in `groups_` and are
    // listed figure by figure.
    kGroups,
    kSeeThrough,  // one by one, over the others
    kHidden,      // likewise, also over what hides them
  };
  struct Sighting {  // of one bone, by the camera or the sun
    Group group;
    int piece;
    const ShownFigure* figure;
    const mat4* bone;
  };
  struct SeeThrough {
    const ShownFigure* figure;
    std::vector<Batches::Batch> bones;
  };
  static Group GroupOf(const ShownFigure& figure);
  bool IsBehindScenery(const ShownFigure& figure, const ViewPoint& camera) const;
  void Sight(const ShownFigure& figure, Group group, int firstPiece, const Frustum& eye);
  void Sort(const View& view);
  void File();
  void Send();
  void SendFrame();
  bool KeepStill(const View& view, const Target& target);
  bool DrawStill(const View& view, const StillThings& still);
  void LightFloor(const View& view);
  void DrawShadowsInto(const ShadowMap& map);
  static Instance InstanceOf(const ShownFigure& figure, const mat4& bone);
  void DrawBatches(const Batches& batches, int& triangles);
  void DrawBatch(const Batches::Batch& batch);
  void DrawScene(const View& view, const Target& target);
  void DrawSeeThrough(const gpu::Program& program, const std::vector<SeeThrough>& figures,
                      float alpha = 1);
  void DrawFront(const gpu::Program& program);
  void Split(const std::vector<Quad>& quads);  // into those on the ground and the others
  void DrawQuads(const std::vector<Quad>& quads, bool hidden);
  const gpu::Canvas& Inner(glm::ivec2 size, int samples);

  FramedProgram battle_, graded_, close_, shadow_, ground_, quad_, spot_;
  MacroLens lens_;
  std::unique_ptr<gpu::Canvas> inner_;  // for views with smooth or soft edges

  FrameValues frame_;
  Batches groups_[kGroups];
  std::vector<SeeThrough> seeThrough_, hidden_;
  std::vector<Quad> lying_, aloft_;
  std::vector<Sighting> sightings_;
  std::vector<Instance> instances_;
  std::vector<QuadInstance> quadInstances_;

  ShadowMap shadows_, nothing_;  // the last one keeps no light away
  gpu::Texture blank_{12, 20, gpu::Texture::Format::Rgba, std::vector(12 * 20, ~0u).data()};
  SunWindow sun_;
  std::unique_ptr<ShadowMap> moving_;  // as fine as the picture needs it
  // What never moves, once for many pictures
  std::unique_ptr<ShadowMap> stillShadows_;
  std::unique_ptr<LitFloor> floor_;
  SunWindow stillSun_;
  // -1 stands for a map that has to be drawn again. `stillChanges_` counts changes of its content
  // and goes into the floor's fingerprint.
  int stillVersion_ = -1, stillChanges_ = 0;
  bool split_ = false;  // whether this picture uses it

  unsigned frameBuffer_, instanceBuffer_, quadBuffer_, figures_, quads_;
  // The state of the mesh store for which the vertex array was set up; -1 forces the first setup.
  int meshMoves_ = -1;
};

Renderer::Work::Work()
    : battle_(shaders::kFigureVertex, shaders::kFigurePixel),
      graded_(shaders::kFigureVertex, shaders::kFigurePixel, "#define GRADED\n"),
      close_(shaders::kFigureVertex, shaders::kFigurePixel, "#define CLOSE\n#define GRADED\n"),
      shadow_(shaders::kShadowVertex, shaders::kShadowPixel),
      ground_(shaders::kGroundVertex, shaders::kGroundPixel),
      quad_(shaders::kQuadVertex, shaders::kQuadPixel),
      spot_(shaders::kQuadVertex, shaders::kQuadPixel, "#define SPOTS\n"),
      shadows_(kShadowSize),
      // no power of two either, or the driver compiles every shader again for `stillShadows_`
      nothing_(3) {
  nothing_.Begin();
  glGenBuffers(1, &frameBuffer_);
  glGenBuffers(1, &instanceBuffer_);
  glGenBuffers(1, &quadBuffer_);
  glGenVertexArrays(1, &figures_);
  glGenVertexArrays(1, &quads_);

  glBindVertexArray(quads_);
  glBindBuffer(GL_ARRAY_BUFFER, quadBuffer_);
  for (int i = 0; i < 5; i++) {
    glEnableVertexAttribArray(i);
    // All five attributes advance by quad, none by corner.
    glVertexAttribDivisor(i, 1);
  }
}

Renderer::Work::~Work() {
  for (unsigned buffer : {frameBuffer_, instanceBuffer_, quadBuffer_}) glDeleteBuffers(1, &buffer);
  for (unsigned array : {figures_, quads_}) glDeleteVertexArrays(1, &array);
}

void Renderer::Work::Draw(const View& view, const Target& target) {
  const bool soft = view.softTop > 0 || view.softBottom > 0;
  if (!soft && !view.samples) return DrawAll(view, target);
  const gpu::Canvas& inner = Inner({target.area.z, target.area.w}, view.samples);
  const Target inside = Whole(inner);
  // A negative alpha means that the picture below stays: the inner canvas starts clear and is laid
  // over the target. Such a view returns before the softening.
  const bool clear = view.background.a < 0;
  if (clear) inner.Clear(vec4(0));
  DrawAll(view, inside);
  // Comes before whatever reads the canvas, as its samples must be merged first.
  inner.Resolve();
  if (clear) return inner.LayOver(target.framebuffer, target.area);
  if (soft) lens_.Soften(inner, view.softTop, view.softBottom);
  inner.CopyTo(target.framebuffer, inside.area, target.area);
}

void Renderer::Work::DrawAll(const View& view, const Target& target) {
  Fill(view, target);
  // KeepStill may replace the sun's window that Fill has set, so the values are sent after it.
  // Sort takes both frustums from `frame_` and leaves still casters out when `split_` is set, so
  // it comes later still.
  split_ = KeepStill(view, target);
  SendFrame();
  Sort(view);
  DrawShadowsInto(split_ ? *moving_ : shadows_);
  if (split_) LightFloor(view);
  DrawScene(view, target);
}

void Renderer::Work::PrepareFloor() {
  // Made once and kept. KeepStill calls this too, so an earlier call merely moves the work
  // forward.
  if (!floor_) floor_ = std::make_unique<LitFloor>();
  if (!stillShadows_) stillShadows_ = std::make_unique<ShadowMap>(kStillSize);
}

// About two pixels a texel. Always a power of two, or the driver compiles every shader again.
static int ShadowTexels(int height) { return height <= 1280 ? 512 : height <= 2560 ? 1024 : 2048; }

// Prepares the shadows of still things. False: this view does without, and all that it shows throws
// its shadow anew.
bool Renderer::Work::KeepStill(const View& view, const Target& target) {
  const StillThings* still = view.ground.still;
  if (!still || !view.ground.floor || view.detail == Detail::Close) return false;
  PrepareFloor();
  const float aspect = float(target.area.z) / target.area.w;
  if (!floor_->Look(view.camera, aspect, Frustum(frame_.view))) return false;
  // A view 1080 pixels high gets 512 texels, one of 1440 gets 1024.
  const int texels = ShadowTexels(target.area.w);
  if (!moving_ || moving_->Size() != texels) moving_ = std::make_unique<ShadowMap>(texels);
  // Replaces the window that Fill laid around the shadow centre, but keeps its direction of the
  // sun.
  sun_ = SunWindow::InSight(view.camera, aspect, sun_.sun, texels);
  frame_.sunView = sun_.view;
  // The soft edge is counted in texels, so it changes with the size of the map.
  frame_.grade.w = kSoftEdge / float(texels);
  // Views without shadows have a version of their own, so switching them on or off draws the map
  // anew.
  const int version = view.shadows ? still->version : -2;
  constexpr float kRim = 1.5f * LitFloor::kSquare;  // across a square
  // The map serves as long as its content is the same and it covers the present window with a rim
  // around it.
  if (stillVersion_ != version || !stillSun_.Covers(sun_.Widened(kRim, 1, texels))) {
    // Drawn larger than needed, so that the camera can travel some way before the map has to be
    // drawn again.
    stillSun_ = sun_.Widened(kRim, kStillTimes, kStillSize);
    // A moved window shows the same shadows, so the count stays and with it the floor's
    // fingerprint.
    if (stillVersion_ != version) stillChanges_++;  // else they only came into the window
    // With meshes still missing the version stays at -1: the next picture tries again, and the
    // floor gets a new fingerprint each time.
    stillVersion_ = DrawStill(view, *still) ? version : -1;
  }
  // Leads from places in the moving window to places in the still one, so that both maps can be
  // read from one position.
  const SunWindow::Change change = stillSun_.From(sun_);
  frame_.stillScale = vec4(change.scale, kSoftEdge / float(kStillSize));
  frame_.stillShift = vec4(change.shift, 0);
  return true;
}

// False: some are still being made.
bool Renderer::Work::DrawStill(const View& view, const StillThings& still) {
  // The shaders read the sun's window from the frame block, so the still one is put there for this
  // pass. The old one is restored below, but reaches the card again with the SendFrame in DrawAll.
  const mat4 sunView = std::exchange(frame_.sunView, stillSun_.view);
  SendFrame();
  const Frustum sun(stillSun_.view);
  sightings_.clear();
  bool complete = true;
  if (view.shadows) {
    for (const ShownFigure& figure : still.figures) meshes_.Expect(*figure.model, view.detail);
    for (const ShownFigure& figure : still.figures) {
      const MeshStore::Entry* mesh = meshes_.Get(*figure.model, view.detail);
      if (mesh && figure.shadow) Sight(figure, kCasting, mesh->shadow, sun);
      // A missing mesh does not end the loop: what is ready throws its shadow already.
      complete = complete && mesh;
    }
  }
  File();
  DrawShadowsInto(*stillShadows_);
  frame_.sunView = sunView;
  return complete;
}

void Renderer::Work::LightFloor(const View& view) {
  // Needs the sightings of Sort as they are: each caster is reported as a ball around its box. The
  // longest axis of the bone scales the ball, so an uneven scale cannot leave a part outside.
  for (const Sighting& seen : sightings_) {
    if (seen.group != kCasting) continue;
    const MeshStore::Stored& piece = meshes_.Piece(seen.piece);
    const mat4& bone = *seen.bone;
    const float size = std::max(
        {glm::length(vec3(bone[0])), glm::length(vec3(bone[1])), glm::length(vec3(bone[2]))});
    floor_->Darken(vec3(bone * vec4(piece.centre, 1)), glm::length(piece.half) * size, sun_.sun);
  }
  const vec4 grade(frame_.grade.x, frame_.grade.y, 0, 0);  // dark corners come with the picture
  // All that changes the look of the lit floor, but not the camera: moving it keeps the
  // fingerprint. A further value that the floor's light depends on would have to join this list.
  const vec4 light[] = {frame_.sun,  frame_.sunColor,   frame_.sky, grade,
                        frame_.area, frame_.floorGrade, frame_.snow};
  uint64_t print = Fingerprint(light, sizeof light);
  print = Fingerprint(&stillChanges_, sizeof stillChanges_, print);
  stillShadows_->Bind(2);
  floor_->Paint(*view.ground.floor, print);
  floor_->Shade(*moving_);
}

const gpu::Canvas& Renderer::Work::Inner(glm::ivec2 size, int samples) {
  // Kept while size and samples match; views of different sizes in turn make a new canvas each
  // time.
  if (!inner_ || inner_->Width() != size.x || inner_->Height() != size.y ||
      inner_->Samples() != samples)
    inner_ = std::make_unique<gpu::Canvas>(size.x, size.y, samples);
  return *inner_;
}

void Renderer::Work::Fill(const View& view, const Target& target) {
  const LightSet& light = view.light;
  const vec3 sun = glm::normalize(light.towardsSun);
  const vec3 toEye = glm::normalize(view.camera.eye - view.camera.target);
  frame_.view = view.camera.Matrix(float(target.area.z) / target.area.w);
  sun_ = SunWindow::Around(view.shadowCentre, view.shadowReach, sun, kShadowSize);
  frame_.sunView = sun_.view;
  frame_.sun = vec4(sun, 0);
  frame_.sunColor = vec4(light.sun, 0);
  frame_.sky = vec4(light.sky, 0);
  frame_.earth = vec4(light.earth, 0);
  frame_.fogColor = vec4(light.fog, 0);
  frame_.toEye = vec4(toEye, view.unit);
  frame_.halfway = vec4(glm::normalize(toEye + sun), 0);
  // Two unrelated pairs share this vector: the fog's depths and the bright place of the vignette.
  frame_.fog = {light.fogStart, light.fogEnd, light.brightest};
  frame_.grade = {light.exposure, light.saturation, light.vignette, kSoftEdge / kShadowSize};
  frame_.area = view.ground.area;
  frame_.vignette = vec4(light.vignetteColor, light.darkest);
  const FigureLook& floor = view.ground.look;
  frame_.floorGrade = vec4(floor.color * floor.brightness, floor.saturation);
  frame_.snow = vec4(view.snowColor, floor.snow);
  frame_.window = target.area;
  // For pictures without a still map: scale 0 and shift .5 lead each place to the middle of
  // `nothing_`. KeepStill overwrites both.
  frame_.stillScale = vec4(0), frame_.stillShift = vec4(.5f);
}

void Renderer::Work::SendFrame() {
  glBindBuffer(GL_UNIFORM_BUFFER, frameBuffer_);
  // Draws read what was sent last, so a change of `frame_` counts only after another call.
  glBufferData(GL_UNIFORM_BUFFER, sizeof frame_, &frame_, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, frameBuffer_);
}

Instance Renderer::Work::InstanceOf(const ShownFigure& figure, const mat4& bone) {
  // glm stores columns, the instance wants rows.
  const mat4 rows = glm::transpose(bone);
  const FigureLook& look = figure.look;
  const vec3 multiply = look.color * look.brightness;
  return {{rows[0], rows[1], rows[2]},
          vec4(look.bare > 0 ? look.bareColor : look.dye, look.flash),
          vec4(multiply * look.contrast, look.saturation),
          vec4(multiply * (.5f - .5f * look.contrast), look.bare > 0 ? -look.bare : look.snow)};
}

Renderer::Work::Group Renderer::Work::GroupOf(const ShownFigure& figure) {
  // The order decides: a figure that lets light through is never in front, and a smooth one goes
  // to kSmooth even with colours of its own, since that program handles them too.
  if (figure.look.alpha < 1) return kSeeThrough;
  if (figure.inFront) return kFront;
  if (figure.model->smooth) return kSmooth;
  return figure.look.IsPlain() ? kPlain : kColored;
}

void Renderer::Work::Sight(const ShownFigure& figure, Group group, int firstPiece,
                           const Frustum& eye) {
  for (int bone = 0; bone < int(figure.model->skeleton.bones.size()); bone++) {
    // The pieces of a mesh lie one after another in the order of the bones, so the bone's number
    // leads to its piece. Empty pieces and those out of sight are skipped.
    const MeshStore::Stored& piece = meshes_.Piece(firstPiece + bone);
    if (piece.indexCount && eye.MaySee(figure.bones[bone], piece.centre, piece.half))
      sightings_.push_back({group, firstPiece + bone, &figure, &figure.bones[bone]});
  }
}

// Whether a straight line runs through a box.
static bool RunsThrough(const mat4& place, vec3 centre, vec3 half, vec3 from, vec3 to) {
  // In the box's own space its sides are parallel to the axes. The line's places run from 0 at
  // `from` to 1 at `to`.
  const mat4 own = glm::inverse(place);
  const vec3 start = vec3(own * vec4(from, 1)) - centre, way = glm::mat3(own) * (to - from);
  const vec3 one = (-half - start) / way, other = (half - start) / way;
  const vec3 enters = glm::min(one, other), leaves = glm::max(one, other);
  // The line is inside where it is between all three pairs of sides at once. Entering at .2 and .5
  // and leaving at .6 and .9 is a hit: the last entry, .5, comes before the first exit, .6.
  return std::max({enters.x, enters.y, enters.z, 0.f}) <=
         std::min({leaves.x, leaves.y, leaves.z, 1.f});
}

// Whether something stands between the camera and the middle of this figure.
bool Renderer::Work::IsBehindScenery(const ShownFigure& figure, const ViewPoint& camera) const {
  constexpr float kMiddle = 1.2f, kWide = 1.4f, kOwn = 1.5f;  // units
  ViewPoint look = camera;
  look.target = vec3(figure.bones[0][3]) + vec3(0, kMiddle, 0);
  look.height = kWide;
  look.nearest = 0;
  // Ends short of the figure, so that things right beside it do not count as hiding it.
  look.farthest = glm::distance(look.eye, look.target) - kOwn;
  const Frustum between(look.Matrix(1));  // a first look: it also finds much that is only near
  const vec3 before = look.eye + glm::normalize(look.target - look.eye) * look.farthest;
  return std::ranges::any_of(sightings_, [&](const Sighting& seen) {
    if (seen.group == kCasting) return false;
    // Scenery means still figures, or see-through ones that throw a shadow; other moving figures
    // hide nobody here.
    if (!seen.figure->still && (seen.group != kSeeThrough || !seen.figure->shadow)) return false;
    const MeshStore::Stored& piece = meshes_.Piece(seen.piece);
    // The frustum sorts out most boxes cheaply. The exact test then widens the box by .7 on each
    // side, so that a near miss of the thin line counts too.
    return between.MaySee(*seen.bone, piece.centre, piece.half) &&
           RunsThrough(*seen.bone, piece.centre, piece.half + kWide / 2, look.eye, before);
  });
}

// Finds every bone that can be seen. Who is behind scenery shines through it: he stands behind a
// tree, not on it.
void Renderer::Work::Sort(const View& view) {
  const Frustum camera(frame_.view), sun(frame_.sunView);
  sightings_.clear();
  for (const ShownFigure& figure : view.figures) meshes_.Expect(*figure.model, view.detail);
  // Figures in front come second, because IsBehindScenery searches the sightings of all the
  // others.
  for (const bool front : {false, true})
    for (const ShownFigure& figure : view.figures) {
      const MeshStore::Entry* mesh =
          figure.inFront == front ? meshes_.Get(*figure.model, view.detail) : nullptr;
      if (!mesh) continue;
      Group group = GroupOf(figure);
      if (group == kFront && IsBehindScenery(figure, view.camera)) {
        // Sighted twice: once at its true depth, where scenery may cover it, and once for the
        // blended picture over that scenery.
        Sight(figure, kColored, mesh->pieces, camera);
        group = kHidden;
      }
      Sight(figure, group, mesh->pieces, camera);
      // Still things are in the still map already; drawing them here too would undo the saving.
      if (figure.shadow && view.shadows && !(split_ && figure.still))
        Sight(figure, kCasting, mesh->shadow, sun);
    }
  File();
}

// Files the bones under their meshes and sends them to the card at once.
void Renderer::Work::File() {
  for (Batches& batches : groups_) batches.Begin(meshes_.PieceCount());
  // Two rounds over the same sightings: the first counts, the second fills the ranges laid out
  // between them.
  for (const Sighting& seen : sightings_)
    if (seen.group < kGroups) groups_[seen.group].Count(seen.piece);
  int next = int(gpu::kFirst<Instance>);
  for (Batches& batches : groups_) next = batches.Place(next);
  // Room for all batched bones, so they can be written in any order. The see-through ones are
  // appended behind them.
  instances_.resize(next);
  seeThrough_.clear(), hidden_.clear();
  for (const Sighting& seen : sightings_) {
    const Instance instance = InstanceOf(*seen.figure, *seen.bone);
    if (seen.group < kGroups) {
      instances_[groups_[seen.group].Next(seen.piece)] = instance;
      continue;
    }
    std::vector<SeeThrough>& list = seen.group == kHidden ? hidden_ : seeThrough_;
    // Works because Sight adds the bones of one figure in a row: a new figure begins where the
    // pointer changes.
    if (list.empty() || list.back().figure != seen.figure) list.push_back({seen.figure});
    list.back().bones.push_back({seen.piece, int(instances_.size()), 1});
    instances_.push_back(instance);
  }
  Send();
}

void Renderer::Work::Send() {
  // Starts the count anew. When the still map is drawn too, Sort files after it, so its cost does
  // not show in LastCost.
  cost_ = {0, 0, 0, int(sightings_.size())};
  glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer_);
  glBufferData(GL_ARRAY_BUFFER, instances_.size() * sizeof(Instance), instances_.data(),
               GL_STREAM_DRAW);
  glBindVertexArray(figures_);
  // The vertex array remembers its setup, which is repeated only after the mesh store has moved
  // its buffers.
  if (meshMoves_ == meshes_.Moves()) return;
  meshes_.BindVertices();
  for (int i = 3; i < 9; i++) {
    glEnableVertexAttribArray(i);
    glVertexAttribDivisor(i, 1);
  }
  meshMoves_ = meshes_.Moves();
}

void Renderer::Work::DrawBatch(const Batches::Batch& batch) {
  const MeshPiece& piece = meshes_.Piece(batch.piece);
  // Points the six vectors of an instance at the batch's range: first 10 begins at byte 960.
  // `figures_` and `instanceBuffer_` must be bound, or another buffer would be read.
  for (int i = 0; i < 6; i++)
    glVertexAttribPointer(3 + i, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
                          At(batch.first * sizeof(Instance) + i * sizeof(vec4)));
  glDrawElementsInstancedBaseVertex(GL_TRIANGLES, piece.indexCount, GL_UNSIGNED_INT,
                                    At(piece.firstIndex * sizeof(uint32_t)), batch.count,
                                    piece.firstVertex);
}

void Renderer::Work::DrawBatches(const Batches& batches, int& triangles) {
  glBindVertexArray(figures_);
  glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer_);
  int handedOver = triangles;
  for (const Batches::Batch& batch : batches.All()) {
    DrawBatch(batch);
    triangles += int(meshes_.Piece(batch.piece).indexCount) / 3 * batch.count;
    cost_.draws++;
    // Work is handed to the driver in portions. A batch is never divided, so a portion may be
    // larger than the limit.
    if (triangles - handedOver < kTrianglesAtOnce) continue;
    glFlush();
    handedOver = triangles;
  }
}

void Renderer::Work::DrawShadowsInto(const ShadowMap& map) {
  glDisable(GL_BLEND);
  glDisable(GL_SCISSOR_TEST);
  // DrawScene builds on the depth and culling state set here, including the clockwise front sides,
  // and does not set it again.
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LESS);
  glDepthMask(GL_TRUE);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glEnable(GL_CULL_FACE);
  glCullFace(GL_BACK);
  glFrontFace(GL_CW);
  // A map from the last picture may still be bound for reading, and it must not be read while it
  // is drawn into.
  for (const int unit : {2, 0})
    glActiveTexture(GL_TEXTURE0 + unit), glBindTexture(GL_TEXTURE_2D, 0);
  map.Begin();
  shadow_.Use();
  DrawBatches(groups_[kCasting], cost_.shadowTriangles);
}

void Renderer::Work::DrawScene(const View& view, const Target& target) {
  const glm::ivec4 area = target.area;
  glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
  glViewport(area.x, area.y, area.z, area.w);
  // `open` is a part of the area in fractions. The low corner is rounded down and the high one up:
  // .25 to .75 of 101 pixels is 25 to 76, so cut pixels are included.
  const glm::ivec2 size(area.z, area.w), low(vec2(view.open) * vec2(size));
  const glm::ivec2 high = glm::ceil(vec2(view.open.z, view.open.w) * vec2(size));
  glScissor(area.x + low.x, area.y + low.y, high.x - low.x, high.y - low.y);
  glEnable(GL_SCISSOR_TEST);
  const vec4 back = view.background;
  glClearColor(back.r, back.g, back.b, back.a);
  // The depth is cleared in any case, the colour is kept when the alpha is negative. The scissor
  // limits both to the open part.
  glClear(GL_DEPTH_BUFFER_BIT | (back.a < 0 ? 0 : GL_COLOR_BUFFER_BIT));
  (split_ ? *moving_ : shadows_).Bind(0);
  (split_ ? *stillShadows_ : nothing_).Bind(2);

  const bool close = view.detail == Detail::Close;
  (close ? close_ : battle_).Use();
  DrawBatches(groups_[kPlain], cost_.triangles);
  const gpu::Program& colored = close ? close_ : graded_;
  colored.Use();
  DrawBatches(groups_[kColored], cost_.triangles);
  if (!groups_[kSmooth].All().empty()) {
    close_.Use();
    DrawBatches(groups_[kSmooth], cost_.triangles);
  }
  // The floor comes after the solid figures, so the depth test spares the pixels that they cover.
  if (split_) {
    floor_->Draw();
  } else if (const gpu::Texture* paint = view.ground.Whole()) {
    ground_.Use();
    paint->Bind(1);
    glDisable(GL_CULL_FACE);
    gpu::DrawQuad();
    glEnable(GL_CULL_FACE);
  }
  // Both calls of Split fill the same two lists, so the quads have to be drawn before the labels
  // are split.
  Split(view.quads);
  DrawQuads(lying_, true);
  DrawSeeThrough(colored, seeThrough_);  // warnings behind a house belong to what it shows
  DrawQuads(aloft_, true);
  Split(view.labels);
  DrawQuads(lying_, false);  // marks round heroes, not over them
  DrawFront(colored);
  DrawQuads(aloft_, false);
  glDisable(GL_SCISSOR_TEST);
}

// Depth alone first: so a house shows the street behind it, not its own back wall.
void Renderer::Work::DrawSeeThrough(const gpu::Program& program,
                                    const std::vector<SeeThrough>& figures, float alpha) {
  glBindVertexArray(figures_);
  glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer_);
  glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA);
  program.Use();
  for (const auto& [figure, bones] : figures) {
    // Two rounds for each figure: the first lays down the depth of its nearest surface, the second
    // blends just that surface.
    for (const bool color : {false, true}) {
      glColorMask(color, color, color, color);
      // The second round meets its own depth again, which GL_LESS would reject.
      glDepthFunc(color ? GL_LEQUAL : GL_LESS);
      if (color) glEnable(GL_BLEND), glBlendColor(0, 0, 0, figure->look.alpha * alpha);
      // Drawn directly and not through DrawBatches, so these do not appear in the cost.
      for (const Batches::Batch& bone : bones) DrawBatch(bone);
    }
    glDisable(GL_BLEND);
  }
  glDepthFunc(GL_LESS);
}

// In a thin slice of depth before everything else, and over all lights: in the thickest fire one
// sees who stands where.
void Renderer::Work::DrawFront(const gpu::Program& program) {
  constexpr float kShines = .85f;
  program.Use();
  // Squeezed, not flattened: the figures in front still hide each other correctly.
  glDepthRange(0, .05);
  DrawBatches(groups_[kFront], cost_.triangles);
  if (!hidden_.empty()) DrawSeeThrough(program, hidden_, kShines);
  glDepthRange(0, 1);
}

void Renderer::Work::Split(const std::vector<Quad>& quads) {
  constexpr float kOverPaint = .06f;  // lines on a road are .03 thick
  lying_.clear(), aloft_.clear();
  for (const Quad& quad : quads) (quad.Lies() ? lying_ : aloft_).push_back(quad);
  // Lifted above the painted lines, which would otherwise cover the marks. The copies are changed,
  // not the view's quads.
  for (Quad& quad : lying_) quad.centre.y += kOverPaint;
  // Dirt goes first so that other marks blend over it. Stable, because the order within both parts
  // decides what lies on top.
  std::stable_partition(lying_.begin(), lying_.end(), std::mem_fn(&Quad::IsDirt));
}

void Renderer::Work::DrawQuads(const std::vector<Quad>& quads, bool hidden) {
  if (quads.empty()) return;
  constexpr size_t kFirst = gpu::kFirst<QuadInstance>;
  quadInstances_.resize(kFirst);
  for (const Quad& q : quads)
    quadInstances_.push_back({vec4(q.centre, float(q.kind)), vec4(q.right, q.value),
                              vec4(q.up, q.glow), q.color, q.second});
  glBindVertexArray(quads_);
  glBindBuffer(GL_ARRAY_BUFFER, quadBuffer_);
  glBufferData(GL_ARRAY_BUFFER, quadInstances_.size() * sizeof(QuadInstance), quadInstances_.data(),
               GL_STREAM_DRAW);
  glEnable(GL_BLEND);
  // Expects colours already multiplied by their alpha; that way a quad can add light without
  // darkening what is behind it.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glDisable(GL_CULL_FACE);
  // Quads test the depth but leave none, so they do not cut holes into one another.
  glDepthMask(GL_FALSE);
  if (!hidden)
    glDepthRange(0, 0);  // before everything; without a depth test it would be another shader
  const auto isSpot = [](const Quad& quad) {
    return quad.kind == Quad::Kind::Soft || (quad.kind == Quad::Kind::Ring && quad.second.x == 0);
  };
  // The quads are not sorted by texture, as blending depends on their order: textures A, A, B, A
  // make three draws.
  for (size_t first = 0; first < quads.size();) {  // runs of one program and texture
    size_t end = first + 1;
    while (end < quads.size() && quads[end].texture == quads[first].texture &&
           isSpot(quads[end]) == isSpot(quads[first]))
      end++;
    (isSpot(quads[first]) ? spot_ : quad_).Use();
    // always one: the driver compiles a shader anew for every kind of texture that is bound
    (quads[first].texture ? *quads[first].texture : blank_).Bind(1);
    // Each run begins at its own first quad, so the attributes are pointed there anew.
    for (int i = 0; i < 5; i++)
      glVertexAttribPointer(i, 4, GL_FLOAT, GL_FALSE, sizeof(QuadInstance),
                            At((kFirst + first) * sizeof(QuadInstance) + i * sizeof(vec4)));
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, int(end - first));
    first = end;
  }
  // Restores what the next figures need: depth writing, the full range, no blending, culling.
  glDepthMask(GL_TRUE);
  glDepthRange(0, 1);
  glDisable(GL_BLEND);
  glEnable(GL_CULL_FACE);
}

Renderer::Renderer() : work_(std::make_unique<Work>()) {}
// Defined here, where Work is complete, as the pointer to it could not be deleted otherwise.
Renderer::~Renderer() = default;

Renderer::Target Renderer::Whole(const gpu::Canvas& canvas) {
  return {canvas.Framebuffer(), {0, 0, canvas.Width(), canvas.Height()}};
}

void Renderer::Draw(const View& view, const Target& target) { work_->Draw(view, target); }
void Renderer::PrepareFloor() { work_->PrepareFloor(); }
void Renderer::Forget() { work_->meshes_.Clear(); }
const Renderer::Cost& Renderer::LastCost() const { return work_->cost_; }
