// The rules step 55 times a second; displays show 60 or 144 pictures.
#include "engine/play/Pace.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "engine/object/World.h"
#include "engine/play/Between.h"
#include "engine/play/Strain.h"
#include "engine/render/WorldPicture.h"
#include "engine/time/Chance.h"

namespace {

constexpr float kSpeed = 5;

struct Walker : Component {
  bool jumps = false;
  void Update() override {
    object->Move({kSpeed * Time::delta, 0, 0});
    if (jumps) object->Move({50, 0, 0});
  }
};
REGISTER(Walker, Component)

struct Display : testing::Test {
  void TearDown() override { World::Reset(); }

  // The display's beat is even, but the program wakes a little early or late.
  template <class Look>
  static void Show(double rate, int pictures, Look look) {
    Pace pace;
    pace.Follow(rate, false);
    for (int i = 0; i < pictures; i++) {
      const double awake = (i * 7919 % 13 - 6) * .0002;
      pace.Next(100 + i / rate + awake);
      while (pace.TakeStep(Time::Speed())) Between::BeforeStep(), World::Step();
      const Between between(pace.Between());
      look(i);
    }
  }
};

TEST_F(Display, EveryRefreshShowsTheNextPlaceOfAnEvenWay) {
  for (const auto& [rate, speed] : {std::pair(60., 1.f), {144., 1.f}, {50., 1.f}, {60., 2.5f}}) {
    Time::SetScale(speed);
    const double all = speed * kSpeed;
    SceneObject* cart = World::New("Cart");
    SceneObject* rider = World::New("Rider", cart);
    rider->SetLocalPosition({0, 1, 0});
    cart->Add<Walker>();
    float last = 0;
    Show(rate, 600, [&, rate = rate](int picture) {
      const float way = rider->Position().x - last;
      last = rider->Position().x;
      if (picture > 5) EXPECT_NEAR(way, all / rate, .04 * all / rate) << rate << picture;
    });
    EXPECT_NEAR(last, all * 600 / rate, .25) << rate;
    World::Reset();
  }
}

TEST_F(Display, WhatJumpsOrAppearsIsNeverShownOnItsWay) {
  SceneObject* walker = World::New("Walker");
  walker->Add<Walker>()->jumps = true;
  SceneObject* late = World::New("Late");
  late->Show(false);
  Show(144, 50, [&](int picture) {
    const float x = walker->Position().x, whole = std::round(x / 50) * 50;
    EXPECT_LT(std::abs(x - whole), 50 * kSpeed * Time::kFrame + .01f);
    if (picture == 20) late->SetPosition({3, 0, 0}), late->Show(true);
    if (picture > 20) EXPECT_EQ(late->Position().x, 3);
  });
}

TEST_F(Display, ALongPauseIsNotMadeUpFor) {
  Pace pace;
  const auto stepsAt = [&pace](double now) {
    int steps = 0;
    for (pace.Next(now); pace.TakeStep();) steps++;
    return steps;
  };
  stepsAt(10);
  EXPECT_LE(stepsAt(12), 6);
  EXPECT_LE(stepsAt(12 + 1 / 60.), 1);
}

// Or the popup that stopped it would have come in before it was seen.
TEST_F(Display, AFastFightThatStopsLeavesNoTimeTooMuch) {
  constexpr double kPicture = .1;  // seconds, on a slow machine
  Pace pace;
  pace.Next(10);
  while (pace.TakeStep(3)) continue;
  Time::SetScale(3);
  double passed = 0;
  for (pace.Next(10 + kPicture); pace.TakeStep(Time::Speed()); Time::SetScale(0))
    World::Step(), passed += Time::unscaledDelta;
  EXPECT_NEAR(passed, kPicture, Time::kFrame);
}

// Seconds of work that a picture takes at each level of strain.
using Machine = std::array<double, Strain::kMost + 1>;
constexpr Machine kQuick{.01, .009, .008, .007}, kSlow{.036, .024, .013, .009};

// A machine with its display.
struct Place {
  double refreshRate;  // as it is
  double told;         // ... and as it says
  bool onProcessor;
  Pace pace{};
  Strain strain{};
  int level = 0, changes = 0;

