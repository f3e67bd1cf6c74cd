#pragma once

// The player's own page and those of others: name, signature, avatar, ranks and records. Call before any prefab loads.
void registerProfile();
