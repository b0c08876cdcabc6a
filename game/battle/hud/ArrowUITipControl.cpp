/*
 * Hangs marks on targets and decides which of them may stand out. Mark clones a look and ties it
 * to an EnemyDirectTip on the target; that tip moves and fades it, while Update sets isChosen and
 * liesUnder, for enemies only. The tips ask back through BesideTheButtons for a place off the
 * buttons and through IsAlarmed whether bosses light up.
 */
#include "game/battle/hud/ArrowUITipControl.h"

#include <algorithm>
#include <string>
#include <utility>

#include "engine/content/Load.h"
#include "engine/object/World.h"
#include "engine/time/Timers.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Sprite.h"
#include "game/battle/hud/EnemyDirectTip.h"
#include "game/menus/UIDatamManager.h"
#include "game/monsters/MonsterBase.h"

REGISTER(ArrowUITipControl, Component)

namespace {
constexpr float kEliteSize = 0.7f;
constexpr float kApart = 100;          // units between two marks
constexpr size_t kMostMarks = 4;       // that stand out
constexpr float kInwards = 4;          // times as far as up or down
constexpr float kAlarmSeconds = 1.1f;  // until it sounds again

void DestroyAll(std::vector<Ref<SceneObject>>& marks) {
  for (const Ref<SceneObject>& mark : marks)
    if (mark) World::Destroy(mark);
  marks.clear();
}
}  // namespace

// An EnemyDirectTip already on the target means it has its mark: null comes back and the callers
// change nothing. The clone stays hidden until its tip fades it in.
EnemyDirectTip* ArrowUITipControl::Mark(SceneObject* target, SceneObject* look, float scale) {
  if (!target || target->Get<EnemyDirectTip>()) return nullptr;
  SceneObject* mark = World::Instantiate(look, Arrow_parent);
  mark->SetLocalPosition(vec3(0));
  mark->SetScale(scale);
  mark->Show(false);
  EnemyDirectTip* tip = target->Add<EnemyDirectTip>();
  tip->enemyDirectUI = mark;
  return tip;
}

void ArrowUITipControl::AddArrowTip(SceneObject* target, int type) {
  // An elite wears the boss's look at 0.7 of its size, but isGreat is for bosses alone, so it gets
  // no precedence in Update.
  const bool isBoss = type == kBoss || type == kElite;
  EnemyDirectTip* tip =
      Mark(target, isBoss ? Arrow_boss : Arrow_public, type == kElite ? kEliteSize : 1);
  if (!tip) return;
  tip->is_boss = isBoss;
  tip->isGreat = type == kBoss;
  enemies_.push_back(tip);
  arrow_list.push_back(tip->enemyDirectUI);
  if (isBoss) ShowFace(*target, *tip->enemyDirectUI, type);
}

void ArrowUITipControl::ShowFace(const SceneObject& enemy, const SceneObject& mark, int type) {
  const MonsterBase* who = enemy.Get<MonsterBase>();
  const Sprite* face = who ? Load<Sprite>((type == kBoss ? "ui/wave/boss/" : "ui/wave/elite/") +
                                          std::to_string(who->baseAttribute.Key))
                           : nullptr;
  if (!face) return;
  mark.Child("Face/Window/Head")->Get<Image>()->sprite = face;
  if (type != kBoss) return;
  for (const Ref<Image>& image : bossFaces) image->sprite = face;
}

// The marks of bosses and of the nearest others stand out, and of those in the same direction one:
// the others lie under it.
void ArrowUITipControl::Update() {
  CountDown(alarm_, Time::unscaledDelta);
  // An enemy or its mark may have been destroyed since the last frame; the code below follows both
  // without asking.
  std::erase_if(enemies_, [](const auto& tip) { return !tip || !tip->enemyDirectUI; });
  // False sorts before true: a boss at 0.5 beyond the edge comes before a zombie at 0.1, and so is
  // first to get one of the four places.
  std::ranges::sort(enemies_, {},
                    [](const auto& tip) { return std::pair(!tip->isGreat, tip->Beyond()); });
  std::vector<EnemyDirectTip*> clear;
  for (const Ref<EnemyDirectTip>& tip : enemies_) {
    // Only chosen marks are in clear, so a mark lies under one that stands out, not under another
    // faint one.
    const auto over = std::ranges::find_if(clear, [&](const EnemyDirectTip* other) {
      return glm::distance(tip->Place(), other->Place()) < kApart;
    });
    tip->liesUnder = over == clear.end() ? nullptr : (*over)->enemyDirectUI.get();
    // Beyond is negative for what is in view, and that takes up no place.
    tip->isChosen = tip->Beyond() >= 0 && clear.size() < kMostMarks && !tip->liesUnder;
    if (tip->isChosen) clear.push_back(tip.get());
  }
}

