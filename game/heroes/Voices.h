// What a hero says: three calls that stand side by side, when he merges with another one, and when
// he dies. Some share a voice.
#pragma once

enum class EffectSoundType;
namespace DataStruct {
enum class RoleType;
}

struct Voice {
  EffectSoundType calls, merges, dies;
};
Voice VoiceOf(DataStruct::RoleType hero);
