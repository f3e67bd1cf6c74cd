#pragma once

// Pages by their names, and the classes that the start-up root names. The program calls it once at start.
void registerLobby();
