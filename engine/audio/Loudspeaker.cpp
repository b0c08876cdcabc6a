#include "engine/audio/Loudspeaker.h"

#include <SDL.h>

#include <string_view>
#include <utility>

#include "engine/audio/Mixer.h"

namespace {

constexpr uint16_t kFrames = 512;  // 12 ms from a tap to its click
static_assert(kFrames % Mixer::kBlock == 0);

void Fill(void* mixer, uint8_t* bytes, int size) {
  static_cast<Mixer*>(mixer)->Render(reinterpret_cast<float*>(bytes), size / sizeof(float) / 2);
}

// The dummy driver of test machines throws everything away: no need to make sounds for it.
bool IsDummy() { return std::string_view(SDL_GetCurrentAudioDriver()) == "dummy"; }

}  // namespace

Loudspeaker::Loudspeaker(std::shared_ptr<Mixer> toPlay) : mixer(std::move(toPlay)) {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || IsDummy()) return;
  SDL_AudioSpec spec{};
  spec.freq = Samples::kRate;
  spec.format = AUDIO_F32SYS;
  spec.channels = 2;
  spec.samples = kFrames;
  spec.callback = Fill;
  spec.userdata = mixer.get();
  // SDL converts to what the device wants.
  device_ = SDL_OpenAudioDevice(nullptr, 0, &spec, nullptr, 0);
  if (device_) SDL_PauseAudioDevice(device_, 0);
}

Loudspeaker::~Loudspeaker() {
  if (device_) SDL_CloseAudioDevice(device_);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);  // harmless when it was never started
}

bool Loudspeaker::IsAnyThere() {
  const bool isAny = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && SDL_GetNumAudioDevices(0) != 0;
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
  return isAny;
}

bool Loudspeaker::IsOpen() const {
  return device_ != 0 && SDL_GetAudioDeviceStatus(device_) != SDL_AUDIO_STOPPED;
}

void Loudspeaker::Pause(bool pause) {
  if (device_) SDL_PauseAudioDevice(device_, pause);
}
