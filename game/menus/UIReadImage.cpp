/*
 * Turns kinds and numbers into sprite paths and loads them through ReadUISprite, which logs a
 * failure and returns null; reward icons instead go through the shared reward picture lookup.
 */
#include "game/menus/UIReadImage.h"

#include "engine/content/Load.h"
#include "engine/platform/Log.h"
#include "engine/ui/Sprite.h"
#include "game/foundation/ui/Icons.h"
#include "game/rewards/Reward.h"

REGISTER(UIReadImage, Component)

using DataStruct::RoleType;

namespace {
// The path doubles as the error text, so the log names the missing picture.
const Sprite* Read(const std::string& path) { return UIReadImage::ReadUISprite(path, path); }
}  // namespace

const Sprite* UIReadImage::ReadAllResourcesIcon(AllResouresIcon type, int id) {
  // The amount of 1 merely completes the reward; the picture is what is wanted.
  return PictureOf(FromOffer(type, id, 1));
}
const Sprite* UIReadImage::ReadRoleQualityIcon(int index) { return Read(icons::Quality(index)); }
const Sprite* UIReadImage::ReadMilitaryRankIcon(int value) {
  return Read("UI/MilitaryRank/" + std::to_string(value));
}
const Sprite* UIReadImage::ReadAirDropIcon(int type) {
  return Read("UI/AirDrop/" + std::to_string(type));
}
const Sprite* UIReadImage::ReadDefenseIcon(int type) {
  return Read("UI/Defense/" + std::to_string(type));
}

const Sprite* UIReadImage::ReadUISprite(const std::string& path, const std::string& out_error) {
  const Sprite* picture = Load<Sprite>(path);
  if (!picture) Error("UIReadImage", "{}", out_error);
  return picture;
}

// Returns a bare name without a folder. For a number that is no hero it uses the engineer, where
// GetRoleIcon uses the machine gunner.
std::string UIReadImage::GetRoleIconPath(int type) {
  const auto hero = static_cast<RoleType>(type);
  return UIDatamManager::PortraitName(hero, RoleType::Role_Engineer) +
         UIDatamManager::RankSuffix(hero);
}
