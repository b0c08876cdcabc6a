// A picture, or a plate of the shop's plastic: `sprite` decides. Without one it is a plain
// rectangle.
#pragma once
#include <memory>
#include <string>

#include "engine/render/Material.h"
#include "engine/ui/Graphic.h"

class Sprite;

class Image : public Graphic {
 public:
  enum class Fill { Whole, FromLeft, Clockwise };
  const Sprite* sprite = nullptr;
  Fill filling = Fill::Whole;
  float fill = 1;          // how much of it shows, 0 to 1
  bool keepShape = false;  // fits into the size without stretching
  const Material* look = nullptr;
  FIELDS(sprite, filling, fill, keepShape, look)

  void SetSprite(const std::string& path);  // a missing one leaves the old picture
  std::string SpritePath() const;           // empty without one

  // A material of its own from the first touch on.
  Material& OwnMaterial();
  const Material* Shown() const { return own_ ? own_.get() : look; }
  void SetMaterial(const Material* material);  // a fresh copy of it; none: back to the default
  bool HasDefaultMaterial() const { return !own_ && !look; }

  void Draw(Painter& painter, const Place& place, vec2 size, const Context& context) override;

 private:
  std::unique_ptr<Material> own_;
};

// Can all pictures of this branch be drawn, hidden ones too? Those that can't are made from now on.
bool AreReady(const SceneObject& branch);
// Gives back the memory of its pictures that nothing else shows.
void ForgetPictures(const SceneObject& branch);
