#include "game/menus/MainSceneGuide.h"

#include "engine/animation/Animator.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "game/foundation/ToolControler.h"
#include "game/menus/LayerControler.h"
#include "game/stagemap/ChapterControl.h"
#include "game/stagemap/MapControl.h"
#include "game/stagemap/MapGeneration.h"

REGISTER(MainSceneGuide, Component)

vec2 MainSceneGuide::InOwnSpace(SceneObject* control) const {
  return vec2(ToolControler::LocalPositonToLocalPosition(control, object));
}

void MainSceneGuide::Shut(vec2 light, float reach) {
  const vec2 screen = ui::ScreenSize(), low = light - reach, high = light + reach;
  const vec4 areas[] = {{0, 0, low.x, screen.y},
                        {high.x, 0, screen},
                        {low.x, 0, high.x, low.y},
                        {low.x, high.y, high.x, screen.y}};
  for (int i = 0; i < 4; i++) {
    const vec2 from(areas[i]), to(areas[i].z, areas[i].w);
    RectOf(*shutters->Child(i)).SetSize(glm::max(to - from, vec2(0)));
    shutters->Child(i)->SetLocalPosition(vec3((from + to - screen) / 2.f, 0));
  }
  shutters->Show(true);
}

void MainSceneGuide::Light(vec2 part, float toScale, std::function<void()> then) {
  mask->object->Show(true);
  Shut(part * ui::ScreenSize(), toScale * ui::ScreenSize().y);
  handeNode->Show(false);
  Material& light = mask->OwnMaterial();
  light.SetFloat("_U", part.x);
  light.SetFloat("_V", part.y);
  CountTo(this, 1, toScale, animTime, [this](float scale) {
    mask->OwnMaterial().SetFloat("_scale", scale);
  }).Then(std::move(then));
}

void MainSceneGuide::ShowHand(vec2 place) {
  handeNode->SetLocalPosition(vec3(place, 0));
  const float lowerEdge = -ui::ScreenSize().y / 2;
  handeNode->SetLocalEuler(
      {0, 0, place.y < lowerEdge + 260 ? 150.f : 0.f});  // down there it comes from above
  handeNode->Show(true);
  Animator* hand = handeNode->Get<Animator>();
  hand->Enable(true);
  hand->Play("HandMove");
}

void MainSceneGuide::ShowThisGuideInfo(SceneObject* icon) {
  LayerControler::_instence->CloseAllButton(true);
  Light(RectOf(*icon).Middle() / ui::ScreenSize(), 0.049f,
        [this, place = InOwnSpace(icon) + vec2(12, 36)] {
          ShowHand(place);
          LayerControler::_instence->OpenInformationButton();
        });
}

void MainSceneGuide::PointAtTile(SceneObject* tile, float scale, std::function<void()> then) {
  ChapterControl::_instance->CloseChapterPlane();  // it may lie over the board
  const vec2 point = ui::ScreenPoint(*tile), screen = ui::ScreenSize();
  Light(point / screen, scale, [this, point, screen, then = std::move(then)] {
    ShowHand(point - screen * 0.5f + vec2(80, 0));
    if (then) then();
  });
}

void MainSceneGuide::ShowThisGuideShovelMap() {
  SceneObject* tile = MapGeneration::_instance->GetFristMap(1001);
  if (!tile) return LayerControler::_instence->OpenAllButton();  // another chapter's board
  LayerControler::_instence->CloseAllButton(true);
  PointAtTile(tile, 0.114f, [] { LayerControler::_instence->OpenMapOneShovelButton(); });
}

void MainSceneGuide::ShowThisGuideShovelButton() {
  Light(RectOf(*shovelButton->object).Middle() / ui::ScreenSize(), 0.075f,
        [this] { ShowHand(InOwnSpace(shovelButton->object) + vec2(80, -20)); });
  LayerControler::_instence->OpenMapOneShovelButton();
  MapControl::_instance->ControlBeginButtonClick(true, true, true, false);
}

void MainSceneGuide::PointToPoint(SceneObject* control, float toScale) {
  LayerControler::_instence->CloseAllButton(true);
  Light(ui::ScreenPoint(*control) / ui::ScreenSize(), toScale,
        [this, place = InOwnSpace(control) + vec2(60, -40)] { ShowHand(place); });
}

void MainSceneGuide::PointToPointMap(SceneObject* tile, float scale) {
  LayerControler::_instence->CloseAllButton(false);
  PointAtTile(tile, scale, nullptr);
}

void MainSceneGuide::CloseThisGuide() {
  handeNode->Get<Animator>()->Enable(false);
  mask->object->Show(false);
  shutters->Show(false);
  handeNode->Show(false);
  LayerControler::_instence->OpenAllButton();
}

bool MainSceneGuide::IsPointing() const { return mask->object->IsVisible(); }
vec2 MainSceneGuide::Lit() const {
  const Material& light = mask->OwnMaterial();
  return vec2(light.Float("_U"), light.Float("_V")) * ui::ScreenSize();
}
