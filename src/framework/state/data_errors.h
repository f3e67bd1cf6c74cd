/*
 * Three separate kinds of bad data: none derives from another, so a handler for one lets the
 * others pass, while catching std::runtime_error takes all three.
 */
#pragma once

#include <stdexcept>
#include <string>

// Tables or files that contradict themselves.
struct DataCorruptException : std::runtime_error {
	explicit DataCorruptException(const std::string& message = "data corrupt") : runtime_error(message) {}
};
struct DataDamageException : std::runtime_error {
	explicit DataDamageException(const std::string& message = "data damaged") : runtime_error(message) {}
};
struct DataInvalidException : std::runtime_error {
	explicit DataInvalidException(const std::string& message = "data invalid") : runtime_error(message) {}
};
