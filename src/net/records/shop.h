#pragma once

#include "net/records/api_record.h"

// The shops: goods, exchange, the travelling merchant, lucky bags and gift packs.

// "/store"
struct ReqThirdStoreMain : ApiRequest {};

struct RespThirdStoreMain : RespThirdBase {
	std::string store;  // list of BagInfo

	FIELDS(RespThirdStoreMain, RespThirdBase, store)
};

// "/goodsbuy"
struct ReqThirdStore : ApiRequest {
	int goodsID = 0, type = 0;

	FIELDS(ReqThirdStore, ApiRequest, goodsID, type)
};

struct RespThirdStore : RespThirdBase {
	std::string Receives;  // a reward string

	FIELDS(RespThirdStore, RespThirdBase, Receives)
};

// "/exchange"
struct ReqThirdExchange : ApiRequest {
	int goodsID = 0, num = 0;

	FIELDS(ReqThirdExchange, ApiRequest, goodsID, num)
};

struct RespThirdExchange : RespThirdBase {
	std::string Receives;  // a reward string

	FIELDS(RespThirdExchange, RespThirdBase, Receives)
};

// "/storeExchange"
struct ReqThirdStoreExchange : ApiRequest {};

struct RespThirdStoreExchange : RespThirdBase {
	std::string store;     // list of PurchaseTime
	std::string Fragment;  // list of FragmentTime

	FIELDS(RespThirdStoreExchange, RespThirdBase, store, Fragment)
};

// "/quickshop"
struct ReqThirdQuickShop : ApiRequest {
	int goodsID = 0, num = 0;

	FIELDS(ReqThirdQuickShop, ApiRequest, goodsID, num)
};

struct RespThirdQuickShop : RespThirdBase {};

// "/profiteer"
struct ReqThirdProfiteer : ApiRequest {};

struct RespThirdProfiteer : RespThirdBase {
	std::string goods;  // list of int
	std::string buy;    // list of int
	int num = 0, addnum = 0;

	FIELDS(RespThirdProfiteer, RespThirdBase, goods, buy, num, addnum)
};

// "/refreshprofiteer"
struct ReqThirdRefreshProfiteer : ApiRequest {};

struct RespThirdRefreshProfiteer : RespThirdBase {
	std::string goods;  // list of int

	FIELDS(RespThirdRefreshProfiteer, RespThirdBase, goods)
};

// "/lucky"
struct ReqLuckGift : ApiRequest {};

struct RespLuckGift : RespThirdBase {
	std::string luckybag;  // list of LuckyBag

	FIELDS(RespLuckGift, RespThirdBase, luckybag)
};

// "/gift"
struct ReqValGifts : ApiRequest {
	int type = 0;

	FIELDS(ReqValGifts, ApiRequest, type)
};

struct RespValGifts : RespThirdBase {
	std::string giftState;
	std::string number;  // list of GiftNumber
	int giftDay = 0;

	FIELDS(RespValGifts, RespThirdBase, number, giftDay, giftState)
};

// An offer of the lucky-bag page.
struct LuckyBag {
	int commodityID = 0, canBuy = 0;
	std::string Remainingtime;

	FIELDS(LuckyBag, NoBase, commodityID, canBuy, Remainingtime)
};

// How often a gift pack was bought and what is left of it.
struct GiftNumber {
	int giftID = 0, giftNumber = 0, cardTimes = 0, effectType = 0, isDisappear = 0;
	std::string giftTime;

	FIELDS(GiftNumber, NoBase, giftID, giftNumber, giftTime, cardTimes, effectType, isDisappear)
};

// An item and its count.
struct Receives {
	int gsid = 0, num = 0;

	FIELDS(Receives, NoBase, gsid, num)
};

// How often something was bought.
struct BagInfo {
	int sid = 0, num = 0;

	FIELDS(BagInfo, NoBase, sid, num)
};

struct PurchaseTime {
	int sid = 0, num = 0;

	FIELDS(PurchaseTime, NoBase, sid, num)
};

struct FragmentTime {
	int gsid = 0, num = 0;

	FIELDS(FragmentTime, NoBase, gsid, num)
};
