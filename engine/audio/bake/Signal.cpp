#include "engine/audio/bake/Signal.h"

namespace bake {

double PeakOf(const Samples& sound) {
  float peak = 1e-9f;
  for (const float x : sound) peak = std::max(peak, std::abs(x));
  return peak;
}

double Loudness(const std::vector<Samples>& channels, double ms) {
  const size_t size = channels[0].size(), window = SamplesIn(ms);
  std::vector<double> power(size + 1);  // summed up, so that any stretch is one subtraction
  for (const Samples& channel : channels) {
    Filter head, chest;
    head.Tune(1682, 0.7072);
    chest.Tune(38.1, 0.5);
    for (size_t i = 0; i < size; ++i) {
      head.Push(channel[i]);
      chest.Push(1.585 * head.high + 1.259 * head.band + head.low);
      power[i + 1] += chest.high * chest.high;
    }
  }
  double most = 1e-12;
  for (size_t i = 1; i <= size; ++i) {
    power[i] += power[i - 1];
    most = std::max(most, power[i] - power[i > window ? i - window : 0]);
  }
  return -0.691 + 10 * std::log10(most / window);
}

void AddAt(double ms, const Samples& sound, double gain, bool loops, Samples& into) {
  size_t at = SamplesIn(ms);
  if (loops && into.empty()) return;
  if (!loops && into.size() < at + sound.size()) into.resize(at + sound.size());
  if (loops) at %= into.size();
  for (const float x : sound) {
    into[at] += float(x * gain);
    if (++at == into.size() && loops) at = 0;
  }
}

Samples AtSpeed(double speed, const Samples& sound) {
  if (speed == 1 || speed <= 0 || sound.size() < 2) return sound;
  Samples out(size_t(sound.size() / speed));
  for (size_t i = 0; i < out.size(); ++i) {
    const size_t whole = std::min(size_t(i * speed), sound.size() - 2);
    out[i] =
        float(sound[whole] + std::min(1., i * speed - whole) * (sound[whole + 1] - sound[whole]));
  }
  return out;
}

}  // namespace bake
