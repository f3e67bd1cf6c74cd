/*
 * Cuts a package of the match's binary channel into records and hands them to the queues of
 * MapDataContent. decodeMatch() reads a role id and a command, and the table `decoders` names the
 * function that reads what follows. All of them advance the same Package, so the reads have to
 * keep the order and width of the fields on the wire: one too many or too few shifts everything
 * behind it. A few commands change shared state directly instead, such as the clock difference and
 * the list of driven bots.
 */
#include "net/match_decoder.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "framework/state/saved_data.h"
#include "match_state/map_data_content.h"
#include "tables/global_configure_table.h"

namespace {

using Match = MapDataContent;

// --- numbers as the records hold them ---

// Of a map unit: places travel in them. As in JSON, nothing counts so far that it couldn't be reckoned with.
float hundredths(Package& in) {
	constexpr int32_t most = 1'000'000'000;
	return float(std::clamp(in.GetInt24(), -most, most));
}
float place(Package& in) {
	return hundredths(in) / 100;
}

// A direction's component: a sign, then thousandths.
int thousandths(Package& in) {
	// The sign comes first as a byte of its own: 0 and then 500 give -500, which direction() turns
	// into -0.5.
	bool positive = in.GetByte();
	int size = in.GetInt16();
	return positive ? size : -size;
}
float direction(Package& in) {
	return float(thousandths(in)) / 1000;
}

template <class Record>
Record recordOf(int id) {
	Record r;
	r.rId = id;
	return r;
}

// --- where records go ---

int roomType() {
	return SavedData::s_instance ? SavedData::s_instance->room.type : 0;
}
bool isWatchedRole(int id) {
	return id == 1 && roomType() == Match::WatchRoom;
}
bool isBoss(int id) {
	// Id 0 is not taken for the boss, even while bossData.rId is 0 itself.
	return id && id == Match::bossData.rId;
}

// Attacks and casts go to the role that acts, or to the bots when this client drives them.
void route(const MoveData& record) {
	int id = record.rId;
	auto* player = Match::GetPlayer(id);
	if (!player && !isWatchedRole(id)) return;  // the watch mode's special role comes late and is on no list
	// Without a player this can only be the watched role, which is treated like a bot: its records
	// go to aiList when m_user.test is 1, otherwise to moveList.
	bool isBot = !player || player->isAI == 1;
	if (isBot && SavedData::s_instance && SavedData::s_instance->m_user.test == 1)
		Match::aiList[id].push(record);
	else
		Match::moveList[id].push(record);
}

// --- one function a command; `id` is the role at the record's head ---
// A record joins its queue once all of it has been read.

void move(Package& in, int id, Milliseconds) {
	// Moves don't pass through route(), so they are queued in moveList even for bots and for ids
	// that are on no list.
	auto r = recordOf<MoveData>(id);
	r.dx = direction(in);
	r.dy = direction(in);
	r.mx = place(in);
	r.my = place(in);
	r.fId = in.GetInt8();
	Match::moveList[id].push(r);
}

void attack(Package& in, int id, Milliseconds) {
	auto r = recordOf<MoveData>(id);
	r.dx = direction(in);
	r.dy = direction(in);
	// Attacks and casts share their queues, and type tells them apart: 1 here, 2 in skill().
	r.type = 1;
	r.state = 2;
	route(r);
}

void skill(Package& in, int id, Milliseconds) {
	auto r = recordOf<MoveData>(id);
	r.magicId = in.GetByte();
	r.otherId = in.GetInt8();
	// Kept as whole numbers because they are used at two scales: -600 gives a dx of -0.6 and an x
	// of 6, without the sign.
	int dx = thousandths(in), dy = thousandths(in);
	r.dx = float(dx) / 1000;
	r.dy = float(dy) / 1000;
	r.x = float(std::abs(dx)) / 100;
	r.y = float(std::abs(dy)) / 100;
	r.kN = in.GetByte();
	r.kN += in.GetByte();  // the sum of both, not one number of two bytes
	r.overTime = in.GetNum1();
	r.magicLv = in.GetByte();
	r.type = 2;
	r.state = 2;
	// The boss has a queue of its own, and this test has to come first: route() drops ids that are
	// neither a player nor the watched role.
	if (id == Match::bossData.rId)
		Match::bossSkillList.push(r);
	else
		route(r);
}

void flash(Package& in, int id, Milliseconds) {
	auto r = recordOf<AttackData>(id);
	r.dx = place(in);
	r.dy = place(in);
	r.type = in.GetByte();
	Match::flashList.push(r);
}

void revive(Package& in, int id, Milliseconds) {
	auto r = recordOf<MoveData>(id);
	// Left in hundredths, unlike the places in move(): 1234 stays 1234 and doesn't become 12.34.
	// boss() does the same.
	r.mx = hundredths(in);
	r.my = hundredths(in);
	Match::reviveList.push(r);
}

void hurt(Package& in, int id, Milliseconds) {
	auto r = recordOf<HurtData>(id);
	r.otherId = in.GetInt8();
	r.surHold = float(in.GetInt8());
	r.titleId = in.GetByte();
	r.skillId = in.GetByte();
	// The queue depends on otherId, not on the role at the head. Whatever is neither a player nor
	// the boss counts as a box.
	if (isWatchedRole(r.otherId) || Match::GetPlayer(r.otherId))
		Match::playerHurtList.push(r);
	else if (isBoss(r.otherId))
		Match::bossHurtList.push(r);
	else
		Match::boxHurtList.push(r);
}

void buffer(Package& in, int id, Milliseconds) {
	constexpr int push = 13;
	auto r = recordOf<BufferData>(id);
	r.otherId = in.GetInt8();
	r.magicId = in.GetByte();
	r.buffer = in.GetByte();
	r.surHold = float(in.GetInt8());
	r.overTime = in.GetNum1();
	// Only this kind carries a direction, and it stands before the level. Reading it for another
	// kind would take bytes of the next record.
	if (r.buffer == push) {
		r.dx = direction(in);
		r.dy = direction(in);
	}
	r.bufferLv = in.GetByte();
	Match::bufferList.push(r);
}

void invisible(Package& in, int id, Milliseconds) {
	auto r = recordOf<InvisibleData>(id);
	r.invisible = in.GetByte();
	Match::statusAttributeList.push(r);
}

// What comes late makes the server's clock seem slow: of two in a row, the quicker one counts.
void syncTime(Package& in, int, Milliseconds arrived) {
	// The measurement itself is kept for the next round, not the smaller of the two, so one quick
	// message doesn't count forever: differences of 60, 90 and 80 set timeDeffer to 60, 60 and 80.
	// The first has nothing before it and counts as it is.
	ClockDifference measured = arrived - in.GetNum1();
	auto before = std::exchange(Match::measuredDeffer, measured);
	Match::timeDeffer = std::min<Milliseconds>(before.value_or(measured), measured);
}

void syncAttr(Package& in, int id, Milliseconds) {
	auto r = recordOf<SomethingData>(id);
	r.speed = in.GetByte();
	r.hp = in.GetInt8();
	r.isDeath = in.GetByte();
	r.maxHp = in.GetInt8();
	r.spirit = in.GetByte();
	r.maxSpirit = in.GetByte();
	r.magicID = in.GetByte();
	Match::somethingDataList.push(r);
}

void boss(Package& in, int id, Milliseconds) {
	auto r = recordOf<BossData>(id);
	r.x = hundredths(in);
	r.y = hundredths(in);
	r.hp = in.GetInt8();
	Match::bossList.push(r);
}

void mount(Package& in, int id, Milliseconds) {
	constexpr int action = 2;
	auto r = recordOf<MountAi>(id);
	r.state = in.GetByte();
	// The state decides how the next two numbers are read, as a direction or as a place, so it has
	// to be read before them.
	r.mx = r.state == action ? direction(in) : place(in);
	r.my = r.state == action ? direction(in) : place(in);
	r.fId = in.GetInt8();
	r.magicId = in.GetByte();
	r.magicLevel = in.GetByte();
	Match::aiList[id].push(r);
}

void notice(Package& in, int id, Milliseconds) {
	auto r = recordOf<NoticeData>(id);
	r.type = in.GetByte();
	// Taking all eight at once leaves `in` at the next record, however few of them the type uses.
	Package values(in.type, in.GetByte(8));  // eight bytes, whatever they mean
	if (r.type == 4) {
		r.taskLev = values.GetByte();
		r.taskNum = values.GetByte();
	} else if (r.type == 5) {
		r.mx = place(values);
		r.my = place(values);
	} else if (r.type == 6)
		r.skillScore = values.GetInt8();
	Match::battleDataList.push(r);
}

void driveBot(Package& in, int, Milliseconds) {
	// The bot is named in the body; the id at the record's head isn't used. Switching off a bot
	// that isn't listed does nothing.
	int bot = in.GetByte();
	bool on = in.GetByte();
	if (!on)
		std::erase(Match::AiIDList, bot);
	else if (!Match::GetIsAI(bot))
		Match::AiIDList.push_back(bot);
}

// How many records of `width` bytes a package holds behind its first `before` bytes. Some commands count from the
// whole package, so such a record has to be the only one in it.
size_t countOf(const Package& in, size_t before, size_t width) {
	// Checked first because the sizes are unsigned and the difference would wrap around.
	// Incomplete records don't count: 12 bytes with 3 in front and a width of 4 give 2.
	return in.body.size() < before ? 0 : (in.body.size() - before) / width;
}

using TextBuffer = fmt::memory_buffer;  // short texts need no memory of their own

template <class... A>
void add(TextBuffer& out, fmt::format_string<const A&...> text, const A&... values) {
	fmt::format_to(std::back_inserter(out), text, values...);
}

void queueText(RecordQueue<std::string>& queue, const TextBuffer& text) {
	queue.append().assign(text.data(), text.size());
}

// Crystals fall out of a player, the boss or a box.
void crystalDrop(TextBuffer& out, Package& in, int id) {
	// Read into variables first, since these are evaluated from left to right. As arguments of one
	// call the reads could happen in any order.
	int surIntegral = in.GetInt8(), maxHold = in.GetInt8(), maxPhy = in.GetByte(), speed = in.GetByte(),
	    rSeed = in.GetByte(), numStart = in.GetInt8(), sNum = in.GetInt8(), putDown = in.GetByte();
	// The source is worked out here from the id: 1 for a player or the watched role, 2 for the
	// boss, 3 for a box. It is written as text, in quotes.
	int from = isWatchedRole(id) || Match::GetPlayer(id) ? 1 : isBoss(id) ? 2 : 3;
	add(out, R"({{"rid":{},"surIntegral":{},"maxHold":{},"maxPhy":{},"speed":{},)", id, surIntegral, maxHold, maxPhy,
	    speed);
	add(out, R"("rSeed":{},"numStart":{},"sNum":{},"putDown":{},"type":"{}"}})", rSeed, numStart, sNum, putDown, from);
}

// A role picked some up; the longer form brings what that did to it.
void crystalPickup(TextBuffer& out, Package& in, int id, bool withRole) {
	add(out, R"({{"score":"{}",)", in.GetInt8());
	if (withRole) {
		int maxHp = in.GetInt8(), maxSpirit = in.GetByte(), v = in.GetByte();
		add(out, R"("maxHp":"{}","maxSpirit":"{}","v":"{}",)", maxHp, maxSpirit, v);
	}
	add(out, R"("crystal":")");
	// The longer form has four more bytes in front of the crystals.
	size_t count = countOf(in, withRole ? 9 : 5, 2);
	// The ids become one text with commas between them: 7, 8 and 9 give "7,8,9", and no crystals
	// an empty text.
	for (size_t i = 0; i < count; ++i) add(out, "{}{}", i ? "," : "", in.GetInt8());
	add(out, R"(","uid":{}}})", id);
}

