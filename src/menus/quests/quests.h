#pragma once

// Pages by their names. The program calls it once at start.
void registerQuests();
