/*
 * Puts made-up SDL events, a virtual gamepad and a real X display in front of Controls and
 * compares the plain input records that come out. Most tests push events into SDL's queue and
 * collect them with the next Poll; a Poll beforehand clears what opening the window left behind.
 * Focus, fingers and the close request are states that Controls keeps between those calls, so the
 * order of pushing and polling is part of each case.
 */
#include "engine/platform/Controls.h"

#include <SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/support/XServer.h"

namespace {
struct ControlsTest : testing::Test {
  void SetUp() override {
    // SDL picks its video driver when it is initialised, so the choice has to be made before that.
    // Later tests find SDL already running and keep the driver.
    if (!SDL_WasInit(SDL_INIT_VIDEO)) SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0) << SDL_GetError();
    window = SDL_CreateWindow("", 0, 0, 360, 640, SDL_WINDOW_HIDDEN);
  }
  void TearDown() override { SDL_DestroyWindow(window); }
  SDL_Window* window = nullptr;
};

TEST_F(ControlsTest, TouchesKeysAndTheStickArriveAsPlainRecords) {
  Controls controls(window);
  controls.Poll();
  const auto touch = [](Uint32 type, SDL_FingerID finger) {
    SDL_Event event{.type = type};
    event.tfinger.fingerId = finger;
    event.tfinger.x = 0.5f, event.tfinger.y = 0.25f;
    SDL_PushEvent(&event);
  };
  touch(SDL_FINGERDOWN, 71);
  touch(SDL_FINGERDOWN, 72);
  touch(SDL_FINGERUP, 71);
  // Finger numbers are places and not SDL's ids: 71 gets 0 and 72 gets 1, then lifting 71 frees 0
  // for 73.
  touch(SDL_FINGERDOWN, 73);                // takes the place of the lifted one
  SDL_Event bump{.type = SDL_MOUSEMOTION};  // beside the finger that leads
  bump.motion.x = 300;
  SDL_PushEvent(&bump);
  SDL_Event key{.type = SDL_KEYDOWN};
  key.key.keysym.sym = SDLK_w;
  SDL_PushEvent(&key);
  SDL_Event stick{.type = SDL_CONTROLLERAXISMOTION};
  // SDL counts this axis downwards, the record upwards: fully up is -32768 there and 1 here.
  stick.caxis.axis = SDL_CONTROLLER_AXIS_LEFTY, stick.caxis.value = -32768;
  SDL_PushEvent(&stick);

  const auto events = controls.Poll();
  // Seven events went in; the mouse movement is missing because a finger is down.
  ASSERT_EQ(events.size(), 6u);
  EXPECT_THAT((std::vector{events[0].finger, events[1].finger, events[2].finger, events[3].finger}),
              testing::ElementsAre(0, 1, 0, 0));
  // Touches come as parts of the window: 0.5 of 360 and 0.25 of 640.
  EXPECT_EQ(events[0].x, 180);
  EXPECT_EQ(events[0].y, 160);
  EXPECT_EQ(events[4].key, Key('w'));
  EXPECT_EQ(events[5].y, 1);
  EXPECT_TRUE(controls.HasFocus());
}

// The touch holds number 0, so the mouse button gets 1, and its release must carry the same number
// to end the right press.
TEST_F(ControlsTest, AClickBesideAFingerThatSteersIsAnotherFinger) {
  Controls controls(window);
  controls.Poll();
  SDL_Event touch{.type = SDL_FINGERDOWN};
  touch.tfinger.fingerId = 71;
  SDL_PushEvent(&touch);
  for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
    SDL_Event click{.type = type};
    click.button.button = SDL_BUTTON_LEFT;
    SDL_PushEvent(&click);
  }
  const auto events = controls.Poll();
  ASSERT_EQ(events.size(), 3u);
  EXPECT_EQ(events[0].finger, 0);
  EXPECT_EQ(events[1].finger, 1);
  EXPECT_EQ(events[2].finger, 1);
}

// Lists roll under the mouse, wherever its other buttons were held before.
TEST_F(ControlsTest, TheMouseIsFollowedAfterADragWithItsOtherButtons) {
  Controls controls(window);
  controls.Poll();
  for (const Uint32 held : {SDL_BUTTON_RMASK, SDL_BUTTON_MMASK, 0}) {
    SDL_Event move{.type = SDL_MOUSEMOTION};
    move.motion.state = held;
    SDL_PushEvent(&move);
  }
  const auto events = controls.Poll();
  EXPECT_EQ(std::ranges::count(events, InputEvent::PointerMove, &InputEvent::kind), 3);
}

// In the middle of a frame, and when he was quicker than the first one.
TEST_F(ControlsTest, TheWishToCloseIsHeardAtOnce) {
  Controls controls(window);
  int heard = 0;
  controls.WhenClosed([&] { heard++; });
  SDL_Event close{.type = SDL_WINDOWEVENT};
  close.window.event = SDL_WINDOWEVENT_CLOSE;
  SDL_PushEvent(&close);
  // No Poll came in between: the callback runs inside SDL_PushEvent.
  EXPECT_EQ(heard, 1);
  EXPECT_TRUE(controls.IsClosed());
  // Registered after the window was closed, it is called on the spot, since no second event will
  // come.
  controls.WhenClosed([&] { heard++; });
  EXPECT_EQ(heard, 2);
}

