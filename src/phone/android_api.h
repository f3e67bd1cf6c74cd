#pragma once

#include <memory>
#include <string>

#include "engine/core/component.h"

// What the phone shows by itself, outside the game's canvas. This device logs it.
class PhoneHost {
public:
	static std::unique_ptr<PhoneHost> service;

	virtual ~PhoneHost() = default;
	virtual void ShowDialog(const std::string& title, const std::string& text);
	virtual void ShowToast(const std::string& text);
	virtual void SetVibrator();
};

// A developer's screen: a button for each thing a phone can do. Put it on any object of the canvas.
class AndroidAPI : public Component {
private:
	void Start() override;
	void Update() override;
	void addButton(int row, const std::string& text, void (*press)());
};

// Kept for templates that carry it. It does nothing.
class DeviceID : public Component {};
