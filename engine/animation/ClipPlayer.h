// Plays one animation clip of a figure at a time, by name: a cheap Animator for hundreds of
// zombies. "Walk" finds the walk of this kind of body. Feet do not slide (Gait.h): a zombie that
// others hold up is shown walking or standing while its clip says "run".
#pragma once
#include <string>
#include <string_view>

#include "engine/animation/Clip.h"
#include "engine/animation/Gait.h"
#include "engine/object/Component.h"

class ClipPlayer : public Component {
 public:
  std::string clip = "Idle";  // at the start, then the running one
  float speed = 1;
  FIELDS(clip, speed)

  void Play(std::string_view name);     // does nothing while it runs; an ended one starts again
  void Restart(std::string_view name);  // from its beginning in any case
  bool IsPlaying(std::string_view name) const { return clip == name && !IsAtEnd(); }
  float Length() const;    // seconds; 0 without such a clip
  float Progress() const;  // 1 is the end, loops go on counting
  bool IsAtEnd() const;    // an unknown clip is at its end at once
  int Frame() const;       // of FrameCount, 30 a second
  int FrameCount() const;

  const Clip* Shown() const;  // none: unknown
  float Percent() const;      // of the clip, for whoever draws the body

  void Created() override;
  void Update() override;  // switched off, it holds the pose

 private:
  const Clip* Find(std::string_view name) const;
  float Pace();
  void Show(int gait);

  const Clip* playing_ = nullptr;
  const Clip* shown_ = nullptr;  // what is drawn instead while the body moves slower
  float seconds_ = 0;            // of the playing one
  Gait gait_;
  int asked_ = 0, shownGait_ = 0;  // 0: stands, or does something else
  float stride_ = 0;
};
