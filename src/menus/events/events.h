#pragma once

// Signing in, the first week and the events. Pages by their names; the program calls it once at start.
void registerEvents();
