#include "game/store/offers/LimitedGiftPackControl.h"

#include "game/menus/heroes/RoleControl.h"
#include "game/menus/heroes/RoleDetails.h"
#include "game/menus/tutorial/NavalGuideControler.h"
#include "game/profile/PlayerDataManage.h"

REGISTER(NewLimitedGiftPackControl, LimitedOffers)
REGISTER(LimitedGiftPackControl, LimitedOffers)

// ------------------------------------------------------------------------------------ triggered
void NewLimitedGiftPackControl::OpenTriggered(LimitGiftPackType type) {
  if (!is_open) StartRoutine(&NewLimitedGiftPackControl::WaitForTurn, type);
}

Routine NewLimitedGiftPackControl::WaitForTurn(LimitGiftPackType type) {
  while (UIBase::IsAnyOpen() || NavalGuideControler::IsTeaching()) co_await NextFrame();
  if (RoleControl::_instance->is_RoleDetailsPlane) RoleDetails::_instance->CloseRoleDetailsPlane();
  Open(type, true);
}

// ------------------------------------------------------------------------------------- the sale
LimitedGiftPackControl::LimitedGiftPackControl() { firstKind = LimitGiftPackType::publicoff_type; }
