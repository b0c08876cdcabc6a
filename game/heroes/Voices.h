// What a hero says when he merges with another one, and when he dies.
#pragma once

enum class EffectSoundType;
namespace DataStruct {
enum class RoleType;
}

struct Voice {
  EffectSoundType merges, dies;
};
Voice VoiceOf(DataStruct::RoleType hero);
