#pragma once

#include "engine/core/clock.h"
#include "net/key_num.h"
#include "net/socket_package.h"

// Turns a match package, a run of records, into the queues of MapDataContent. Each record is the id of a role, a
// command and what the command brings; one without a decoder brings nothing.
//
// It runs on the main thread, since where a record goes depends on who plays. Throws std::out_of_range when the
// package ends inside a record; those before it are in their queues by then. `arrived` is the device's wall clock
// (TimeUtils::GetUtcTime) at the moment the package came in.
void decodeMatch(Package package, Milliseconds arrived);
