// The card of one chapter: its world, its boss, how far it has come, and up to three gifts that lie
// along its bar. A tap on it shows the chapter's board. Locked cards are unpainted plastic.
#pragma once
#include <vector>

#include "engine/object/Component.h"
#include "game/stagemap/ChapterDataManager.h"

class Button;
class Image;
class Material;
class Sprite;
class Text;

class ChapterItem : public Component {
 public:
  // set in the template
  Ref<Image> chapter_bg;  // its button is the card's
  Ref<Image> boss_icon, chapter_outframe;
  Ref<SceneObject> location_icon;  // "you are here"
  Ref<SceneObject> new_icon;       // "go here"
  Ref<Text> chapter_text, complete_text;
  Ref<SceneObject> progress_root, progress_image;
  Ref<Text> progress_text;
  std::vector<Ref<Button>> reward_list;
  Ref<SceneObject> lock_obj, lock_effect;
  Ref<Text> lock_text;
  const Material* black_material = nullptr;
  FIELDS(chapter_bg, boss_icon, chapter_outframe, location_icon, new_icon, chapter_text,
         complete_text, progress_root, progress_image, progress_text, reward_list, lock_obj,
         lock_effect, lock_text, black_material)
  OPERATIONS(Click, ReceiveReward)

  int chapter_ID = 0;
  int chapter_index = 0;  // from 1
  bool is_unlock = false;
  bool is_complete = false;                            // every gift is taken
  bool is_new = false;                                 // to be played next
  bool is_now = false;                                 // on the board
  bool notouch_reward = false, notouch_click = false;  // the tutorial holds them

  void Started() override;
  void SetData(const ChapterData& data, const DataStruct::ChapterStruct& row);
  void Click();
  void ReceiveReward(int index);  // from 1
  void LocationAniam(bool open);
  Routine LockAnimal();  // the card gets its colours

  static int GetIndexByID(int chapter) { return std::abs(chapter - 1000); }
  static std::string GetChapterStr(int chapter);
  // Gift i of n lies at i / n of the chapter's stages. False for a gift that the chapter lacks.
  static bool IsReached(const ChapterData& chapter, int index);

 private:
  void SetChapterState();
  void SetBGState();
  void Paint(bool unlocked);
  void SetChapterText();
  void SetRewardData();
  void ShowReward(int index);
  void SetLockState();
  void LocationState();
  bool ISReceiveReward(int index) const { return Receive_list.Contains(index); }
  static const char* GetColorStrByIndex(int index);
  static const Sprite* GetRewardIcon(const DataStruct::RewardData& reward);

  ChapterData save_data;
  const DataStruct::ChapterStruct* static_data = nullptr;
  List<int> Receive_list;  // gifts taken: the saved list itself, so it is always up to date
};
