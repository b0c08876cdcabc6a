#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "engine/render/Particles.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "game/battle/Mode.h"
#include "game/battle/hud/ArrowUITipControl.h"
#include "game/battle/hud/DropBlood.h"
#include "game/battle/hud/GamingUI.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/sound/NamedSound.h"
#include "game/foundation/tables/ReadTextConfig.h"
#include "game/foundation/ui/ToolControler.h"

namespace {
constexpr int kLevelsOfARun = 5;
constexpr float kNewLevel = 1.7f;  // times its size
constexpr float kSwells = .15f, kStays = .7f, kSettles = .3f;
constexpr const char* kTip = "关卡进度提示";
constexpr const char *kAlarmFrame = "Boss警示/Boss警示框", *kAlarmIcon = "Boss警示/Boss图标";

// At the top; swells, rings and sprays stars when the next one begins: each a step higher, and
// every fifth is told in full.
void ShowLevel(Text& number, SceneObject* plate, int level, const std::string& text) {
  if (!number.text.empty() && number.text != text) {
    Sequence()
        .Append(ScaleTo(plate, kNewLevel, kSwells).Ease(OutBack))
        .Wait(kStays)
        .Append(ScaleTo(plate, 1, kSettles));
    plate->Below<Particles>()->Play();
    const int step = level % kLevelsOfARun;
    PlaySoundNamed(step ? fmt::format("level_step{}", step) : "next_level");
  }
  number.SetText(text);
}
}  // namespace

// ------------------------------------------------------------------------------------- the alarm
void GamingUI::BossSound() {
  EffectSoundManager::PlaySingleMusic(EffectSoundType::boss警报);
  if (ArrowUITipControl::_instance) ArrowUITipControl::_instance->FlashBosses();
}

void GamingUI::AlarmThrice() {
  StopRoutine(&GamingUI::SoundAlarm);  // of a boss who came just before
  StartRoutine(&GamingUI::SoundAlarm);
}

Routine GamingUI::SoundAlarm() {
  co_await NextFrame();  // he has his mark then
  for (int i = 0; i < 3; i++) {
    BossSound();
    co_await PlayerSeconds(1);
  }
}

void GamingUI::InitRedWarning() {
  if (!Gaming_Plane->IsVisible()) return;  // the battle is over
  AlarmThrice();
  Animate("None", kBossSign);
  Animate("OpenBoss_loop01", kBossAlarm);
  StopRoutine(&GamingUI::EndRedWarning);
  StartRoutine(&GamingUI::EndRedWarning);
}

Routine GamingUI::EndRedWarning() {
  co_await PlayerSeconds(kWarningSeconds);
  CloseRedWarning();
}

void GamingUI::CloseRedWarning() { Animate("None", kBossAlarm); }

// ------------------------------------------------------------------- epic challenge and tower mode
void GamingUI::InitChallengeModelLevel(int) {
  SceneObject* skull = Gaming_Challenge_Plane->Child("骷髅图");
  skull->Show(true);
  RectOf(*skull).SetAnchoredPosition(
      {-91, RectOf(*difficultytip_challenge_text->object).AnchoredPosition().y + 6});
  is_Updata_ChallengeModel = true;
}

void GamingUI::UpdataStageDifficulty(int now_level, int, bool is_bosscoming) {
  if (!is_Updata_ChallengeModel) return;
  const bool hasNoEnd = IsTowerBattle() || IsEndlessEpic();
  const std::string level =
      hasNoEnd ? std::to_string(now_level) : fmt::format("{}/{}", now_level, kLevelsOfARun);
  ShowLevel(*gameprogress_challenge_text, remain_zombies_plane, now_level, level);
  difficultytip_challenge_text->SetText(level);
  InitChallengeModelBossCaution(is_bosscoming);
}

void GamingUI::InitChallengeModelBossCaution(bool is_bosscoming) {
  for (const char* part : {kAlarmFrame, kAlarmIcon})
    Gaming_Challenge_Plane->Child(part)->Show(is_bosscoming);
  Animate("OpenBoss_Challenge", kChallenge);
  if (is_bosscoming) {
    AlarmThrice();
    Animate("OpenBoss_Challenge_loop01", kChallengeAlarm);
    EffectSoundManager::PlayLoopMusic(EffectSoundType::关卡boss, true);
  }
  StopRoutine(&GamingUI::CloseBossCaution);
  StartRoutine(&GamingUI::CloseBossCaution);
}

Routine GamingUI::CloseBossCaution() {
  co_await PlayerSeconds(kWarningSeconds);
  Animate("None", kChallengeAlarm);
  Animate("OpenBoss_Challenge_Close", kChallenge);
}

// -------------------------------------------------------------------------------------- survival
void GamingUI::UpdataSurvivalStages(int stage) {
  ShowLevel(*difficultytip_survival_text, difficultytip_survival_text->object->Parent(), stage,
            std::to_string(stage));
}

void GamingUI::UpdataSurvivalStagesTipAnimal(int stage) {
  difficultytip_survival->Child(kTip)->Get<Text>()->SetText(
      fmt::format("{}  {}", GetText("UI", "SurvivalStages"), stage));
  Animate("SurvivalLevelTip", kSurvivalTip);
}

// ------------------------------------------------------------------------------------- the tower
void GamingUI::UpDefenseTowerBlood(float share, int64_t change) {
  WidthTo(defensetower_blood->object, defensetower_blood_w * share, 1.5f);
  if (change == 0) return;
  const std::string amount = AmountText(change);
  const vec3 place = defensetower_blood->object->Child(0)->Position() + kUp;
  if (change > 0)
    DropBlood::_instence->DropBloodInterface(place, "+" + amount, 1.2f, ColorFrom("#08FB2F"),
                                             ColorFrom("#0CA514"));
  else
    DropBlood::_instence->DropBloodInterface(place, amount, 1.2f, ColorFrom("#FB1908"),
                                             ColorFrom("#A5250C"));
}

void GamingUI::UpDefenseTowerTipAnimal(const std::string& text) {
  defensetower_tip->Child(kTip)->Get<Text>()->SetText(text);
  Animate("GuardModeTip", kTowerTip);
}
