#include "widgets/models.h"

#include "framework/resources/ab_manager.h"
#include "framework/utils/utils.h"
#include "tables/global_configure_table.h"

namespace {
struct Kind {
	int type;  // of the collection's row
	std::string_view bundle;
};
constexpr Kind kinds[] = {{44, "roles"}, {27, "perfabpets"}, {7, "perfabattack"}, {17, "signature"}};
}  // namespace

Object* showModel(Object& holder, int item) {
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
	return showModel(holder, Utils::InitTeamUser(false).skin);
}
