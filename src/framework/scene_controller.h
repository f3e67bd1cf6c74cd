#pragma once

#include <string_view>

#include "engine/core/component.h"

// Runs one scene of the client on its scene root, a child of the main canvas. It lives for the whole run; what it
// puts below its root lives from LoadMain to Destory.
class SceneController : public Component {
public:
	virtual void LoadMain() = 0;
	virtual void Destory();  // empties the scene root

protected:
	// Puts a copy of a built-in template below the scene root. None, with a log line, when there is no such template.
	Object* place(std::string_view resourcePath);
};