void crystal(Package& in, int id, Milliseconds) {
	TextBuffer text;
	// The first byte of the body picks the form. Forms 1 to 3 queue a JSON object; form 4 queues a
	// bare number in a list of its own. Other values queue nothing.
	switch (in.GetByte()) {
		case 1:
			crystalDrop(text, in, id);
			return queueText(Match::crystalList, text);
		case 2:
			crystalPickup(text, in, id, false);
			return queueText(Match::crystalList, text);
		case 3:
			crystalPickup(text, in, id, true);
			return queueText(Match::crystalList, text);
		case 4:
			add(text, "{}", in.GetInt8());
			return queueText(Match::crystalMineList, text);
	}
}

void invincible(Package& in, int id, Milliseconds) {
	auto r = recordOf<InvincibleData>(id);
	r.invincible = in.GetByte();
	Match::invincibleList.push(r);
}

void passive(Package& in, int id, Milliseconds) {
	auto r = recordOf<PassiveSkillID>(id);
	r.passiveSkill1 = in.GetByte();
	r.passiveSkill2 = in.GetByte();
	r.passiveSkill3 = in.GetByte();
	r.passiveSkillOK = in.GetByte();
	Match::passiveList.push(r);
}

// Takes the digits at the start and ignores the rest: "12,5" gives 12. A text that doesn't begin
// with a number gives 0.
int leadingNumber(const std::string& text) {
	int number = 0;
	std::from_chars(text.data(), text.data() + text.size(), number);
	return number;
}