// Marks without a Glow are passed over. Unscaled keeps the flash in step with alarm_, which Update
// counts in unscaled time too.
void ArrowUITipControl::FlashBosses() {
  alarm_ = kAlarmSeconds;
  for (const Ref<SceneObject>& mark : arrow_list)
    if (SceneObject* glow = mark ? mark->Child("Glow") : nullptr)
      Sequence()
          .Append(FadeTo(glow->Get<Image>(), 1, .15f))
          .Append(FadeTo(glow->Get<Image>(), 0, .6f))
          .Unscaled();
}

void ArrowUITipControl::AddRoleIconTip(SceneObject* target, DataStruct::RoleType hero) {
  EnemyDirectTip* tip = Mark(target, RoleIcon_tip, 1);
  if (!tip) return;
  tip->Role = true;
  tip->roleType = hero;
  tip->enemyDirectUI->Child("头像遮罩/头像")->Get<Image>()->sprite =
      UIDatamManager::_instance->GetRoleIcon(hero, UIDatamManager::Bust);
  role_list.push_back(tip->enemyDirectUI);
}

void ArrowUITipControl::AddAirDropIconTip(SceneObject* target) {
  EnemyDirectTip* tip = Mark(target, AirDrop_tip, 1);
  if (!tip) return;
  tip->Role = true;
  role_list.push_back(tip->enemyDirectUI);
}

// At the nearest free place: it lies where edges of the buttons' surroundings cross, or beside one.
// Rather along the screen's sides than into the fight.
vec2 ArrowUITipControl::BesideTheButtons(vec2 place, const MarkReach& mark) const {
  const vec2 screen = ui::ScreenSize();
  std::vector<std::pair<vec2, vec2>> taken;
  std::vector<float> columns{place.x}, rows{place.y};
  for (const Ref<SceneObject>& button : keepOff) {
    if (!button || !button->IsVisible()) continue;
    const Rect& rect = *button->Get<Rect>();
    if (rect.size.y == 0) continue;  // a column without chips
    const vec2 half = rect.size * vec2(button->WorldScale()) / 2.f, middle = rect.Middle();
    // Grown by the mark's reach, so that one point can stand for the whole mark: a button from 100
    // to 200 and a mark from -30 to 40 bar x between 60 and 230.
    const auto& [low, high] =
        taken.emplace_back(middle - half - mark.high, middle + half - mark.low);
    columns.insert(columns.end(), {low.x, high.x});
    rows.insert(rows.end(), {low.y, high.y});
  }
  const auto isFree = [&](vec2 at) {
    return std::ranges::none_of(taken, [&](const auto& area) {
      return at.x > area.first.x && at.x < area.second.x && at.y > area.first.y &&
             at.y < area.second.y;
    });
  };
  if (isFree(place)) return place;
  // The whole mark should stay on the screen, but a wanted place farther out widens the bounds to
  // itself.
  const vec2 low = glm::min(-mark.low, place), high = glm::max(screen - mark.high, place);
  vec2 nearest = place;
  // More than the weighted way across the whole screen, so the first fitting place counts; if
  // there is none, the wanted place comes back.
  float least = kInwards * screen.x + screen.y;
  for (const float x : columns)
    for (const float y : rows) {
      // Ten units sideways weigh as much as 40 up or down.
      const float far = glm::length((vec2(x, y) - place) * vec2(kInwards, 1));
      const bool isOnScreen = x >= low.x && y >= low.y && x <= high.x && y <= high.y;
      if (far >= least || !isOnScreen || !isFree({x, y})) continue;
      least = far;
      nearest = {x, y};
    }
  return nearest;
}

void ArrowUITipControl::DstroyCloneArrow() { DestroyAll(arrow_list); }
void ArrowUITipControl::DstroyCloneRoleIcon() { DestroyAll(role_list); }
