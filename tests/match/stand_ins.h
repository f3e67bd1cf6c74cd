/*
 * Lets tests run a fight without the real classes and templates around its core. registerMissing
 * and fillBundles fill gaps only: each asks at the moment of the call what is already known, and
 * leaves that in place. BuildController turns the records of MapDataContent into objects and hands
 * the roles to GameController. Many of the other components have empty methods, or take one record
 * from a queue and drop it.
 */
#pragma once

#include "engine/assets/names.h"
#include "framework/framework.h"
#include "match/build_data_controller.h"
#include "match/game_controller.h"
#include "match/place.h"
#include "match/role_bar_controller.h"
#include "tables/global_configure_table.h"

// The least that a fight needs of the layers above its core. Each stands in only where the game has no such class.
namespace stand_ins {

struct BuildController : Component, BuildLayer {
	void Awake() override {
		// The players have to be in MapDataContent before this component wakes; the loop doesn't
		// run again for those who are added later.
		for (auto& player : MapDataContent::players) RoleClone(player);
	}
	Object* BuildClone(const BuildMapEntity& placement, const BuildEntity& type) override {
		Object& made = object().addChild(type.name_nk + "(Clone)");
		// A placement counts in cells, so with a size of 90 an x of 2 would land at 180.
		made.setLocalPosition(Vec2 {float(placement.x), float(placement.y)} * MapDataContent::size);
		made.add<BuildDataController>().SetData(placement, type);
		return &made;
	}
	void RoleClone(PlayerRecord player) override {
		// The parent object must already carry a GameController, since the result is dereferenced
		// at once.
		auto& game = *object().parent()->get<GameController>();
		Object& role = placeAsset("roles", "roleBar", object());
		role.setTag("Player");
		Object* holder = role.find("role");
		// A roleBar without a child called "role" gets one here, because shadow and model both
		// hang below it.
		if (!holder) holder = &role.addChild("role");
		Object& shadow = holder->addChild("shadow");
		auto* skin = GlobalConfigureTable::GetGlobalById(4, player->skin);
		// A skin without a row in the table is drawn with role_pip, so an unknown skin still gives
		// a complete role.
		Object& model = placeAsset("roles", skin ? skin->perfabs : "role_pip", *holder);
		model.setLocalPosition({30, 43});
		role.setLocalPosition({player->GetX(), player->GetY()});
		player->mx = player->GetX(), player->my = player->GetY();
		auto& controller = role.add<RoleBarController>();
		// Only the record with the user's own uid fills the three main fields. If no player has
		// it, this method leaves them as they were.
		if (player->uid == SavedData::s_instance->m_user.m_uid) {
			game.mainData = player;
			game.mainPlayer = role;
			game.mainController = controller;
		}
		controller.SetRole(model);
		controller.SetData(player);
		controller.SetShadow(shadow);
		// The key is the id and not the uid; a second clone with the same id takes over the entry.
		game.playersDic[player->id] = role;
	}
	void SetTransIndex(Object&) override {}
	void DestroyAll() override { object().destroyChildren(); }
};

struct ExpController : Component, ExpLayer {
	void CrystalMine(Vec2) override {}
	// Takes one entry and drops it, so a caller that loops until the queue is empty still comes to
	// an end.
	void Eat() override { MapDataContent::crystalList.take(); }
	void CloneNewSomething() override { MapDataContent::newBoxDownList.take(); }
	void DestroyAll() override {}
};
struct MagicController : Component, MagicLayer {
	Object* BuildClone(const BuildMapEntity&, const BuildEntity&) override { return nullptr; }
	void AddMagic() override { MapDataContent::addMagic.take(); }
	void DestoryMagic() override { MapDataContent::magicList.take(); }
	void DestroyAll() override {}
};
struct TrapController : Component, TrapLayer {
	void SetData(GameController&) override {}
	Object* BuildClone(const BuildMapEntity&, const BuildEntity&) override { return nullptr; }
	void DestroyAll() override {}
};
struct FloorController : Component, FloorLayer {
	void DestroyAll() override {}
};
// Without behaviour of its own: here it is enough that the name can be found and a component of it
// be made.
struct PaintController : Component {};
struct PetController : Component {};
struct BossController : Component, Boss {
	void SetData(const BossData& boss, GameController&) override {
		data = boss;
		// Records give the place in hundredths: an x of 25000 becomes 250.
		object().setLocalPosition(Vec2 {boss.x, boss.y} / 100);
	}
	void SetHp(int hp) override { data.hp = hp; }
	// surHold is what the boss has left after the hit, not the damage, so it replaces hp instead
	// of being subtracted.
	void DropBlood(const HurtData& hurt) override { data.hp = int(hurt.surHold); }
	void BossAtk(const SkillData&) override {}
	// An rId of 0 stands for no boss, and callers then get null.
	const BossData* GetData() const override { return data.rId ? &data : nullptr; }
	BossData data;
};
struct GameUIController : Component, BattleScreen {
	void Death() override {}
	void Revive() override {}
	void NoSkill() override {}
	void OKSkill() override {}
	void SetPlayerLiveNum(int) override {}
	void HeiYiRenBoss() override {}
	void BossNotice() override {}
	void ShowTask(int, int) override {}
	void ShowYj(bool) override {}
	void HitBox(int) override {}
	void SetGoodsNum(int, int) override {}
};
struct TipsEffect : Component, Tip {
	void SetData(const std::string&) override {}
};

// A bundle with simple templates in place of those that it lacks.
struct FilledBundle : Bundle {
	// Own templates come first and are found by their name in lower case, whatever kind is asked
	// for. Other names go to the wrapped bundle in their original spelling.
	std::shared_ptr<Asset> loadAny(std::string_view asset, AssetKind kind) override {
		std::string name = lowered(asset);
		if (auto own = templates.find(name); own != templates.end()) return own->second;
		return real ? real->loadAny(asset, kind) : nullptr;
	}
	std::vector<std::string> assetNames() const override {
		return real ? real->assetNames() : std::vector<std::string>();
	}
	std::map<std::string, std::vector<std::string>> dependencies() override { return {}; }

