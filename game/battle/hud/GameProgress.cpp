/*
 * Builds a row of wave pieces from one template, fills them from left to right as a single value
 * rises to 1, and plays the alarm for a boss. SetData has to come first: it clones the pieces,
 * keeps their objects and lengths in publicProgress_list and opens the bar for filling.
 * UpdataPublicProgress then works on that list until the value reaches 1, and
 * DestroyPublicProgress takes the pieces away with it. The alarm is independent of the list and
 * ends through its own routine.
 */
#include "game/battle/hud/GameProgress.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/animation/Animator.h"
#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sprite.h"
#include "game/battle/MonsterManage.h"
#include "game/battle/hud/GamingUI.h"
#include "game/foundation/sound/EffectSoundManager.h"

REGISTER(GameProgress, Component)

namespace {
constexpr const char *kSmallIcon = "小怪图标", *kBossIcon = "Boss图标", *kFillMask = "填充图遮罩",
                     *kFillImage = "填充图遮罩/填充图";
constexpr float kLeft = 100, kHalfScreen = 360;
constexpr float kLeastLength = 22;
constexpr Color kLit{1, 1, 1, 1};  // the template dims the icons of waves to come
}  // namespace

void GameProgress::Created() {
  _instance = this;
  // Measured on the template, because ClonePublicProgress needs the icon widths before the first
  // piece exists.
  gameprogress_public_width = RectOf(*public_gameprogress_obj->Child(kSmallIcon)).Width();
  gameprogress_boss_width = RectOf(*public_gameprogress_obj->Child(kBossIcon)).Width();
}

// ------------------------------------------------------------------------------------- laying out
void GameProgress::SetData(const std::vector<GameProgressStruct>& waves) {
  // The old list is overwritten together with its object references, so DestroyPublicProgress must
  // have run before a second call.
  publicProgress_list = waves;
  ClonePublicProgress();
  is_Updata_public = true;
  temp_PublicProgress_value = 0;
  if (!publicProgress_list.empty()) Light(publicProgress_list.front());
}

// A face of 0 is not looked up at all. It ends in Boss_Icon, and so does a number for which Load
// finds no picture.
const Sprite* GameProgress::FaceOf(const GameProgressStruct& wave) const {
  const Sprite* face =
      wave.face > 0 ? Load<Sprite>("ui/wave/boss/" + std::to_string(wave.face)) : nullptr;
  return face ? face : Boss_Icon;
}

void GameProgress::ClonePublicProgress() {
  gameprogress_templength = kLeft;
  float left = gameprogress_alllength;  // for the pieces themselves
  // With no more than two waves, the width of one further small icon is held back.
  if (publicProgress_list.size() <= 2) left -= gameprogress_public_width;
  for (const GameProgressStruct& wave : publicProgress_list)
    left -= wave.boss_id < 1 ? gameprogress_public_width : gameprogress_boss_width;
  // However few come in a wave, its skull has room.
  const float least = publicProgress_list.empty()
                          ? 0
                          : std::clamp(left / float(publicProgress_list.size()), 0.f, kLeastLength);
  // The rest is shared out by proportion on top of the least length, so the pieces still fill the
  // space when the shares sum to 1. With 500 left for 5 waves, least is 22, which takes 110 and
  // leaves 390; a wave with a share of 0.2 becomes 22 + 78 = 100 long.
  left -= least * float(publicProgress_list.size());
  float sum = 0;
  for (GameProgressStruct& wave : publicProgress_list) {
    SceneObject* piece = World::Instantiate(public_gameprogress_obj, public_gameprogress_parent);
    piece->SetScale(1);
    piece->SetLocalRotation(kNoTurn);
    // Half the icon's width, a boss's taken a fifth wider and a small one a tenth narrower,
    // rounded up: a small icon of 30 gives 13.5, so 14. The same gap goes into the running
    // position below, or the next piece would overlap this one's icon.
    const float gap = std::ceil(
        (wave.boss_id > 0 ? gameprogress_boss_width * 1.2f : gameprogress_public_width * 0.9f) *
        0.5f);
    piece->SetLocalPosition({gameprogress_templength - kHalfScreen + gap, 0, 0});
    wave.length = least + left * wave.proportion;
    SetPublicProgressLength(piece, wave.length);
    // Must be set before SetPublicProgressIcon, which finds the icons through wave.obj. Fill,
    // Light and DestroyPublicProgress depend on it later.
    wave.obj = piece;
    SetPublicProgressIcon(wave);
    gameprogress_templength += wave.length + gap;
    wave.temp_proportion = sum += wave.proportion;
    piece->Show(true);
  }
}

