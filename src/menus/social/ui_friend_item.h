#pragma once

#include "engine/canvas/widgets.h"
#include "net/records/social.h"
#include "widgets/league_rank.h"

// Somebody in the lists of the friends page: who he is, how he duels, whether he is about. A tap on the row opens what
// else can be done with him.
class UIFriendItem : public Component {
public:
	enum Tab { Following, Fans, Add };
	void Refresh(const JsonFriends& data, int tab, bool isChosen);

	// "66%", cut and not rounded.
	static std::string winRate(int win, int lose);

private:
	void Awake() override;
	void ShowStatus();
	void OnClickItemAdd();
	void OnClickItemHome();
	void OnClickItemHead();
	void OnClickItemDisAttention();

	JsonFriends data;
	int m_tab = Following;
	Ref<Object> hidObj;  // what else can be done
};
