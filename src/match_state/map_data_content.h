#pragma once

#include <functional>
#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/math.h"
#include "framework/state/match_flags.h"
#include "match_state/match_result.h"
#include "match_state/player_data.h"
#include "match_state/record_queue.h"
#include "match_state/records.h"
#include "tables/match_numbers.h"
#include "tables/rows/map_rows.h"
#include "tables/rows/match_rows.h"

// A role and the list of players share one record: who leaves the list keeps it as long as the role is there.
using PlayerRecord = std::shared_ptr<PlayerData>;

// What more than one part of a match needs to know: the start message's data and the queues of what the server
// reported, which the fight map drains. There is one match at a time. Main thread only: the decoder of match
// packages runs there too.
struct MapDataContent : MatchFlags, MatchNumbers {
	static constexpr int PetId = 27;      // the pet whose owner scores `scorePetID` with each crystal
	static constexpr int WatchRoom = 33;  // the room type in which role 1 is a special one
	static constexpr int FlowerTrapId = 53;
	static constexpr int size = 90;          // map units of a building cell
	static constexpr int VisualRange = 180;  // from where those in the same grass see each other
	static constexpr int waterWish = 3, frostmourne = 4, furyOfThorns = 5, tornado = 6;  // skills of their own kind
	// From a role's place to its middle and its feet, in world units (100 map units each); from the boss's to its
	// middle, in map units.
	static constexpr Vec2 centerOffset {.4f, .5f}, footOffset {.25f, .2f}, bossOffset {130, 50};

	// --- the match ---
	static inline bool isGuide = false;  // a tutorial match: it runs on this device, requests stay unsent
	static constexpr std::string_view lessonRoom = "1111";  // the number of its room, which no server knows
	// The player came back into a match that was running: roles keep their wounds. Whoever re-enters sets it after
	// InitData; a new match clears it.
	static inline bool isReEntry = false;
	static inline const ValGameType* valGameType = nullptr;
	static inline std::string mapId;
	static inline const MapEntity* map = nullptr;
	static inline std::vector<PlayerRecord> players;                 // each is shared with its role
	static constexpr int specialRole = 1;                            // in the watch mode: the one who is always strong
	static inline BossData bossData;                                 // rId 0: no boss
	static inline std::vector<BuildMapEntity> mapBuilds;             // in drawing order
	static inline std::map<std::string, int> magicStage;             // altar ids by stage id
	static inline std::map<std::string, Coordinate> crystal;         // crystals already on the map
	static inline std::map<std::string, BoxReloadGoods> itemsGoods;  // box items already on the map
	static inline std::vector<std::string> box;                      // ids of boxes already gone
	static inline std::vector<SyncData> paints;
	static inline float flashDist = 0;  // world units
	static inline std::string scorePetID;
	static inline int realMagnetRang = 0;  // of the local player, magnet pet included

	static inline std::string strongUid;      // of the player who looks strong: the one ahead
	static inline bool gameInitOver = false;  // everything of the map is there
	static inline int comboNum = 0, comboNumMax = 0;
	static inline int combotime = 0;       // ms since the combo's last hit
	static inline bool nextNotice = true;  // the kill feed has room for the next one

	// --- the end ---
	static inline bool isReceiveResult = false;  // taken: a second one is ignored
	static inline bool isResult = false;         // it waits to be shown
	static inline std::optional<MatchResult> result;
	static inline int PlayerRank = 0;  // where the local player came in

	// --- what the server reported ---
	static inline std::optional<ClockDifference> measuredDeffer;            // timeDeffer by the last record alone
	static inline RecordNumber newsNumber = noRecord;                       // of the record that is being applied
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
	static inline RecordQueue<PlayerData> addPlayerList;     // newcomers
	static inline RecordQueue<std::string> magicList;        // JSON texts: a magic stage's item was taken
	static inline RecordQueue<std::string> addMagic;         // JSON texts: new items on magic stages
	static inline RecordQueue<std::string> footPrintList;    // JSON texts: paint marks
	static inline RecordQueue<std::string> petEffectList;    // the own pet does its trick
	static inline RecordQueue<ChatLine> chatMsgList;
	static inline std::vector<int> AiIDList;  // bots that this client drives

	// --- what the fight itself reports ---
	static inline RecordQueue<KillNotice> noticeList;
	static inline RecordQueue<CrystalData> boxCrystalDataList;  // of the tutorial's boxes
	static inline std::vector<TipData> tips;
	static void AddTip(TipData tip);  // unless one of its kind is waiting

	// --- start ---
	// Begins a match from its start message: a push, the answer to a reconnection, or the tutorial's own. Throws
	// when any of it can't be read, or the player isn't in it; nothing has changed then.
	static void InitData(const nlohmann::ordered_json& message);
	static void InitGame();        // forgets the last match
	static void InitStaticData();  // adds the map's own buildings, when the match scene is entered
	// Others that begin and end with a match: the listeners of its pushes.
	static inline std::function<void()> onStart, onClose;
	// Takes down the fight that is still up when the player comes back into a match: old roles would take the new
	// records.
	static inline std::function<void()> beforeStart;
	static void GameClose();  // the player leaves it, and its room

	// --- look-ups ---
	static PlayerData* GetPlayer(int id);
	static bool GetIsAI(int id);
	// Rows that GlobalConfigureTable's own look-ups don't find: the first that fits, or none.
	static const ValMagicEffect* GetMagicEffect(int magicId, int level);
	static const ValMagicUp* GetMagicUpByLevel(int magicId, int level);
	static const ValBuffUp* GetBuffUpByBuff(int buffId, int level);
	static const ValMagicRemark* GetRemarkByMagicId(int magicId);
	static const ValMagicCaltar* GetMagicCaltarByMagic(int magicId);
};
