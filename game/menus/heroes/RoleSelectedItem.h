// One place in the squad's row: a hero's card, an empty place, or a locked one. The empty and the
// locked ones lie underneath for good; cards come and go on top of them.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"

class Image;
class Text;

class RoleSelectedItem : public Component {
 public:
  // set in the template
  Ref<SceneObject> role_plane, role_lock;    // the card; its padlock: he must go
  Ref<SceneObject> empty_plane, empty_lock;  // the place; its padlock: beyond the limit
  Ref<Image> bg_image, role_icon, quality_icon;
  Ref<Text> level_text;
  FIELDS(role_plane, role_lock, empty_plane, empty_lock, bg_image, role_icon, quality_icon,
         level_text)
  OPERATIONS(Click, OpenSelectedEnd, DestroyThis)

  DataStruct::RoleType _roletype{};
  bool is_roldata = false;   // holds a hero
  bool is_lockrole = false;  // who must go
  bool is_unlock = false;    // lies within the limit
  bool is_destory = false;   // is leaving

  void SetData(DataStruct::RoleType role_type, bool holds, bool compulsory, bool usable);
  void Click();
  void OpenSelected();    // the card arrives
  void CancelSelected();  // it leaves, and the others close up

  // at the ends of its clips
  void OpenSelectedEnd();
  void DestroyThis();

 private:
  void Play(const char* state);
};
