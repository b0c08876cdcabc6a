#include "engine/play/Program.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <malloc.h>
#include <sys/time.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <optional>
#include <thread>
#include <utility>

#include "engine/audio/Audio.h"
#include "engine/content/Blueprint.h"
#include "engine/object/World.h"
#include "engine/platform/Answers.h"
#include "engine/platform/Controls.h"
#include "engine/platform/DesktopWindow.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Log.h"
#include "engine/platform/Machine.h"
#include "engine/platform/SaveFiles.h"
#include "engine/platform/Settings.h"
#include "engine/platform/Workers.h"
#include "engine/play/Backdrop.h"
#include "engine/play/Between.h"
#include "engine/play/Rehearsal.h"
#include "engine/render/Gpu.h"
#include "engine/render/WorldPicture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"

namespace {
constexpr double kPatience = .01;  // seconds that a picture waits for new meshes and portraits
// Seconds without a touch, and then at least and at most between two pictures. One of a result
// takes a processor more than twice as long as one of a battle.
constexpr double kIdleAfter = 8, kIdleInterval = 1 / 5., kLongestIdle = .4;
constexpr double kIdleCores = .2;  // at work for them: a fifth of a battle's in a large window
constexpr double kSettled = 3;     // seconds after a scene has loaded
constexpr double kLookEvery = 5;   // at display, network and loudspeaker

constexpr const char *kWindowWidth = "windowWidth", *kWindowHeight = "windowHeight",
                     *kWindowLeft = "windowLeft", *kWindowTop = "windowTop",
                     *kWindowState = "windowState", *kDisplay = "windowDisplay";
constexpr Uint32 kFullScreen = SDL_WINDOW_FULLSCREEN_DESKTOP, kMaximized = SDL_WINDOW_MAXIMIZED;

int scenesLoaded = 0;
[[maybe_unused]] const bool counts = World::AtPhase(Phase::SceneChanged, [] { scenesLoaded++; });

// A wish to end is heard between two frames, however slow they are: then the battle is paid. Only a
// frame that hangs is ended in its middle.
constexpr itimerval kLongestFrame{{}, {10, 0}};
volatile sig_atomic_t isAskedToEnd = 0;

void EndSoon(int) {
  if (isAskedToEnd != 0) return;
  isAskedToEnd = 1;
  setitimer(ITIMER_REAL, &kLongestFrame, nullptr);
}

void ListenToWishes(Controls& controls) {
  std::signal(SIGALRM, [](int) { _exit(0); });
  for (const int signal : {SIGTERM, SIGINT}) std::signal(signal, EndSoon);
  if (std::signal(SIGHUP, EndSoon) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // by nohup
  controls.WhenClosed([] { EndSoon(0); });
  SDL_PumpEvents();
}

bool IsToEnd(const Controls& controls) { return isAskedToEnd != 0 || controls.IsClosed(); }

void Begin(Controls& controls) {
  SDL_ShowWindow(gpu::Context::Current()->Window());  // unless it was placed
  ListenToWishes(controls);
  Audio::Open();  // beside all this
  BeginRehearsal();
  PrepareToDraw();
}

double Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

bool DrawsOnProcessor() {
  const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return !name || std::string_view(name).find("llvmpipe") != std::string_view::npos;
}

// The largest area of the screen's shape in the middle of the window.
glm::ivec4 Fit(glm::ivec2 window, vec2 screen) {
  const float scale = std::min(window.x / screen.x, window.y / screen.y);
  const glm::ivec2 size = glm::max(glm::ivec2(screen * scale + .5f), glm::ivec2(1));
  return {(window - size) / 2, size};
}

Uint32 StateOf(SDL_Window* window) {  // 0: it has a size of its own
  return (SDL_GetWindowFlags(window) & kMaximized) | (FillsScreen(window) ? kFullScreen : 0);
}

void ShowIcon(SDL_Window* window) {
  Pixels icon = Pixels::Load(ContentPath("icon.png"));
  if (icon.rgba.empty()) return;
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
      icon.rgba.data(), icon.width, icon.height, 32, icon.width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

// A window that was made tall, or is tall no more, changes the screen's shape with the next scene.
bool BuildSceneForWindow(const std::string& name) {
  ui::SetScreenSize(gpu::Context::Current()->Size());
  return BuildScene(name);
}
}  // namespace

bool Program::HasDisplay() {
  const auto isSet = [](const char* name) {
    const char* value = std::getenv(name);
    return value && *value;
  };
  return isSet("DISPLAY") || isSet("WAYLAND_DISPLAY");
}

Program::Program(const std::string& title, Sight sight) {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // until the first frame they end us at once
  IntroduceProgram(title);
  if (sight == Sight::Memory || !HasDisplay()) gpu::Context::HideWindows();
  const glm::ivec2 size = sight == Sight::Memory ? glm::ivec2(720, 1280) : glm::ivec2(540, 960);
  context_ = gpu::Context::Open(title, size.x, size.y);
  const char* driver = SDL_GetCurrentVideoDriver();
  inSight_ = context_ && driver && std::string_view(driver) != "offscreen";
  if (!context_ && sight == Sight::Window && HasDisplay()) throw CannotPlay("NoOpenGL");
  if (context_) {
    ShowIcon(context_->Window());
    onProcessor_ = DrawsOnProcessor();
    synced_ = inSight_ && !onProcessor_ && SDL_GL_SetSwapInterval(1) == 0;
    if (!synced_) SDL_GL_SetSwapInterval(0);
    SDL_SetWindowMinimumSize(context_->Window(), 270, 480);
    controls_ = std::make_unique<Controls>(context_->Window());
    ui::SetScreenSize(context_->Size());
    if (inSight_) World::buildScene = BuildSceneForWindow;
    if (!inSight_ || !onProcessor_) pictureQuality = {.samples = 4, .lens = true};
  }
  ActOnRequests(inSight_);
  touched_ = Now();
}

Program::~Program() {
  gpu::whenDisplayIsGone = nullptr;
  KeepWindow();
  workers::Stop();
  Audio::Close();
  World::Reset();  // while the card can still be told
}

// A window that fills the screen, or all that panels leave of it, keeps the size it had before.
void Program::RememberWindow() {
  remembers_ = context_ != nullptr;
  if (!remembers_) return;
  glm::ivec2 size;
  SDL_GetWindowSize(context_->Window(), &size.x, &size.y);
  size = {Settings::Int(kWindowWidth, size.x), Settings::Int(kWindowHeight, size.y)};
  std::optional<glm::ivec2> corner;
  if (Settings::Has(kWindowLeft))
    corner = glm::ivec2(Settings::Int(kWindowLeft), Settings::Int(kWindowTop));
  context_->Place(glm::max(size, 1), Settings::Int(kDisplay, context_->Display()), corner);
  SDL_ShowWindow(context_->Window());
  const auto state = Uint32(Settings::Int(kWindowState));
  if ((state & kMaximized) != 0) SDL_MaximizeWindow(context_->Window());
  if ((state & kFullScreen) == kFullScreen) FillScreen(context_->Window(), true);
  ui::SetScreenSize(context_->Size());
}

void Program::KeepWindow() const {
  if (!remembers_) return;
  const SavesTogether saves;
  const auto keep = [](const char* key, int value) {
    if (Settings::Int(key) != value) Settings::Set(key, value);
  };
  keep(kDisplay, context_->Display());
  const Uint32 state = StateOf(context_->Window());
  keep(kWindowState, int(state));
  if (state != 0) return;
  glm::ivec2 size, corner;
  SDL_GetWindowSize(context_->Window(), &size.x, &size.y);
  SDL_GetWindowPosition(context_->Window(), &corner.x, &corner.y);
  glm::ivec2 border(0);  // a new window is placed with it
  SDL_GetWindowBordersSize(context_->Window(), &border.y, &border.x, nullptr, nullptr);
  corner -= border;
  keep(kWindowWidth, size.x);
  keep(kWindowHeight, size.y);
  keep(kWindowLeft, corner.x);
  keep(kWindowTop, corner.y);
}

void Program::Close() {
  isAskedToEnd = 1;  // who asks again does not end what remains to be done
  setitimer(ITIMER_REAL, &kLongestFrame, nullptr);
  KeepWindow();
  Audio::Pause(true);
  if (whenOver) whenOver();
}

void Program::Hide() {
  if (inSight_ && !controls_->IsDestroyed()) SDL_HideWindow(context_->Window());
}

void Program::EndWithoutDisplay() {
  isAskedToEnd = 1;
  setitimer(ITIMER_REAL, &kLongestFrame, nullptr);  // the driver was interrupted at its work
  inSight_ = false;
  SavesTogether::EndAll();
  Audio::Pause(true);
  if (whenOver) whenOver();
}

bool Program::Frame() {
  if (!inSight_) {
    Step();
  } else {
    // Not before it is certain that there will be a game: a message must not wait for all this.
    if (std::exchange(isNew_, false)) {
      Begin(*controls_);
      gpu::whenDisplayIsGone = [this] { EndWithoutDisplay(); };
    }
    FollowFocus();
    if (isAway_ && activity() != Activity::Loading)
      Rest();
    else
      PlayOn();
  }
  if (controls_ && IsToEnd(*controls_)) QuitProgram();
  return !Requests().quit;
}

void Program::PlayOn() {
  FollowDisplay();
  ui::isOutgrown = ui::SizeFor(context_->Size()) != ui::ScreenSize();
  workers::patience = kPatience;
  const double now = Now(), passed = now - std::exchange(begun_, now);
  if (activity() != Activity::Waiting) touched_ = now;  // a result comes in smoothly, too
  const bool idle = IsIdle();
  if (!idle) strain_.Take(passed, pace_.Interval());
  const int scenes = scenesLoaded;
  for (idle ? pace_.Next(now, kLongestIdle) : pace_.Next(now); pace_.TakeStep(Time::Speed());)
    Between::BeforeStep(), Step();
  // A new scene took long enough: its first picture is the next one.
  if (scenes == scenesLoaded) {
    const Between between(pace_.Between());
    DrawInTime();
  }
  ShowPicture();
  GiveMemoryBack();
  WaitForPicture();
}

// A screen that rests has time for full quality. Who touches it is answered at once.
void Program::DrawInTime() {
  const bool rests = IsIdle();
  pictureQuality.strain = rests ? 0 : strain_.Level();
  const double begun = Now();
  const std::clock_t worked = std::clock();  // of all cores
  Draw();
  if (!rests) return;
  glFinish();  // or it has only been asked for
  work_ = double(std::clock() - worked) / CLOCKS_PER_SEC;
  strain_.Rest(Now() - begun);
}

bool Program::IsIdle() const { return Now() - touched_ > kIdleAfter; }

void Program::FollowFocus() {
  const bool isAway = !controls_->HasFocus();
  if (!isAway && activity() == Activity::Battle)
    SDL_DisableScreenSaver();
  else
    SDL_EnableScreenSaver();
  if (std::exchange(isAway_, isAway) == isAway) return;
  Audio::Pause(isAway);
  ui::LetGo();  // what is let go meanwhile is told to another window
  if (const auto& tell = isAway ? whenLeft : whenBack) tell();
  touched_ = begun_ = due_ = Now();  // who comes back looks at it
  pace_.Begin(due_);
}

void Program::Step() {
  const SavesTogether saves;
  if (controls_) TakeInput();
  World::Step();
}

void Program::TakeInput() {
  const glm::ivec4 area = Fit(context_->Size(), ui::ScreenSize());
  std::vector<InputEvent> events = controls_->Poll();
  if (!events.empty()) touched_ = Now();
  for (InputEvent& event : events)
    if (event.kind <= InputEvent::PointerUp) event.x -= area.x, event.y -= area.y;
  const double now = Now();
  ui::Take(events, vec2(area.z, area.w), float(now - std::exchange(heard_, now)));
  const InputField* field = InputField::focused.get();
  controls_->TakeText(field);
  if (!field) return;
  const vec4 box = field->CursorBox();
  const vec2 unit = vec2(area.z, area.w) / ui::ScreenSize(), size = vec2(box.z, box.w) * unit;
  controls_->ShowCursor(
      {vec2(area.x + box.x * unit.x, area.y + area.w - box.y * unit.y - size.y), size});
}

// After it had filled a monitor that was unplugged.
void Program::FindWindow() {
  SDL_Window* window = context_->Window();
  const bool isFree = !isAway_ && (SDL_GetWindowFlags(window) & kFullScreen) != kFullScreen;
  if (!isFree || context_->IsInSight()) return;
  glm::ivec2 size;
  SDL_GetWindowSize(window, &size.x, &size.y);
  context_->Place(size, context_->Display());
}

void Program::FollowDisplay() {
  glm::ivec2 corner;
  SDL_GetWindowPosition(context_->Window(), &corner.x, &corner.y);
  const glm::ivec2 size = context_->Size();
  if (std::exchange(size_, size) != size) touched_ = Now();  // who resizes it looks at it
  const bool isDue = looked_ == 0 || Now() - looked_ >= kLookEvery;
  if (std::exchange(corner_, corner) != corner || isDue) FindWindow();
  if (!isDue) return;
  looked_ = Now();
  LookForNetwork();
  Audio::Follow();
  const int display = context_->Display();
  const bool isFree = StateOf(context_->Window()) == 0;
  // Dragged to a smaller monitor, its keys would be out of sight.
  if (std::exchange(display_, display) != display && isFree) context_->Shrink();
  KeepWindow();
  SDL_DisplayMode mode;
  const bool told = SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate >= 24;
  pace_.Follow(told ? mode.refresh_rate : 60, !synced_);
}

// What loading a scene took and no longer needs: the heap keeps everything unless told otherwise.
void Program::GiveMemoryBack() {
  if (std::exchange(scenes_, scenesLoaded) != scenesLoaded) trimAt_ = Now() + kSettled;
  if (trimAt_ == 0 || Now() < trimAt_ || !IsRehearsed()) return;
  trimAt_ = 0;
  gpu::ForgetCompiler();
  workers::Begin([] {
    gpu::CloseBeside();
    malloc_trim(0);
  });
}

void Program::WaitForPicture() {
  // A hidden window, or a driver that was told not to wait, would let us run without end.
  const bool idle = IsIdle();
  const double rest = std::clamp(work_ / kIdleCores, kIdleInterval, kLongestIdle);
  due_ += idle ? rest : synced_ ? pace_.Interval() / 2 : pace_.Interval();
  const double left = due_ - Now();
  if (left > 0 && idle)
    SDL_WaitEventTimeout(nullptr, int(left * 1000)), due_ = Now();  // a touch is answered at once
  else if (left > 0)
    std::this_thread::sleep_for(std::chrono::duration<double>(left));
  else
    due_ = Now();  // too late: no hurry to catch up
}

void Program::Rest() {
  const double begun = Now();
  controls_->WaitForFocus(250);
  ShowPicture();  // the window may have been covered or resized
  const SavesTogether saves;
  DeliverAnswers(static_cast<float>(Now() - begun));
}

void Program::Draw() {
  if (!context_) return;
  const glm::ivec4 area = Fit(context_->Size(), ui::ScreenSize());
  const glm::ivec2 size = DrawnSize({area.z, area.w});
  if (!picture_ || picture_->Width() != size.x || picture_->Height() != size.y)
    picture_ = std::make_unique<gpu::Canvas>(size.x, size.y);
  picture_->Bind();
  DrawFrame(size, float(area.z) / float(size.x));
}

void Program::ShowPicture() {
  if (!picture_ || controls_->IsDestroyed()) return;
  const glm::ivec2 window = context_->Size();
  const glm::ivec4 area = Fit(window, ui::ScreenSize());
  if (onProcessor_ && plain_.Show(context_->Window(), *picture_, area, controls_->TakeUncovered()))
    return;
  if (area.x > 0 || area.y > 0) {
    const glm::ivec4 whole(0, 0, window);
    const std::tuple wanted(window, area, LightBeside());
    if (!backdrop_ || std::exchange(backdropFor_, wanted) != wanted)
      backdrop_ = std::apply(PaintBackdrop, wanted);
    backdrop_->CopyTo(0, whole, whole);
  }
  picture_->CopyTo(0, {0, 0, picture_->Width(), picture_->Height()}, area);
  context_->Present();
}

bool Program::SavePicture(const std::string& path) {
  return picture_ && picture_->Read().Save(path);
}
