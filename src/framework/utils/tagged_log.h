#pragma once

#include <string_view>

#include "engine/core/component.h"
#include "engine/core/log.h"

// Log lines that begin with the class they come from: Log::w<StoreUIPage>("no goods"). The game's own classes are
// one level quieter than plug-ins.
struct Log {
	template <class T>
	static void d(std::string_view) {}
	template <class T>
	static void i(std::string_view) {}
	template <class T>
	static void w(std::string_view text) {
		logInfo("{}: {}", component_detail::nameOf<T>(), text);
	}
	template <class T>
	static void e(std::string_view text) {
		logWarning("{}: {}", component_detail::nameOf<T>(), text);
	}
};

struct PluginLog : Log {
	template <class T>
	static void i(std::string_view text) {
		Log::w<T>(text);
	}
	template <class T>
	static void w(std::string_view text) {
		Log::e<T>(text);
	}
};
