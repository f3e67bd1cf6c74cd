#include "startup/startup.h"

#include "engine/core/component.h"
#include "startup/load_scene_controller.h"

void registerStartup() { REGISTER_COMPONENT(LoadSceneController); }
