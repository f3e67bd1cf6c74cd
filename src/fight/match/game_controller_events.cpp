// What the server reported.

#include <span>

#include "framework/utils/text.h"
#include "match/game_controller.h"
#include "match/hearing.h"
#include "match/role_bar_controller.h"
#include "match/skill_controller.h"

using Match = MapDataContent;

namespace {

constexpr int normalAttack = 1;  // the skill whose hits make a combo

template <auto& queue>
RecordNumber next() {
	// Looks at the number of the queue's front record without taking it. Being a plain function
	// for each queue, it fits into the table in Update.
	return queue.number();
}

template <class T, class Key>
T* partOf(const std::map<Key, Ref<Object>>& objects, const Key& key) {
	// Null covers three cases alike: no entry, an entry whose object is gone, and an object
	// without that component.
	auto found = objects.find(key);
	return found != objects.end() && found->second ? found->second->template get<T>() : nullptr;
}

}  // namespace

// In the order in which it was said, and all that has come: whatever overtook something else about the same role would
// leave the risen dead and the wounded whole.
void GameController::Update() {
	PATCHABLE(GameController::Update, this);
	using Game = GameController;
	// One row for each queue: how to see the number of its next record, and which method takes
	// that record and applies it.
	struct Kind {
		RecordNumber (*next)();
		void (*apply)(Game&);
	};
	static constexpr Kind kinds[] = {
	    {next<Match::somethingDataList>, [](Game& game) { game.SetSomethingData(); }},  // the only one after the end
	    {next<Match::playerHurtList>, [](Game& game) { game.HurtPlayer(); }},
	    {next<Match::bossHurtList>, [](Game& game) { game.HurtBoss(); }},
	    {next<Match::bossSkillList>, [](Game& game) { game.BossSkill(); }},
	    {next<Match::boxHurtList>, [](Game& game) { game.HurtBox(); }},
	    {next<Match::boxCrystalDataList>, [](Game& game) { game.BoxCrystals(); }},
	    {next<Match::bufferList>, [](Game& game) { game.BuffPlayer(); }},
	    {next<Match::invincibleList>, [](Game& game) { game.EndInvincible(); }},
	    {next<Match::reviveList>, [](Game& game) { game.Revive(); }},
	    {next<Match::flashList>, [](Game& game) { game.skillController->Flash(); }},
	    {next<Match::petEffectList>, [](Game& game) { game.PetEffect(); }},
	    {next<Match::bossList>, [](Game& game) { game.NewBoss(); }},
	    {next<Match::statusAttributeList>, [](Game& game) { game.StatusAttribute(); }},
	    {next<Match::battleDataList>, [](Game& game) { game.BattleCount(); }},
	    {next<Match::addPlayerList>, [](Game& game) { game.AddPlayer(); }},
	    {next<Match::newBoxRefreshList>, [](Game& game) { game.BoxRefresh(); }},
	    {next<Match::newBoxDownList>, [](Game& game) { game.expController->CloneNewSomething(); }},
	    {next<Match::crystalList>, [](Game& game) { game.expController->Eat(); }},
	    {next<Match::addMagic>, [](Game& game) { game.magicController->AddMagic(); }},
	    {next<Match::magicList>, [](Game& game) { game.magicController->DestoryMagic(); }},
	};
	// Each pass applies the record with the lowest number of all queues. With a hurt numbered 7
	// and a revival numbered 5 waiting, the revival goes first and the hurt in the next pass. The
	// loop ends when no queue has a number below noRecord.
	for (;;) {
		const Kind* first = nullptr;
		// While no game runs, the span holds the first row alone and the other queues keep their
		// records. This is asked anew in each pass, so a record that changes isGame affects the
		// very next one.
		for (auto& kind : std::span(kinds, Match::isGame ? std::size(kinds) : 1))
			if (auto number = kind.next(); number < (first ? Match::newsNumber : noRecord)) {
				// newsNumber serves as the lowest number found so far in this pass. The first
				// comparison uses noRecord instead, or the number left from the pass before would
				// shut out all later records.
				first = &kind;
				Match::newsNumber = number;
			}
		if (!first) break;
		guarded("news of the fight", [&] { first->apply(*this); });
		// Handlers take their record. If the same number is still in front, another pass would
		// choose it again without end, so the rest waits for the next frame.
		if (first->next() == Match::newsNumber) break;  // a patch has left it there
	}
	// From here on no record is being applied.
	Match::newsNumber = noRecord;
}

