#include "game/menus/start/AsynchronousLoad.h"

#include "engine/content/Blueprint.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/platform/Log.h"
#include "engine/time/Chance.h"
#include "engine/ui/Text.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/menus/UIDatamManager.h"

REGISTER(AsynchronousLoad, Component)

namespace {
constexpr int kFramesShown = 100;  // at least, however fast the scene is built
constexpr int kTips = 14, kMainTip = 15;
}  // namespace

Text& AsynchronousLoad::Tip() const { return *loading_plane->FindDeep("游戏小提示")->Get<Text>(); }

void AsynchronousLoad::ChooseTip() {
  int tip = _index;
  for (int i = 0; i < 100 && tip == _index; i++) tip = Chance::Int(1, kTips + 1);
  if (tip == _index) return Error("AsynchronousLoad", "产生随机提示 死循环");
  _index = tip;
  Text& text = Tip();
  isMainTip_ = Chance::Int(0, 2) != 0 && !isMainTip_;
  text.SetText(GetText("UI", "LoadTip" + std::to_string(isMainTip_ ? kMainTip : tip)));
  text.fontSize =
      ByLanguage({{Chinese, 30}, {Korean, 30}, {English, 30}, {Japanese, 30}, {French, 30}}, 24);
  text.lineSpacing = 1.2f;
}

Routine AsynchronousLoad::loadScene(std::string scene) {
  ChooseTip();
  co_await RealSeconds(0.4f);
  if (is_begin) co_return;
  scene_ = scene;
  _nowprocess = 0;
  is_begin = true;
}

void AsynchronousLoad::Update() {
  if (!is_begin || ++_nowprocess < kFramesShown) return;
  is_begin = false;
  if (HasTemplate("Scene/" + scene_))
    World::LoadScene(scene_);
  else
    Error("AsynchronousLoad", "there is no scene '{}'; staying here", scene_);
  UIDatamManager::_instance->CallLaterReal(&UIDatamManager::CloseLoad, 0.4f);
}
