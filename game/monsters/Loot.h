// What a dead enemy leaves behind, drawn from the loot libraries of its table row.
#pragma once
#include "engine/object/Math.h"

namespace DataStruct {
struct MosterBaseAttribute;
}

void DropLoot(const DataStruct::MosterBaseAttribute& row, vec3 place);
