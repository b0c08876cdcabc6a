// The game plays itself, as a newcomer would: proof without a display that all of it works.
#pragma once
#include <string>

class Program;

// Plays with a fresh profile and leaves a picture of each station in the folder; none named: one of
// its own. Answers the program's exit status: 0 when nothing went wrong.
int PlayAlone(Program& program, const std::string& folder);
