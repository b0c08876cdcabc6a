// Equipment that came with heroes and player levels only after somebody had passed them.
#pragma once

// Earlier versions sold heroes without their hats, and their levels brought other gifts.
void BringLateGear();
