// Gives players of earlier versions the equipment that their heroes and levels bring today.
#pragma once

void BringLateGear();
