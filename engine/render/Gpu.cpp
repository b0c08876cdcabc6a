#include "engine/render/Gpu.h"

#include <SDL.h>
#include <dlfcn.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <mutex>
#include <string>
#include <thread>
#include <utility>

#include "engine/platform/DesktopWindow.h"
#include "engine/platform/Log.h"

namespace gpu {
namespace {

Context* current = nullptr;

using Things = std::map<std::type_index, std::shared_ptr<void>>;
Things& ofGame = *new Things;  // never destroyed: at the program's end its context is gone
thread_local Things* own = &ofGame;

constexpr char kCopyVertex[] = R"(
uniform vec4 part;
out vec2 T;
void main() {
  vec2 corner = vec2(gl_VertexID % 2, gl_VertexID / 2);
  T = part.xy + part.zw * corner;
  gl_Position = vec4(corner * 2. - 1., 0, 1);
})";
constexpr char kCopyPixel[] = R"(
in vec2 T;
out vec4 result;
uniform sampler2D picture;
void main() { result = texture(picture, T); })";

unsigned Compile(GLenum kind, const std::string& source) {
  const std::string full = "#version 330 core\n" + source;
  const char* text = full.c_str();
  const unsigned shader = glCreateShader(kind);
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint done;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
  if (!done) {
    char log[4000];
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    Error("Gpu", "a shader does not compile: {}\n{}", log, full);
  }
  return shader;
}

Pixels ReadBound(int width, int height) {
  Pixels upsideDown(width, height), result(width, height);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.rgba.data());
  for (int y = 0; y < height; y++)
    std::memcpy(result.At(0, y), upsideDown.At(0, height - 1 - y), size_t(width) * 4);
  return result;
}

// Each pixel from the four around its middle.
std::vector<uint8_t> Shrunk(const uint8_t* pixels, glm::ivec2 from, glm::ivec2 to, int channels) {
  struct Pair {
    int first, second, weight;  // of the second, in 256
  };
  const auto pairs = [](int from, int to) {
    std::vector<Pair> result(to);
    for (int i = 0; i < to; i++) {
      const float at = (float(i) + .5f) * float(from) / float(to) - .5f;
      result[i] = {int(at), std::min(int(at) + 1, from - 1), int((at - std::floor(at)) * 256)};
    }
    return result;
  };
  const std::vector<Pair> columns = pairs(from.x, to.x);
  std::vector<uint8_t> result;
  result.reserve(size_t(to.x) * to.y * channels);
  for (const Pair& row : pairs(from.y, to.y)) {
    const uint8_t* above = pixels + size_t(row.first) * from.x * channels;
    const uint8_t* below = pixels + size_t(row.second) * from.x * channels;
    for (const Pair& column : columns)
      for (int c = 0; c < channels; c++) {
        const auto across = [&](const uint8_t* line) {
          return line[column.first * channels + c] * (256 - column.weight) +
                 line[column.second * channels + c] * column.weight;
        };
        result.push_back(uint8_t(
            (across(above) * (256 - row.weight) + across(below) * row.weight + 32768) >> 16));
      }
  }
  return result;
}

// Unless told otherwise, Xlib ends the program at the first error, such as a missing driver. SDL
// reports that too. When the display itself is gone it never comes back to us, and no thread may
// still need what exit() destroys.
void SurviveDisplayErrors() {
  using Handler = int (*)(void*, void*);
  void* const xlib = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
  if (!xlib) return;
  const auto set = [xlib](const char* name, Handler handler) {
    if (void* const setter = dlsym(xlib, name))
      reinterpret_cast<Handler (*)(Handler)>(setter)(handler);
  };
  set("XSetErrorHandler", [](void*, void*) { return 0; });
  set("XSetIOErrorHandler", [](void*, void*) noexcept -> int {
    if (whenDisplayIsGone) whenDisplayIsGone();
    _exit(1);
  });
}

constexpr int kTitle = 48;  // the height of a window's

// A small display gets a smaller window of the same shape, with room for its title.
glm::ivec2 WithinDisplay(glm::ivec2 size, int display) {
  SDL_Rect usable;
  const bool offscreen = std::strcmp(SDL_GetCurrentVideoDriver(), "offscreen") == 0;
  if (offscreen || SDL_GetDisplayUsableBounds(display, &usable) != 0) return size;
  const int width = std::min({size.x, (usable.h - kTitle) * size.x / size.y, usable.w});
  return {width, (width * size.y + size.x / 2) / size.x};
}

