// How far the player has come: chapters passed, open and locked, their gifts, and how each tile of
// the boards looks. Chapters 1001 to 1014 are the easy ones, hard ones begin at 1015.
#pragma once
#include "game/foundation/saves/SavingManager.h"
#include "game/foundation/tables/ReadChapterData.h"
#include "game/profile/PlayerSaveData.h"

struct ChapterData {  // reckoned anew from the passed stages
  int _id = 0;
  int _all_number = 0, _pass_number = 0;
  List<int> _stage_id_list;
  List<int> _pass_id_list;  // in the order of first passing
  int type = 0;             // 0 easy, 1 hard
  bool IsHaveStageId(int stage) const { return _stage_id_list.Contains(stage); }
};

struct ChapterSaveData {
  Map<int, List<int>> _chapter_data;  // gifts taken, counted from 1
  Map<int, List<StagePointData>> _stage_mode_list;
  FIELDS(_chapter_data, _stage_mode_list)
};

class ChapterDataManager : public SavingManager<ChapterSaveData> {
 public:
  static inline Ref<ChapterDataManager> _instance;
  std::vector<ChapterData> _chapter_data_list;  // in table order

  ChapterDataManager();
  void Created() override { _instance = this; }
  void Started() override;
  void InitChapter();  // an entry for every chapter of the table
  void UpdateChapterData();

  bool IsPassChapter(int chapter) const;
  static bool AreHardOnesOpen();
  enum State { Locked, Open, Passed };
  int GetChapterState(int chapter) const;
  int GetLastPassChater() const;  // the chapter that the map shows first
  int GetPassChapterNumber() const;
  const ChapterData* GetChapterDataByID(int chapter) const;  // or none
  float GetChapterProByID(int chapter) const;
  List<int> GetChapterRewardByID(int chapter) const;
  bool IsReceiveAll(int chapter) const;
  void ReceiveChapterReward(int chapter, int index);

  // The first one stays.
  void SetStagePointMode(int chapter, StagePoint point, const StageMode& mode);
  void ChangeStagePointMode(int chapter, StagePoint point, const StageMode& mode);
  const StageMode* GetStagePointMode(int chapter, StagePoint point) const;
  bool IsOnline() const;  // every gift of the easy chapters is taken
  void IsClear();

 protected:
  void StartAnew() override { InitChapter(); }
  void Repair() override;
  void Complete(bool) override { InitChapter(); }
};

inline ChapterDataManager& Chapters() { return *ChapterDataManager::_instance; }
