// How much of a hit's damage a hero takes: the first stages are easier.
#pragma once

// On such a stage its own factor; `otherwise` on all others.
float DamageFactor(float otherwise = 1);
