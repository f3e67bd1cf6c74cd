/*
 * Plain data records for requests and answers: structs whose members start at zero or empty, with
 * a FIELDS line that gives the type, its base and its own members. A struct that derives without
 * adding members relies on the inherited line. Most requests with common fields build on
 * ReqThirdBase, several answers on CodeOnly or RespThirdBase, and others stand alone under NoBase.
 * Further down, records are nested or reused by alias, so a change to one element type reaches
 * several holders.
 */
#pragma once

#include "net/records/api_record.h"

// Records of the server's interface that no page sends or reads. Patch scripts and later features may.

struct ReqThirdBase {
	int m_isRetry = 0;
	std::string m_checkID, m_token;

	FIELDS(ReqThirdBase, NoBase, m_isRetry, m_checkID, m_token)
};

struct ReqThirdTime : ApiRequest {};

// Same content as CodeOnly, but the clock is utcMs here and m_utcMs there, so one can't stand in
// for the other by field name.
struct RespThirdTime {
	int m_code = 0;
	std::string utcMs;

	FIELDS(RespThirdTime, NoBase, m_code, utcMs)
};

struct ReqThirdTrainbox : ReqThirdBase {};

// Only a code and the server's clock.
struct CodeOnly {
	int m_code = 0;
	std::string m_utcMs;

	FIELDS(CodeOnly, NoBase, m_code, m_utcMs)
};

struct RespThirdTrainbox : CodeOnly {
	std::string m_boxData;

	FIELDS(RespThirdTrainbox, CodeOnly, m_boxData)
};

struct ReqThirdGoodsBuy : ReqThirdBase {
	int m_goodsID = 0;

	FIELDS(ReqThirdGoodsBuy, ReqThirdBase, m_goodsID)
};

struct ReqThirdPutOff : ReqThirdBase {
	int m_id = 0, m_type = 0;
	std::string m_nickname;

	FIELDS(ReqThirdPutOff, ReqThirdBase, m_id, m_type, m_nickname)
};

// These add nothing, so CodeOnly's FIELDS line covers them. One that gains a member needs a FIELDS
// line of its own, since the inherited one can't know of it.
struct RespThirdGoodsBuy : CodeOnly {};
struct RespThirdPutOff : CodeOnly {};
struct RespThirdEmailsDel : CodeOnly {};
struct RespThirdFeedBack : CodeOnly {};
struct RespThirdMeditation : CodeOnly {};
struct RespThirdProtect : CodeOnly {};
struct RespThirdUpgrade : CodeOnly {};
struct RespThirdEmailsReward : RespThirdBase {};

struct ReqThirdDead {
	std::string roomNum, kill, dead;
	std::vector<std::string> assists;

	FIELDS(ReqThirdDead, NoBase, roomNum, kill, dead, assists)
};

struct RespThirdDead : RespThirdBase {};

struct ReqThirdRevive {
	std::string roomNum;

	FIELDS(ReqThirdRevive, NoBase, roomNum)
};

struct RespThirdRevive : RespThirdBase {};

struct ReqThirdReward {
	std::string roomNum;

	FIELDS(ReqThirdReward, NoBase, roomNum)
};

struct RespThirdReward : RespThirdBase {
	std::string reward;

	FIELDS(RespThirdReward, RespThirdBase, reward)
};

// Requests without any field: NoBase is inherited directly here, where most records only name it
// in FIELDS.
struct ReqThirdEnterRoom : NoBase {};
struct ReqThirdGloryAdd : NoBase {};
struct ReqThirdLoad : NoBase {};
struct ReqThirdPlayData : NoBase {};
struct ReqThirdUserData : NoBase {};

// One friend, not a list. RespThirdEnterRoom holds a vector of these, and UDFriend::Friend and
// UDStore::Materials are other names for the same type, so a field added here shows up in each of
// them.
struct FriendArr {
	std::string nickname, uid;
	int gender = 0, head = 0, level = 0, status = 0;

