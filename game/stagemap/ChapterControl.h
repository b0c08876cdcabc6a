// The chapters of the game as a column of cards over the map: how far each has come, the gifts on
// the way, and the way to its board.
#pragma once
#include <vector>

#include "engine/object/Component.h"

class Button;
class ChapterItem;
class Image;
class ScrollView;
class Text;

class ChapterControl : public Component {
 public:
  static inline Ref<ChapterControl> _instance;

  // set in the scene file
  Ref<SceneObject> Chapter_Root;
  Ref<SceneObject> openchapter_button, red_dot;
  Ref<Text> chapter_number, chapter_text;
  Ref<SceneObject> chapter_parent, chapter_obj;  // the column, and the template of its cards
  Ref<ScrollView> column;
  Ref<SceneObject> mask;      // no taps while the cards arrive
  Ref<SceneObject> exp_Icon;  // where experience flies
  Ref<SceneObject> lockanimal_root;
  Ref<ChapterItem> lockanimal_card;
  Ref<Button> SwitchButton;  // easy or hard chapters
  FIELDS(Chapter_Root, openchapter_button, red_dot, chapter_number, chapter_text, chapter_parent,
         chapter_obj, column, mask, exp_Icon, lockanimal_root, lockanimal_card, SwitchButton)
  OPERATIONS(OpenChapterPlane, CloseChapterPlane, SwitchMode)

  int new_chapter_ID = -1;  // to be played next
  int now_chapter_ID = -1;  // on the board
  bool is_open_chapter = false;
  bool is_open_updatamapitem = false;  // the next board is another chapter's
  bool is_lockanimal = false;

  void Created() override { _instance = this; }
  void Started() override;
  void OpenChapterPlane();
  void CloseChapterPlane();
  void ChangeChapterText();
  void IsDisplayRed();
  int GetUncollectedNumber() const;  // gifts that wait
  SceneObject* GetRewardButton(int chapter) const;
  void Notouch(int type,
               int chapter);  // the tutorial: 1 nothing works, 2 one chapter's gifts, 3 everything
  void ShowBoard(int chapter);
  void SwitchMode();
  void Tint(bool hard);
  void LockAnimalBegin();  // a chapter was passed: the next one opens
  static std::string NameOf(int chapter);

 private:
  void SetData();
  void DisplayChapterButton();
  void ChapterLocation();
  void RebuildBoard();
  void LookFrom(float view);  // the camera's angle
  Routine MoveCamera(float end);
  Routine LockAnimal();
  std::vector<Ref<ChapterItem>> chapter_obj_list;
  float boardView_ = 50;  // the camera's angle over the map
};
