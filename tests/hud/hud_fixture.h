#pragma once

#include "engine/canvas/screen.h"
#include "hud/battle.h"
#include "hud/game_ui_controller.h"
#include "hud/hud.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"
#include "match_state/map_data_content.h"
#include "tests/net/socket_fixture.h"
#include "widgets/widgets.h"

// A fight without its rules: whoever tests the screen over it says what has happened.
class QuietGame : public GameController {
	void Awake() override {}
	void Start() override {}
	void Update() override {}
	void FixedUpdate() override {}
};

class HudTest : public SocketTest {
protected:
	using Match = MapDataContent;
	static constexpr int own = 1000;

	HudTest() {
		registerFramework();
		registerWidgets();
		registerHud();
		ABManager::LocalAddress = Paths::shippedBundles() + "/";
		ABManager::LoadAB("data");
		if (GlobalConfigureTable::globals.empty()) GlobalConfigureTable::InitTable();
		canvas.setTag("MainCanvas");
		for (auto name : {"Camera", "Home", "Game"}) canvas.addChild(name).stretch();
		canvas.add<UIRoot>().InitRoot();
		SavedData::s_instance = std::make_unique<SavedData>();
		SavedData::s_instance->m_user.m_uid = "me";
		Match::InitGame();
		Match::isGuide = false;
	}
	void connect() {
		bool linked = false;
		client.initClient("127.0.0.1", servers.connectorPort(),
		                  [&] { client.connect(JsonObject::object(), [&](auto&) { linked = true; }); });
		ASSERT_TRUE(waitFor([&] { return linked; }));
	}
	~HudTest() override {
		Match::GameClose();
		Match::InitGame();
		Match::isGame = Match::gameInitOver = Match::isResult = Match::isGuide = false;
	}

	PlayerData& join(int id, std::string nickname, int group, int score, int kill = 0) {
		auto player = std::make_shared<PlayerData>();
		player->id = id;
		player->uid = id == own ? "me" : std::to_string(id);
		player->nickname = std::move(nickname);
		player->group = group;
		player->score = player->skillScore = score;
		player->kill = kill;
		player->hp = player->maxHp = 100;
		player->spirit = player->maxSpirit = 100;
		Match::players.push_back(player);
		return *player;
	}
	// The local player joins before this, as role `own`.
	void open(int roomType) {
		auto& room = SavedData::s_instance->room;
		room.type = roomType;
		room.group = 1;
		room.roomNum = "7";
		if (!room.endTime) room.endTime = TimeUtils::GetServerTime() + 154'000;
		Match::valGameType = GlobalConfigureTable::valGameTypes.find(roomType);
		Match::map = GlobalConfigureTable::mapEntities.find<&MapEntity::name>("me001");
		Match::isGame = Match::gameInitOver = true;
		Object& map = canvas.at("Game").addChild("map_fight");
		game = map.add<QuietGame>();
		game->buildPanel = map.addChild("buildPanel");
		for (auto& player : Match::players) {
			Object& role = game->buildPanel->addChild(player->nickname);
			role.setLocalPosition({player->GetX(), player->GetY()});
			game->playersDic[player->id] = role;
			if (player->id != own) continue;
			game->mainData = player;
			game->mainPlayer = role;
		}
		game->uiPanel = map.addChild("UIPanel");
		game->uiPanel->stretch();
		screenUI = instantiate(*ABManager::LoadResSingle<Template>("gameui", Match::isGuide ? "GameUI1" : "GameUI")->root, game->uiPanel.get());
		ui = screenUI->add<GameUIController>();
	}
	bool isShown(std::string_view path) { return screenUI->at(path).isActiveInTree(); }
	std::string text(std::string_view path) { return screenUI->at<Text>(path).text(); }
	void save(const std::string& name) {
		if (const char* folder = std::getenv("PICTURES")) screen.savePng(fmt::format("{}/{}.png", folder, name));
	}

	Object& canvas = app.root().addChild("Canvas");
	int width = std::getenv("WIDTH") ? std::atoi(std::getenv("WIDTH")) : 1280;
	Screen screen {{width, 720}};
	Ref<QuietGame> game;
	Ref<Object> screenUI;
	Ref<GameUIController> ui;
};
