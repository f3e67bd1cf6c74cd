/*
 * Reads goods from table text and moves them in and out of a player's possession. All of it goes
 * through trade(), which makes every check before the first change. receive() swaps what is of no
 * use for coins and trades entry by entry, and gainExp() hands out level rewards through it.
 * Nothing here takes the players' lock: the caller must hold it.
 */
#include "devserver/ledger.h"

#include <algorithm>
#include <cstdio>
#include <limits>
#include <sstream>

#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

int codeWithout(const Goods& goods) {
	switch (goods.id) {
		case magicStones:
			return NoStones;
		case magicCoins:
			return NoCoins;
		case grails:
			return NoGrails;
	}
	return goods.category == Goods::Items ? TooPoor : TooFewPieces;
}

bool makesCollectible(const json& material) {
	constexpr int kinds[] = {3, 4, 5, 6, 7};  // pets, orbs, books, sprays, outfits
	return std::ranges::find(kinds, material.value("type", 0)) != std::end(kinds);
}

}  // namespace

std::vector<Goods> goodsOf(std::string_view text) {
	std::vector<Goods> all;
	std::istringstream in {std::string(text)};
	for (std::string entry; std::getline(in, entry, ';');) {
		Goods goods;
		// Two numbers are enough: "3:101" keeps the count of 1.
		if (std::sscanf(entry.c_str(), "%d:%d:%d", &goods.category, &goods.id, &goods.count) >= 2) all.push_back(goods);
	}
	return all;
}

std::string goodsText(const std::vector<Goods>& all) {
	std::string text;
	for (auto& goods : all)
		text += (text.empty() ? "" : ";") + std::to_string(goods.category) + ":" + std::to_string(goods.id) + ":" +
		        std::to_string(goods.count);
	return text;
}

int trade(Player& player, const std::vector<Goods>& cost, const std::vector<Goods>& goods) {
	// The same item may stand there twice.
	std::vector<Goods> needed;
	// Adds up equal items, so that 300 coins listed twice need 600 and not 300 checked two times.
	// A sum beyond int's range is more than anybody can own and counts as too little.
	for (auto& one : cost) {
		auto same = std::find_if(needed.begin(), needed.end(),
		                         [&](auto& other) { return other.category == one.category && other.id == one.id; });
		if (one.count < 1) return BadRequest;
		if (same == needed.end())
			needed.push_back(one);
		else if (same->count > std::numeric_limits<int>::max() - one.count)
			return codeWithout(one);
		else
			same->count += one.count;
	}
	for (auto& one : needed)
		if (player.owned(one.category, one.id) < one.count) return codeWithout(one);
	// Measured against what he owns before paying, so that no single gift lifts a count past int's
	// range.
	for (auto& one : goods)
		if (one.count < 1 || player.owned(one.category, one.id) > std::numeric_limits<int>::max() - one.count)
			return BadRequest;
	for (auto& one : needed) {
		player.give(one.category, one.id, -one.count);
		player.did("spend." + std::to_string(one.id), one.count);
	}
	for (auto& one : goods) player.give(one.category, one.id, one.count);
	return Traded;
}

bool isUnique(const std::vector<Goods>& goods) {
	return std::ranges::any_of(
	    goods, [](auto& one) { return one.category >= Goods::Heroes && one.category <= Goods::Frames; });
}

bool hasAlready(const Player& player, const std::vector<Goods>& goods) {
	return std::ranges::any_of(goods, [&](auto& one) {
		if (isUnique({one})) return player.owned(one.category, one.id) > 0;
		auto* piece = one.category == Goods::Materials ? designRow("val_global_material", one.id) : nullptr;
		// `rel` names the collectible that the piece belongs to.
		return piece && makesCollectible(*piece) && player.owned(Goods::Collection, piece->value("rel", 0)) > 0;
	});
}

std::vector<Goods> withoutDoubles(const Player& player, std::vector<Goods> goods) {
	constexpr int coinsInstead = 2000, coinsAPiece = 30;
	// Five useless pieces become 150 coins, a unique item 2000 whatever its count. Nothing is
	// given here, so two of the same new hero both stay.
	for (auto& one : goods)
		if (hasAlready(player, {one}))
			one = {Goods::Items, magicCoins, isUnique({one}) ? coinsInstead : coinsAPiece * one.count};
	return goods;
}

std::vector<Goods> receive(Player& player, const std::vector<Goods>& goods) {
	std::vector<Goods> given;
	// One by one, so that the second of two equal heroes finds the first and turns into coins.
	// What trade() refuses is left out of the result.
	for (auto& one : goods)  // the same may stand there twice
		for (auto& in : withoutDoubles(player, {one}))
			if (trade(player, {}, {in}) == Traded) given.push_back(in);
	return given;
}

Goods price(int payType, int amount) {
	constexpr int currencies[] = {magicStones, magicCoins, grails, 100621, 100861, 100862, 100860, 100874};
	// Types count from 1, so 2 is magicCoins. Others get a count of 0, which trade() answers with
	// BadRequest.
	if (payType < 1 || payType > int(std::size(currencies))) return {Goods::Items, 0, 0};
	return {Goods::Items, currencies[payType - 1], amount};
}

json balances(const Player& player) {
	json all;
	auto& user = player.state["userData"];
	for (auto* name : {"stone", "gold", "grail", "talent", "skinTicket", "TarotCard", "candy", "crystal", "squama"})
		all[name] = user.value(name, 0);
	return all;
}

void gainExp(Player& player, int exp) {
	json& user = player.state["userData"];
	int total = user.value("exp", 0) + std::max(0, exp), level = user.value("level", 1);
	user["exp"] = total;
	for (auto& row : designTable("val_lev")) {
		// Experience is a running total and isn't used up. `level` stays the one he started from,
		// so a jump from 3 to 5 brings the rewards of both 4 and 5.
		if (row["id"] <= level || row["exp"] > total) continue;
		user["level"] = row["id"];
		receive(player, goodsOf(row.value("reward", "")));
	}
}
