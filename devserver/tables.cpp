/*
 * Loads JSON design tables on first use, keeps them for the program's run and searches their rows.
 */
#include "devserver/tables.h"

#include <fstream>
#include <map>
#include <mutex>

const nlohmann::json& designTable(const std::string& name) {
	static std::mutex lock;
	static std::map<std::string, nlohmann::json> tables;
	std::lock_guard hold(lock);
	auto [table, isNew] = tables.try_emplace(name);
	if (isNew) {
		std::ifstream file(DEVSERVER_TABLES "/" + name + ".json");
		if (file) table->second = nlohmann::json::parse(file);
	}
	// A std::map never moves its entries, so the reference holds after the lock is released.
	return table->second;
}

const nlohmann::json* designRow(const std::string& table, int id, const char* key) {
	for (auto& row : designTable(table))
		if (row.value(key, -1) == id) return &row;
	return nullptr;
}
