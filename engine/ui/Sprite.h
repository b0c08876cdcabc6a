// A picture of the interface, found by its path in content/ui/pictures.xml: a PNG, a recipe of
// plastic boxes that fits any size, or a photograph of one of the game's models.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/Painter.h"

// How letters look on a surface, unless a text brings its own colours.
struct LetterColors {
  Color fill;
  Color line{0.075f, 0.125f, 0.173f, 1};
  float outline = 0.09f;  // parts of the letter size; 0: none
};

class Sprite {
 public:
  struct Layer {
    enum { Box, Picture, Letters } kind = Box;
    vec4 inset{0}, insetParts{0};  // left, top, right, bottom: units and parts of the size
    float turn = 0;
    float fromHeight = 0, belowHeight = 1e6f;  // drawn only at these heights
    bool sinks = false;                        // goes down with a pressed button
    BoxLook box;
    float blurPart = 0;  // of half the size
    std::string text;    // letters, or the path of a picture
    LetterColors colors;
    float repeat = 0;  // units between copies of the picture; 0: one that fills the place
  };
  struct Paint {
    Color tint;
    float alpha = 1, sink = 0;
  };

  Sprite();
  ~Sprite();

  std::string path;
  vec2 size{0};  // as authored; none: of the file
  std::vector<Layer> layers;
  std::shared_ptr<LetterColors> letters;  // none: not a surface to write on
  std::string file;                       // of a PNG
  std::string model, cut;                 // of a photograph

  bool FitsAnySize() const { return !layers.empty(); }
  bool IsCutBelow() const { return cut == "portrait"; }  // and stands on the lower edge of its box
  vec2 NativeSize() const;                               // units
  vec2 Shape() const;             // width and height in any measure, of the picture as it came out
  float Border() const;           // of the plate: what stands on it is measured from within
  const Sprite* WhenOff() const;  // of a button that cannot be pressed now
  void Draw(Painter& painter, const Place& place, vec2 size, const Paint& paint) const;
  bool IsReady() const;  // to be drawn whole; if not, it is being made from now on
  void Forget() const;   // until it is drawn again
  // Before a drawing: what the last ones did not show takes less memory when there is much of it.
  static void MakeRoom();

  static std::unique_ptr<Sprite> Read(const std::string& path);  // for Load<Sprite>(path)
  static std::vector<std::string> Paths();                       // all of the table
  static void CheckAll();  // complains now of every file, model and picture that one of them misses

 private:
  const gpu::Texture* Photograph() const;
  const gpu::Texture* Seen() const;  // until it is there, what is left of it
  void DrawLayer(const Layer& layer, Painter& painter, const Place& place, vec2 size,
                 const Paint& paint) const;
};
