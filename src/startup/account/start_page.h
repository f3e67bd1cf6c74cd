#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "framework/state/global_variables.h"
#include "net/records/account.h"
#include "net/records/player.h"
#include "tables/rows/common_rows.h"

// The title screen, where players sign in. Its panels are children of the template and take turns; what they share is
// here: the account under way, and what follows from the server's answers. There are two builds of the game:
// players of the one sign in with name and password (StartUIPanel), of the other with their device (StartUIPanel2).
class StartPage : public Component {
public:
	static constexpr std::string_view startPanel = "startPanel", loginPanel = "loginPanel",
	                                  registerPanel = "registerPanel", createNamePanel = "createNamePanel",
	                                  guestPanel = "Tourist_landingPanel", transferPanel = "data_transferPanel";

	// The account that signs in, with its password as typed; only the account build has them. Never log them.
	std::string m_uid, m_passwd;

	void Show(std::string_view panel, std::initializer_list<std::string_view> insteadOf = {});
	void Prompt(std::string_view text);
	void fail(int code);  // says why, and asks who is there when nobody knows any more

	// Signs in for one of the panels, and goes on from there.
	void SendLoginPost(Object& go, const ReqThirdLogin& form);
	// What comes after signing in, once the player has a name: their data is loaded and the way is free.
	Routine Enter();
	Routine LoginGetData();
	void Connect();  // to the game servers, and so to the lobby

	std::string RandomName(bool boy) const;

protected:
	void Awake() override;
	virtual void remember(const RespThirdLogin& answer) = 0;
	virtual void refused(const RespThirdLogin& answer);
	virtual void ready() = 0;
	void askForPassword();

private:
	Routine Login(Object& go, ReqThirdLogin form);
	void LoginSuccess(const RespThirdLogin& answer);
	void ConvertDateTimeInt(const std::string& countdown);
	void fillPlayer(const RespThirdGetData& answer);
	void openNotices();

	std::vector<ValName> list;  // parts of random names
	size_t boyNameLength = 0, girlNameLength = 0;
};

// The account build. A successful login leads straight on to the game servers.
class StartUIPanel : public StartPage {
private:
	void remember(const RespThirdLogin& answer) override;
	void refused(const RespThirdLogin& answer) override;
	void ready() override;
};

// The guest build. A successful login shows the start button.
class StartUIPanel2 : public StartPage {
private:
	void Awake() override;
	void ShowLuaCallCS();
	void remember(const RespThirdLogin& answer) override;
	void refused(const RespThirdLogin& answer) override;
	void ready() override;
};

inline bool isGuestBuild() {
	return GlobalVariables::platform == 2;
}
