#include "game/foundation/Layers.h"

[[maybe_unused]] static const bool named =
    NameLayer("Monster", Layer::Monster) && NameLayer("Boss", Layer::Boss) &&
    NameLayer("DefenseTower", Layer::DefenseTower) && NameLayer("Player", Layer::Player) &&
    NameLayer("Mine", Layer::Mine) && NameLayer("Trap", Layer::Trap);
