// The graphics card in a few small classes: the context with its window, programs, textures and
// canvases (pictures that can be drawn on and read back). Everything that draws stands on them.
// OpenGL 3.3 core, kept to what OpenGL ES 3 has. Needs the thread that opened the context, or
// DrawBeside.
#pragma once
#include <functional>
#include <glm/glm.hpp>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/render/Pixels.h"

struct SDL_Window;

namespace gpu {

// The window and its context. Without a display (SDL_VIDEODRIVER=offscreen, or no display found)
// the window is a picture in memory; everything else is the same.
class Context {
 public:
  // None when there is no OpenGL 3.3 at all: the game then runs without pictures.
  // The window is hidden, so that it can be placed first.
  static std::unique_ptr<Context> Open(const std::string& title, int width, int height);
  static std::unique_ptr<Context> Offscreen();  // for tools and tests: no window ever shows
  static void HideWindows();                    // from the first one on; kill ends the program
  static Context* Current();
  ~Context();

  SDL_Window* Window() const { return window_; }
  glm::ivec2 Size() const;  // of the window in pixels
  int Display() const;      // the number of the monitor that it is on
  // As large as that monitor has room, or the window's own when it is gone. In its middle, unless
  // a corner is told that leaves the window in sight.
  void Place(glm::ivec2 size, int display, std::optional<glm::ivec2> corner = {});
  bool IsInSight() const;  // enough of it to drag it on, on any monitor
  void Shrink() const;     // until its monitor has room for it
  void Present();

 private:
  Context() = default;
  static std::unique_ptr<Context> Create(const std::string& title, int width, int height,
                                         unsigned flags);
  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
};

// The last that is heard of the game: Xlib ends the program then. Who calls the display in there
// hangs.
inline std::function<void()> whenDisplayIsGone;

// What a context has one of: renderers, painters, pictures that were drawn for all. Made when it is
// first asked for, gone with the context: it would mean nothing to the next one.
std::map<std::type_index, std::shared_ptr<void>>& OwnThings();  // of the context in use
template <class Thing>
Thing& Own() {
  std::shared_ptr<void>& thing = OwnThings()[typeid(Thing)];
  if (!thing) thing = std::make_shared<Thing>();
  return *static_cast<Thing*>(thing.get());
}

// A pair of shaders. The sources start after the version line, which is added here.
class Program {
 public:
  Program(const std::string& vertex, const std::string& fragment);
  ~Program();
  Program(const Program&) = delete;

  void Use() const;
  int Find(const char* uniform) const;  // -1 when the program has no use for it: setting is a no-op
  void BindBlock(const char* name, int binding) const;  // of uniforms that programs share
  void Set(int uniform, int value) const;               // the setters act on the program in use
  void Set(int uniform, float value) const;
  void Set(int uniform, glm::vec2 value) const;
  void Set(int uniform, glm::vec3 value) const;
  void Set(int uniform, glm::vec4 value) const;
  void Set(int uniform, const glm::mat4& value) const;

 private:
  unsigned id_;
  mutable bool used_ = false;
};

// What the driver needs to compile and keeps until then: 7 MB. The next program takes some ms more.
void ForgetCompiler();

class Texture {
 public:
  // Four bytes a pixel, or one (letters, masks). Bgra is a window's own order: the CPU renderer
  // copies and stretches it in a third of the time.
  enum class Format { Rgba, Bgra, Gray };
  // Mipmaps are for pictures that are also shown much smaller than they are, and never updated.
  Texture(int width, int height, Format format, const void* pixels = nullptr, bool mipmaps = false);
  explicit Texture(const Pixels& pixels, bool mipmaps = false);
  ~Texture();
  Texture(const Texture&) = delete;

  void Bind(int unit = 0) const;
  void Update(int x, int y, int width, int height, const void* pixels);  // in the texture's format
  void Copy(const Texture& smaller, int mipmap = 0);                     // into the first corner
  int Width() const { return width_; }
  int Height() const { return height_; }
  unsigned Id() const { return id_; }

 private:
  unsigned id_;
  int width_, height_;
  Format format_;
};

// A picture to draw on, mostly with a depth buffer. With several samples a pixel it has to be
// resolved before its texture can be used or read.
class Canvas {
 public:
  Canvas(int width, int height, int samples = 0, bool depth = true);
  ~Canvas();
  Canvas(const Canvas&) = delete;

  void Bind() const;  // draw here, all of it
  void Clear(glm::vec4 color) const;
  void Resolve() const;
  Pixels Read() const;  // resolves first
  // As it is kept: blue, green, red, alpha; rows from below. No copy in between.
  void ReadRaw(std::vector<uint32_t>& pixels) const;
  const Texture& Color() const { return color_; }
  // Copies a rectangle (x, y, width, height from the lower left) of the resolved picture, scaled.
  void CopyTo(unsigned framebuffer, glm::ivec4 from, glm::ivec4 to) const;
  void LayOver(unsigned framebuffer, glm::ivec4 to) const;                // alpha is multiplied in
  void FadeOver(unsigned framebuffer, glm::ivec4 to, float alpha) const;  // of all of it
  unsigned Framebuffer() const { return samples_ ? drawn_ : plain_; }
  unsigned ResolvedFramebuffer() const { return plain_; }
  int Width() const { return color_.Width(); }
  int Height() const { return color_.Height(); }
  int Samples() const { return samples_; }

 private:
  void DrawOn(unsigned framebuffer, glm::ivec4 from, glm::ivec4 to) const;
  Texture color_;
  int samples_;
  unsigned plain_ = 0, drawn_ = 0, buffers_[2] = {};
};

// A second context, for drawing while the game goes on. Opened by the game's thread; false: there
// is none. Then any thread may draw with it, one after the other. It has no window: only canvases.
bool OpenBeside();
void DrawBeside(const std::function<void()>& draw);
void CloseBeside();  // gives its memory back until somebody draws there again

// What is bound now, its depth too.
void Clear(glm::vec4 color);

// Four corners as a strip; the vertex shader places them by gl_VertexID (0 to 3).
void DrawQuad();

// Where in a buffer of them begins what is read from changing places: for each place in the first
// 2048 bytes the driver compiles the vertex shader anew.
template <class Item>
inline constexpr size_t kFirst = 2048 / sizeof(Item) + 1;

}  // namespace gpu
