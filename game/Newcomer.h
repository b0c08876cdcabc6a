// A player who does what a newcomer would: taps what is lit, runs from the dead, picks up whoever
// waits, claims, levels up, fights on. The game that plays itself and its longest test are his
// doing.
#pragma once
#include <functional>
#include <string>

struct Newcomer {
  std::function<void(const std::string& station)> arrive = [](const std::string&) {
  };  // to take a picture there

  // From the logo with a fresh profile: first battle, headquarters, second hero, second battle, a
  // level for a hero, out. False, with a log line: he did not know what to do.
  bool PlayFirstEvening() const;

  // The running battle to its result; true: won.
  static bool Fight(float atMostSeconds);
  static bool Steer();  // one frame of it; true: it is over
  static bool IsOver();

  bool GoHome() const;  // from the result to the menu

  static void TouchTile(int stage);  // scrolls the map there and taps it
  static void Graduate();            // nothing is left to explain to him

 private:
  bool FirstBattle() const;
  bool SecondHero() const;
  bool SecondBattle() const;
  bool LevelUp() const;
};
