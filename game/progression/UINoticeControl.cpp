#include "game/progression/UINoticeControl.h"

#include <algorithm>
#include <utility>

#include "engine/object/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/foundation/sound/EffectSoundManager.h"
#include "game/profile/PlayerDataManage.h"
#include "game/progression/UINoticePopUp.h"
#include "game/rewards/RewardCell.h"

REGISTER(UINoticeItem, Component)
REGISTER(UINoticeControl, UIBase)

namespace {
constexpr int kFirstNewsAfter = 1003;  // a stage

NoticeDataStruct NoticeOf(const Anoncement& news) {
  NoticeDataStruct notice{news.anoncementid.value_or(""), news.title.value_or(""),
                          news.anoncementinfo.value_or("")};
  notice._is_receive_reward = Player().CheckHasAnoncementID(notice._onceID);
  for (const GameItem& item : news.gameitems)
    if (const Reward reward = FromService(item); reward.kind != RewardKind::None)
      notice._notice_reward_list.push_back(reward);
  return notice;
}
}  // namespace

void ShowRewards(const std::vector<Ref<RewardCell>>& cells, const std::vector<Reward>& rewards) {
  for (size_t i = 0; i < cells.size(); i++) {
    cells[i]->object->Show(i < rewards.size());
    if (i < rewards.size()) cells[i]->Show(rewards[i]);
  }
}

// ---------------------------------------------------------------------------------------- a row
void UINoticeItem::SetData(NoticeDataStruct data) {
  _data = std::move(data);
  _tiele_text->SetText(_data._title_str);
  ShowRewards(reward_list, _data._notice_reward_list);
  redpoint->Show(_data.WaitsForClaim());
  received->Show(_data._is_receive_reward);
  Get<Image>()->SetSprite(_data._is_receive_reward ? "ui/row/done" : "ui/row/open");
}

void UINoticeItem::OnClick() { UINoticePopUp::_instance->OpenPlane(_data); }

// -------------------------------------------------------------------------------------- the list
void UINoticeControl::UpdateData() {
  for (UINoticeItem* row : std::exchange(rows_, {})) World::Destroy(row->object);
  if (PassedStages().Contains(kFirstNewsAfter))
    for (const Anoncement& news : Player().anoncementRps.listAnoncement) {
      SceneObject* row = World::Instantiate(notice_item, notice_item_parent);
      row->Show(true);
      rows_.push_back(row->Get<UINoticeItem>());
      rows_.back()->SetData(NoticeOf(news));
    }
  notice_button->Show(!rows_.empty());
  UpRedPoint();
}

void UINoticeControl::UpRedPoint() {
  notice_redpoint->Show(std::ranges::any_of(
      rows_, [](const UINoticeItem* row) { return row->_data.WaitsForClaim(); }));
}

void UINoticeControl::ReceiveReward(const std::string& onceid) {
  for (UINoticeItem* row : rows_) {
    if (row->_data._onceID != onceid) continue;
    NoticeDataStruct taken = row->_data;
    taken._is_receive_reward = true;
    row->SetData(std::move(taken));
  }
  UpRedPoint();
}

void UINoticeControl::OpenPlane() {
  if (IsOpen()) return;
  PlayBigClick();
  OpenLayer();
}

void UINoticeControl::ClosePlane() {
  if (!IsOpen()) return;
  PlayBigClick();
  CloseLayer();
}
