#pragma once

#include <memory>

#include "engine/canvas/graphic.h"

// The switch that keeps a lost league duel from costing rank, one protection card each, and how many cards are left.
// Without any it offers them for sale.
class RankProtection : public Component {
public:
	void Refresh();  // as the player's state says

	// The counter with protection cards; `then` goes on with or without one.
	static void Offer(Delegate<> then);

private:
	class Controller;
	friend class Controller;
	void Awake() override;
	void OnEnable() override { Refresh(); }
	void Update() override;
	void Show(bool on);
	void Switch(bool on);
	void SwitchOn() { Switch(true); }
	void SwitchOff() { Switch(false); }
	void SetData();  // after the sale

	std::shared_ptr<Controller> m_controller;
	int cards = -1;  // shown
};
