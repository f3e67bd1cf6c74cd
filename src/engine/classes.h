#pragma once

// Makes the engine's component classes known to templates and scripts. Doing it again does nothing.
void registerEngineClasses();
