#include "game/stagemap/UIBossItem.h"

#include "engine/animation/Animator.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/render/Figure.h"
#include "engine/render/Particles.h"
#include "engine/time/Tween.h"
#include "game/foundation/effects/MaterialHelper.h"
#include "game/foundation/tables/ReadMonsterTable.h"

REGISTER(UIBossItem, Component)

namespace {
constexpr float kChapterEndScale = 0.75f;
constexpr float kDropHeight = 30, kTileGivesWay = 5, kTouchDown = 0.9f, kAtRest = 1.55f;
constexpr float kLying = 1.4f, kBlinking = 0.5f, kBlink = 0.03f;
}  // namespace

// ------------------------------------------------------------------------------------ its look
void UIBossItem::ModifyMapMaterial(int boss, bool endsChapter) {
  const int skin = ReadMonsterTable::_Instance->GetDataByID(boss).Skin;
  const bool known = skin >= 1 && skin <= static_cast<int>(_material.size());
  if (!known) Warn("UIBossItem", "boss {} has no skin {}", boss, skin);
  Material dressed = *_material.at(known ? skin - 1 : 0);
  dressed.SetColor(MaterialDefine::lightColor, {1, 1, 1, 1});
  dressed.SetFloat(MaterialDefine::saturation, 1);
  dressed.SetFloat(MaterialDefine::brightness, 1.5f);
  dressed.SetFloat("_Contrast", 1.05f);
  for (const Ref<Figure>& figure : _obj_material_list) figure->SetMaterial(&dressed);
  if (endsChapter) object->SetScale(kChapterEndScale);
}

Material& UIBossItem::FirstMaterial() { return _obj_material_list.front()->OwnMaterial(); }
const Material* UIBossItem::GetBossMaterial() const { return _obj_material_list.front()->Shown(); }

void UIBossItem::SetMaterial(Look look, float value) {
  FirstMaterial().SetFloat(look == Sketch ? "_Sketch" : "_Gray", value);
}

void UIBossItem::SetMaterialColor(const std::string& color, Look look) {
  FirstMaterial().SetColor(look == Sketch ? "_SketchColor" : "_GrayColor", ColorFrom(color));
}

void UIBossItem::SetMaterialAnim(float transition) {
  FirstMaterial().SetFloat("_Transition", transition);
}

// ---------------------------------------------------------------------------- coming and going
// It falls from the sky, the tile gives way under it and both come to rest.
void UIBossItem::BossDropAnimal() {
  object->SetLocalPosition({0, kDropHeight, 0});
  CallLater(&UIBossItem::BossDropEffect, kTouchDown);
  const vec3 tile = map_obj->LocalPosition();
  Sequence()
      .Append(MoveTo(object, vec3(0), 1))
      .Insert(kTouchDown, MoveTo(map_obj, {tile.x, -kTileGivesWay, tile.z}, 0.3f))
      .Append(MoveTo(object, vec3(0), 0.2f))
      .Append(MoveTo(map_obj, {tile.x, 0, tile.z}, 0.2f))
      .Ease(InOutBack);
  CallLater(&UIBossItem::BossDropEnd, kAtRest);
}

void UIBossItem::BossDropEffect() {
  Get<Animator>()->Play("Drop");
  bossdrop_effect->Play();
}

void UIBossItem::BossDropEnd() { Get<Animator>()->Play("Idle"); }

Routine UIBossItem::BossDieAnimal() {
  Get<Animator>()->Play("Death");
  co_await Seconds(kLying);
  StartRoutine(&UIBossItem::BossTwinkle);
  co_await Seconds(kBlinking);
  World::Destroy(object);
}

Routine UIBossItem::BossTwinkle() {
  for (bool shown = false;; shown = !shown) {
    co_await Seconds(kBlink);
    for (const Ref<Figure>& figure : _obj_material_list) figure->Enable(shown);
  }
}
