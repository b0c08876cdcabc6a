// The figure of a boss on its tile of the map. The tile tells it when to land and when to fall.
#pragma once
#include <string>
#include <vector>

#include "engine/object/Component.h"

class Figure;
class Material;
class Particles;

class UIBossItem : public Component {
 public:
  // set in the template
  std::vector<Ref<Figure>> _obj_material_list;  // the first one's looks are switched
  Ref<Particles> bossdrop_effect;
  std::vector<const Material*> _material;  // by skin
  FIELDS(_obj_material_list, bossdrop_effect, _material)

  Ref<SceneObject> map_obj;  // the tile it stands on

  // Its look
  enum Look { Gray, Sketch };
  void ModifyMapMaterial(int boss, bool endsChapter);
  void SetMaterial(Look look, float value);
  void SetMaterialColor(const std::string& color, Look look);
  void SetMaterialAnim(float transition);
  const Material* GetBossMaterial() const;

  void BossDropAnimal();    // it lands
  Routine BossDieAnimal();  // falls, blinks, is gone

 private:
  Material& FirstMaterial();
  void BossDropEffect();
  void BossDropEnd();
  Routine BossTwinkle();
};
