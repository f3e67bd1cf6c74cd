#pragma once

// What lies, stands and walks on the map of a fight. The fight's core makes these components by class name; the
// program calls this once at start.
void registerMap();
