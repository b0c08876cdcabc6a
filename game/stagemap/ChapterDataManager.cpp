/*
 * Reckons how far the player is through the chapters, and keeps the gifts taken and the look of
 * board tiles in the save. Started loads the save and makes one record per table row, whose pass
 * counts stay at zero until UpdateChapterData fills them from the passed stages. Passed, open and
 * locked aren't stored: they are worked out on each call from the passed stages and the table
 * order of the records. Taking a gift calls SaveData itself, while changes to tiles only touch the
 * data in memory.
 */
#include "game/stagemap/ChapterDataManager.h"

#include "game/battle/Mode.h"
#include "game/battle/survival/SurviveStageDataManage.h"
#include "game/foundation/Landmarks.h"
#include "game/foundation/tables/ReadStageStaticData.h"
#include "game/profile/PlayerDataManage.h"
#include "game/stagemap/StageStruct.h"

REGISTER(ChapterDataManager, Component)

ChapterDataManager::ChapterDataManager() : SavingManager("ChapterDataManager.json") {}

using DataStruct::ChapterStruct;
using DataStruct::PlayType;

namespace {
const ChapterStruct& Row(int chapter) { return ReadChapterData::_instance->GetDataByID(chapter); }
}  // namespace

void ChapterDataManager::Started() {
  LoadingData();
  for (const auto& [id, row] : ReadChapterData::_instance->ChapterDataList)
    _chapter_data_list.push_back({id, row._stage_list.Count(), 0, row._stage_list, {}, row.type});
}

void ChapterDataManager::Repair() {
  const auto isChapter = [](int id) {
    return ReadChapterData::_instance->ChapterDataList.Contains(id);
  };
  // Chapters outside the table are sifted out first, because the loop below looks up the table row
  // of each one left.
  KeepKnown(_save_data, unknown_, &ChapterSaveData::_chapter_data, isChapter);
  KeepKnown(_save_data, unknown_, &ChapterSaveData::_stage_mode_list, isChapter);
  for (auto& [id, taken] : _save_data._chapter_data) {
    KeepIf(taken,
           [gifts = Row(id)._reward_list.Count()](int gift) { return gift >= 1 && gift <= gifts; });
    // IsReceiveAll compares lengths, so a repeat would count as one more gift: 1, 1, 2 would pass
    // for all three.
    DropRepeated(taken);
  }
}

// Indexing adds an empty list where a chapter has none yet. ReceiveChapterReward does nothing for
// a chapter without an entry, so a chapter new to the table depends on this.
void ChapterDataManager::InitChapter() {
  for (const auto& [id, row] : ReadChapterData::_instance->ChapterDataList) {
    _save_data._chapter_data[id];
    _save_data._stage_mode_list[id];
  }
}

// Clears the old counts first, so it can run again after a new pass without adding to them. A
// stage is credited to the first chapter that lists it.
void ChapterDataManager::UpdateChapterData() {
  for (ChapterData& chapter : _chapter_data_list) {
    chapter._pass_number = 0;
    chapter._pass_id_list.clear();
  }
  for (int stage : PassedStages()) {
    for (ChapterData& chapter : _chapter_data_list) {
      if (!chapter.IsHaveStageId(stage)) continue;
      chapter._pass_number++;
      chapter._pass_id_list.Add(stage);
      break;
    }
  }
  // Survival stages count by whether their survival chapter is passed. They raise _pass_number but
  // aren't entered in _pass_id_list.
  for (ChapterData& chapter : _chapter_data_list) {
    for (int stage : chapter._stage_id_list) {
      const PlayType mode = ReadStageStaticData::_instance->GetDataByID(stage).Play_Type;
      if (!IsSurvival(mode)) continue;
      if (SurviveStageDataManage::_instance &&
          SurviveStageDataManage::_instance->IsPass(SurvivalChapterOf(mode)))
        chapter._pass_number++;
    }
  }
}

bool ChapterDataManager::AreHardOnesOpen() { return PassedStages().Contains(kLastEasyStage); }

// One stage decides, the row's Pass_Stage, so a chapter can be passed before its bar is full.
bool ChapterDataManager::IsPassChapter(int chapter) const {
  return PlayerDataManage::_instance && PassedStages().Contains(Row(chapter).Pass_Stage);
}

