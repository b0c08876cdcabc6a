#include "game/foundation/tables/ReadStrengthData.h"

#include "game/foundation/tables/HelperParseString.h"

using namespace DataStruct;

REGISTER(ReadStrengthData, Component)

void ReadStrengthData::Created() {
  _instance = this;
  ReadTable<HeroPower>("Json/HeroPower", [this](HeroPower& row) { AddByID(heroes, row); });
  ReadTable<FirstStage>("Json/FirstStages", [this](FirstStage& row) { AddByID(firstStages, row); });
  ReadTable<SurvivalStrength>("Json/SurvivalStrength",
                              [this](SurvivalStrength& row) { AddByID(survival, row); });
}
