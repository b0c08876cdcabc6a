// The libraries from which a day's tasks are drawn.
#pragma once
#include "engine/object/Component.h"
#include "game/foundation/tables/Cell.h"

namespace DataStruct {

struct TaskWeight {
  int _task_id = 0, _weight = 0;
};

struct TaskLibraryStruct {
  int ID = 0;
  int Weight = 0;
  int Add_Weight = 0;  // gained for each draw that passed it over
  Cell Tasks;
  List<TaskWeight> _task_list;
  FIELDS(ID, Weight, Add_Weight, Tasks)
};

}  // namespace DataStruct

class ReadTaskLibraryData : public Component {
 public:
  static inline Ref<ReadTaskLibraryData> _instance;
  std::vector<DataStruct::TaskLibraryStruct> TaskDataList;

  void Created() override;
  const DataStruct::TaskLibraryStruct& GetDataByID(int _id) const;  // or zeros
};
