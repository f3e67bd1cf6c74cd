#pragma once

#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/canvas/pointer.h"
#include "engine/core/component.h"

class UI_Control_ScrollFlow;

// One picture of a curved list. Its value says where along the curves it is; about 0.5 is the front.
class UI_Control_ScrollFlow_Item : public Component {
public:
	void Init(UI_Control_ScrollFlow& list) { parent = &list; }
	void Drag(float value);
	float v = 0;
	float sv = 1;  // its scale

private:
	void OnDestroy() override;
	Ref<UI_Control_ScrollFlow> parent;
};

// An endless row of pictures that the player turns like a wheel. The one in front is shown large in the object
// "ImageMain". Let go of, the row settles so that one item stands in front.
class UI_Control_ScrollFlow : public Component {
public:
	void Refresh();  // takes its children that carry an item
	float GetPosition(float v) const { return at(PositionCurve, v) * Width; }
	float GetScale(float v) const { return at(ScaleCurve, v) * MaxScale; }
	float GetApa(float v) const { return at(ApaCurve, v); }
	void ToLaster(UI_Control_ScrollFlow_Item& item);

	std::vector<UI_Control_ScrollFlow_Item*> Items;
	Ref<UI_Control_ScrollFlow_Item> Current;
	float VMin = 0.2f, VMax = 0.8f;

	FIELDS(UI_Control_ScrollFlow, Component, Width, MaxScale, StartValue, AddValue, _anim_speed, PositionCurve,
	       ScaleCurve, ApaCurve)

private:
	// Value and result, by rising value; straight in between.
	using Curve = std::vector<Vec2>;
	static float at(const Curve& curve, float v);

	void Start() override;
	void Update() override;
	void LateUpdate() override;
	void OnBeginDrag(const PointerEvent& e) { start_point = e.screen; }
	void OnDrag(const PointerEvent& e);
	void OnEndDrag(const PointerEvent& e);
	void moveAll(float step);
	void Check(float step);
	void setDrawOrder();
	void AnimToEnd(float distance);
	void showCurrent();

	float Width = 810, MaxScale = 1, StartValue = 0.2f, AddValue = 0.15f;
	Curve PositionCurve {{0, -0.5f}, {1, 0.5f}};
	Curve ScaleCurve {{0, 0.4f}, {0.5f, 1}, {1, 0.4f}}, ApaCurve {{0, 1}, {1, 1}};
	Ref<Object> mainUI;
	Vec2 start_point, add_vect;
	bool IfEnd = true;  // not dragged
	bool _anim = false;
	float _anim_speed = 1;       // values a second
	float AddV = 0, Vtotal = 0;  // how far it has to settle, and how far it has come
};
