// The chapters of the game as a column of cards over the map: how far each has come, the gifts on
// the way, and the way to its board. It shows the easy chapters or the hard ones, never both, and
// its cards exist only while it is open.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Button;
class ChapterItem;
class ScrollView;
class Text;

class ChapterControl : public Component {
 public:
  static inline Ref<ChapterControl> _instance;
  enum Gate { kNothing = 1, kGiftsOnly, kEverything };  // what the tutorial lets be touched

  // set in the scene file: on the map
  Ref<SceneObject> openchapter_button;
  Ref<Text> chapter_number, chapter_text;  // on it
  Ref<Button> SwitchButton;                // easy or hard chapters
  Ref<SceneObject> exp_Icon;               // where experience flies
  // the panel
  Ref<SceneObject> Chapter_Root, BG_Mask, title_root;
  Ref<Button> close_button;
  Ref<SceneObject> chapter_parent, chapter_obj;  // the column, and the template of its cards
  Ref<SceneObject> more_chapter;                 // its last card, kept hidden
  Ref<SceneObject> mask;                         // no taps while the cards arrive
  Ref<SceneObject> lockanimal_root;              // presents a chapter that has just opened
  FIELDS(openchapter_button, chapter_number, chapter_text, SwitchButton, exp_Icon, Chapter_Root,
         BG_Mask, title_root, close_button, chapter_parent, chapter_obj, more_chapter, mask,
         lockanimal_root)
  OPERATIONS(OpenChapterPlane, CloseChapterPlane)

  std::vector<Ref<ChapterItem>> chapter_obj_list;
  int new_chapter_ID = -1;  // to be played next
  int now_chapter_ID = -1;  // on the board
  bool is_open_chapter = false;
  bool is_open_updatamapitem = false;  // the next board is another chapter's
  bool is_lockanimal = false;          // a new chapter is being presented

  void Created() override { _instance = this; }
  void Started() override;
  void GetText();

  // The button on the map
  void IsDisplayRed();
  int GetUncollectedNumber() const;  // gifts that wait
  static bool ISReceiveReward(int index, int chapter);

  // The panel
  void OpenChapterPlane();
  void CloseChapterPlane();
  void Notouch(int type, int chapter);              // type: a Gate
  SceneObject* GetRewardButton(int chapter) const;  // its first gift; none without its card
  void LockAnimalBegin();                           // a chapter was passed: the next one opens

  // The board
  void initMap(int chapter);  // clears it; that chapter's is laid out a moment later
  void SwitchMode();
  void HarderOpen();
  void EasyOpen();
  void Tint(Color color, const char* light);  // the map and the panel
  ChapterItem* CardOf(int chapter) const;     // or none

 private:
  void DisplayChapterButton();
  void FullScence();
  void ChangeChapterText();
  void SetData();
  ChapterItem* CloneChapterItem();
  void ChearChapter();
  void ChapterLocation();
  ScrollView& Column() const;
  void UpDataMapItem();
  void Zoom(float begin, float end);
  Routine MoveCamera(float begin, float end);
  Routine OpenChapterAnimal();
  Routine LockAnimal();

  float boardView_ = 60;  // degrees: the camera's field of view over the map
};
