// Sounds as clips and templates write them: PlayAudio "boss突进". A text that names none plays
// nothing and leaves an error line. Behind a result these are not heard.
#pragma once
#include <string>

void PlaySoundNamed(const std::string& name);     // once
void SustainSoundNamed(const std::string& name);  // until it is stopped
void StopSoundNamed(const std::string& name);
