#pragma once

// Pages and components by their names. The program calls it once at start.
void registerTutorial();