void boxRefresh(Package& in, int, Milliseconds) {
	size_t count = countOf(in, 3, 4);
	// Leaves before the lookups, so that a command without boxes doesn't throw on an unknown map.
	if (!count) return;
	auto* map = GlobalConfigureTable::mapEntities.find<&MapEntity::name>(Match::mapId);
	auto* hp = GlobalConfigureTable::OverlookList.find<&ValOverLook::key>("baoXiangHP");
	// Nothing here catches this: it leaves decodeMatch() too, and the rest of the package isn't
	// decoded.
	if (!map || !hp) throw std::runtime_error("boxes for a map that no table knows");
	int building = leadingNumber(map->boxNum), hitPoints = leadingNumber(hp->num);
	while (count--) {
		BuildMapEntity r;
		r.buildId = building;
		r.hp = hitPoints;
		r.id = in.GetInt8();
		r.x = in.GetByte();
		r.y = in.GetByte();
		Match::newBoxRefreshList.push(r);
	}
}

void boxDrop(Package& in, int id, Milliseconds) {
	int seed = in.GetByte();
	// Each piece gets its own seed, 99 apart, derived from the one that was sent: 10 gives 10, 109
	// and 208 for three pieces.
	for (size_t count = countOf(in, 4, 4); count--; seed += 99) {
		auto r = recordOf<NewBoxPutDown>(id);
		r.randomLocation = seed;
		r.startID = in.GetInt8();
		r.goodsID = in.GetByte();
		r.count = in.GetByte();
		r.type = 1;
		Match::newBoxDownList.push(r);
	}
}

