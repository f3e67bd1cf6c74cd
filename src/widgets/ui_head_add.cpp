/*
 * Builds a portrait from a frame template and an avatar icon. The frame has to come first, as the
 * icon is a child inside it, and the old frame is destroyed only after the new template has
 * loaded.
 */
#include "widgets/ui_head_add.h"

#include "engine/canvas/graphic.h"
#include "framework/resources/ab_manager.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"

void UIHeadAdd::SetDate(int frame, int head) {
	if (frame && head && HeadAdd(frame)) IconAdd(head);
}

// A frame that this build doesn't know leaves the one there is.
bool UIHeadAdd::HeadAdd(int frame) {
	auto* row = GlobalConfigureTable::GetGlobalById(ItemKind::Frames, frame);
	auto model = row ? ABManager::LoadResSingle<Template>("frame", row->icon) : nullptr;
	// False when there is no earlier frame either; SetDate then skips IconAdd, which needs one.
	if (!model) return bool(headframe);
	if (headframe) headframe->destroy();
	headframe = &instantiate(*model->root, &object());
	headframe->setScale(1);
	headframe->setLocalPosition({});
	return true;
}

void UIHeadAdd::IconAdd(int head) {
	showItemIcon(headframe->at<Image>("icon"), GlobalConfigureTable::GetGlobalById(ItemKind::Portraits, head));
}

void UIHeadAdd::Grey() {
	if (!headframe) return;
	for (auto* part : headframe->children())
		if (auto* image = part->get<Image>()) image->setGrey(true);
}
