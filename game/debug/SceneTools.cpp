/*
 * Supplies test scenes with labels, moving textures, aimed guns and clicks on the ground.
 * ToolsOnShow joins several helpers: it has the reach of a blow drawn, listens to MouseManager so
 * that a click moves the home, and runs Hop, which drives BezierTool and Basier by turns on one
 * hopper. TestText has to wait for the battle, since its label takes the rotation of the target
 * tip.
 */
#include "game/debug/SceneTools.h"

#include <fmt/format.h>

#include <map>

#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Figure.h"
#include "engine/render/Marks.h"
#include "game/battle/escape/EscapeGameRule.h"
#include "game/debug/Movers.h"
#include "game/debug/Shapes.h"

REGISTER(TestText, Component)
REGISTER(test_uv, Component)
REGISTER(preTE, Component)
REGISTER(TestAnimator, Component)
REGISTER(MouseManager, PointerEvents)
REGISTER(LoadExamples, Component)
REGISTER(NavMeshRenderer, Component)
REGISTER(Ball, Component)
REGISTER(NavmeshController, Component)
REGISTER(ToolsOnShow, Component)

namespace {

constexpr float kLabelScale = 15;
constexpr float kCopyAhead = 1.5f, kFarthestClick = 500;  // units

const std::map<std::string, const char*> kMarkerColors = {{"ZombieKenShi", "red"},
                                                          {"ZombieTiaoLou", "blue"},
                                                          {"ZombieYouZou", "yellow"},
                                                          {"PickPoints", "green"},
                                                          {"RoleLandPoints", "white"}};

const SceneObject* TargetTip() {
  // Null as long as battle, rule or tip is not there; Label asks again each frame.
  const MonsterManage* battle = MonsterManage::_instance;
  const EscapeGameRule* escape = battle ? battle->Get<EscapeGameRule>() : nullptr;
  return escape ? escape->m_TargetTip : nullptr;
}

}  // namespace

Routine TestText::Label() {
  while (!TargetTip()) co_await NextFrame();
  SceneObject* label = World::Instantiate(m_Prefab, object->Position(), TargetTip()->Rotation());
  label->SetScale(kLabelScale);
  label->Show(true);
  const auto text = label->Get<WorldText>();
  text->text = fmt::format("序列：{}", object->Place() + 1);
  const SceneObject* parent = object->Parent();
  // A parent without an entry, or no parent, leaves the colour of the prefab.
  if (const auto color = kMarkerColors.find(parent ? parent->name : "");
      color != kMarkerColors.end())
    text->color = ColorFrom(color->second);
}

void test_uv::Update() {
  Material& material = Get<Visual>()->OwnMaterial();
  const vec4 offset = material.Vector("_MainTex");
  // A fixed step per call, not the time of the frame: the pace follows the frame rate.
  material.SetVector("_MainTex", offset + vec4(x1speed, y1speed, 0, 0) * Time::kStep);
}

void preTE::Started() {
  const vec3 place = object->Position() + object->Forward() * kCopyAhead + object->Right() * right;
  World::Instantiate(Prefab, place);
}

void TestAnimator::LateUpdate() {
  // In LateUpdate, after the Updates, so that targets moved there have their places for this
  // frame.
  Get<Figure>()->Reach("hand", _r_hand_target_obj);
  Get<Figure>()->Reach("hand.L", _l_hand_target_obj);
  _gun_1->LookAt(_r_hand_target_obj->Position());
  _gun_2->LookAt(_l_hand_target_obj->Position());
}

void MouseManager::Click(const Pointer& pointer) {
  const Camera* camera = Camera::Main();
  if (!camera || pointer.finger != 0) return;
  const ViewPoint::Ray ray = camera->ScreenRay(pointer.position);
  const auto hit = Physics::Ray(ray.from, ray.direction, kFarthestClick, clickableLayer);
  // The layer mask filters before the ray hits, the tag afterwards: a hit without the tag is
  // dropped, and nothing behind it is tried.
  if (hit && hit->object->HasTag("ClickTable")) OnClickEnvironment(hit->point);
}

void ToolsOnShow::Started() {
  constexpr float kAngle = 90;
  const vec3 feet = fighter->object->Position();
  fighter->ToDrawSectorSolid(*fighter->object, feet, kAngle, fighter->length / 2);
  fighter->ToDrawRectangle(*fighter->object, feet, fighter->length, fighter->width);
  mouse->OnClickEnvironment.Add(this, [this](vec3 place) { home->SetPosition(place); });
  StartRoutine(&ToolsOnShow::Hop);
}

Routine ToolsOnShow::Hop() {
  // The waits keep the two movers apart, as both write the hopper's local position: the hop has 20
  // points of .016 s, about .32 s, and the flight home 40 frames, about .67 s at 60 frames a
  // second.
  constexpr float kAway = .7f, kHome = 1.1f;  // seconds
  while (true) {
    Get<BezierTool>()->OpenBeiserMove(true, hopper->object);
    co_await Seconds(kAway);
    hopper->SetTargetAndMove(home->Position());
    co_await Seconds(kHome);
  }
}
