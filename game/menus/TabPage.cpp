/*
 * Registers TabPage as a component; its tab hooks do nothing by default.
 */
#include "game/menus/TabPage.h"

REGISTER(TabPage, Component)