TEST_F(ControlsTest, PastesInEveryKeyboardLayout) {
  Controls controls(window);
  controls.TakeText(true);
  SDL_SetClipboardText("welcome");
  controls.Poll();
  // A Latin letter decides by itself, wherever its key lies; only with a letter of another script
  // does the place of the key count. Insert pastes with shift but not with control.
  const struct {
    SDL_Scancode place;
    SDL_Keycode letter;
    size_t texts;
    Uint16 held = KMOD_LCTRL;
  } keys[] = {{SDL_SCANCODE_V, 'v', 1},
              {SDL_SCANCODE_V, 0x43c, 1},     // Russian
              {SDL_SCANCODE_PERIOD, 'v', 1},  // Dvorak, which has a K where others have the V
              {SDL_SCANCODE_V, 'k', 0},
              {SDL_SCANCODE_INSERT, SDLK_INSERT, 1, KMOD_LSHIFT},
              {SDL_SCANCODE_INSERT, SDLK_INSERT, 0}};
  for (const auto& [place, letter, texts, held] : keys) {
    SDL_Event press{.type = SDL_KEYDOWN};
    press.key.keysym = {.scancode = place, .sym = letter, .mod = held, .unused = 0};
    SDL_PushEvent(&press);
    const auto events = controls.Poll();
    EXPECT_EQ(std::ranges::count(events, InputEvent::Text, &InputEvent::kind), texts) << letter;
  }
}

TEST_F(ControlsTest, AGamepadIsHeardFromBeingPluggedInUntilItIsPulledOut) {
  SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");  // this window has no focus
  Controls controls(window);
  const int device = SDL_JoystickAttachVirtual(
      SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0);
  SDL_Joystick* pad = SDL_JoystickOpen(device);
  ASSERT_NE(pad, nullptr) << SDL_GetError();
  // Uses up what the plugging in brings, so that the next Poll holds only what is done below.
  controls.Poll();
  controls.Poll();

  SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTX, 32767);
  SDL_JoystickSetVirtualAxis(pad, SDL_CONTROLLER_AXIS_LEFTY, 3000);  // a trembling thumb
  SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_B, 1);
  SDL_JoystickSetVirtualButton(pad, SDL_CONTROLLER_BUTTON_START, 1);
  auto events = controls.Poll();
  // Both axes arrive as one record, and 3000 of 32767 counts as rest. The two buttons give an
  // Escape each.
  ASSERT_EQ(events.size(), 3u);
  EXPECT_EQ(std::pair(events[0].x, events[0].y), std::pair(1.f, 0.f));
  EXPECT_EQ(events[1].key, Key::Escape);
  EXPECT_EQ(events[2].key, Key::Escape);

  SDL_JoystickDetachVirtual(device);
  events = controls.Poll();
  const auto stick = std::ranges::find(events, InputEvent::Stick, &InputEvent::kind);
  ASSERT_NE(stick, events.end());
  // The stick was fully to the right when the pad went away. Without this last record at 0 it
  // would seem held for good.
  EXPECT_EQ(stick->x, 0);
  SDL_JoystickClose(pad);
}

TEST_F(ControlsTest, TheClickThatBringsThePlayerBackCounts) {
  Controls controls(window);
  controls.Poll();
  const auto tell = [](Uint8 what) {
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = what;
    SDL_PushEvent(&event);
  };
  const auto click = [] {
    SDL_Event event{.type = SDL_MOUSEBUTTONDOWN};
    event.button.button = SDL_BUTTON_LEFT;
    SDL_PushEvent(&event);
  };
  tell(SDL_WINDOWEVENT_FOCUS_LOST);
  controls.Poll();
  click();  // meant for another window
  controls.WaitForFocus(0);
  EXPECT_FALSE(controls.HasFocus());
  // The click made without focus is dropped and not saved up for later.
  EXPECT_TRUE(controls.Poll().empty());

  tell(SDL_WINDOWEVENT_FOCUS_GAINED);
  // Pushed right behind the focus event, before Controls has looked at either, and it must still
  // count.
  click();
  controls.WaitForFocus(0);
  EXPECT_TRUE(controls.HasFocus());
  const auto events = controls.Poll();
  ASSERT_EQ(events.size(), 1u);
  EXPECT_EQ(events[0].kind, InputEvent::PointerDown);
}

// SDL hears of no end of that press, and keeps the next one to itself.
TEST_F(ControlsTest, WhatWasLetGoOverAnotherWindowIsPressedAgainByTheFirstClick) {
  const XServer display;
  // The body leaves through _exit, so it needs a process of its own; its exit status carries the
  // verdict back.
  const int status = display.Run([&] {
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_Window* real = SDL_CreateWindow("", 0, 0, 360, 640, 0);
    Controls controls(real);
    std::vector<InputEvent::Kind> heard;
    // Polls for at most 500 times 10 ms, about five seconds, and then goes on, so a missing event
    // ends in a wrong list and not in a hang. Pointer movements are left out because the display
    // may send any number.
    const auto waitFor = [&](const auto& isTrue) {
      for (int i = 0; i < 500 && !isTrue(); i++) {
        SDL_Delay(10);
        for (const InputEvent& event : controls.Poll())
          if (event.kind != InputEvent::PointerMove) heard.push_back(event.kind);
      }
    };
    // SDL and Controls must agree, as either may learn of the focus first.
    const auto hasFocus = [&] { return SDL_GetKeyboardFocus() == real && controls.HasFocus(); };
    display.Focus(true);
    waitFor(hasFocus);
    display.Button(true);
    waitFor([&] { return heard.size() == 1; });
    // The focus goes while the button is down and no release was heard. The next press must still
    // come through, which makes two downs and one up.
    display.Focus(false);
    waitFor([&] { return !controls.HasFocus(); });
    display.Focus(true);
    waitFor(hasFocus);
    for (const bool isPressed : {true, false}) display.Button(isPressed);
    waitFor([&] { return heard.size() == 3; });
    _exit(heard == std::vector{InputEvent::PointerDown, InputEvent::PointerDown,
                               InputEvent::PointerUp}
              ? 0
              : 1);
  });
  EXPECT_EQ(status, 0);
}
}  // namespace