void boxTaken(Package& in, int id, Milliseconds) {
	for (size_t count = countOf(in, 3, 2); count--;) {
		auto r = recordOf<NewBoxPutDown>(id);
		r.goodsID = in.GetInt8();
		// Drops and pickups share one list in the order they arrived; type is 1 for a drop and 2
		// for a pickup.
		r.type = 2;
		Match::newBoxDownList.push(r);
	}
}

using Decoder = void (*)(Package&, int, Milliseconds);

constexpr auto decoders = [] {
	// Indexed by command, so the size is the highest KeyNum plus one. The table is built at
	// compile time, where an index beyond it is an error. Commands that aren't set stay null.
	std::array<Decoder, 25> table {};
	auto set = [&](KeyNum command, Decoder decoder) { table[size_t(command)] = decoder; };
	set(KeyNum::MoveKey, move);
	set(KeyNum::Attack, attack);
	set(KeyNum::Skill, skill);
	set(KeyNum::Flash, flash);
	set(KeyNum::Revive, revive);
	set(KeyNum::Hurt, hurt);
	set(KeyNum::Buffer, buffer);
	set(KeyNum::Invisible, invisible);
	set(KeyNum::SyncTime, syncTime);
	set(KeyNum::SyncAttr, syncAttr);
	set(KeyNum::Boss, boss);
	set(KeyNum::Mount, mount);
	set(KeyNum::NoticeData, notice);
	set(KeyNum::AITo, driveBot);
	set(KeyNum::Crystal, crystal);
	set(KeyNum::Invincible, invincible);
	set(KeyNum::Passive, passive);
	set(KeyNum::newBoxRefresh, boxRefresh);
	set(KeyNum::newBoxDropOut, boxDrop);
	set(KeyNum::EatBoxDropOut, boxTaken);
	return table;
}();

}  // namespace

void decodeMatch(Package in, Milliseconds arrived) {
	while (!in.atEnd()) {
		int id = in.GetInt8();
		size_t command = in.GetByte();
		// Leaves out numbers beyond the table as well as the gaps in it, such as Paint and Trap.
		if (command < decoders.size() && decoders[command]) decoders[command](in, id, arrived);
	}
}
