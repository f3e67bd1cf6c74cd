#pragma once

// Gives the global context its table files. The program calls it once at start.
void registerTables();
