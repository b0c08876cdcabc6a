// The squad celebrates a victory, between the last blow and the result screen.
#pragma once

class SoldierMgr;

void JumpForJoy(SoldierMgr& squad);
void CheerAloud(SoldierMgr& squad);
