// One drop: hops out, lies there, flies to the leader when he comes near. Credited exactly once.
#pragma once
#include "engine/object/Component.h"
#include "game/battle/drops/DropType.h"

struct DropKind;

class DropItemData : public Component {
 public:
  Ref<SceneObject> _get_effect;   // sparks of the pickup, also on a healed hero
  Ref<SceneObject> _get_obj;      // the model
  Ref<SceneObject> _buff_effect;  // glow of a chest that landed
  Ref<SceneObject> _down_effect;  // its landing
  FIELDS(_get_effect, _get_obj, Optional(_buff_effect), Optional(_down_effect))

  void SetDataByType(DropType type, int number);
  void SetTargetAndGet(SceneObject* collector);  // somebody else than the leader fetches it
  void OpenBeiserMove(bool spread) { StartRoutine(&DropItemData::MoveByBeizer, spread); }
  void GameOverDrop();
  void RewardDrop();
  void RestoreHPByOne();

  // Adds an amount to the running battle's tally and answers what it was worth there.
  static int64_t Credit(DropType type, int64_t number);
  static void Collect(DropType type, int64_t number);  // the same; the player sees and hears it

  void Started() override;
  void Update() override;

  DropType _drop_type = DropType::None;
  int _drop_number = 0;  // of a chest: its id
  bool _is_receive = false;

 private:
  const DropKind& Kind() const;
  Routine MoveByBeizer(bool spread);
  Routine Starblink();
  void ShowBuffEffect();
  void Fly();
  void Lie();
  void Finish(bool rewarded);

  Ref<SceneObject> _target_obj;  // who fetches it
  bool is_to_target = false, is_move_over = false, is_bezier_over = false,
       _is_change_target = false;
  bool _is_blink = false, _is_can_get = true;
  vec3 _start_point{0};
  float _move_pro = 0;
  float _time_cd = 20;     // seconds until it comes by itself
  float _is_can_time = 0;  // seconds until it can be fetched
};
