#pragma once

// Component classes and listeners of the fight's core. The program calls it once at start.
void registerMatch();
