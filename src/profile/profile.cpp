#include "profile/profile.h"

#include "engine/classes.h"
#include "framework/pages/ui_page.h"

void registerProfile() {
}
