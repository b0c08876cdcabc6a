// How far a stage's view is turned: what "up" on the stick means on its ground.
#pragma once

enum class RoleMoveType { RoleMoveType_0, RoleMoveType_90, RoleMoveType_180, RoleMoveType_270 };
