// Chests: what kind they are, how long they take to open and what is in them.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"

namespace DataStruct {

enum class ChestType {
  CHEST_GOlD = 1,
  CHEST_DIAMOND,
  CHEST_PIECE,  // cards: hero fragments
  ROLE_EQ       // equipment
};

enum class ChestOpenType { Free = 1, Diamond, Ads };

struct ChestReward {
  int _id = 0;  // hero type in a card chest, equipment id in an equipment chest
  int _weight = 0;
};

struct ChestStruct {
  int ID = 0;
  ChestType Type{};
  ChestOpenType Open_Type{};
  Cell Number;  // "5|10" goes into the next two
  int min_number = 0, max_number = 0;
  int Rank = 0;
  int PeopleNumber = 0;  // heroes that a card chest picks
  Cell Content;
  List<ChestReward> _reward_list;
  int Time = 0;   // seconds until it opens
  int UP_ID = 0;  // the better chest it can become; 0: none
  FIELDS(ID, Type, Open_Type, Number, min_number, max_number, Rank, PeopleNumber, Content, Time,
         UP_ID)

  static constexpr int kNothingDrawn = 9999;
  // What is in it now, drawn among what the player can still use (rewards/ChestDraws.cpp).
  std::vector<int> GetRoleIDFragment() const;  // hero types, one for each fragment
  int GetRoleFragment() const;                 // an equipment id
  struct Share {
    int id = 0;  // hero type or equipment id
    double part = 0;
  };
  std::vector<Share> Shares() const;  // how much of what is drawn is whose; 1 together
};

}  // namespace DataStruct

class ReadChestData : public Component {
 public:
  static inline Ref<ReadChestData> _instance;
  Map<int, DataStruct::ChestStruct> ChestDataList;

  void Created() override;
  const DataStruct::ChestStruct& GetDataByID(int _id) const;
};
