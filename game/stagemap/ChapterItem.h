// The card of one chapter.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Button;
class Image;
class Text;
struct ChapterData;

class ChapterItem : public Component {
 public:
  // set in the template
  Ref<Image> chapter_bg, boss_icon, chapter_outframe;
  Ref<SceneObject> location_icon, progress_root, lock_obj, lock_effect, complete;
  Ref<Text> chapter_text, progress_text;
  Ref<Image> progress_image;
  std::vector<Ref<Button>> reward_list;
  FIELDS(chapter_bg, boss_icon, chapter_outframe, location_icon, progress_root, lock_obj,
         lock_effect, complete, chapter_text, progress_text, progress_image, reward_list)
  OPERATIONS(Choose, ReceiveReward)

  int chapter_ID = 0;
  bool notouch_reward = false, notouch_click = false;  // the tutorial holds them

  void SetData(int chapter);
  void Choose();
  void ReceiveReward(int index);  // from 1
  Routine LockAnimal();           // the card gets its colours

 private:
  void SetRewardData(const ChapterData& data, bool unlocked);
  bool IsReached(const ChapterData& data, int index) const;
  void Paint(bool unlocked);
};
