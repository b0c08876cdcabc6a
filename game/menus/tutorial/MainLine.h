// How far the tutorial's main line has come: NavalGuideStep of the profile, which only rises. Saves
// hold the numbers.
#pragma once

namespace MainLine {

enum Step {
  FirstBattle,     // is not won
  ToInformation,   // it is won: go to that tab
  ToSecondBattle,  // on to stage 1002
  SecondBattle,    // has begun
  OnYourOwn,       // it was won
  Skipped          // by tools alone
};

}  // namespace MainLine
