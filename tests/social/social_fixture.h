#pragma once

#include "devserver/ledger.h"
#include "framework/state/pref_val_set.h"
#include "net/api_wire.h"
#include "net/server_address.h"
#include "social/social.h"
#include "tests/lobby/lobby_fixture.h"
#include "tests/picture.h"

// The player in the lobby, with the pages about other people. Guests is the fixture below: the lobby, or one that is
// connected to the game servers, too.
template <class Lobby>
class SocialPages : public Lobby {
protected:
	using Json = nlohmann::json;

	SocialPages() { registerSocial(); }
	~SocialPages() override { GlobalVariables::isEmail = false; }

	Object& show(std::string_view page, PageData data = {}) {
		UIPage::ShowPage(page, std::move(data));
		this->app->run(.05);
		return *UIPage::registered(page)->gameObject;
	}
	Player& me() { return *this->servers().players.byUid(SavedData::s_instance->m_user.m_uid); }

	// What another client asks the API for that player.
	Json askAs(Player& player, const std::string& api, Json params = Json::object()) {
		{
			std::lock_guard hold(this->servers().players.lock);
			params["token"] = player.token.empty() ? this->servers().players.newToken(player) : player.token;
		}
		auto request = WebRequest::start(ServerAddress::getApiUrl(api), ApiWire::post(params.dump()));
		EXPECT_TRUE(this->wait([&] { return request->isDone(); }));
		return Json::parse(ApiWire::decode(request->body()).value_or("{}"));
	}

	// Everything that can be read below an object, from top to bottom of the tree.
	static std::vector<std::string> texts(const Object& below, std::string_view name) {
		std::vector<Text*> all;
		below.collect(all);
		std::vector<std::string> found;
		for (auto* text : all)
			if (text->object().isActiveInTree() && text->object().name() == name) found.push_back(text->text());
		return found;
	}
	void save(const std::string& name) {
		this->app->run(.6);
		savePage(this->screen, name);
	}
};