void GameProgress::SetPublicProgressLength(SceneObject* piece, float length) {
  const float height = RectOf(*piece).Height();
  RectOf(*piece).SetSize({length, height});
  for (const char* part : {"底图", "外框", kFillMask})
    RectOf(*piece->Child(part)).SetSize({length, height});
  // The picture inside the mask starts with no width; Fill widens it up to wave.length.
  RectOf(*piece->Child(kFillImage)).SetSize({0, height});
}

void GameProgress::SetPublicProgressIcon(const GameProgressStruct& wave) {
  const bool isBoss = wave.boss_id > 0;
  wave.obj->Child(kBossIcon)->Show(isBoss);
  wave.obj->Child(kSmallIcon)->Show(!isBoss);
  SceneObject* icon = IconOf(wave);
  if (isBoss) icon->Get<Image>()->sprite = FaceOf(wave);
  const float x =
      -std::ceil(isBoss ? gameprogress_boss_width / 3.5f : gameprogress_boss_width * 0.9f / 5);
  icon->SetLocalPosition({x, icon->LocalPosition().y, 0});
}

SceneObject* GameProgress::IconOf(const GameProgressStruct& wave) const {
  return wave.obj->Child(wave.boss_id > 0 ? kBossIcon : kSmallIcon);
}

void GameProgress::Light(const GameProgressStruct& wave) {
  Image& icon = *IconOf(wave)->Get<Image>();
  icon.sprite = wave.boss_id > 0 ? FaceOf(wave) : public_Icon;
  icon.color = kLit;
}

// --------------------------------------------------------------------------------------- filling
void GameProgress::Fill(const GameProgressStruct& wave, float part) {
  RectOf(*wave.obj->Child(kFillImage)).SetWidth(wave.length * part);
}

void GameProgress::UpdataPublicProgress(float value) {
  // Closed until SetData has run and again once the bar is full, so late calls change nothing.
  if (!is_Updata_public) return;
  if (value >= 1) {
    is_Updata_public = false;
    // Fills the pieces outright instead of by subtraction, so shares that add up to slightly more
    // or less than 1 cannot leave the last one short.
    for (const GameProgressStruct& wave : publicProgress_list) {
      Fill(wave, 1);
      Light(wave);
    }
    return;
  }
  // The bar does not run backwards: a value below the highest so far is dropped.
  if (value < temp_PublicProgress_value) return;
  temp_PublicProgress_value = value;
  for (size_t i = 0; i < publicProgress_list.size(); i++) {
    GameProgressStruct& wave = publicProgress_list[i];
    // By now value holds only what the earlier waves left over. With shares 0.2, 0.3 and 0.5, a
    // value of 0.35 fills the first piece and leaves 0.15, half of the second. A share of 0 never
    // reaches the division, as value is not below 0.
    if (value < wave.proportion) return Fill(wave, value / wave.proportion);
    value -= wave.proportion;
    if (wave.is_complete) continue;
    // Finished waves are passed again on later calls; the flag lets the next icon light up and hop
    // just once.
    wave.is_complete = true;
    Fill(wave, 1);
    if (i + 1 == publicProgress_list.size()) continue;
    Light(publicProgress_list[i + 1]);
    ScaleAnimal(IconOf(publicProgress_list[i + 1]));
  }
}

void GameProgress::ScaleAnimal(SceneObject* icon) {
  Sequence()
      .Append(ScaleTo(icon, 0.9f, 0.1f))
      .Append(ScaleTo(icon, 1.2f, 0.15f))
      .Append(ScaleTo(icon, 1.f, 0.15f));
}

void GameProgress::DestroyPublicProgress() {
  for (const GameProgressStruct& wave : publicProgress_list)
    if (wave.obj) World::Destroy(wave.obj);
  publicProgress_list.clear();
}

// --------------------------------------------------------------------------------- a boss comes
// The alarm lasts as long at every speed of the game.
void GameProgress::Update() { Get<Animator>()->speed = 1 / Time::Speed(); }

void GameProgress::InitChallengeModelBossCaution() {
  // Waves go on when a battle is lost, and behind its result.
  if (!object->IsVisible() || MonsterManage::IsBattleOver()) return;
  GamingUI::_instance->AlarmThrice();
  Get<Animator>()->Play("OpenBoss", 3);
  Get<Animator>()->Play("OpenBoss_loop01", 4);
  // A boss who comes during the alarm starts its time anew; the earlier routine would otherwise
  // close it too soon.
  StopRoutine(&GameProgress::CloseBossCaution);
  StartRoutine(&GameProgress::CloseBossCaution);
  EffectSoundManager::PlayLoopMusic(EffectSoundType::关卡boss, true);
}

Routine GameProgress::CloseBossCaution() {
  co_await PlayerSeconds(GamingUI::kWarningSeconds);
  // Ends both layers that InitChallengeModelBossCaution started: the loop on 4 stops, and 3 plays
  // the closing.
  Get<Animator>()->Play("None", 4);
  Get<Animator>()->Play("OpenBoss_Close", 3);
}
