#pragma once

#include "source.h"

// Adds to each script its signature, made with the private key in `key`: clients run no other. What they need to check
// it is written to `publicKey`.
void addSignatures(Source& source, const fs::path& cache, const fs::path& key, const fs::path& publicKey);
