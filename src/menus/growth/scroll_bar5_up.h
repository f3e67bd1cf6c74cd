#pragma once

#include <vector>

#include "engine/canvas/pointer.h"
#include "engine/core/object.h"

class ScrollBar5Up;

// A slot of the picker below. Its value says where it is: neighbours are one step apart, and the chosen one is at 0.5.
class ScrollBar5UpItem : public Component {
public:
	void Init(ScrollBar5Up& picker) { parent = picker; }
	void Drag(float value);
	float v = 0;

private:
	Ref<ScrollBar5Up> parent;
};

// A column that the player drags up and down without end. Let go, it glides on until its slots are in place again.
class ScrollBar5Up : public Component, public PointerHandler {
public:
	static inline Ref<ScrollBar5UpItem> Current;
	Signal<Object&> chosen;  // told again and again: whoever listens may have changed meanwhile

	// From value to place and scale, as pairs: "0,-1, 0.5,0, 1,1".
	std::vector<float> PositionCurve, PositionCurveX, ScaleCurve;
	float Height = 620, MaxScale = 1, StartValue = .1f, AddValue = .2f, VMin = .1f;
	float GetPosition(float v) const { return at(PositionCurve, v) * Height; }
	float GetPositionX(float v) const { return at(PositionCurveX, v) * 400; }
	float GetScale(float v) const { return at(ScaleCurve, v) * MaxScale; }

	FIELDS(ScrollBar5Up, Component, PositionCurve, PositionCurveX, ScaleCurve, Height, MaxScale, StartValue, AddValue,
	       VMin)

private:
	void OnEnable() override { ifReEnable = true; }
	void Start() override;
	void Update() override;
	bool wants(PointerStep step) const override;
	void feel(PointerStep step, const PointerEvent& event) override;
	void Refresh();
	void Check(float moved);
	void AnimToEnd(float distance);
	void MoveAll(float by, bool choose);
	void Choose(ScrollBar5UpItem& item);
	void Tell();
	static float at(const std::vector<float>& curve, float v);

	std::vector<Ref<ScrollBar5UpItem>> Items;  // by value
	Ref<Object> zikuang;                       // around the chosen one
	float VMax = 0, add_vect = 0;
	float AddV = 0, Vtotal = 0;  // how far it glides, and has glided
	bool _anim = false, ifReEnable = false;
};
