/*
 * Keeps the player's saved record in step with what answers bring. One table ties each currency's
 * item id, pay type and answer field to its member in User, so that reading, paying and taking
 * over balances use the same entry. Other items are counted from the fragments, heroes from their
 * own list.
 */
#include "widgets/own_player.h"

#include <algorithm>
#include <limits>

#include "tables/global_configure_table.h"
#include "widgets/player_level.h"

namespace {

struct Currency {
	int item;
	int payType;              // 0: nothing is sold for it
	std::string_view answer;  // how answers call its balance
	int User::*balance;
};
// A new currency needs just a row here. Item ids and answer names must be unique, because the
// first match wins.
constexpr Currency currencies[] = {
    {100042, 1, "stone", &User::m_stone},       {100043, 2, "gold", &User::m_gold},
    {100044, 3, "grail", &User::m_grail},       {100621, 4, "skinTicket", &User::m_skinTicket},
    {100861, 5, "candy", &User::candy},         {100862, 6, "crystal", &User::crystal},
    {100860, 7, "TarotCard", &User::TarotCard}, {100874, 8, "squama", &User::cnob},
    {100182, 0, "talent", &User::m_talent},     {100859, 0, "cat", &User::fortuneCat},
};

template <class Value, class Member>
const Currency* currencyWith(Member member, const Value& value) {
	auto found = std::ranges::find(currencies, value, member);
	return found == std::end(currencies) ? nullptr : found;
}

// The result points into the list itself, so it must not be kept once the list may change.
template <class List, class Value, class Member>
auto* entryOf(List& list, const Value& value, Member member) {
	auto found = std::ranges::find(list, value, member);
	return found == list.end() ? nullptr : &*found;
}

}  // namespace

int OwnPlayer::gainExp(int total) {
	if (total == 0) return 0;
	user().m_exp = total;
	auto level = PlayerLevel::of(total);
	int before = user().m_level;
	// With level 5 before, a total that makes 7 returns 2. One that makes only 4 returns 0 and
	// keeps level 5, though the total is still stored.
	if (level.row) user().m_level = std::max(before, level.row->id);
	return user().m_level - before;
}

void OwnPlayer::setBalances(const void* answer, const RecordType& type) {
	for (auto& field : type.fields) {
		// The kind is checked first, because the field is read below as a plain int at its offset.
		auto* currency = field.kind == FieldKind::Int32 ? currencyWith(&Currency::answer, field.name) : nullptr;
		if (!currency) continue;
		int balance = *reinterpret_cast<const int*>(static_cast<const char*>(answer) + field.offset);
		// 0 is a real balance and is taken over; a negative one leaves the old value.
		if (balance >= 0) user().*currency->balance = balance;
	}
}

int OwnPlayer::balance(int item) {
	auto* currency = currencyWith(&Currency::item, item);
	return currency && SavedData::s_instance ? user().*currency->balance : 0;
}

int OwnPlayer::currencyOf(int payType) {
	// Several rows have pay type 0, so it must not be looked up: it would find the first of them.
	auto* currency = payType > 0 ? currencyWith(&Currency::payType, payType) : nullptr;
	return currency ? currency->item : 0;
}

void OwnPlayer::change(int item, int by) {
	auto* currency = currencyWith(&Currency::item, item);
	if (!currency) return;
	int& has = user().*currency->balance;
	// Added in 64 bits, so that the sum can't overflow before it is clamped. 30 less 50 gives 0.
	has = int(std::clamp<int64_t>(int64_t(has) + by, 0, std::numeric_limits<int>::max()));
}

HeroData* OwnPlayer::hero(int id) {
	return entryOf(SavedData::s_instance->heroesList, id, &HeroData::gsid);
}

LineupData* OwnPlayer::lineup() {
	return entryOf(SavedData::s_instance->lineupDatas, 1, &LineupData::flag);
}

int OwnPlayer::owned(int category, int item) {
	// A currency is known by its item id alone; the category is ignored for it.
	if (currencyWith(&Currency::item, item)) return balance(item);
	int sum = 0;
	// An item may be spread over several entries, so their numbers are added up.
	for (auto& one : SavedData::s_instance->fragments)
		if (one.surface == category && one.gsid == item) sum += one.num;
	return sum;
}

bool OwnPlayer::hasAlready(int category, int item) {
	constexpr int firstKind = 3, lastKind = 7;  // pieces of pets, orbs, books, sprays and outfits
	auto* piece =
	    category == ItemKind::Materials ? GlobalConfigureTable::GetGlobalById(ItemKind::Materials, item) : nullptr;
	// For such a piece it is the whole item, named by rel, that counts. Owning other pieces of it
	// doesn't make this one useless.
	if (piece && piece->type >= firstKind && piece->type <= lastKind)
		return owned(ItemKind::Collection, piece->rel) > 0;
	if (category == ItemKind::Heroes) return hero(item);
	return category >= ItemKind::Collection && category <= ItemKind::Frames && owned(category, item) > 0;
}
