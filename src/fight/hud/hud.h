#pragma once

// The screen over a fight, by the class names that the fight and its templates ask for. The program calls it once at
// start.
void registerHud();
