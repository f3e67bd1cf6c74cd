#include "widgets/help_ui_panel.h"

#include "framework/pages/binding.h"
#include "framework/resources/resource_mgr.h"

HelpUIPanel* HelpUIPanel::over(Object& page, std::string_view name) {
	Object* overlay = page.find(fmt::format("{}(Clone)", name));
	if (!overlay) {
		auto path = fmt::format("NoHotFix/privateRes/prefabs/HelpUI/{}", name);
		overlay = ResourceMgr::Instance().CreateGameObject(path, page);
	}
	if (!overlay) return nullptr;
	overlay->setActive(true);
	overlay->setAsLastSibling();
	auto& panel = overlay->getOrAdd<HelpUIPanel>();
	panel.Setdata();
	return &panel;
}

size_t HelpUIPanel::pages() const {
	return object().childCount() - 2;
}

void HelpUIPanel::Awake() {
	onClick(object(), "button", this, &HelpUIPanel::Next);
	setText(object(), "reward_text_dianjirenyi", textOf("PopupRoot_dianJi"));
}

void HelpUIPanel::Setdata() {
	n = 0;
	for (size_t i = 0; i < pages(); ++i) object().child(i)->setActive(i == n);
}

void HelpUIPanel::Next() {
	object().child(n)->setActive(false);
	if (++n < pages()) return object().child(n)->setActive(true);
	Setdata();
	object().setActive(false);
	closed.fire();
}