	// Stays null when there was no bundle of that name to wrap, which is why the methods above
	// test it.
	std::shared_ptr<Bundle> real;
	std::map<std::string, std::shared_ptr<Asset>> templates;
};

inline void fillBundles() {
	constexpr std::string_view ground = R"(<image size="3600,2160" pivot="0,0" color="#4c7a5a" hit="false"/>)";
	constexpr struct {
		std::string_view bundle, asset, xml;
	} simple[] = {
	    {"perfabmaps", "me001", ground},
	    {"perfabmaps", "me002", ground},
	    {"perfabmaps", "me003", ground},
	    {"perfabmaps", "me004", ground},
	    {"perfabmaps", "me005", ground},
	    {"perfabmaps", "me006", ground},
	    {"perfabmaps", "me007", ground},
	    {"perfabboss", "24001_boss", R"(<image tag="boss" size="260,260" sprite="fenwick" hit="false"/>)"},
	    {"roles", "roleBar", R"(<object tag="Player" size="80,100"><object name="role"/></object>)"},
	    {"gameui", "GameUI", R"(<page><use template="gameui/JoyControl" anchor="left bottom" at="200,190"/></page>)"},
	    {"gameui", "PublicUIHints", "<text/>"},
	};
	for (auto& s : simple) {
		auto names =
		    ABManager::LoadAB(s.bundle) ? ABManager::LoadAB(s.bundle)->assetNames() : std::vector<std::string>();
		// Names are compared without regard to case, and a bundle that has the asset keeps its
		// own.
		if (std::ranges::any_of(names, [&](auto& name) { return lowered(name) == lowered(s.asset); })) continue;
		auto& open = ABManager::NameToAB[std::string(s.bundle)];
		// An earlier row may have wrapped this bundle already: the rows for perfabmaps share one
		// wrapper instead of nesting.
		auto filled = std::dynamic_pointer_cast<FilledBundle>(open);
		if (!filled) {
			filled = std::make_shared<FilledBundle>();
			// This has to come before the next assignment. open refers to the entry in NameToAB,
			// so the other way round the wrapper would hold itself and loadAny would never return.
			filled->real = open;
			open = filled;
		}
		filled->templates[lowered(s.asset)] = Assets::parseTemplate(s.xml, std::string(s.asset));
	}
}

template <class T>
void standIn(std::string_view name) {
	if (!ComponentClass::find(name)) ComponentClass::registerAs<T>(name);
}

// Belongs after the registration of the game's own classes, because standIn gives way only to
// names that are known by then.
inline void registerMissing() {
	standIn<BuildController>("BuildController");
	standIn<ExpController>("ExpController");
	standIn<MagicController>("MagicController");
	standIn<TrapController>("TrapController");
	standIn<FloorController>("FloorController");
	standIn<PaintController>("PaintController");
	standIn<PetController>("PetController");
	standIn<BossController>("BossController");
	standIn<GameUIController>("GameUIController");
	standIn<TipsEffect>("TipsEffect");
}

}  // namespace stand_ins