bool IsOnADisplay(SDL_Window* window, glm::ivec2 corner, glm::ivec2 size) {
  const SDL_Rect place{corner.x, corner.y, size.x, size.y};
  for (int i = 0; i < SDL_GetNumVideoDisplays(); i++) {
    SDL_Rect display, seen;
    if (SDL_GetDisplayBounds(i, &display) == 0 && SDL_IntersectRect(&place, &display, &seen) &&
        std::min(seen.w, seen.h) >= kTitle / 2 && IsMonitorOn(window, i))
      return true;
  }
  return false;
}

}  // namespace

// ---------------------------------------------------------------- Context
std::unique_ptr<Context> Context::Open(const std::string& title, int width, int height) {
  return Create(title, width, height,
                SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN);
}

// SDL would make a signal an event, which nobody reads then.
void Context::HideWindows() {
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
}

std::unique_ptr<Context> Context::Offscreen() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) HideWindows();
  return Create("", 64, 64, SDL_WINDOW_HIDDEN);
}

// The CPU renderer takes and frees its scene every frame: it would spend half its time on page
// faults if the heap gave memory back by itself. malloc_trim does, but whole only from the first
// arena, and threads that run already keep theirs: so there is one, from the start. Only what is
// larger than anything a frame needs comes from the system and goes back there at once.
static void KeepHeap() {
  mallopt(M_ARENA_MAX, 1);
  mallopt(M_MMAP_THRESHOLD, 4 << 20);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  mallopt(M_TOP_PAD, 16 << 20);
}

// The CPU renderer takes a thread for every core and wakes them all several times a frame. Half of
// them do the same work in less processor time. Cards do not read this.
static void WakeFewerThreads() {
  const unsigned cores = std::thread::hardware_concurrency();
  if (cores > 4)
    SDL_setenv("LP_NUM_THREADS", std::to_string(std::max(4u, cores / 2)).c_str(), false);
}

std::unique_ptr<Context> Context::Create(const std::string& title, int width, int height,
                                         unsigned flags) {
  KeepHeap();
  WakeFewerThreads();
  if (!SDL_WasInit(SDL_INIT_VIDEO) && SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
    HideWindows();  // no display: draw all the same
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
      Warn("Gpu", "no pictures: {}", SDL_GetError());
      return nullptr;
    }
  }
  SurviveDisplayErrors();
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // the window only shows what canvases hold
  const glm::ivec2 size = WithinDisplay({width, height}, 0);
  std::unique_ptr<Context> made(new Context);
  made->window_ = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                   size.x, size.y, SDL_WINDOW_OPENGL | flags);
  ofGame.clear();
  if (made->window_) made->context_ = SDL_GL_CreateContext(made->window_);
  if (!made->context_) {
    Warn("Gpu", "no pictures: {}", SDL_GetError());
    return nullptr;
  }
  current = made.get();
  return made;
}

Context* Context::Current() { return current; }
Things& OwnThings() { return *own; }

Context::~Context() {
  if (current == this) current = nullptr, ofGame.clear();
  if (context_) SDL_GL_DeleteContext(context_);
  if (window_) SDL_DestroyWindow(window_);
}

int Context::Display() const { return std::max(0, SDL_GetWindowDisplayIndex(window_)); }

void Context::Place(glm::ivec2 size, int display, std::optional<glm::ivec2> corner) {
  if (!IsMonitorOn(window_, display)) display = Display();
  for (int i = 0; !IsMonitorOn(window_, display) && i < SDL_GetNumVideoDisplays(); i++) display = i;
  size = WithinDisplay(size, display);
  const glm::ivec2 title(size.x, kTitle);  // without it nobody can drag the window back
  if (!corner || !IsOnADisplay(window_, *corner, title))
    corner = glm::ivec2(int(SDL_WINDOWPOS_CENTERED_DISPLAY(display)));
  SDL_SetWindowSize(window_, size.x, size.y);
  SDL_SetWindowPosition(window_, corner->x, corner->y);
}

