#pragma once

// What makes heroes better between duels: talents, the garden and awakening. Call before any prefab loads.
void registerGrowth();