  Place(double rate, double told, bool processor)
      : refreshRate(rate), told(told), onProcessor(processor) {
    pace.Follow(told, processor);
  }
  // A card's picture waits for the next refresh, the processor's until it is due.
  double Shown(double work) const {
    return onProcessor ? std::max(work, pace.Interval())
                       : std::ceil(work * refreshRate - .01) / refreshRate;
  }
  void Play(const Machine& machine, double seconds) {
    changes = 0;
    for (double t = 0; t < seconds; t += Shown(machine[level])) {
      const int next = strain.Take(Shown(machine[level]), pace.Interval());
      changes += std::exchange(level, next) != next;
    }
  }
  bool KeepsUp(double work) const {
    return Shown(work) < std::max(1 / 55., 1.09 * pace.Interval());
  }
};

TEST(Strain, NoDisplayIsAReasonToLookWorse) {
  for (const double rate : {30, 40, 48, 60, 90, 120, 144})
    for (const bool processor : {false, true}) {
      SCOPED_TRACE(testing::Message() << rate << " Hz" << (processor ? ", no card" : ""));
      Place place(rate, rate, processor);
      place.Play(kQuick, 300);
      EXPECT_EQ(place.changes, 0);
      // With too much to draw it settles at the best level that keeps up.
      place.Play(kSlow, 60);
      EXPECT_TRUE(place.KeepsUp(kSlow[place.level]));
      if (place.level > 0) EXPECT_FALSE(place.KeepsUp(kSlow[place.level - 1]));
      place.Play(kSlow, 1200);
      EXPECT_LE(place.changes, 40);  // it tries full quality now and then, ever more rarely
    }
}

TEST(Strain, ADisplayThatIsSlowerThanItSaysIsFoundOut) {
  for (const double rate : {30, 40}) {
    Place place(rate, 60, false);
    place.Play(kQuick, 30);
    EXPECT_EQ(place.level, 0) << rate;
    place.Play(kQuick, 1200);
    EXPECT_EQ(place.changes, 0) << rate;
  }
}

TEST(Strain, AfterADisturbanceFullQualityIsBackAtOnce) {
  Place place(60, 60, true);
  place.Play({.08, .07, .06, .05}, 15);
  EXPECT_GT(place.level, 1);
  place.Play(kQuick, 12);
  EXPECT_EQ(place.level, 0);
}

// Its player comes back to the quality that keeps up: the best one, if a picture at rest has shown
// that it does.
TEST(Strain, AScreenAtRestFindsOutWhatATouchWillGet) {
  for (const Machine& machine : {kQuick, kSlow}) {
    Place place(60, 60, true);
    place.Play({.08, .07, .06, .05}, 300);
    const int strained = place.level;
    EXPECT_GT(strained, 1);
    place.strain.Rest(machine[0]);
    place.level = place.strain.Level();
    EXPECT_EQ(place.level, machine == kQuick ? 0 : strained);
    place.Play(machine, 3);
    EXPECT_EQ(place.changes, 0);
  }
}

// Full quality may take many times as long as what the machine can do.
TEST(Strain, ATrialInVainIsOverBeforeItIsAnnoying) {
  Strain strain;
  int level = 0;
  double atBest = 0, longest = 0;
  for (double t = 0; t < 300;) {
    const double shown = Machine{.07, .04, .025, .0167}[level];
    t += shown;
    atBest = level == 0 ? atBest + shown : 0;
    if (t > 30) longest = std::max(longest, atBest);
    level = strain.Take(shown, 1 / 60.);
  }
  EXPECT_GT(longest, 0);
  EXPECT_LT(longest, .4);
}

// Between its waves a battle has less to draw.
TEST(Strain, QualityDoesNotFlickerFromWaveToWave) {
  for (const double work : {.0175, .0185, .02, .0225}) {
    Strain strain;
    int level = 0, changes = 0;
    for (double t = 0; t < 1200;) {
      const double wave = 1 + .06 * std::sin(t / 6);
      const double shown = std::max(1 / 60., (level == 0 ? work : .7 * work) * wave);
      t += shown;
      const int next = strain.Take(shown, 1 / 60.);
      changes += std::exchange(level, next) != next;
    }
    EXPECT_LE(changes, 20) << work;
  }
}

TEST(Strain, ASceneThatLoadsIsNoReason) {
  Strain strain;
  const auto play = [&strain](int pictures, double each) {
    int level = 0;
    for (int i = 0; i < pictures; i++) level = strain.Take(i % 100 == 0 ? .4 : each, 1 / 60.);
    return level;
  };
  for (int i = 0; i < 20; i++) EXPECT_EQ(play(100, .0167), 0);
  EXPECT_GT(play(300, .06), 0);
  // Nor is it one to give up a trial of full quality.
  play(600, .0167);
  for (int i = 0; i < 20; i++) EXPECT_EQ(play(100, .0167), 0);
}

// Whatever held it up before, and though a scene loads now and then.
TEST(Strain, FullQualityComesBackAndStays) {
  constexpr double kBack = 250, kLater = 400;  // seconds
  constexpr std::array kLoading{.5, .08, .05};
  for (int seed = 0; seed < 200; seed++) {
    Chance::Seed(seed);
    const double rate = Chance::Pick(std::vector{30., 48., 60., 90., 120., 144.});
    Place place(rate, rate, Chance::Int(0, 2) == 0);
    for (int disturbances = Chance::Int(1, 6); disturbances > 0; disturbances--) {
      Machine machine = kQuick;
      const double slower = Chance::Float(.3f, 8);
      for (double& work : machine) work *= slower;
      place.Play(machine, Chance::Float(.5f, 90));
    }
    double strained = 0;
    for (double t = 0; t < kLater;) {
      if (Chance::Int(0, 400) == 0)
        for (const double picture : kLoading)
          place.level = place.strain.Take(picture, place.pace.Interval());
      const double shown = place.Shown(kQuick[place.level]);
      t += shown;
      place.level = place.strain.Take(shown, place.pace.Interval());
      if (place.level > 0) strained = t;
    }
    EXPECT_LT(strained, kBack) << "seed " << seed;
  }
}

TEST(Strain, EvenASmallWindowShowsAStreetThatCanBeRead) {
  constexpr int kUsual = 540;
  constexpr float kReadable = 225;
  for (const float device : {.7f, 1.f})
    for (const int width : {270, 360, kUsual, 1080}) {
      pictureQuality = {.scale = device, .strain = Strain::kMost};
      const int drawn = DrawnSize({width, width * 16 / 9}).x;
      const float street = float(drawn) * WorldScale(drawn, float(width) / float(drawn));
      EXPECT_GE(street, kReadable) << width;
      if (width == kUsual) EXPECT_LT(street, kUsual * .6f) << "nothing is spared";
    }
  pictureQuality = {};
}

}  // namespace