void GameController::SetSomethingData() {
	PATCHABLE(GameController::SetSomethingData, this);
	// Taken before the role is looked up: a record about somebody who isn't on the map must leave
	// the queue too, or it would block those behind it.
	auto news = Match::somethingDataList.take();
	auto* role = GetRole(news.rId);
	if (!role) return;
	PlayerData& data = role->GetData();
	// The speed is taken over even when it is zero, while a zero in maxHp, spirit or maxSpirit
	// means no change.
	data.v = news.speed;
	if (news.maxHp) data.maxHp = news.maxHp;  // first: the bar shows a part of it
	role->UpdateHp(0, news.hp);
	role->RefreshSpeed(data.v);
	if (news.spirit) data.spirit = news.spirit;
	if (news.maxSpirit) data.maxSpirit = news.maxSpirit;
	bool isMain = role == mainController.get();
	// Granted before the death is handled, so when one record brings both, RoleDeath clears the
	// skill again.
	if (isMain && news.magicID) GrantSkill(news.magicID);
	if (news.isDeath != 1) return;
	if (isMain) {
		RoleDeath();
		if (auto* screen = GetScreen()) screen->Death();
		return;
	}
	role->Death();
	// In the watch room alone the dead are taken off the map after a while.
	if (isWatchMode()) start(RemoveDeath(news.rId), "RemoveDeath");
}

// By a passive skill, whose row says how often it can be cast and at which level.
void GameController::GrantSkill(int magicId) {
	PATCHABLE(GameController::GrantSkill, this, magicId);
	constexpr int grantsSkill = 6;
	auto* row = GlobalConfigureTable::PassiveDic.find(grantsSkill);
	if (!row || row->type != grantsSkill) return;
	// A num of "3,2" gives three casts at level 2. Without a second part the level is 0, and a
	// part that is no number counts as 0.
	auto numbers = splitText(row->num, ',');
	mainData->magicSkill = magicId;
	mainData->magicCount = parseInt(numbers[0]).value_or(0);
	mainData->magicLev = numbers.size() > 1 ? parseInt(numbers[1]).value_or(0) : 0;
}

bool GameController::isWatchMode() const {
	return Match::valGameType && Match::valGameType->id == Match::WatchRoom;
}

Routine GameController::RemoveDeath(int rId) {
	PATCHABLE_ROUTINE(GameController::RemoveDeath, this, rId);
	co_await seconds(2);
	// The role is looked up again because the wait gave time for changes. If it is gone
	// altogether, the records below are still cleared.
	if (auto* role = GetRole(rId); role && !role->isIn(RoleState::DIE)) co_return;  // another one came in its place
	// The objects are switched off, not destroyed, and their registry entries stay.
	for (auto* objects : {&pets, &playersDic})
		if (auto found = objects->find(rId); found != objects->end() && found->second) found->second->setActive(false);
	Match::moveList.erase(rId);
	Match::aiList.erase(rId);
	// Searched from the back, so of several records with this id the newest entry goes.
	auto last = std::find_if(Match::players.rbegin(), Match::players.rend(), [&](auto& p) { return p->id == rId; });
	if (last == Match::players.rend()) co_return;
	// base() of a reverse iterator points one place behind its element, hence the step with next:
	// if the last of two players is found, base() alone would be the end of the list.
	Match::players.erase(std::next(last).base());
	// Reached only when a record was really removed. The special role isn't counted here, just as
	// AddPlayer doesn't count it.
	if (auto* screen = GetScreen(); screen && rId != MapDataContent::specialRole) screen->SetPlayerLiveNum(2);
}

// --- hits and buffs ---

void GameController::HurtPlayer() {
	PATCHABLE(GameController::HurtPlayer, this);
	auto hurt = Match::playerHurtList.take();
	auto *attacker = GetRole(hurt.rId), *victim = GetRole(hurt.otherId);
	// The victim is hurt even when the attacker isn't on this map; the notice below needs both,
	// since it names them with their groups.
	if (victim) victim->HurtData(hurt);
	if (hurt.surHold == 0 && attacker && victim) {
		auto &by = attacker->GetData(), &of = victim->GetData();
		Match::noticeList.push({by.nickname, of.nickname, by.group, of.group, hurt.titleId});
	}
	countCombo(hurt);
}

