/*
 * Runs a match in steps: step moves the clock on, lets each part act in a fixed order and sends
 * what they have written. Actions of clients come in through act, and obey and its helpers check
 * them against the role before anything changes. Records gather per client in mail until flush,
 * while pushes go straight to the outlet, so what is still waiting has to be flushed first where
 * the order matters. The server plays for bots and for players who are away, but share lets
 * clients of the other side report what bots hit.
 */
#include "devserver/match/match.h"

#include "devserver/http_server.h"
#include "devserver/tables.h"

namespace duel {

namespace {

constexpr int loading = 4000;     // from the start push to the first step, ms
constexpr int firstMage = 201;    // placements and the boss count elsewhere
constexpr int awayAfter = 6000;   // without a word, a player is away and the server plays on for him
constexpr int botsPerClient = 2;  // that it judges the bolts of
constexpr float flashLeeway = 80;

std::string mapFor(const MatchPlan& plan, uint32_t seed) {
	if (!plan.map.empty()) return plan.map;
	if (plan.type == GhostCabin) return "me007";
	constexpr std::array maps = {"me001", "me004", "me005", "me006"};  // the others are for lessons
	// A seed of 6 gives 6 % 4 = 2 and so "me005".
	return maps[seed % maps.size()];
}

// How gently everybody treats the players: as the most experienced of them needs it.
float gentlenessOf(const MatchPlan& plan) {
	if (plan.hard > 1) return 0;  // he has asked for it
	float gentle = 1;
	bool hasPlayers = false;
	for (auto& fighter : plan.fighters)
		if (!fighter.isBot) {
			hasPlayers = true;
			// The lowest value wins: players with 1 and 0.25 make it 0.25, and bots don't count.
			gentle = std::min(gentle, plan.type == FirstDuel ? 1 : fighter.isNew);
		}
	return hasPlayers ? gentle : 0;
}
int groupsOf(const MatchPlan& plan) {
	int last = 1;
	for (auto& fighter : plan.fighters) last = std::max(last, fighter.group);
	return last;
}

}  // namespace

// Members are built in the order of their declaration, whatever this list says: gentleness and
// arena need plan, and end needs begin and rules. The dice come after the parts, so no constructor
// of a part may draw from them. With 300 seconds planned, the end is 304000 ms from now, as
// loading comes on top.
Match::Match(MatchPlan planned, Outlet& outlet, Time now, uint32_t seed)
    : plan(std::move(planned)),
      gentleness(gentlenessOf(plan)),
      arena(mapFor(plan, seed), groupsOf(plan)),
      now(now),
      begin(now + loading),
      end(begin + (plan.seconds ? plan.seconds : rules.gameSeconds(plan.type)) * 1000),
      combat(*this),
      spells(*this),
      crystals(*this),
      ground(*this),
      growth(*this),
      meditation(*this),
      boss(*this),
      night(*this),
      bots(*this),
      dice(seed),
      outlet(outlet) {
	std::map<int, size_t> seated;
	for (auto& fighter : plan.fighters) {
		// Each group goes round its own places; groups 0 and 1 share the first set, and numbers
		// beyond the last set start over.
		auto& places = arena.spawns[size_t(std::max(0, fighter.group - 1)) % arena.spawns.size()];
		join(fighter, firstMage + int(roles.size()),
		     arena.freeNear(places[seated[fighter.group]++ % places.size()]) - toMiddle);
	}
	ground.prepare();
	// Ten roles get 140 + 120 = 260; two would get 164 and are raised to 200.
	crystals.scatter(std::clamp(140 + 12 * int(roles.size()), 200, 300));
	for (auto& role : roles)
		if (!role->isBot) mail.push_back({role->who.uid, ""});
	// Tells a match that its clients have left from one that had none to begin with; keepTime ends
	// just the former early.
	hadClients = !mail.empty();
	Json start = startMessage();
	for (auto& letter : mail) outlet.push(letter.uid, "start", start);
	share();
}
Match::~Match() = default;

Role& Match::join(const Fighter& fighter, int id, Vec at) {
	// Held by pointer, so references to a role stay valid when later ones join.
	Role& role = *roles.emplace_back(std::make_unique<Role>());
	role.id = id;
	role.who = fighter;
	role.isBot = fighter.isBot;
	role.isLoaded = fighter.isBot;
	role.at = at;
	role.bornAt = begin;
	role.heardOf = begin + 10000;  // loading takes its time
	// Long for players, who may still be loading; obey shortens it as soon as their client reports
	// that it has loaded.
	role.invincibleUntil = begin + (role.isBot ? 2500 : 12000);
	constexpr float luck = 30;
	// Bots on a player's side get it as well. A gentleness of 0.5 adds 15.
	if (hasPlayer(fighter.group)) role.bonus.guard += luck * gentleness;
	growth.dress(role);
	return role;
}

bool Match::hasPlayer(int group) const {
	return std::ranges::any_of(plan.fighters, [&](auto& fighter) { return !fighter.isBot && fighter.group == group; });
}

int Match::standing() const {
	return int(std::ranges::count_if(roles, [](auto& role) { return !role->isGone && role->id != Night::snuffer; }));
}

Role* Match::role(int id) const {
	for (auto& role : roles)
		if (role->id == id) return role.get();
	return nullptr;
}
Role* Match::role(const std::string& uid) const {
	for (auto& role : roles)
		if (role->who.uid == uid) return role.get();
	return nullptr;
}
bool Match::isPlaying(const std::string& uid) const {
	auto* found = role(uid);
	return !over && found && !found->isGone;
}

// --- time ---

void Match::step(int ms) {
	if (over) return;
	now += ms;
	// What a client may move before follow objects. A speed of 200 earns 13 in a step of 50 ms,
	// three tenths more than the plain distance, and saving up ends at 500.
	for (auto& role : roles) role->stride = std::min(role->stride + float(role->speed * ms) * 1.3f / 1000, 500.f);
	if (now >= begin) {
		// True in the one step that reaches the beginning, so everybody sets out once.
		if (now - ms < begin)
			for (auto& role : roles) combat.setOut(*role);
		bots.step(ms);
		spells.step(ms);
		combat.step(ms);
		meditation.step();
		ground.step(ms);
		crystals.step(ms);
		boss.step();
		night.step();
		keepTime(ms);
	}
	// keepTime may have finished the match already, and it must not be finished twice.
	if (!over && now >= end) finish();
	flush();
}

void Match::keepTime(int ms) {
	Role* first = nullptr;
	for (auto& role : roles) {
		// On equal scores the earlier one in roles stays first and gets the time as leader.
		if (!first || scoreOf(*role) > scoreOf(*first)) first = role.get();
		if (role->who.isBot || role->isGone) continue;
		bool isAway = now > role->heardOf + awayAfter;
		// who.isBot says what somebody joined as and stays; isBot says who steers now and changes
		// with each absence. Sharing anew takes bots away from a client that is silent and gives
		// it some when it is back.
		if (isAway != role->isBot) {  // the server plays on for those who are
			role->isBot = isAway;
			role->way = {};
			share();
		}
	}
	first->leading += ms;
	// A match of bots alone has an empty mail from the start and still plays on until one is left.
	if (plan.type == LastLight && (standing() <= 1 || (mail.empty() && hadClients))) return finish();
	if (now < nextNews) return;
	nextNews = now + 1000;
	if (plan.type == GhostCabin) tellSpellScores();
	// The 1st, 11th, 21st round of news and so on carry the time, so about every ten seconds.
	if (++news % 10 == 1)
		for (auto& letter : mail) letter.records += Record(0, Command::Time).time(now).bytes;
}

// The exchange notes the present score and yields the one told last, so that unchanged scores cost
// no record.
void Match::tellSpellScores() {
	constexpr int spellScore = 6;
	for (auto& role : roles)
		if (role->skillScore != std::exchange(role->toldSpellScore, role->skillScore))
			tell(Record(role->id, Command::Count).one(spellScore).two(role->skillScore).time(0));
}

// Some bots are given to clients, which then say what their bolts hit: those of the other side, so that a player is
// struck by what he sees.
void Match::share() {
	std::map<std::string, int> given;
	for (auto& bot : roles) {
		if (!bot->who.isBot) continue;
		Role* client = nullptr;
		// The first client that fits is taken, but the present judge replaces it if he fits too,
		// so that bots don't change hands without need.
		for (auto& role : roles)
			if (!role->isBot && role->isLoaded && !role->isGone && !areFriends(*role, *bot) &&
			    given[role->who.uid] < botsPerClient && (!client || role->who.uid == bot->judge))
				client = role.get();
		std::string judge = client ? client->who.uid : "";
		if (client) ++given[judge];
		if (judge == bot->judge) continue;
		// The old judge is told 0 and the new one 1; an empty uid stands for nobody.
		for (auto [uid, on] : {std::pair(bot->judge, 0), {judge, 1}})
			if (auto* player = role(uid); player && !uid.empty())
				tellOnly(*player, Record(0, Command::Drive).one(bot->id).one(on));
		bot->judge = judge;
	}
}

// --- letters ---

void Match::tell(const Record& record, const Role* except) {
	// Flushed before and after, so that such a record travels without others.
	if (record.isAlone) flush();
	for (auto& letter : mail)
		if (!except || letter.uid != except->who.uid) letter.records += record.bytes;
	if (record.isAlone) flush();
}

// Bots have no letter in mail, so callers may pass them too and nothing is sent.
void Match::tellOnly(const Role& role, const Record& record) {
	for (auto& letter : mail)
		if (letter.uid == role.who.uid) letter.records += record.bytes;
}

void Match::push(const std::string& route, const Json& message) {
	flush();  // in the order in which it happened
	for (auto& letter : mail) outlet.push(letter.uid, route, message);
}

void Match::flush() {
	for (auto& letter : mail)
		if (!letter.records.empty()) outlet.game(letter.uid, std::exchange(letter.records, {}));
}

// --- what clients do ---

void Match::act(const std::string& uid, std::string_view actions) {
	Role* self = role(uid);
	if (!self || over) return;
	// join sets this ahead of now to allow for loading; the maximum keeps an early word from
	// cutting that short.
	self->heardOf = std::max(self->heardOf, now);
	int room = std::atoi(plan.roomNum.c_str());
	while (!actions.empty()) {
		auto action = takeAction(actions);
		if (!action) break;
		// Actions carry the lower 24 bits of the room number: room 16777221 arrives as 5.
		if (action->room != (room & 0xFFFFFF)) continue;
		Role* actor = role(action->role);
		if (actor == self)
			obey(*self, *action);
		else if (actor && actor->judge == uid && (action->command == Command::Hurt || action->command == Command::Buff))
			spells.touch(*actor, action->other, action->what);
		// What else it says of a bot the server knows better; and nobody speaks for the others.
	}
	flush();
}

void Match::obey(Role& role, const Action& action) {
	if (action.command == Command::Loaded) {
		// The exchange yields the old value, so the reminder goes to a client that loads again,
		// not at its first time.
		if (std::exchange(role.isLoaded, true)) combat.remind(role);
		// Down to 1.5 seconds from now or from the beginning, whichever is later; the minimum
		// keeps it from growing with each reload.
		role.invincibleUntil = std::min(role.invincibleUntil, std::max(now, begin) + 1500);
		tellOnly(role, Record(0, Command::Time).time(now));
		growth.offer(role);
		// share skips a bot whose judge stays the same, so without the clearing this client
		// wouldn't be told of its bots again.
		for (auto& bot : roles)  // a client that has come back knows of none
			if (bot->judge == role.who.uid) bot->judge.clear();
		return share();
	}
	if (action.command == Command::Revive) {
		role.wantsBack = true;
		return;
	}
	if (action.command == Command::Passive) return growth.choose(role, action.what);
	// Coming back and choosing a passive stand above this, since the dead may do both.
	if (!role.isAlive() || role.isGone) return;

	Vec way = action.way.length() > 1 ? action.way.normalized() : action.way;
	switch (action.command) {
		case Command::Move:
			return move(role, action);
		case Command::Place:
			follow(role, action.at);
			return;
		case Command::Attack:
			spells.attack(role, way);
			return;
		case Command::Cast:
			// Has to name the spell the role holds now; a cast of one that has been used up or
			// replaced is dropped.
			if (action.what == role.spell) spells.cast(role, action.other, way);
			return;
		case Command::Flash:
			return flash(role, action.at);
		case Command::Hurt:
		case Command::Buff:
			return spells.touch(role, action.other, action.what);
		case Command::Visible:
		case Command::Trap:
			return ground.enter(role, action.other, action.what);
		case Command::ItemTaken:
			return ground.takeItem(role, action.other);
		default:
			return;
	}
}

void Match::move(Role& role, const Action& action) {
	Vec way = action.way.length() > 1 ? action.way.normalized() : action.way;
	// A flash has stopped its mage already, and the client says so from the old place: going back there would undo it.
	bool isStill = way == Vec() && role.way == Vec();
	if (!isStill && !follow(role, action.at)) return;
	role.way = way;
	role.lookAt = action.other;
	if (way != Vec()) role.aim = way;
	// The sender is left out, having moved on its own screen already.
	tell(Record(role.id, Command::Move).direction(way).place(role.at).two(role.lookAt), &role);
}

bool Match::follow(Role& role, Vec at) {
	if (!role.isAlive()) return false;
	float far = distance(role.at, at);
	float pushed = role.buffOf(Rules::Pushed) ? 400.f : 0.f;
	bool isOnMap = at.x > -60 && at.y > -60 && at.x < arena.width + 20 && at.y < arena.height + 20;
	// With a stride of 100 a client may be 160 away. That leaves a stride of -60, so the leeway of
	// 60 can't be used again with each action. Whoever is being pushed gets 400 more and isn't
	// charged for the way.
	if (!isOnMap || far > role.stride + pushed + 60) {
		relocate(role);
		return false;
	}
	role.stride -= pushed > 0 ? 0 : far;
	role.at = at;
	return true;
}

void Match::relocate(Role& role) {
	constexpr int silently = 2;
	tell(Record(role.id, Command::Flash).place(role.at).one(silently));
}

// A client waits for the echo whatever comes of it.
void Match::flash(Role& role, Vec to) {
	int cost = rules.num("xiaoHao_SX", 30);
	float far = float(rules.num("shanXian", 3));
	// A reach of 3 with a bonus of 0.5 makes 350, and 430 with the leeway.
	far = (far + role.bonus.flash) * 100 + flashLeeway;
	bool isOnMap = to.x >= -50 && to.y >= -50 && to.x <= arena.width + 1 && to.y <= arena.height + 1;
	// Six spirit may be lacking, as the client's count can be a little ahead: at a cost of 30, 24
	// are enough and leave -6. A refusal still answers, by sending the mage back to its old place.
	if (!combat.canAct(role) || role.buffOf(Rules::Silenced) || role.spirit < float(cost) - 6 || !isOnMap ||
	    distance(role.at, to) > far)
		return relocate(role);
	role.spirit -= float(cost);
	++role.deeds["flash"];
	role.at = to;
	// Movement saved up before the flash would otherwise lengthen it.
	role.stride = 0;
	role.way = {};
	tell(Record(role.id, Command::Flash).place(to).one(0));
}

Json Match::collect(const std::string& uid, const Json& message) {
	Json flames = Json::array();
	for (auto& [who, ids] : message.items()) {
		Role* picker = role(who);
		// Keys are uids, and a client may pick for itself and for the bots it judges; other
		// entries are passed over.
		if (!picker || !ids.is_string() || (who != uid && picker->judge != uid)) continue;
		if (crystals.pick(*picker, numbersIn(ids.get<std::string>(), ',')))
			flames.push_back({{"uid", who}, {"magicLev", picker->spellLevel}});
	}
	flush();
	Json answer {{"code", 200}};
	if (!flames.empty()) answer["crystalItem"] = flames.dump();
	return answer;
}

Json Match::takeSpell(const std::string& uid, const Json& message) {
	Role* taker = role(uid);
	if (!taker || !ground.takeSpell(*taker, numberOf(message, "magicStage"))) return {{"code", 500}};
	return {{"code", 200}, {"magicSkill", taker->spell}, {"magicLev", taker->spellLevel}, {"magicCount", taker->uses}};
}

Json Match::paint(const std::string& uid) {
	Role* painter = role(uid);
	if (!painter) return {{"code", 500}};
	int cost = rules.num("pengQi_xiaoHao", 45);
	constexpr int cheapPaint = 9;
	// Such a passive replaces the cost by its power instead of lowering it.
	for (int id : painter->passives)
		if (auto found = rules.passives.find(id); found != rules.passives.end() && found->second.type == cheapPaint)
			cost = std::atoi(found->second.power.c_str());
	if (!painter->isAlive() || !painter->who.footprint || painter->spirit < float(cost) - 6)
		return {{"code", 1019}, {"spirit", int(painter->spirit)}, {"maxSpirit", painter->maxSpirit}};
	painter->spirit -= float(cost);
	ground.paint(*painter);
	return {{"code", 200}};
}

Json Match::howIDied(const std::string& uid) const {
	Role* dead = role(uid);
	if (!dead) return {{"code", 500}};
	auto card = [](const Role& role, int type) {
		return Json {{"type", type},       {"nickname", role.who.nickname}, {"head", role.who.head},
		             {"kill", role.kills}, {"killed", role.deaths},         {"assists", role.assists},
		             {"uid", role.who.uid}};
	};
	// Compares the score first and the kills on a tie.
	auto& best =
	    **std::ranges::max_element(roles, {}, [&](auto& role) { return std::pair(scoreOf(*role), role->kills); });
	Json info = Json::array({card(best, 1)});
	// The killer gets a card if it was another mage who is still to be found; otherwise the kind
	// of death is all that is told.
	if (Role* killer = role(dead->killedBy); killer && dead->killer == Role::AnotherMage)
		info.push_back(card(*killer, Role::AnotherMage));
	else
		info.push_back({{"type", int(dead->killer)}});
	return {{"code", 200}, {"utcMs", std::to_string(now)}, {"info", info}, {"reviveTime", combat.backAt(*dead)}};
}

void Match::chat(const std::string& uid, const std::string& content, int type) {
	constexpr int toTeam = 3;
	Role* speaker = role(uid);
	if (!speaker) return;
	Json line {{"type", type},
	           {"uid", uid},
	           {"nickname", speaker->who.nickname},
	           {"head", speaker->who.head},
	           {"content", content}};
	// Type 3 reaches the speaker's own group, the speaker included; other types reach everybody
	// with a letter.
	for (auto& letter : mail)
		if (auto* listener = role(letter.uid); listener && (type != toTeam || areFriends(*listener, *speaker)))
			outlet.push(letter.uid, "chat", line);
}

}  // namespace duel
