#include "tutorial/tutorial.h"

#include "framework/framework.h"

void registerTutorial() {}
