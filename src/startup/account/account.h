#pragma once

// Component classes and pages of signing in, and of what phones and vendors do for the game. registerStartup calls it.
void registerAccount();
