// What nearly every file of game/ includes: compiled once, ahead of the others (CMakeLists.txt).
#pragma once
#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Event.h"
#include "engine/object/World.h"
#include "engine/platform/Log.h"
#include "engine/time/Tween.h"
