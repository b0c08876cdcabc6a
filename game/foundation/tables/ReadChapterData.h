// Chapters: which stages they hold and what passing them pays.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"
#include "game/foundation/tables/RewardData.h"

namespace DataStruct {

struct ChapterStruct {
  int ID = 0;
  int Icon = 0;
  Cell Stage_List;
  List<int> _stage_list;
  int Pass_Stage = 0;  // whoever passed it has passed the chapter
  Cell Reward;
  List<RewardData> _reward_list;
  int type = 0;  // 0 easy, 1 hard
  FIELDS(ID, Icon, Stage_List, Pass_Stage, Reward, type)
};

}  // namespace DataStruct

class ReadChapterData : public Component {
 public:
  static inline Ref<ReadChapterData> _instance;
  Map<int, DataStruct::ChapterStruct> ChapterDataList;

  void Created() override;
  const DataStruct::ChapterStruct& GetDataByID(int _id) const;
};
