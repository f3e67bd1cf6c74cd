/*
 * Shows a question with two buttons and, for a lost connection, repeats it until there is a
 * network or the player quits.
 */
#include "startup/start_dialog.h"

#include "engine/platform/device.h"
#include "framework/framework.h"

void StartDialog::show(Object& parent, std::function<void()> then) const {
	Object* page =
	    ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/LoadUI/DisconnectedUIPage", parent);
	if (!page) throw std::runtime_error("the dialog's template is missing");
	setText(*page, "content/tx_title", title);
	setText(*page, "content/tx_desc", text);
	setText(*page, "content/btn_cancel/text_cancel", goOn);
	setText(*page, "content/btn_confirm/text_confirm", leave);
	// The template's cancel button is the one that goes on. The page is destroyed before then()
	// runs, so a dialog that then() opens doesn't lie over the old one.
	onClick(*page, "content/btn_cancel", [page, then = std::move(then)] {
		page->destroy();
		then();
	});
	onClick(*page, "content/btn_confirm", [] { Device::quit(); });
}

void StartDialog::showOffline(Object& parent, std::function<void()> then) {
	constexpr double blink = 0.2;  // so that the player sees that the tap did something
	StartDialog {
	    textOf("UpdatatableSceneController_112", "No connection"),
	    textOf("UpdatatableSceneController_113", "The game can't reach its servers. Is your device online?"),
	    textOf("UpdatatableSceneController_114", "Try again"),
	    textOf("UpdatatableSceneController_115", "Quit"),
	}
	    .show(parent, [&parent, then] {
		    // The network is looked at when the player taps. If there is none, a new dialog
		    // follows after 0.2 seconds with the same then; parent is held by reference and has to
		    // outlive the question.
		    if (Device::reachability() != Device::Network::None) return then();
		    parent.delay(blink, [&parent, then] { showOffline(parent, then); });
	    });
}
