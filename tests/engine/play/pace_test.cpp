// The rules step 55 times a second; displays show 60 or 144 pictures.
#include "engine/play/Pace.h"

#include <gtest/gtest.h>

#include "engine/object/World.h"
#include "engine/play/Between.h"
#include "engine/play/Strain.h"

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
    Pace pace(1 / rate);
    for (int i = 0; i < pictures; i++) {
      const double awake = (i * 7919 % 13 - 6) * .0002;
      const Pace::Turn turn = pace.Next(100 + i / rate + awake, Time::Speed());
      for (int k = 0; k < turn.steps; k++) Between::BeforeStep(), World::Step();
      const Between between(turn.between);
      look(i);
    }
  }
};

TEST_F(Display, EveryRefreshShowsTheNextPlaceOfAnEvenWay) {
  for (const auto& [rate, speed] : {std::pair(60., 1.f), {144., 1.f}, {50., 1.f}, {60., 2.5f}}) {
    Time::scale = speed;
    const double all = speed * kSpeed;
    SceneObject* cart = World::New("Cart");
    SceneObject* rider = World::New("Rider", cart);
    rider->SetLocalPosition({0, 1, 0});
    cart->Add<Walker>();
    float last = 0;
    Show(rate, 600, [&](int picture) {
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
  Pace pace(1 / 60.);
  pace.Next(10);
  EXPECT_LE(pace.Next(12).steps, 6);
  EXPECT_LE(pace.Next(12 + 1 / 60.).steps, 1);
}

// Seconds that a picture takes at each level of strain.
using Machine = std::vector<double>;

TEST(Strain, SettlesWhereTheMachineKeepsUpAndComesBack) {
  const Machine slow{.035, .032, .026, .021, .0167, .0167}, quick(6, .0167);
  Strain strain;
  int level = 0, changes = 0;
  const auto play = [&](const Machine& machine, double seconds) {
    changes = 0;
    for (double t = 0; t < seconds; t += machine[level]) {
      const int before = std::exchange(level, strain.Take(machine[level]));
      changes += level != before;
    }
  };
  play(slow, 20);
  EXPECT_EQ(level, 4);
  play(slow, 600);
  EXPECT_LE(changes, 16);  // it tries a better level now and then, ever more rarely
  play(quick, 600);
  EXPECT_EQ(level, 0);
}

TEST(Strain, ASceneThatLoadsIsNoReason) {
  Strain strain;
  for (int i = 0; i < 2000; i++) EXPECT_EQ(strain.Take(i % 100 == 0 ? .4 : .0167), 0);
}

}  // namespace
