/*
 * Measures and mixes sounds held as plain arrays of samples. Some functions find the peak, the
 * loudness and the moment of attack; the others add one sound into another or change its speed.
 * Nothing is kept between calls.
 */
#include "engine/audio/bake/Signal.h"

#include <utility>

namespace bake {

double PeakOf(const Samples& sound) {
  float peak = 1e-9f;
  for (const float x : sound) peak = std::max(peak, std::abs(x));
  return peak;
}

double Loudness(const std::vector<Samples>& channels, double ms) {
  struct Ear {
    Filter head, chest;
  };
  std::vector<Ear> ears(channels.size());
  for (Ear& ear : ears) ear.head.Tune(1682, 0.7072), ear.chest.Tune(38.1, 0.5);
  const size_t size = channels[0].size(), window = SamplesIn(ms);
  // A ring of the window's powers: each new one takes the place of the one that leaves the sum. A
  // sound shorter than the window needs no ring, yet is still divided by the whole window, so one
  // half as long counts 3 dB quieter.
  std::vector<double> latest(window < size ? window : 0);  // what leaves the stretch again
  double sum = 0, most = 1e-12;
  for (size_t i = 0; i < size; ++i) {
    double power = 0;
    for (size_t c = 0; c < channels.size(); ++c) {
      auto& [head, chest] = ears[c];
      head.Push(channels[c][i]);
      chest.Push(1.585 * head.high + 1.259 * head.band + head.low);
      power += chest.high * chest.high;
    }
    sum += latest.empty() ? power : power - std::exchange(latest[i % window], power);
    most = std::max(most, sum);
  }
  return -0.691 + 10 * std::log10(most / window);
}

double SpeaksAfter(const Samples& sound) {
  const Samples start(sound.begin(), sound.begin() + std::min(sound.size(), SamplesIn(80)));
  const double loud = 0.4 * PeakOf(start);
  // Silence never passes the mark, so it yields the length of the stretch, at most 80 ms.
  const auto heard = std::ranges::find_if(start, [=](float x) { return std::abs(x) > loud; });
  return MsAt(heard - start.begin());
}

void AddAt(double ms, const Samples& sound, double gain, bool loops, Samples& into) {
  size_t at = SamplesIn(ms);
  if (loops && into.empty()) return;
  if (!loops && into.size() < at + sound.size()) into.resize(at + sound.size());
  if (loops) at %= into.size();
  // In a loop of 1000 samples, 250 added at 900 go in as 100 at the end and 150 at the start.
  for (size_t done = 0; done < sound.size(); at = 0) {
    const size_t run = std::min(sound.size() - done, into.size() - at);
    for (size_t i = 0; i < run; ++i) into[at + i] += float(sound[done + i] * gain);
    done += run;
  }
}

Samples AtSpeed(double speed, Samples sound) {
  if (speed == 1 || speed <= 0 || sound.size() < 2) return sound;
  Samples out(size_t(sound.size() / speed));
  for (size_t i = 0; i < out.size(); ++i) {
    // Stops one short of the last sample, as the one after it is read too.
    const size_t whole = std::min(size_t(i * speed), sound.size() - 2);
    out[i] =
        float(sound[whole] + std::min(1., i * speed - whole) * (sound[whole + 1] - sound[whole]));
  }
  return out;
}

}  // namespace bake
