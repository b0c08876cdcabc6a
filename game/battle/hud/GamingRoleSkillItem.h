// One skill button: a hero's face, the ring that fills while the skill recovers, a glow when it is
// ready and a flash when it fires.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/RoleType.h"

class Image;
struct Skill_Pro;

class GamingRoleSkillItem : public Component {
 public:
  static constexpr float kReady = 0.97f;
  static constexpr Color kDarkRing{0.3254902f, 0.3254902f, 0.32941177f, 1},
      kBrightRing{1, 0.8392157f, 0.09803922f, 1};

  // set in the template
  Ref<SceneObject> root;
  Ref<Image> role_icon_mask, role_icon, role_icon_1, outframe_icon, progress_icon;
  Ref<SceneObject> Effect, goMask0, goMask1;  // the glow; dark and bright face
  FIELDS(root, role_icon_mask, role_icon, role_icon_1, outframe_icon, progress_icon, Effect,
         goMask0, goMask1)

  DataStruct::RoleType roleType{};
  int _index = 0;      // place in the column, from 1 at its lower end
  float _cd_time = 0;  // 1 is ready
  bool is_cd = true;
  bool is_close_animal = false, is_open_animal = false;  // the flash or the ready hop runs

  void Disabled() override;

  void SetData(const Skill_Pro& skill, int index, bool is_updata);
  void EffectControl();
  void UpdataCDProgress(float progress, float);
  void TurnBlack();
  void TurnWhite();
  Routine CloseAnimtion();
  Routine OpenAnimtion();

 private:
  void ShowFace(DataStruct::RoleType hero);
};