bool Context::IsInSight() const {
  glm::ivec2 corner, size;
  SDL_GetWindowPosition(window_, &corner.x, &corner.y);
  SDL_GetWindowSize(window_, &size.x, &size.y);
  return IsOnADisplay(window_, corner, size);
}

void Context::Shrink() const {
  glm::ivec2 size;
  SDL_GetWindowSize(window_, &size.x, &size.y);
  const glm::ivec2 room = WithinDisplay(size, Display());
  if (room != size) SDL_SetWindowSize(window_, room.x, room.y);
}

glm::ivec2 Context::Size() const {
  glm::ivec2 size;
  SDL_GL_GetDrawableSize(window_, &size.x, &size.y);
  return size;
}

void Context::Present() { SDL_GL_SwapWindow(window_); }

// ---------------------------------------------------------------- Program
Program::Program(const std::string& vertex, const std::string& fragment) : id_(glCreateProgram()) {
  const unsigned shaders[] = {Compile(GL_VERTEX_SHADER, vertex),
                              Compile(GL_FRAGMENT_SHADER, fragment)};
  for (unsigned shader : shaders) glAttachShader(id_, shader);
  glLinkProgram(id_);
  for (unsigned shader : shaders) {  // what was compiled stays in the program
    glDetachShader(id_, shader);
    glDeleteShader(shader);
  }
  GLint done;
  glGetProgramiv(id_, GL_LINK_STATUS, &done);
  if (done) return;
  char log[4000];
  glGetProgramInfoLog(id_, sizeof log, nullptr, log);
  Error("Gpu", "a pair of shaders does not fit: {}", log);
}

Program::~Program() { glDeleteProgram(id_); }

// Drivers compile it at the first drawing. Several of them may hold up a frame for seconds: who
// closes the window meanwhile is heard in between.
void Program::Use() const {
  if (!std::exchange(used_, true) && own == &ofGame) SDL_PumpEvents();
  glUseProgram(id_);
}

int Program::Find(const char* uniform) const { return glGetUniformLocation(id_, uniform); }
void Program::BindBlock(const char* name, int binding) const {
  const GLuint block = glGetUniformBlockIndex(id_, name);
  if (block != GL_INVALID_INDEX) glUniformBlockBinding(id_, block, binding);
}
void Program::Set(int uniform, int value) const { glUniform1i(uniform, value); }
void Program::Set(int uniform, float value) const { glUniform1f(uniform, value); }
void Program::Set(int uniform, glm::vec2 value) const { glUniform2fv(uniform, 1, &value.x); }
void Program::Set(int uniform, glm::vec3 value) const { glUniform3fv(uniform, 1, &value.x); }
void Program::Set(int uniform, glm::vec4 value) const { glUniform4fv(uniform, 1, &value.x); }
void Program::Set(int uniform, const glm::mat4& value) const {
  glUniformMatrix4fv(uniform, 1, GL_FALSE, &value[0][0]);
}

void ForgetCompiler() {
  if (epoxy_gl_version() >= 41) glReleaseShaderCompiler();
}

// ---------------------------------------------------------------- Texture
static void Filter(GLint how) {  // of what is bound
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, how);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, how);
}

struct Order {
  GLint kept;
  GLenum sent;
};
static Order OrderOf(Texture::Format format) {
  if (format == Texture::Format::Gray) return {GL_R8, GL_RED};
  if (format == Texture::Format::Rgba) return {GL_RGBA8, GL_RGBA};
  return {GL_RGBA, GL_BGRA};  // without a size the driver keeps them as they are sent
}

Texture::Texture(int width, int height, Format format, const void* pixels, bool mipmaps)
    : width_(width), height_(height), format_(format) {
  const Order order = OrderOf(format);
  const auto fill = [&](int level, glm::ivec2 size, const void* with) {
    glTexImage2D(GL_TEXTURE_2D, level, order.kept, size.x, size.y, 0, order.sent, GL_UNSIGNED_BYTE,
                 with);
  };
  glGenTextures(1, &id_);
  glBindTexture(GL_TEXTURE_2D, id_);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  // Filters first: they tell the driver whether to take memory for mipmaps, which it would else do
  // once more when they come.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                  mipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
  fill(0, {width, height}, pixels);
  for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
  if (!mipmaps) return;
  // Not by the driver, which compiles a shader for it in the middle of a frame.
  std::vector<uint8_t> smaller;
  glm::ivec2 size(width, height);
  for (int level = 1; size != glm::ivec2(1); level++) {
    const glm::ivec2 half = glm::max(size / 2, 1);
    const auto* from = level == 1 ? static_cast<const uint8_t*>(pixels) : smaller.data();
    smaller = Shrunk(from, size, half, format == Format::Gray ? 1 : 4);
    fill(level, size = half, smaller.data());
  }
}

