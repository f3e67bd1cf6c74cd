#pragma once

// Pages by their names and component classes that templates and the start-up root name. The program calls it once at
// start.
void registerRooms();
