#pragma once

// Component classes and pages of the road from launch to the lobby. The program calls it once at start.
void registerStartup();
