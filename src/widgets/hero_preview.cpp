/*
 * Dresses a stage with a mage by emptying its holders and filling them anew. Show does the whole
 * set and leaves the hero to Wear, which can also be called alone; Perform then plays one of two
 * moves on the model in role.
 */
#include "widgets/hero_preview.h"

#include "engine/core/object.h"
#include "engine/core/random.h"
#include "engine/motion/animator.h"
#include "framework/resources/ab_manager.h"
#include "framework/state/saved_data.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/models.h"

static void showPicture(Object& holder, int item) {
	// Emptied even when there is no item, so that the last one's picture doesn't stay.
	holder.destroyChildren();
	if (!item) return;
	auto& picture = holder.addChild("picture").add<Image>();
	picture.setCatchesPointer(false);
	picture.object().setSize(holder.size());
	showItemIcon(picture, GlobalConfigureTable::GetGlobalById(ItemKind::Collection, item));
}

void HeroPreview::Show(TeamUser mage) {
	PATCHABLE(HeroPreview::Show, this, mage);
	// The player's own outfit may have changed since the record was written.
	auto* skin = GlobalConfigureTable::collectDic.find(mage.skin);
	// Only for the player himself: the owned hero is found through the recorded skin's rel, and
	// what he wears now replaces that skin. A 0 there keeps the recorded one.
	if (auto* player = SavedData::s_instance.get(); skin && player && mage.uid == player->m_user.m_uid)
		for (auto& owned : player->heroesList)
			if (owned.gsid == skin->rel && owned.skin != 0) {
				mage.skin = owned.skin;
				break;
			}
	// Done here as well, because Wear isn't called for a mage without a skin.
	role->destroyChildren();
	if (mage.skin) Wear(mage.skin);
	if (pet) showModel(*pet, mage.pet);
	if (orb) showPicture(*orb, mage.attackSkin);  // its model is the shot itself, which would fly off
	if (!book) return;
	auto* row = GlobalConfigureTable::GetGlobalById(ItemKind::Collection, mage.magicBook);
	book->object().setActive(row != nullptr);
	showItemIcon(*book, row);
}

void HeroPreview::Wear(int skin) {
	PATCHABLE(HeroPreview::Wear, this, skin);
	Object* model = showModel(*role, skin);
	if (model && ComponentClass::find("RoleController")) model->add("RoleController");  // ends its attacks
	if (auto* row = GlobalConfigureTable::collectDic.find(skin)) hero = row->rel;
}

void HeroPreview::Perform() {
	PATCHABLE(HeroPreview::Perform, this);
	Object* model = role->child(0);
	auto* moves = model ? model->getInChildren<Animator>() : nullptr;
	if (!moves) return;
	// "attack" is a bool and stays set until RoleController, added in Wear, ends it; "hit" is a
	// trigger, which is used up by itself.
	if (Random::below(2) == 0)
		moves->setBool("attack", true);
	else
		moves->setTrigger("hit");
}
