// The bar of a chapter stage: one piece for each wave, as long as its share of all enemies, filled
// as they come out. Bosses have their own picture in front of it.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Sprite;

struct GameProgressStruct {
  float proportion = 0;  // of all enemies
  float length = 0;
  int boss_id = 0;  // above 0: a boss wave
  int face = 0;     // the number of his model
  Ref<SceneObject> obj;
  bool is_complete = false;
  float temp_proportion = 0;  // with all before it
};

class GameProgress : public Component {
 public:
  static inline Ref<GameProgress> _instance;

  // set in the template
  Ref<SceneObject> public_gameprogress_parent, public_gameprogress_obj;
  const Sprite *public_Icon = nullptr, *Boss_Icon = nullptr;  // lit
  float gameprogress_alllength = 620;
  FIELDS(public_gameprogress_parent, public_gameprogress_obj, public_Icon, Boss_Icon,
         gameprogress_alllength)

  std::vector<GameProgressStruct> publicProgress_list;
  float gameprogress_public_width = 0, gameprogress_boss_width = 0;  // of the icons
  float gameprogress_templength = 0;
  bool is_Updata_public = false;
  float temp_PublicProgress_value = 0;

  void Created() override;
  void Update() override;

  void SetData(const std::vector<GameProgressStruct>& waves);  // their shares sum to 1
  void UpdataPublicProgress(float value);                      // 1: the last enemy is out
  void InitChallengeModelBossCaution();                        // a boss comes
  void DestroyPublicProgress();

 private:
  void ClonePublicProgress();
  void SetPublicProgressLength(SceneObject* piece, float length);
  void SetPublicProgressIcon(const GameProgressStruct& wave);
  void Fill(const GameProgressStruct& wave, float part);
  void Light(const GameProgressStruct& wave);
  static void ScaleAnimal(SceneObject* icon);
  SceneObject* IconOf(const GameProgressStruct& wave) const;
  const Sprite* FaceOf(const GameProgressStruct& wave) const;
  Routine CloseBossCaution();
};
