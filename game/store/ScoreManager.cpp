#include "game/store/ScoreManager.h"

#include <algorithm>

#include "engine/object/Numbers.h"
#include "game/profile/PurchaseLedger.h"

REGISTER(ScoreManager, Component)

ScoreManager::ScoreManager() : SavingManager("ScoreManager.json") {}

void ScoreManager::Repair() {
  for (int* score : {&_save_data._score_upperlimit, &_save_data._max_score, &_save_data._new_score})
    *score = std::min(*score, kMostScore);
}

void ScoreManager::UpdateByDay() {
  if (!_save_data._is_recharge)
    _save_data._score_upperlimit = std::max(_save_data._score_upperlimit - 20, 0);
  _save_data._new_score = _save_data._max_score = _save_data._score_upperlimit;
  _save_data._is_recharge = false;
  SaveData(false);
}

void ScoreManager::AddMaxScoreByScore(int score) {
  for (int* sum : {&_save_data._max_score, &_save_data._score_upperlimit})
    *sum = std::min(*sum + std::min(score, kMostScore), kMostScore);
  SaveData(false);
}

void ScoreManager::AddMaxScoreByDiamond(int diamonds) {
  AddMaxScoreByScore(ScoreOfGems(diamonds));
  ledger::CountPurchase(ScoreOfGems(diamonds));
}

void ScoreManager::ResetNewScore() {
  _save_data._new_score = _save_data._max_score;
  SaveData(false);
}

void ScoreManager::DeductionNewScore() {
  const int share = ToInt32(static_cast<float>(_save_data._new_score) * 0.3f);
  _save_data._new_score = std::max(_save_data._new_score - std::max(share, 20), 0);
  SaveData(false);
}
