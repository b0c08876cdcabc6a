// The pictures of rewards, ranks and attributes by their kind and number. A picture that is missing
// is logged and answered with none, so that the caller keeps what it showed.
#pragma once
#include <string>

#include "engine/object/Component.h"
#include "game/menus/UIDatamManager.h"

class UIReadImage : public Component {
 public:
  static inline Ref<UIReadImage> _instance;

  void Created() override { _instance = this; }

  // id: of the chest, the hero's type or the piece of equipment; other kinds need none.
  static const Sprite* ReadAllResourcesIcon(AllResouresIcon type, int id = 0);
  static const Sprite* ReadRoleQualityIcon(int index);
  static const Sprite* ReadMilitaryRankIcon(int value);
  static const Sprite* ReadAirDropIcon(int type);
  static const Sprite* ReadDefenseIcon(int type);

  static const Sprite* ReadUISprite(const std::string& path, const std::string& out_error);
  static std::string GetRoleIconPath(int type);  // the name of a hero's portrait, with his rank
};
