/*
 * Finds a collection item's row and makes its model: the row's type picks the bundle, and perfabs
 * names the template in it. ownMember settles which outfit the own hero wears before showOwnHero
 * shows it.
 */
#include "widgets/models.h"

#include "framework/resources/ab_manager.h"
#include "framework/utils/utils.h"
#include "tables/global_configure_table.h"
#include "widgets/own_player.h"

namespace {
struct Kind {
	int type;  // of the collection's row
	std::string_view bundle;
};
constexpr Kind kinds[] = {{44, "roles"}, {27, "perfabpets"}, {7, "perfabattack"}, {17, "signature"}};
}  // namespace

Object* showModel(Object& holder, int item) {
	// Cleared before the lookup, so an unknown item leaves an empty holder, not the previous
	// model.
	holder.destroyChildren();
	auto* row = GlobalConfigureTable::collectDic.find(item);
	if (!row || row->perfabs.empty()) return nullptr;
	for (auto& kind : kinds) {
		if (kind.type != row->type) continue;
		auto model = ABManager::LoadResSingle<Template>(kind.bundle, row->perfabs);
		return model ? &instantiate(*model->root, &holder) : nullptr;
	}
	return nullptr;
}

Object* showOwnHero(Object& holder) {
	return showModel(holder, ownMember(false).skin);
}

TeamUser ownMember(bool isHost) {
	TeamUser member = Utils::InitTeamUser(isHost);
	int hero = wearerOf(member.skin);
	if (!hero) return member;
	// A skin of 0 on the owned hero means no choice, and the outfit from InitTeamUser stays.
	if (auto* own = OwnPlayer::hero(hero); own && own->skin) member.skin = own->skin;
	auto& awakened = SavedData::s_instance->awakenLv;
	if (auto found = awakened.find(hero); found != awakened.end()) member.awakeSkills = found->second;
	return member;
}

int wearerOf(int outfit) {
	auto* row = GlobalConfigureTable::collectDic.find(outfit);
	return row ? row->rel : 0;
}
