// Sounds as clips and templates write them: PlayAudio "boss突进". A text that names none plays
// nothing and leaves an error line. Behind a result these are not heard.
#pragma once
#include <string>

class SceneObject;

void PlaySoundNamed(const std::string& name);  // once
// Until its owner stops it or is gone.
void SustainSoundNamed(const std::string& name, SceneObject* owner);
void StopSoundNamed(const std::string& name, SceneObject* owner);
