/*
 * Switches a claim button between its looks and decides whether it can be pressed.
 */
#include "widgets/claim_button.h"

#include "engine/core/object.h"
#include "tables/global_configure_table.h"

void ClaimButton::Show(State state) {
	now = state;
	for (auto& [part, when] : {std::pair(waiting, NotYet), {ready, Ready}, {claimed, Claimed}})
		if (part) part->setActive(now == when);
	// Indexed by State, so the order has to follow the enum.
	static constexpr std::string_view words[] = {"claim_not_yet", "claim_ready", "claim_claimed"};
	if (label) label->setText(textOf(words[now]));
	object().getOrAdd<Button>().setInteractable(now == Ready || (isOpen && now == NotYet));
}
