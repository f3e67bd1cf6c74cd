#pragma once

// Precompiled: what nearly every page and every part of a fight needs.
#include "framework/framework.h"
#include "net/page_controller.h"
#include "prelude.h"
#include "tables/global_configure_table.h"
