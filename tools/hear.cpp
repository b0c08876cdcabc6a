// Lets you hear a sound: hear NAME [FILE.ogg]. Plays it, or writes it when a file is named.
// Without a name it lists all sounds.
#include <SDL.h>

#include <cstdio>
#include <thread>

#include "engine/audio/Loudspeaker.h"
#include "engine/audio/Mixer.h"
#include "engine/platform/Files.h"
#include "tools/Options.h"

int main(int count, char** texts) {
  Options options;
  if (!options.Read(count, texts) || options.words.size() > 2)
    return std::puts("hear [NAME [FILE.ogg]]   without a name it lists all sounds"), 2;
  const std::vector<std::string>& words = options.words;
  SoundBank bank(ContentPath("sound"), CacheFolder() / "sound");
  if (words.empty()) {
    for (const Sound* sound : bank.All())
      std::printf("%3d  %5.1f s  %s\n", sound->number, sound->length, sound->name.c_str());
    return 0;
  }
  const Sound* sound = bank.Find(words[0]);
  if (!sound) return std::fprintf(stderr, "there is no sound called %s\n", words[0].c_str()), 1;
  const auto take = bank.Get(*sound, 0);
  bank.WaitUntilPrepared();

  if (words.size() > 1) {
    if (sound->music) return WriteFile(words[1], take->piece) ? 0 : 1;
    std::vector<std::vector<float>> channels(take->clip.channels);
    for (size_t i = 0; i < take->clip.samples.size(); ++i)
      channels[i % channels.size()].push_back(take->clip.samples[i] / 32767.f);
    return WriteFile(words[1], Encode(channels)) ? 0 : 1;
  }
  const Loudspeaker loudspeaker(std::make_shared<Mixer>());
  loudspeaker.mixer->Start(*sound, take, {});
  std::this_thread::sleep_for(
      std::chrono::duration<float>(loudspeaker.IsOpen() ? sound->length + 0.3f : 0));
}
