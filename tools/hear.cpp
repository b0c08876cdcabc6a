// Lets you hear a sound: hear NAME [FILE.ogg]. Plays it, or writes it when a file is named.
// Without a name it lists all sounds.
#include <SDL.h>

#include <cstdio>
#include <thread>

#include "engine/audio/Loudspeaker.h"
#include "engine/audio/Mixer.h"
#include "engine/platform/Files.h"

int main(int count, char** words) {
  SoundBank bank(ContentPath("sound"), CacheFolder() / "sound");
  if (count < 2) {
    for (const Sound* sound : bank.All())
      std::printf("%3d  %5.1f s  %s\n", sound->number, sound->length, sound->name.c_str());
    return 0;
  }
  const Sound* sound = bank.Find(words[1]);
  if (!sound) return std::fprintf(stderr, "there is no sound called %s\n", words[1]), 1;
  const auto take = bank.Get(*sound, 0);
  bank.WaitUntilPrepared();

  if (count > 2) {
    if (sound->music) return WriteFile(words[2], take->piece) ? 0 : 1;
    std::vector<std::vector<float>> channels(take->clip.channels);
    for (size_t i = 0; i < take->clip.samples.size(); ++i)
      channels[i % channels.size()].push_back(take->clip.samples[i] / 32767.f);
    return WriteFile(words[2], Encode(channels)) ? 0 : 1;
  }
  const Loudspeaker loudspeaker(std::make_shared<Mixer>());
  loudspeaker.mixer->Start(*sound, take, {});
  std::this_thread::sleep_for(
      std::chrono::duration<float>(loudspeaker.IsOpen() ? sound->length + 0.3f : 0));
}
