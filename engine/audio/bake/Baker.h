// Turns recipes into samples. The same recipes always give the same samples.
//
// Read on from here: Sound.cpp plays an effect or one note of an instrument, Piece.cpp a tune.
#pragma once
#include <stop_token>

#include "engine/audio/bake/Recipe.h"
#include "engine/audio/bake/Signal.h"

namespace bake {

bool IsMusic(const Recipe& recipe);
bool Loops(const Recipe& recipe);

// One take of a sound (one channel), or of a piece or what has a room of its own (two), as loud as
// its kind wants it. Empty when stopped.
std::vector<Samples> Bake(const Book& book, const Recipe& recipe, const Recipe& kind, int take,
                          std::stop_token stop = {});

// Seconds that a sound or piece takes as written; the baked clip may end sooner, where only silence
// is left.
double LengthOf(const Book& book, const Recipe& recipe);

// Plays a recipe once: as an effect (key 60), or as an instrument at any key and length.
Samples PlaySound(const Book& book, const Recipe& sound, double key, double noteMs, uint64_t seed);
// The great moments are heard with two ears, as a tune is: each part where its "pan" says.
std::vector<Samples> PlayInRoom(const Book& book, const Recipe& sound, uint64_t seed);
constexpr int kAsWritten = 60;
constexpr double kEffectNoteMs = 300;

// Plays a piece as a loop: what still sounds at the end sounds on at the start.
std::vector<Samples> PlayPiece(const Book& book, const Recipe& piece, std::stop_token stop);
double PieceMs(const Recipe& piece);
// Seconds of the sections with which it may begin.
std::vector<float> OpeningsOf(const Recipe& piece);

}  // namespace bake
