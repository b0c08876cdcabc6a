// Whatever shows in the world or on a menu in three dimensions: the base of Figure, Line, Particles
// and their like. It has a material, as pictures of the interface do.
#pragma once
#include <memory>

#include "engine/object/Component.h"
#include "engine/render/Material.h"
#include "engine/render/View.h"

class Visual : public Component {
 public:
  const Material* look = nullptr;  // shared by all that name it
  FIELDS(look)

  // A material of its own from the first touch on.
  Material& OwnMaterial();
  // Writes here change everything that shares it.
  Material& SharedMaterial();
  const Material* Shown() const { return own_ ? own_.get() : look; }
  void SetMaterial(const Material* material);  // a fresh copy of it; none: back to the default
  // Values for this one alone, without a material of its own.
  void SetValue(std::string_view name, vec4 value) { values_.SetVector(name, value); }
  bool HasValues() const { return !values_.IsEmpty(); }
  float Value(std::string_view name, float otherwise) const;
  vec4 Value(std::string_view name, vec4 otherwise) const;

  // Adds what it shows now. `seen`: what the picture may show, shadows from outside included.
  virtual void Show(View& view, const Frustum& seen) = 0;

  void Enabled() override;
  void Disabled() override;
  static const std::vector<Visual*>& All();  // those that are on
  bool IsOnCanvas() const;                   // belongs to the interface, not to the world

 private:
  std::unique_ptr<Material> own_;
  Material values_;
};

// How figures and sprites read the values of a material.
FigureLook LookOf(const Visual& visual);
