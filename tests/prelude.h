#pragma once

// Precompiled: what nearly every test needs.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/engine.h"
#include "prelude.h"