Texture::Texture(const Pixels& pixels, bool mipmaps)
    : Texture(pixels.width, pixels.height, Format::Rgba, pixels.rgba.data(), mipmaps) {}

Texture::~Texture() { glDeleteTextures(1, &id_); }

void Texture::Bind(int unit) const {
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(GL_TEXTURE_2D, id_);
}

void Texture::Update(int x, int y, int width, int height, const void* pixels) {
  glBindTexture(GL_TEXTURE_2D, id_);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, OrderOf(format_).sent, GL_UNSIGNED_BYTE,
                  pixels);
}

void Texture::Copy(const Texture& smaller, int mipmap) {
  GLint before;
  glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
  unsigned source;
  glGenFramebuffers(1, &source);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
  glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, smaller.id_,
                         mipmap);
  glBindTexture(GL_TEXTURE_2D, id_);
  glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, std::max(smaller.width_ >> mipmap, 1),
                      std::max(smaller.height_ >> mipmap, 1));
  glBindFramebuffer(GL_READ_FRAMEBUFFER, unsigned(before));
  glDeleteFramebuffers(1, &source);
}

// ---------------------------------------------------------------- Canvas
Canvas::Canvas(int width, int height, int samples, bool depth)
    : color_(width, height, Texture::Format::Bgra), samples_(samples) {
  glGenFramebuffers(1, &plain_);
  glBindFramebuffer(GL_FRAMEBUFFER, plain_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color_.Id(), 0);
  glGenRenderbuffers(2, buffers_);
  if (samples_) {
    glGenFramebuffers(1, &drawn_);
    glBindFramebuffer(GL_FRAMEBUFFER, drawn_);
    glBindRenderbuffer(GL_RENDERBUFFER, buffers_[0]);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, buffers_[0]);
  }
  if (!depth) return;
  glBindRenderbuffer(GL_RENDERBUFFER, buffers_[1]);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, buffers_[1]);
}

Canvas::~Canvas() {
  glDeleteFramebuffers(1, &plain_);
  if (drawn_) glDeleteFramebuffers(1, &drawn_);
  glDeleteRenderbuffers(2, buffers_);
}

// While it lives, the bound canvas has no depth buffer: the CPU renderer has a fast path for that.
class WithoutDepth {
 public:
  explicit WithoutDepth(unsigned framebuffer) {
    if (framebuffer == 0) return;  // a window has none anyway
    glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT,
                                          GL_FRAMEBUFFER_ATTACHMENT_OBJECT_NAME, &buffer_);
    Attach(0);
  }
  ~WithoutDepth() { Attach(unsigned(buffer_)); }

 private:
  void Attach(unsigned buffer) const {
    if (buffer_)
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, buffer);
  }
  GLint buffer_ = 0;
};

void Canvas::Bind() const {
  glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer());
  glViewport(0, 0, Width(), Height());
}

void Clear(glm::vec4 color) {
  glDepthMask(GL_TRUE);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glClearColor(color.r, color.g, color.b, color.a);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Canvas::Clear(glm::vec4 color) const {
  Bind();
  gpu::Clear(color);
}

void Canvas::Resolve() const {
  if (!samples_) return;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, drawn_);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, plain_);
  glBlitFramebuffer(0, 0, Width(), Height(), 0, 0, Width(), Height(), GL_COLOR_BUFFER_BIT,
                    GL_NEAREST);
}

// Not by glBlitFramebuffer: the CPU renderer takes three times as long for it.
void Canvas::CopyTo(unsigned framebuffer, glm::ivec4 from, glm::ivec4 to) const {
  glDisable(GL_BLEND);
  DrawOn(framebuffer, from, to);
}

void Canvas::LayOver(unsigned framebuffer, glm::ivec4 to) const {
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  DrawOn(framebuffer, {0, 0, Width(), Height()}, to);
  glDisable(GL_BLEND);
}

