/*
 * Drives a server link and turns its outcome into a scene switch. InitClient starts the link and
 * Update advances it; the callbacks only record the outcome in toNextScene, and Update acts on it
 * after the link's own step has returned.
 */
#include "startup/link_server_ui_panel.h"

#include "framework/framework.h"
#include "framework/scene_switch.h"
#include "net/push_listener.h"
#include "tables/global_configure_table.h"

LinkServerUIPanel::LinkServerUIPanel() {
	PATCHABLE_CONSTRUCTOR(LinkServerUIPanel);
	link.linked = [this](auto& relink) { onLinked(relink); };
	link.failed = [this](int code) { onFailed(code); };
}

void LinkServerUIPanel::InitClient() {
	PATCHABLE(LinkServerUIPanel::InitClient, this);
	// An outcome left over from an earlier attempt must not decide this one.
	toNextScene = Nothing;
	link.start();
}

void LinkServerUIPanel::onLinked(const JsonReLink& relink) {
	PATCHABLE(LinkServerUIPanel::onLinked, this, relink);
	if (PushListener::AddListener) PushListener::AddListener();  // at once: a push may be right behind the answer
	// Only InMatch leads into the match; every other type goes to the lobby.
	toNextScene = relink.type == JsonReLink::InMatch ? ToMatch : ToLobby;
	lostMatch = relink.lostMatch;
}

void LinkServerUIPanel::onFailed(int code) {
	PATCHABLE(LinkServerUIPanel::onFailed, this, code);
	ServerLink::leave();  // or the lost connection would start a reconnection
	refusal = code;
	toNextScene = Refused;
}

void LinkServerUIPanel::Update() {
	PATCHABLE(LinkServerUIPanel::Update, this);
	link.Update();
	// The exchange clears the outcome before it is acted on, so that one answer causes one switch
	// and the next frame finds Nothing.
	switch (std::exchange(toNextScene, Nothing)) {
		case ToLobby:
			SceneSwitch::Load(SceneSwitch::Connecting, SceneSwitch::Home);
			if (lostMatch) showToast(*UIRoot::Instance->popupRoot, textOf("match_unreadable"));
			return;
		case ToMatch:
			return SceneSwitch::Load(SceneSwitch::Connecting, SceneSwitch::Game);
		case Refused:
			return refuse();
	}
}

void LinkServerUIPanel::refuse() {
	PATCHABLE(LinkServerUIPanel::refuse, this);
	// The switch empties the pop-up root, where the message goes: it has to come first.
	SceneSwitch::Load(SceneSwitch::Connecting, SceneSwitch::Login);
	// A refusal of 0 carries no code to explain, so the general message stands in for it.
	showToast(*UIRoot::Instance->popupRoot,
	          refusal ? codeText(refusal) : textOf("LinkServerUIPanel_1", "The game servers can't be reached."));
}
