#include "engine/play/Program.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <cstdlib>
#include <thread>

#include "engine/audio/Audio.h"
#include "engine/content/Blueprint.h"
#include "engine/object/World.h"
#include "engine/platform/Controls.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/platform/SaveFiles.h"
#include "engine/render/Gpu.h"
#include "engine/render/WorldPicture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Photograph.h"
#include "engine/ui/Pointer.h"

using Clock = std::chrono::steady_clock;

namespace {
constexpr std::chrono::duration<double> frameTime(Time::kFrame);

bool HasDisplay() {
  const auto isSet = [](const char* name) {
    const char* value = std::getenv(name);
    return value && *value;
  };
  return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY");
}

bool DrawsOnProcessor() {
  const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return !name || std::string_view(name).find("llvmpipe") != std::string_view::npos;
}

// The largest area of the screen's shape in the middle of the window.
glm::ivec4 Fit(glm::ivec2 window, vec2 screen) {
  const float scale = std::min(window.x / screen.x, window.y / screen.y);
  const glm::ivec2 size = glm::max(glm::ivec2(screen * scale), glm::ivec2(1));
  return {(window - size) / 2, size};
}

// A window that was made tall, or is tall no more, changes the screen's shape with the next scene:
// the rules lay a scene out once.
bool BuildSceneForWindow(const std::string& name) {
  ui::SetScreenSize(gpu::Context::Current()->Size());
  return BuildScene(name);
}
}  // namespace

Program::Program(const std::string& title, Sight sight) {
  if (sight == Sight::Memory || !HasDisplay()) SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
  const glm::ivec2 size = sight == Sight::Memory ? glm::ivec2(720, 1280) : glm::ivec2(540, 960);
  context_ = gpu::Context::Open(title, size.x, size.y);
  const char* driver = SDL_GetCurrentVideoDriver();
  inSight_ = context_ && driver && std::string_view(driver) != "offscreen";
  if (context_) {
    SDL_GL_SetSwapInterval(0);  // frames keep their own beat
    SDL_SetWindowMinimumSize(context_->Window(), 270, 480);
    controls_ = std::make_unique<Controls>(context_->Window());
    ui::SetScreenSize(context_->Size());
    if (inSight_) photographsAFrame = 1;
    if (inSight_) World::buildScene = BuildSceneForWindow;
    if (!inSight_ || !DrawsOnProcessor()) pictureQuality = {.samples = 4, .lens = true};
  }
  ActOnRequests(inSight_);
  if (inSight_) Audio::Open();
  last_ = due_ = Clock::now();
}

Program::~Program() {
  Audio::Close();
  World::Reset();  // while the card can still be told
}

void Program::TellPlayer(const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Box Squad", text.c_str(), nullptr);
}

bool Program::Frame() {
  const float seconds = inSight_ ? WaitForFrame() : Time::kFrame;
  {
    const SavesTogether saves;
    if (controls_) TakeInput();
    World::Step(seconds);
  }
  if (inSight_) {
    Draw();
    ShowPicture();
  }
  if (inSight_ && !controls_->HasFocus()) Rest();
  if (controls_ && controls_->IsClosed()) QuitProgram();
  return !Requests().quit;
}

void Program::TakeInput() {
  const glm::ivec4 area = Fit(context_->Size(), ui::ScreenSize());
  std::vector<InputEvent> events = controls_->Poll();
  for (InputEvent& event : events)
    if (event.kind <= InputEvent::PointerUp) event.x -= area.x, event.y -= area.y;
  ui::Take(events, vec2(area.z, area.w));
  controls_->TakeText(InputField::focused);
}

float Program::WaitForFrame() {
  due_ += std::chrono::duration_cast<Clock::duration>(frameTime);
  const auto now = Clock::now();
  if (due_ > now)
    std::this_thread::sleep_until(due_);
  else
    due_ = now;  // too late: no hurry to catch up
  const auto begin = Clock::now();
  const float passed = std::chrono::duration<float>(begin - last_).count();
  last_ = begin;
  static float sinceLook = 0;
  if ((sinceLook += passed) > 5) sinceLook = 0, LookForNetwork();
  return passed;
}

void Program::Rest() {
  Audio::Pause(true);
  ui::LetGo();  // what is let go meanwhile is told to another window
  while (!controls_->HasFocus() && !controls_->IsClosed()) {
    SDL_WaitEventTimeout(nullptr, 250);
    controls_->Poll();
    ShowPicture();  // the window may have been covered or resized
  }
  if (!controls_->IsClosed()) Audio::Pause(false);
  last_ = due_ = Clock::now();
}

void Program::Draw() {
  if (!context_) return;
  const glm::ivec4 area = Fit(context_->Size(), ui::ScreenSize());
  const glm::ivec2 size(area.z, area.w);
  if (!picture_ || picture_->Width() != size.x || picture_->Height() != size.y)
    picture_ = std::make_unique<gpu::Canvas>(size.x, size.y);
  picture_->Bind();
  picture_->Clear({0, 0, 0, 1});
  DrawFrame(size);
}

void Program::ShowPicture() {
  if (!picture_) return;
  const glm::ivec4 area = Fit(context_->Size(), ui::ScreenSize());
  context_->BindWindow();
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, picture_->Framebuffer());
  glBlitFramebuffer(0, 0, picture_->Width(), picture_->Height(), area.x, area.y, area.x + area.z,
                    area.y + area.w, GL_COLOR_BUFFER_BIT, GL_LINEAR);
  context_->Present();
}

bool Program::SavePicture(const std::string& path) {
  return picture_ && picture_->Read().Save(path);
}
