// What lies on the street until the leader comes near: each kind is a row of DropKind.cpp.
#pragma once
#include <cstdint>

#include "engine/object/Ref.h"
#include "game/battle/drops/DropType.h"

class DropItemData;
class DropItemManage;
class SceneObject;
class StageDataManage;

struct DropKind {
  DropType type = DropType::None;
  Ref<SceneObject> DropItemManage::*look = nullptr;  // its template; chests have one for each rank

  // Either it is counted and paid with the result; answers what it is worth in this battle.
  int64_t (*count)(StageDataManage&, int64_t number) = nullptr;
  // Or it works at once, where it lies.
  void (*use)(DropItemData&) = nullptr;

  bool sparkles = false;  // its effect plays on when its model is gone
  int range = 20;         // units from which it comes to the leader
  float rests = 0;        // seconds before anybody may take it
  bool spoils = false;    // blinks and vanishes after 20 s; others come by themselves then

  static const DropKind& Of(DropType type);  // None: has no look
};
