// What the game tells the tutorial. Callers report every such moment, the hundredth too: whether a
// lesson is due is for NavalGuideControler to know.
#pragma once

enum class Moment {
  FirstBattleBegins = 1,
  CaptainMoves = 2,
  BattleWon = 3,
  HomeFromFirstBattle = 4,
  InformationEntered = 5,
  SecondBattleBegins = 6,
  HomeFromSecondBattle = 7,
  ShovelsAtHome = 10,  // the menu opens, or shovels fly
  FirstTileTapped = 11,
  Dug = 12,
  FirstEscapeBegins = 20,
  BossTileChosen = 30,
  BossBeaten = 31,
  SurvivalTileChosen = 40,
  LoneHeroWantsToFight = 50,
  ManyGiftsBehindVideos = 60,
  FewGiftsBehindVideos = 61,
  MapInView = 70,  // also while rewards fly
  ChapterButtonAppears = 80,
  ChaptersOpen = 81,
  ChapterGiftTaken = 82,
  SquadScreenOpens = 90,  // 91 to 93: one of its first cells is tapped
  MapTabEntered = 100,
  SecondTileTapped = 101,
  SecondStageStarts = 102,
};

void Teach(Moment moment);  // nothing happens in a scene without a tutorial