void GameController::HurtBoss() {
	PATCHABLE(GameController::HurtBoss, this);
	auto hurt = Match::bossHurtList.take();
	// A late hit on a boss that has since been replaced doesn't match the current id and takes no
	// blood, but it still counts for the combo.
	if (isBoss(hurt.otherId)) bossController->DropBlood(hurt);
	countCombo(hurt);
}

void GameController::BossSkill() {
	PATCHABLE(GameController::BossSkill, this);
	auto skill = Match::bossSkillList.take();
	if (isBoss(skill.rId)) bossController->BossAtk(skill);
}

bool GameController::isBoss(int id) const {
	// A boss component without data matches no id.
	auto* data = bossController ? bossController->GetData() : nullptr;
	return data && data->rId == id;
}

void GameController::HurtBox() {
	PATCHABLE(GameController::HurtBox, this);
	auto hurt = Match::boxHurtList.take();
	// partOf has found the entry, so the square brackets below can't add an empty one to the
	// registry.
	if (auto* box = partOf<Box>(boxList, hurt.otherId)) {
		if (isHeard(*boxList[hurt.otherId])) SoundPlay::fight_brokenEggs();
		box->Explode(hurt.surHold);
	}
}

void GameController::BoxCrystals() {
	PATCHABLE(GameController::BoxCrystals, this);
	auto drop = Match::boxCrystalDataList.take();
	// In this record rId is the box; in HurtBox it is otherId.
	if (auto* box = partOf<Box>(boxList, drop.rId)) {
		if (isHeard(*boxList[drop.rId])) SoundPlay::fight_brokenEggs();
		box->HurtData(drop);
	}
}

void GameController::countCombo(const HurtData& hurt) {
	// The local player's own normal hits count, no matter whether the target was found. Each one
	// also sets the combo's time back to zero.
	if (!mainData || hurt.rId != mainData->id || hurt.skillId != normalAttack) return;
	++Match::comboNum;
	Match::combotime = 0;
}

void GameController::BuffPlayer() {
	PATCHABLE(GameController::BuffPlayer, this);
	auto buff = Match::bufferList.take();
	auto* role = GetRole(buff.otherId);
	if (!role) return;
	role->BufferData(buff);
	Vec2 push = Vec2 {buff.dx, buff.dy}.normalized();
	// The buff itself applies to any role, but the push goes only to bots that this client runs,
	// never to the local player. A push of (3, 4) becomes the direction (0.6, 0.8), and one
	// without length moves nobody.
	if (role == mainController.get() || !Match::GetIsAI(buff.otherId) || push == Vec2()) return;
	role->AiJiTuiMove();
	role->Move(push.x, push.y);
}

void GameController::EndInvincible() {
	PATCHABLE(GameController::EndInvincible, this);
	if (auto* role = GetRole(Match::invincibleList.take().rId)) role->DisInvincible();
}

void GameController::Revive() {
	PATCHABLE(GameController::Revive, this);
	auto revival = Match::reviveList.take();
	if (auto* role = GetRole(revival.rId)) role->Revive(revival);
}

void GameController::PetEffect() {
	PATCHABLE(GameController::PetEffect, this);
	// Nothing in the record is used, but it has to be taken, or Update would find it in front
	// again. The effect appears on the local player's pet.
	Match::petEffectList.take();
	if (auto* pet = mainData ? partOf<Pet>(pets, mainData->id) : nullptr) pet->ShowEffect();
}

void GameController::NewBoss() {
	PATCHABLE(GameController::NewBoss, this);
	auto boss = Match::bossList.take();
	if (auto* screen = GetScreen()) screen->BossNotice();
	// There is one boss object for the whole match; a new boss refills it.
	LoadBoss(boss);
}

// --- who sees whom ---

void GameController::StatusAttribute() {
	PATCHABLE(GameController::StatusAttribute, this);
	auto news = Match::statusAttributeList.take();
	auto* role = GetRole(news.rId);
	if (!role) return;
	PlayerData& data = role->GetData();
	data.invisible = news.invisible;
	bool isMain = role == mainController.get();
	// The report is tested, not data.invisible, because the next line may change that. A report of
	// 3 about a member of the own group becomes 2, while an enemy stays at 3.
	if (news.invisible == Hidden) {
		if (data.group == SavedData::s_instance->room.group) data.invisible = HalfVisible;
		if (isMain) {
			// Stopped first, or a second report of hiding would leave two routines running side by
			// side.
			stopRoutine("CheckInvisibleEnemy");
			start(CheckInvisibleEnemy(), "CheckInvisibleEnemy");
		}
	} else if (isMain) {
		stopRoutine("CheckInvisibleEnemy");
		// Once the local player is out of hiding, no hidden enemy is seen any more: those at
		// HalfVisible go back to Hidden.
		hideEnemies([](RoleBarController&) { return false; });
	}
	// Comes last, when the value in the data is settled.
	role->SyncInvisible();
}

