#pragma once

#include "engine/canvas/widgets.h"
#include "net/records/shop.h"
#include "tables/rows/shop_rows.h"

class GiftUIPage;

// What is in a gift pack, laid over the page; one on offer can be bought here.
class GiftItemContent : public Component {
public:
	void SetCS(GiftUIPage& page);
	void SetDate(const valGiftbag& pack, bool isHeld);

private:
	void Buy();
	void Close();
	Ref<GiftUIPage> giftUIPage;
	valGiftbag pack;
};

// A pack on the list, on offer or held already. A tap tells what is in it.
class GiftUIItem : public Component {
public:
	void SetData(const valGiftbag& pack, bool isHeld, GiftItemContent& content);
	void ShowInsteadOfPrice(const std::string& words);
	void ShowRemark(const std::string& words);

private:
	void Tapped();
	valGiftbag giftNumber;
	bool held = false;
	Ref<GiftItemContent> content;
};

// Fills the list of one tab: first what is on offer, then what the player holds. Each of the two kinds tells in its own
// way how long a pack still runs.
class GiftPanel : public Component {
public:
	void SetDate(Object& pattern, Object& list, const std::vector<GiftNumber>& entries, GiftItemContent& content);

protected:
	virtual int classify() const = 0;
	virtual std::string_view speech() const = 0;
	virtual bool isOffered(const GiftNumber* entry) const = 0;
	virtual void ShowLeft(GiftUIItem& row, const GiftNumber& entry) const = 0;
};

class JurisdictionGift : public GiftPanel {
	int classify() const override { return 0; }
	std::string_view speech() const override { return "JurisdictionGift_24"; }
	bool isOffered(const GiftNumber* entry) const override;
	void ShowLeft(GiftUIItem& row, const GiftNumber& entry) const override;
};

class MonthCardGift : public GiftPanel {
	int classify() const override { return 1; }
	std::string_view speech() const override { return "MonthCardGift_17"; }
	bool isOffered(const GiftNumber* entry) const override;
	void ShowLeft(GiftUIItem& row, const GiftNumber& entry) const override;
};
