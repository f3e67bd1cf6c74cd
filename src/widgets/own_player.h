#pragma once

#include <string_view>

#include "engine/core/record.h"
#include "framework/state/saved_data.h"

// Who plays here, as all pages know him: his record, his room, what he has. Pages change levels and balances only
// through this, so that there is one way from an answer to what the player sees.
struct OwnPlayer {
	static User& user() { return SavedData::s_instance->m_user; }
	static Room& room() { return SavedData::s_instance->room; }

	// The experience that an answer brought. Raises the level that it makes and says by how many; it never lowers one.
	// 0 is no news.
	static int gainExp(int total);

	// Takes over the balances that an answer names, whichever they are: gold, stone, grail, talent, candy and so on.
	// Answer records start their balances at -1, which stands for "not in the answer".
	template <class Answer>
	static void setBalances(const Answer& answer) {
		setBalances(&answer, Answer::recordType());
	}
	static void setBalances(const void* answer, const RecordType& type);

	// By item id: 100043 for magic coins.
	static int balance(int currency);
	// That a row of goods asks for: 1 magic stones to 8 brass knobs; 0 for real money.
	static int currencyOf(int payType);
	static void change(int currency, int by);  // what was paid or received, when the answer doesn't name the balance

	// The owned hero; none when the player doesn't have him.
	static HeroData* hero(int id);
	// The lineup in use; none before the first answer.
	static LineupData* lineup();
	// How many of an item he holds, whatever its category: 2 material, 4 collection.
	static int owned(int category, int item);
	// What nobody needs twice, or a piece of it. Heroes' pages are always of use: they awaken him.
	static bool hasAlready(int category, int item);
};

// For those who say them often.
inline constexpr auto& user = OwnPlayer::user;
inline constexpr auto& room = OwnPlayer::room;
