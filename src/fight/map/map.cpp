/*
 * Ties the class of each map layer to its name, so that a layer can be made without including its
 * header. A new layer that is to be made by name needs a line here; components that a layer adds
 * by type, such as PetDataController, need none.
 */
#include "map/map.h"

#include "map/baoxiang_controller.h"
#include "map/boss_controller.h"
#include "map/build_controller.h"
#include "map/cao_controller.h"
#include "map/exp_controller.h"
#include "map/floor_controller.h"
#include "map/magic_controller.h"
#include "map/paint_controller.h"
#include "map/pet_controller.h"
#include "map/suoding_controller.h"
#include "map/trap_controller.h"

void registerMap() {
	REGISTER_COMPONENT(BuildController);
	REGISTER_COMPONENT(ExpController);
	REGISTER_COMPONENT(MagicController);
	REGISTER_COMPONENT(TrapController);
	REGISTER_COMPONENT(FloorController);
	REGISTER_COMPONENT(PetController);
	REGISTER_COMPONENT(PaintController);
	REGISTER_COMPONENT(BossController);
	REGISTER_COMPONENT(BaoxiangController);
	REGISTER_COMPONENT(CaoController);
	REGISTER_COMPONENT(SuodingController);
}
