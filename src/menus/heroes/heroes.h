#pragma once

// Pages by their names and component classes that templates name. The program calls it once at start.
void registerHeroes();
