/*
 * Picks the player that suits a recipe, then trims and scales what it returns. The peak is
 * measured before anything is cut, since both the trimming and the scaling of effects are judged
 * against it. Music takes another path: it is not trimmed, and a soft knee rounds its peaks
 * instead of turning the whole tune down.
 */
#include "engine/audio/bake/Baker.h"

namespace bake {
namespace {

// The take is added to this, so each take of a sound has its own seed. A piece gets neither.
constexpr uint64_t kFirstSeed = 17;

void CutSilence(std::vector<Samples>& channels, double peak) {
  const auto isSilent = [&](const Samples& sound) { return std::abs(sound.back()) < 0.001 * peak; };
  // The channels shrink together and so stay equally long. One sample must remain for back(); a
  // peak of 0 cuts nothing.
  while (channels[0].size() > 1 && std::ranges::all_of(channels, isSilent))
    for (Samples& channel : channels) channel.pop_back();
}

// To the kind's loudness, but never over the kind's peak. What does not loop fades over its last 4
// ms.
void Scale(std::vector<Samples>& channels, const Recipe& kind, double peak, bool loops) {
  const double each = Loudness(channels, 200) - 10 * std::log10(channels.size());
  const double wanted = Gain(kind.Number("loud", -20) - each);
  const double scale = std::min(wanted, Gain(kind.Number("peak", -3)) / peak);
  const double fade = loops ? 0 : SamplesIn(4);
  // The factor falls to exactly 0 on the last sample, so the end doesn't click.
  for (Samples& channel : channels)
    for (size_t i = 0; i < channel.size(); ++i)
      channel[i] *= float(scale * (fade ? std::min(1., (channel.size() - 1 - i) / fade) : 1));
}

// Music counts as a whole. Where many strokes meet they are rounded off: a tune is not softer for
// one such moment.
void ScaleMusic(std::vector<Samples>& channels, const Recipe& kind) {
  const double whole = MsAt(channels[0].size() + 1),
               scale = Gain(kind.Number("loud", -20) - Loudness(channels, whole)),
               top = Gain(kind.Number("peak", -3)), knee = 0.7 * top;
  for (Samples& channel : channels)
    for (float& x : channel) {
      x *= float(scale);
      const double over = (std::abs(x) - knee) / (top - knee);
      // Up to the knee nothing changes; above it the curve nears the top but never passes it. With
      // a top of 1, a sample of 1 becomes 0.7 + 0.3 * tanh(1), about 0.93.
      if (over > 0) x = float(std::copysign(knee + (top - knee) * std::tanh(over), x));
    }
}

}  // namespace

bool IsMusic(const Recipe& recipe) { return recipe.element == "piece"; }
bool Loops(const Recipe& recipe) { return IsMusic(recipe) || recipe.Has("loop"); }

std::vector<Samples> Bake(const Book& book, const Recipe& recipe, const Recipe& kind, int take,
                          std::stop_token stop) {
  std::vector<Samples> channels;
  if (IsMusic(recipe))
    channels = PlayPiece(book, recipe, stop);
  else if (recipe.Has("room"))
    channels = PlayInRoom(book, recipe, kFirstSeed + take);
  else
    channels.push_back(PlaySound(book, recipe, kAsWritten, kEffectNoteMs, kFirstSeed + take));
  // Must come before the steps below, which read the last sample of each channel.
  if (stop.stop_requested() || channels[0].empty()) return {};
  double peak = 0;
  for (const Samples& channel : channels) peak = std::max(peak, PeakOf(channel));
  if (!Loops(recipe)) CutSilence(channels, peak);
  if (IsMusic(recipe))
    ScaleMusic(channels, kind);
  else
    Scale(channels, kind, peak, Loops(recipe));
  return channels;
}

}  // namespace bake
