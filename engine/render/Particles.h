// Plays an effect of content/effects at its object, in the object's direction and size. Without a
// window only its clock runs: rules may wait for the end.
#pragma once
#include <string>

#include "engine/render/Visual.h"

struct Effect;
struct Emitter;

class Particles : public Visual {
 public:
  std::string effect;
  bool playsWhenShown = true;
  float ahead = 0;  // seconds that it has run already when it begins: rain that was falling before
  Color dye{1, 1, 1, 1};  // of what the recipe paints "dye"
  FIELDS(effect, playsWhenShown, ahead, dye)
  OPERATIONS(Play, Stop)

  void Play();  // from the beginning, with those on its children
  void Stop();  // nothing new comes; what flies may finish
  bool IsPlaying() const;

  void Enabled() override;
  void Show(View& view, const Frustum& seen) override;

 private:
  struct Speck {
    const Emitter* emitter;
    vec3 from, velocity;
    vec3 axis;
    float turn, spin, size, life;
    float unit = 1;  // of the effect where it was born
    double born;
    int look;  // which toy or colour
  };
  vec3 Dye() const { return {dye.r, dye.g, dye.b}; }
  float PartToShow(const Effect& what) const;
  void EmitDue(const Emitter& emitter, const Effect& what, double before, double since);
  void Emit(const Emitter& emitter, double born);
  vec3 PlaceOf(const Speck& speck, float age) const;
  void ShowToy(View& view, const Speck& speck, vec3 at, float size, float age);
  void ShowMark(View& view, const Speck& speck, vec3 at, float size, float part);
  float Random() { return Random(0, 1); }
  float Random(float from, float to);
  vec3 RandomDirection(const Emitter& emitter);

  static constexpr double kNever = -1e9;
  double started_ = kNever, drawn_ = kNever;
  bool stopped_ = false;
  float part_ = 1;  // of its size and time; 0: it runs, but shows nothing
  vec3 place_{0};   // where it was drawn
  uint32_t seed_ = 1;
  std::vector<Speck> specks_;
  std::vector<mat4> places_;
};
