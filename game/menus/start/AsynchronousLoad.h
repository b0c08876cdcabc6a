// Changes the scene behind the loading screen, which shows a tip and stays long enough to read it.
// It runs on real time: a card that it covers may have stopped the game's.
#pragma once
#include "engine/object/Component.h"

class Text;

class AsynchronousLoad : public Component {
 public:
  static inline Ref<AsynchronousLoad> _instance;
  Ref<SceneObject> loading_plane;  // its child "游戏小提示" shows the tip
  bool is_begin = false;           // a scene is being loaded
  FIELDS(loading_plane)

  void Created() override { _instance = this; }
  void Update() override;
  bool GoesOnInPause() const override { return true; }
  Routine loadScene(std::string scene);
  Text& Tip() const;

 private:
  void ChooseTip();
  std::string scene_;
  int _index = 0;           // the tip shown last
  bool isMainTip_ = false;  // it comes often, but never twice running
  int _nowprocess = 0;      // 0 to 100, one a frame
};
