#pragma once

#include <functional>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <unordered_map>
#include <vector>

#include "framework/state/match_flags.h"
#include "match/state/player_data.h"
#include "match/state/record_queue.h"
#include "match/state/records.h"
#include "tables/match_numbers.h"
#include "tables/rows/map_rows.h"
#include "tables/rows/match_rows.h"

// What more than one part of a match needs to know: the start message's data and the queues of what the server
// reported, which the fight map drains. There is one match at a time. Main thread only: the decoder of match
// packages runs there too.
struct MapDataContent : MatchFlags, MatchNumbers {
	static constexpr int PetId = 27;      // the pet whose owner scores `scorePetID` with each crystal
	static constexpr int WatchRoom = 33;  // the room type in which role 1 is a special one

	// --- the match ---
	static inline bool isGuide = false;  // a tutorial match: it runs on this device, requests stay unsent
	static inline const ValGameType* valGameType = nullptr;
	static inline std::string mapId;
	static inline const MapEntity* map = nullptr;
	static inline std::vector<PlayerData> players;
	static inline BossData bossData;                                 // rId 0: no boss
	static inline std::vector<BuildMapEntity> mapBuilds;             // in drawing order
	static inline std::map<std::string, int> magicStage;             // altar ids by stage id
	static inline std::map<std::string, Coordinate> crystal;         // crystals already on the map
	static inline std::map<std::string, BoxReloadGoods> itemsGoods;  // box items already on the map
	static inline std::vector<std::string> box;                      // ids of boxes already gone
	static inline std::vector<SyncData> paints;
	static inline float flashDist = 0;
	static inline std::string scorePetID;
	static inline int realMagnetRang = 0;  // of the local player, magnet pet included

	// --- what the server reported ---
	static inline std::unordered_map<int, RecordQueue<MoveData>> moveList;  // by role
	static inline std::unordered_map<int, RecordQueue<MountAi>> aiList;     // by role
	static inline RecordQueue<HurtData> playerHurtList, bossHurtList, boxHurtList;
	static inline RecordQueue<SkillData> bossSkillList;
	static inline RecordQueue<BufferData> bufferList;
	static inline RecordQueue<SomethingData> somethingDataList;
	static inline RecordQueue<MoveData> reviveList;
	static inline RecordQueue<AttackData> flashList;
	static inline RecordQueue<InvisibleData> statusAttributeList;
	static inline RecordQueue<NoticeData> battleDataList;
	static inline RecordQueue<BossData> bossList;
	static inline RecordQueue<InvincibleData> invincibleList;
	static inline RecordQueue<PassiveSkillID> passiveList;
	static inline RecordQueue<BuildMapEntity> newBoxRefreshList;
	static inline RecordQueue<NewBoxPutDown> newBoxDownList;
	static inline RecordQueue<std::string> crystalList;      // JSON texts
	static inline RecordQueue<std::string> crystalMineList;  // ids
	static inline std::vector<int> AiIDList;                 // bots that this client drives

	// --- start ---
	// Begins a match from its start message: a push, the answer to a reconnection, or the tutorial's own. Throws
	// when the message lacks what a match can't do without; the last match's data is then still there.
	static void InitData(const nlohmann::ordered_json& message);
	static void InitGame();        // forgets the last match
	static void InitStaticData();  // adds the map's own buildings, when the match scene is entered
	// Others that begin with a match: the listeners of its pushes.
	static inline std::function<void()> onStart;

	// --- look-ups ---
	static PlayerData* GetPlayer(int id);
	static bool GetIsAI(int id);
};
