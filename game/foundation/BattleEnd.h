#pragma once

// From the moment when a battle's tallies are closed until its scene is left, nothing sparks or
// bangs anew. StageDataManage sets it.
inline bool isBattleOver = false;
