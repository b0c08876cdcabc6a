// Which looping sounds play.
#pragma once
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/audio/Sound.h"
#include "engine/object/World.h"

// Sounds that go on until somebody stops them; no music. A place's air and weather begin with it.
inline std::vector<std::string> LoopsHeard(bool withPlaces = true) {
  std::vector<std::string> names;
  for (const AudioSource* source : World::All<AudioSource>())
    if (source->loop && source->IsPlaying() && source->clip && !source->clip->music &&
        (withPlaces || !source->playsWhenShown))
      names.push_back(source->clip->name);
  return names;
}
