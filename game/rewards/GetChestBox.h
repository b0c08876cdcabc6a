// A chest that was won flies in a bow to the chest tab.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Image;

class GetChestBox : public Component {
 public:
  static inline Ref<GetChestBox> _instence;
  Ref<Image> chestBoxIcon;     // the first icon, and the template of the others
  Ref<SceneObject> targetPos;  // marker at the tab
  FIELDS(chestBoxIcon, targetPos)

  std::vector<Ref<Image>> chestBoxIconList;  // all icons; the hidden ones are free

  void Created() override { _instence = this; }
  void Started() override { chestBoxIconList = {chestBoxIcon}; }
  void StartAnim(SceneObject* begenObj, int iconID);

 private:
  Image* FreeIcon();
  Routine BesierIE(Ref<Image> icon, vec3 start, vec3 control, vec3 end);
};
