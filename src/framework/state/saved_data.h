#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/ref.h"
#include "framework/state/player_records.h"

// The player state: one instance from the first login on. Logging out only replaces m_user by a new record.
class SavedData : public Trackable {
public:
	static inline std::unique_ptr<SavedData> s_instance;

	std::vector<HeroData> heroesList;
	std::vector<Fragment> fragments;
	std::vector<LineupData> lineupDatas;
	std::vector<GiftCard> GiftCards;
	std::unordered_map<int, int> awakenLv;  // by hero id
	std::vector<LuckyBags> luckies;
	int m_bind = 0;       // 1 once the guest account has been bound
	int m_checkuser = 0;  // 1 after logging out from the profile
	std::unordered_map<int, int> m_gsidNum;
	User m_user;
	Msg_Box m_box;
	Msg_SignIn m_signIn;
	Msg_Email m_email;
	Msg_Astrology m_astrology;
	Room room;
	std::string real_clientUrl;  // the connector server that the gate named
	int real_clientPort = 0;
	int catIDk = 100859;   // item id of the lucky cat
	int saveIDk = 100869;  // item id of the rank protection

	int getNum(int gsid);
	// How many there are beyond what's needed; below 0 when there aren't enough.
	int somethingEnough(int gsid, int needNum);
	void getSortedMyGsidList(std::vector<int>& outList);

	FIELDS(SavedData, NoBase, heroesList, fragments, lineupDatas, GiftCards, luckies, m_bind, m_checkuser, m_user,
	       m_box, m_signIn, m_email, m_astrology, room, real_clientUrl, real_clientPort, catIDk, saveIDk)
};
