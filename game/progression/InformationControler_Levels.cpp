// The road of all levels. It slides down over the page, at the player's own level; five rows are
// enough for three hundred.
#include <algorithm>

#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Letters.h"
#include "engine/ui/Motion.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Scroll.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/foundation/tables/ReadUserData.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/DeLevelUnit.h"
#include "game/progression/InformationControler.h"
#include "game/progression/LevelTrack.h"

namespace {
constexpr float kSlides = 0.3f, kFades = 0.1f, kUncovers = 0.12f;
constexpr float kFillsAfter = 0.1f, kLocked = 1;
constexpr float kHere = 181;       // depth in the window where the player's progress shows
constexpr float kNoWay = 0.0001f;  // of the scroll bar: he is at his level
constexpr float kPastTheEnd = 46;  // the bar goes on under the last level's plate

const std::vector<DataStruct::UserStruct>& Table() { return ReadUserData::_instance->UserDataList; }

// The highest level leads nowhere: its row is no part of the road.
int Rows() { return std::max(0, static_cast<int>(Table().size()) - 1); }

// How many levels the player has behind him, with the part of the present one.
float Progress() {
  const auto behind = static_cast<float>(Player()._save_data._user_level - 1);
  return std::min(behind + LevelTrack::PartOfLevel(), static_cast<float>(Rows()));
}
}  // namespace

void InformationControler::StartLevels() {
  levels->fill.Add(this, &InformationControler::FillLevel);
  levels->view->changed.Add(this, &InformationControler::OnDeScrolRcetListener);
}

void InformationControler::OnDetailedButton() {
  PlayClick();
  detailedInfor->interactable = false;
  CallLater(&InformationControler::DebuttonInter, kLocked);
  is_showDetailedLayer = !is_showDetailedLayer;
  is_moveFinish = false;
  detailedArrow->SetText(
      letters::Icon(is_showDetailedLayer ? "chevron-up" : "format-list-bulleted"));
  if (is_showDetailedLayer)
    OpenLevels();
  else
    CloseLevels();
}

void InformationControler::FadePage(float alpha, float after) {
  for (const Ref<CanvasGroup>& part : taskGroup) FadeTo(part, alpha, kFades).Delay(after);
}

// Just out of sight: from farther off one would see but the end of its way.
float InformationControler::Away() const { return RectOf(*detailedLayer).Height() + kPastTheEnd; }

void InformationControler::DebuttonInter() { detailedInfor->interactable = true; }

void InformationControler::OpenLevels() {
  detailedLayer->Show(true);
  detailedBg->SetLocalPosition({0, Away(), 0});
  upButton->Show(false);
  downButton->Show(false);
  FadePage(0, 0);
  MoveYTo(detailedBg, 0, kSlides).Then(this, [this] { is_moveFinish = is_showDetailedLayer; });
  CallLater(&InformationControler::deScorllBarValue, kFillsAfter);
}

void InformationControler::CloseLevels() {
  for (const Ref<DeLevelUnit>& row : deUnitList) row->HadeLayerModelUnit();
  FadePage(1, kUncovers);
  MoveYTo(detailedBg, Away(), kSlides).Ease(InQuadratic).Then(this, [this] {
    if (!is_showDetailedLayer) detailedLayer->Show(false);
  });
}

void InformationControler::deScorllBarValue() {
  levels->SetCount(Rows());
  SetDetailedData();
  OnDeUpAndDownButton();
  barValue = levels->view->Part();
}

void InformationControler::SetDetailedData() {
  const float end = levels->above + levels->rowHeight * static_cast<float>(Rows()) + kPastTheEnd;
  const float here = levels->above + levels->rowHeight * Progress();
  RectOf(*DeproImageBack).SetHeight(end);
  RectOf(*DeproImage).SetHeight(Progress() < static_cast<float>(Rows()) ? here : end);
}

void InformationControler::OnDeUpAndDownButton() {
  levels->ScrollToRow(Progress(), kHere);
  OnDeScrolRcetListener();
}

void InformationControler::FillLevel(SceneObject* row, int index) {
  const Ref<DeLevelUnit> unit(row->Get<DeLevelUnit>());
  unit->SetData(Table()[static_cast<size_t>(index)]);
  if (std::ranges::find(deUnitList, unit) == deUnitList.end()) deUnitList.push_back(unit);
  std::ranges::sort(deUnitList, {}, [](const Ref<DeLevelUnit>& one) { return one->level; });
}

void InformationControler::OnDeScrolRcetListener() {
  DeposIndex = std::clamp(levels->RowAt(-levels->lead), -1, std::max(-1, Rows() - levels->kept)) +
               levels->kept;
  if (!is_moveFinish) return;
  const float way = levels->view->Part() - barValue;
  downButton->Show(way >= kNoWay);
  upButton->Show(way <= -kNoWay);
}

void InformationControler::GetDeLayerText() {
  for (const Ref<DeLevelUnit>& row : deUnitList) row->GetText();
}