// The first chapter in the table is never locked, later ones wait for the one just before them,
// and an unknown ID counts as locked.
int ChapterDataManager::GetChapterState(int chapter) const {
  for (size_t i = 0; i < _chapter_data_list.size(); i++) {
    if (_chapter_data_list[i]._id != chapter) continue;
    if (i > 0 && !IsPassChapter(_chapter_data_list[i - 1]._id)) return Locked;
    return IsPassChapter(chapter) ? Passed : Open;
  }
  return Locked;
}

// Gives the chapter after the last passed one: with 1001 and 1002 passed, 1003. If the very last
// is passed, it stays there. While IsHard is 0, a hard result falls back to the last easy chapter;
// an empty table gives 0.
int ChapterDataManager::GetLastPassChater() const {
  if (_chapter_data_list.empty()) return 0;
  int chapter = _chapter_data_list.front()._id;
  for (size_t i = 0; i + 1 < _chapter_data_list.size(); i++)
    if (IsPassChapter(_chapter_data_list[i]._id)) chapter = _chapter_data_list[i + 1]._id;
  if (chapter < kFirstHardChapter || Player()._save_data.IsHard != 0) return chapter;
  return kFirstHardChapter - 1;
}

int ChapterDataManager::GetPassChapterNumber() const {
  return static_cast<int>(
      std::count_if(_chapter_data_list.begin(), _chapter_data_list.end(),
                    [&](const ChapterData& chapter) { return IsPassChapter(chapter._id); }));
}

const ChapterData* ChapterDataManager::GetChapterDataByID(int chapter) const {
  for (const ChapterData& one : _chapter_data_list)
    if (one._id == chapter) return &one;
  return nullptr;
}

float ChapterDataManager::GetChapterProByID(int chapter) const {
  const ChapterData* data = GetChapterDataByID(chapter);
  return data && data->_all_number > 0
             ? static_cast<float>(data->_pass_number) / static_cast<float>(data->_all_number)
             : 0;
}

List<int> ChapterDataManager::GetChapterRewardByID(int chapter) const {
  const List<int>* taken = _save_data._chapter_data.Find(chapter);
  return taken ? *taken : List<int>();
}

bool ChapterDataManager::IsReceiveAll(int chapter) const {
  return Row(chapter)._reward_list.size() == GetChapterRewardByID(chapter).size();
}

// The caller makes sure that the gift is reached and not yet taken, as ChapterItem::ReceiveReward
// does; here only the range of the index is checked.
void ChapterDataManager::ReceiveChapterReward(int chapter, int index) {
  List<int>* taken = _save_data._chapter_data.Find(chapter);
  const auto& gifts = Row(chapter)._reward_list;
  if (!taken || index < 1 || index > gifts.Count()) return;
  if (gifts[index - 1]._type == 1) Player().ChangeUserExp(gifts[index - 1]._number, false);
  taken->Add(index);
  SaveData(false);
}

void ChapterDataManager::SetStagePointMode(int chapter, StagePoint point, const StageMode& mode) {
  if (!GetStagePointMode(chapter, point)) _save_data._stage_mode_list[chapter].Add({mode, point});
}

void ChapterDataManager::ChangeStagePointMode(int chapter, StagePoint point,
                                              const StageMode& mode) {
  for (StagePointData& tile : _save_data._stage_mode_list[chapter])
    if (tile._point == point) tile._mode = mode;
}

const StageMode* ChapterDataManager::GetStagePointMode(int chapter, StagePoint point) const {
  if (const List<StagePointData>* tiles = _save_data._stage_mode_list.Find(chapter))
    for (const StagePointData& tile : *tiles)
      if (tile._point == point) return &tile._mode;
  return nullptr;
}

// Counts on three gifts per easy chapter: with 14 such chapters, 42 must be taken.
bool ChapterDataManager::IsOnline() const {
  size_t taken = 0, easy = 0;
  for (const auto& [chapter, gifts] : _save_data._chapter_data)
    if (chapter < kFirstHardChapter) taken += gifts.size();
  for (const ChapterData& chapter : _chapter_data_list) easy += chapter.type == 0;
  return taken == 3 * easy;
}

void ChapterDataManager::IsClear() {
  _save_data._chapter_data[kFirstHardChapter - 1].Remove(3);
  SaveData(false);
}
