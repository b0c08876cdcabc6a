// What nearly every test includes: compiled once, ahead of the others (CMakeLists.txt).
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Common.h"
