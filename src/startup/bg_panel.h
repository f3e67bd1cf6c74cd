#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

// On the start page: decides which of its panels the player sees first.
class BGPanel : public Component {
public:
	FIELDS(BGPanel, Component, startPanel, loginPanel, policyPanel, TouristPanel)

private:
	void Start() override { ShowStartPanel(); }
	void ShowStartPanel();

	Ref<Object> startPanel, loginPanel;     // of the account build
	Ref<Object> policyPanel, TouristPanel;  // of the guest build
};
