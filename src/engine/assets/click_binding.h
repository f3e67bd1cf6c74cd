#pragma once

#include <string>

#include "engine/core/component.h"

// Lets a template say which method a click calls: click="CollectItem.ClickHC" or click="HelpPanel.Open(store)".
class ClickBinding : public Component {
public:
	std::string method;
	FIELDS(ClickBinding, Component, method)

private:
	void Awake() override;
	void Clicked();
};
