// Airdrops. A flare rises from the leader, a plane crosses the display, and then a crate falls
// where he stands by that time. One for the whole run of the game.
//
//   ItemBoxManager::_instance->LaunchBulletInDefenseModeImme(AirdropType::Battery);  // a turret,
//   now
#pragma once
#include <vector>

#include "engine/object/Component.h"

namespace DataStruct {
enum class AirdropScenes;
enum class AirdropType;
}  // namespace DataStruct

class ItemBoxManager : public Component {
 public:
  static inline Ref<ItemBoxManager> _instance;

  // set in the template
  Ref<SceneObject> _create_obj;     // the crate
  Ref<SceneObject> _open_item_gun;  // the flare
  FIELDS(_create_obj, _open_item_gun)

  static bool MayCome();  // a battle runs, and its squad has a leader

  // What is in it: drawn among the crates of a mode; in tower defense the player has chosen.
  void LaunchBullet(DataStruct::AirdropScenes scene);
  void LaunchBulletInDefenseMode(DataStruct::AirdropType type);
  void LaunchBulletInDefenseModeImme(DataStruct::AirdropType type);  // without flare and plane
  void Cancel();        // what is on its way does not come
  void BattleBegins();  // nothing is left of the last one

  void StartDown();                            // the crate falls
  bool AddBoxByList(int airdrop, vec3 place);  // true: one stands there already
  void RemoveBoxByList(SceneObject* crate);
  void ClearBoxList();
  void GameOverDrop();  // pays what the opened ones held
  bool GetLaunchState() const { return _is_launch; }
  const std::vector<Ref<SceneObject>>& Crates() const { return _item_box_list; }

  void Created() override;
  void Update() override;

 private:
  void Launch(int airdrop);

  std::vector<Ref<SceneObject>> _item_box_list;
  Ref<SceneObject> _launch_obj;  // the flare that rises
  vec3 _start_point{0};
  float _launch_time = 0;  // seconds that it has risen
  bool _is_launch = false;
  int _airDrop_id = 1001;  // the row of the crate that comes
};
