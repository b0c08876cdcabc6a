#include <gtest/gtest.h>

#include <filesystem>
#include <pugixml.hpp>

#include "engine/content/Blueprint.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/render/Model.h"
#include "engine/ui/Sprite.h"

namespace {

TEST(InterfaceContent, EveryPartAndGalleryBuildsWithoutAMistake) {
  const int before = ContentErrors();
  for (const char* folder : {"parts", "Gallery"})
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder() + "/" + folder))
      EXPECT_NE(LoadTemplate(std::string(folder) + "/" + file.path().stem().string()), nullptr) << file.path();
  EXPECT_EQ(ContentErrors(), before);
  World::Reset();
}

TEST(InterfaceContent, EveryPictureHasItsFileOrModel) {
  const std::vector<std::string> paths = Sprite::Paths();
  ASSERT_FALSE(paths.empty());
  const std::vector<std::string> models = Model::Names();
  for (const std::string& path : paths) {
    const Sprite* sprite = Load<Sprite>(path);
    ASSERT_NE(sprite, nullptr) << path;
    if (!sprite->file.empty()) EXPECT_TRUE(std::filesystem::exists(sprite->file)) << path;
    const std::string model = sprite->model.substr(0, sprite->model.find(' '));
    if (!model.empty()) EXPECT_NE(std::find(models.begin(), models.end(), model), models.end()) << path << ": " << model;
    for (const Sprite::Layer& layer : sprite->layers)
      if (layer.kind == Sprite::Layer::Picture) EXPECT_NE(Load<Sprite>(layer.text), nullptr) << path;
  }
}

}  // namespace