void Canvas::FadeOver(unsigned framebuffer, glm::ivec4 to, float alpha) const {
  glEnable(GL_BLEND);
  glBlendColor(0, 0, 0, alpha);
  glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA);
  DrawOn(framebuffer, {0, 0, Width(), Height()}, to);
  glDisable(GL_BLEND);
}

void Canvas::DrawOn(unsigned framebuffer, glm::ivec4 from, glm::ivec4 to) const {
  struct Copying : Program {
    Copying() : Program(kCopyVertex, kCopyPixel) {}
  };
  const Program& program = Own<Copying>();
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glViewport(to.x, to.y, to.z, to.w);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  program.Use();
  program.Set(program.Find("part"),
              glm::vec4(from) / glm::vec4(Width(), Height(), Width(), Height()));
  color_.Bind();
  const bool same = from.z == to.z && from.w == to.w;
  const WithoutDepth quick(framebuffer);
  if (same) Filter(GL_NEAREST);
  DrawQuad();
  if (same) Filter(GL_LINEAR);
}

Pixels Canvas::Read() const {
  Resolve();
  glBindFramebuffer(GL_FRAMEBUFFER, plain_);
  return ReadBound(Width(), Height());
}

void Canvas::ReadRaw(std::vector<uint32_t>& pixels) const {
  Resolve();
  glBindFramebuffer(GL_FRAMEBUFFER, plain_);
  pixels.resize(size_t(Width()) * Height());
  glPixelStorei(GL_PACK_ALIGNMENT, 4);
  glReadPixels(0, 0, Width(), Height(), GL_BGRA, GL_UNSIGNED_BYTE, pixels.data());
}

// ---------------------------------------------------------------- beside the game
namespace {
struct {  // as long as the program
  std::mutex mutex;
  EGLDisplay display = EGL_NO_DISPLAY;
  EGLContext context = EGL_NO_CONTEXT;
  Things& own = *new Things;
} beside;

// On a display of its own. The CPU renderer looks through the textures of all contexts of a
// display, also while another thread adds some: that ended the program now and then.
bool OpenThere() {
  if (beside.context) return true;
  if (!epoxy_has_egl() || !epoxy_has_egl_extension(EGL_NO_DISPLAY, "EGL_MESA_platform_surfaceless"))
    return false;
  beside.display =
      eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  if (!eglInitialize(beside.display, nullptr, nullptr)) return false;
  constexpr EGLint kConfig[] = {EGL_SURFACE_TYPE, EGL_PBUFFER_BIT,  //
                                EGL_RENDERABLE_TYPE, EGL_OPENGL_BIT, EGL_NONE};
  constexpr EGLint kContext[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 3,
                                 EGL_NONE};  // the core profile, unless told otherwise
  EGLConfig config;
  EGLint count = 0;
  eglBindAPI(EGL_OPENGL_API);
  if (eglChooseConfig(beside.display, kConfig, &config, 1, &count) && count > 0)
    beside.context = eglCreateContext(beside.display, config, EGL_NO_CONTEXT, kContext);
  return beside.context;
}

void DrawThere(const std::function<void()>& draw) {
  if (!OpenThere()) return;
  eglBindAPI(EGL_OPENGL_API);  // each thread says it
  eglMakeCurrent(beside.display, EGL_NO_SURFACE, EGL_NO_SURFACE, beside.context);
  Things* const before = std::exchange(own, &beside.own);
  draw();
  glFinish();
  own = before;
  eglMakeCurrent(beside.display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
}
}  // namespace

bool OpenBeside() {
  if (!current) return false;
  static const bool works = OpenThere();
  return works;
}

void DrawBeside(const std::function<void()>& draw) {
  const std::lock_guard lock(beside.mutex);
  DrawThere(draw);
}

void CloseBeside() {
  const std::lock_guard lock(beside.mutex);
  if (!beside.context) return;
  DrawThere([] { beside.own.clear(); });
  eglDestroyContext(beside.display, std::exchange(beside.context, EGL_NO_CONTEXT));
  eglTerminate(beside.display);  // its threads too
}

void DrawQuad() {
  struct Corners {  // the core profile wants a vertex array, even an empty one
    Corners() { glGenVertexArrays(1, &id); }
    unsigned id;
  };
  glBindVertexArray(Own<Corners>().id);
  glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
}

}  // namespace gpu