Routine GameController::CheckInvisibleEnemy() {
	PATCHABLE_ROUTINE(GameController::CheckInvisibleEnemy, this);
	// The first check comes at once, the next ones every half second. The loop has no end of its
	// own; StatusAttribute stops it by name.
	for (;; co_await seconds(.5)) CheckInvisible();
}

// Who hides in the same grass sees the others there.
void GameController::CheckInvisible() {
	PATCHABLE(GameController::CheckInvisible, this);
	Vec2 here = mainPlayer->localPosition();
	hideEnemies([&](RoleBarController& enemy) {
		// An enemy exactly at the range is still seen.
		return (enemy.object().localPosition() - here).length() <= Match::VisualRange;
	});
}

void GameController::hideEnemies(const std::function<bool(RoleBarController&)>& isSeen) {
	for (auto& [id, object] : playersDic) {
		auto* role = object ? object->get<RoleBarController>() : nullptr;
		// Members of the own group are left to StatusAttribute, and whoever is Visible stays so:
		// distance decides only between half visible and hidden.
		if (!role || role->GetData().group == mainData->group || role->GetData().invisible == Visible) continue;
		int now = isSeen(*role) ? HalfVisible : Hidden;
		// The role is synced only on a change. An enemy at 3 that comes into range goes to 2 and
		// is synced; half a second later it is still 2 and nothing happens.
		if (std::exchange(role->GetData().invisible, now) != now) role->SyncInvisible();
	}
}

// --- counters, newcomers, new boxes ---

void GameController::BattleCount() {
	PATCHABLE(GameController::BattleCount, this);
	auto news = Match::battleDataList.take();
	// The values are those of news.type, from 1 for Kill to 6 for SkillScore. A type outside them
	// changes nothing.
	enum { Kill = 1, Killed, Assist, Task, CrystalMine, SkillScore };
	switch (news.type) {
		case Kill:
			++mainData->kill;
			break;
		case Killed:
			++mainData->killed;
			break;
		case Assist:
			++mainData->assists;
			break;
		case Task:
			if (auto* screen = GetScreen()) screen->ShowTask(news.taskLev, news.taskNum);
			break;
		case CrystalMine:
			expController->CrystalMine({news.mx, news.my});
			break;
		case SkillScore:
			// The score is kept with whichever player the record names, while the three counters
			// above belong to the local player.
			for (auto& player : Match::players)
				if (player->id == news.rId) player->skillScore = news.skillScore;
	}
}

void GameController::AddPlayer() {
	PATCHABLE(GameController::AddPlayer, this);
	// The list and the new role get the same shared record.
	auto player = std::make_shared<PlayerData>(Match::addPlayerList.take());
	auto* screen = GetScreen();
	// The special role is announced on the screen but never enters the list of players.
	if (player->id == MapDataContent::specialRole) {
		if (screen) screen->HeiYiRenBoss();
	} else {
		// Somebody who comes back replaces the old record, so the list holds an id once. The
		// screen's number of the living is then left alone, since it isn't a new player.
		bool isBack = std::erase_if(Match::players, [&](auto& known) { return known->id == player->id; });
		Match::players.push_back(player);
		if (screen && !isBack) screen->SetPlayerLiveNum(1);
	}
	buildController->RoleClone(player);
}

void GameController::BoxRefresh() {
	PATCHABLE(GameController::BoxRefresh, this);
	constexpr int comesLater = 9;
	auto placement = Match::newBoxRefreshList.take();
	auto* type = GlobalConfigureTable::builds.find(placement.buildId);
	// Boxes of the other types are built by LoadBuild alone. isBoxThere applies here too, so a
	// lesson without boxes doesn't get one later.
	if (!type || type->typeid_ != comesLater || !isBoxThere(placement.id)) return;
	Object* box = buildController->BuildClone(placement, *type);
	// The new box is made before the old one is touched, so when that fails the old one stays
	// registered.
	if (!box) return;
	buildController->SetTransIndex(*box);
	// For a placement without an entry this adds an empty one, and then there is nothing to
	// destroy.
	auto& known = boxList[placement.id];
	if (known) known->destroy();  // hits would no longer reach it
	known = *box;
}