	FIELDS(FriendArr, NoBase, nickname, uid, gender, head, level, status)
};

struct RespThirdEnterRoom {
	int code = 0;
	std::string roomNum, utcMs;
	std::vector<FriendArr> friendArr;

	FIELDS(RespThirdEnterRoom, NoBase, code, roomNum, friendArr, utcMs)
};

struct NewUser {
	std::string uid, nickname, group;
	int head = 0;

	FIELDS(NewUser, NoBase, uid, nickname, head, group)
};

struct RespThirdGloryAdd {
	std::vector<NewUser> newUser;

	FIELDS(RespThirdGloryAdd, NoBase, newUser)
};

struct RespThirdLoad {
	std::string map;
	std::vector<int> magicStage;

	FIELDS(RespThirdLoad, NoBase, map, magicStage)
};

struct AttackNum {
	std::string dead, kill;
	std::vector<int> type;
	std::vector<std::string> assists;

	FIELDS(AttackNum, NoBase, dead, type, kill, assists)
};

struct RespThirdPlayData {
	AttackNum attackNum;
	std::string revive;

	FIELDS(RespThirdPlayData, NoBase, attackNum, revive)
};

struct RespThirdUserData {
	std::string nickname, group;
	int score = 0, kill = 0, death = 0, assit = 0, head = 0;
	float kda = 0;

	FIELDS(RespThirdUserData, NoBase, nickname, score, kill, death, assit, group, head, kda)
};

struct UserRank {
	std::string m_uid, m_nickname;
	int m_score = 0;

	// The constructor below suppresses the implicit default one, so it is asked for explicitly.
	UserRank() = default;
	UserRank(std::string uid, std::string nickname, int score)
	    : m_uid(std::move(uid)), m_nickname(std::move(nickname)), m_score(score) {}

	FIELDS(UserRank, NoBase, m_uid, m_nickname, m_score)
};

struct JsonThirdFriendData {
	int fans = 0, follow = 0;

	FIELDS(JsonThirdFriendData, NoBase, fans, follow)
};

// Its name is also that of a player in a match.
namespace drelk {
struct PlayerData {
	int gsid = 0, num = 0;

	FIELDS(PlayerData, NoBase, gsid, num)
};
}  // namespace drelk

struct UDFriend {
	using Friend = FriendArr;
	using FriendBuf = RespThirdEnterRoom;
	std::vector<Friend> friends;

	FIELDS(UDFriend, NoBase, friends)
};

struct UDGroup {
	// Declared first because the two buffers and the list below hold vectors of it.
	struct Group {
		std::string uid, isReady, nickname, group;
		int head = 0, level = 0, mmr = 0;

		FIELDS(Group, NoBase, uid, isReady, nickname, group, head, level, mmr)
	};
	struct PreparePlayerBuf {
		std::vector<Group> message;
		std::string type;

		FIELDS(PreparePlayerBuf, NoBase, message, type)
	};
	struct StartPlayerBuf {
		std::vector<Group> newUser;

		FIELDS(StartPlayerBuf, NoBase, newUser)
	};
	std::vector<Group> groups;

	FIELDS(UDGroup, NoBase, groups)
};

struct UDActivity {
	struct Activity {
		std::string image, item_tx, url;

		FIELDS(Activity, NoBase, image, item_tx, url)
	};
	std::vector<Activity> activitys;

	FIELDS(UDActivity, NoBase, activitys)
};

struct UDStore : NoBase {
	using Materials = FriendArr;
};

struct UDPackage {
	int sid = 0, type = 0;
	std::string icon;

	UDPackage() = default;
	// The arguments come as sid, icon, type, though the members are declared sid, type, icon. In
	// the initializers the name in front is the member, the one in parentheses the parameter.
	UDPackage(int sid, std::string icon, int type) : sid(sid), type(type), icon(std::move(icon)) {}

	FIELDS(UDPackage, NoBase, sid, icon, type)
};
