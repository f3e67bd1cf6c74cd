#pragma once

#include <filesystem>

#include "client/client.h"
#include "engine/canvas/keys.h"
#include "engine/platform/paths.h"
#include "framework/framework.h"
#include "framework/looper/main_looper.h"
#include "framework/scene_controller.h"
#include "match/game_controller.h"
#include "match/game_scene_contorller.h"
#include "match/role_bar_controller.h"
#include "match/window_controller.h"
#include "net/key_num.h"
#include "net/message_protocol.h"
#include "tests/match/stand_ins.h"
#include "tests/picture.h"

// Keeps what the game tells the server instead of sending it.
struct RecordingClient : TamberClient {
	struct Asked {
		std::string route;
		JsonObject message;
		Callback answer;  // call it with what the server would say
	};
	using TamberClient::request;
	void request(const std::string& route, JsonObject message, Callback answer) override {
		asked.push_back({route, std::move(message), std::move(answer)});
	}
	void request(std::string package) override { actions.push_back(std::move(package)); }

	void push(const std::string& route, JsonObject message) {
		processMessage({MessageType::MSG_PUSH, route, 0, std::move(message)});
	}
	// The last action of a kind, without the package's head and the room's number; empty for none. Takes it and all
	// before it.
	std::string take(KeyNum command) {
		std::string found;
		for (auto& action : actions)
			if (action.size() > 9 && uint8_t(action[9]) == uint8_t(command)) found = action.substr(7);
		actions.clear();
		return found;
	}

	std::vector<Asked> asked;
	std::vector<std::string> actions;
};

// A fight without a server: the shipped tables and templates, the real scene, and records that the test puts into the
// queues of MapDataContent itself, as the decoder would.
//
//	fight({mage(1, "me", 1, {900, 900}), mage(2, "you", 2, {1200, 900})});
//	MapDataContent::playerHurtList.push({{2}, 1, 50});
//	step();
//	save("fight");
class FightStage {
public:
	explicit FightStage(Screen::Options options = {}) {
		resetFramework();
		app = std::make_unique<App>();
		MainLooper::checkSetup();
		registerFeatures();
		stand_ins::registerMissing();
		SavedData::s_instance = std::make_unique<SavedData>();
		SavedData::s_instance->m_user.m_uid = "me";
		SavedContext::s_client = std::make_unique<RecordingClient>();
		ABManager::LocalAddress = Paths::shippedBundles() + "/";
		ABManager::LoadAB("data");
		if (GlobalConfigureTable::globals.empty()) GlobalConfigureTable::InitTable();
		stand_ins::fillBundles();
		screen = std::make_unique<Screen>(std::move(options));
		canvas = app->root().addChild("Canvas");
		canvas->setTag("MainCanvas");
		for (auto name : {"Login", "Home", "Game", "GuideGame", "Camera"}) canvas->addChild(name).stretch();
		canvas->add<UIRoot>().InitRoot();
	}
	~FightStage() {
		Keys::releaseAll();
		screen = nullptr;
		app = nullptr;
		MapDataContent::InitGame();
		MapDataContent::isGame = MapDataContent::isGuide = false;
		GlobalVariables::currentguide = 0;
		resetFramework();
	}

	// A player's record as the start message has it. The player "me" is the local one.
	static JsonObject mage(int id, const std::string& uid, int group, Vec2 at, JsonObject more = {}) {
		JsonObject player = {{"id", id},
		                     {"uid", uid},
		                     {"nickname", uid},
		                     {"group", group},
		                     {"x", int(at.x * 100)},
		                     {"y", int(at.y * 100)},
		                     {"v", 300},
		                     {"hp", 100},
		                     {"maxHp", 100},
		                     {"spirit", 100},
		                     {"maxSpirit", 100},
		                     {"level", 1},
		                     {"skin", 1 + id % 12}};
		if (more.is_object()) player.update(more);
		return player;
	}
	// Enters a match with these players. `more` goes into the start message.
	void fight(const std::vector<JsonObject>& players, const std::string& map = "me001", JsonObject more = {},
	           int roomType = 1) {
		SavedData::s_instance->room.type = roomType;
		JsonObject start = {{"map", map},
		                    {"endTime", TimeUtils::GetServerTime() + 300'000},
		                    {"roomNum", "123456"},
		                    {"playerInfo", JsonObject(players)}};
		if (more.is_object()) start.update(more);
		enterFight(start);
	}
	void enterFight(const JsonObject& start, bool again = false) {
		MapDataContent::InitData(start);
		MapDataContent::isReEntry = again;
		MapDataContent::InitStaticData();
		Object& root = canvas->at(MapDataContent::isGuide ? "GuideGame" : "Game");
		if (!root.get<SceneController>())
			root.add(MapDataContent::isGuide ? "GuideGameSceneContorller" : "GameSceneContorller");
		root.get<SceneController>()->LoadMain();
		map_ = root.child(0);
		game = map_->get<GameController>();
		Object& camera = canvas->at("Camera");
		camera.setParent(&map_->at("UIPanel"));
		camera.setPosition({});
	}
	// Takes the map down, as a scene switch does.
	void leaveFight() {
		map_->at("UIPanel/Camera").setParent(canvas.get());
		canvas->at(MapDataContent::isGuide ? "GuideGame" : "Game").get<SceneController>()->Destory();
	}
	// That many frames.
	void step(int frames = 1) {
		for (; frames > 0; --frames) app->step(1 / 60.0);
	}
	RoleBarController& role(int id) { return *game->GetRole(id); }
	RecordingClient& client() { return static_cast<RecordingClient&>(*SavedContext::s_client); }
	// What is seen now, as build/pages/<name>.png.
	void save(const std::string& name) { savePicture(*screen, name); }

	std::unique_ptr<App> app;
	std::unique_ptr<Screen> screen;
	Ref<Object> canvas, map_;
	Ref<GameController> game;
};
