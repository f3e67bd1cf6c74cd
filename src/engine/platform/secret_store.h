#pragma once

#include <string>
#include <string_view>

// The platform's protected store for passwords. With no secret service running nothing is remembered: `set`
// answers false and `get` the empty text.
namespace SecretStore {
bool set(std::string_view key, std::string_view secret);
std::string get(std::string_view key);
void remove(std::string_view key);
// Tests keep secrets in memory.
void useMemory();
}  // namespace SecretStore
