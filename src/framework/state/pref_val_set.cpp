/*
 * Reads and writes the values that the client keeps on the device: Preferences holds the ordinary
 * ones, SecretStore the password. The save helpers set one value and ask for it to be written with
 * saveSoon; saveHeadID and saveFileModifyData set their values first and then ask once.
 * PrefValUpdate shares these Preferences, so PrefValSet::clear removes its data too.
 */
#include "framework/state/pref_val_set.h"

#include "engine/core/patch.h"
#include "engine/platform/preferences.h"
#include "engine/platform/secret_store.h"
#include "framework/state/saved_data.h"

namespace {
constexpr std::string_view uidKey = "pref_val_uid", passwordKey = "pref_val_passwd", macKey = "pref_val_mac",
                           headKey = "pref_val_head_", modifiedKey = "pref_val_last_modified", tagKey = "pref_val_etag";
constexpr int headSlots = 3;

void save(std::string_view key, int value) {
	Preferences::setInt(key, value);
	Preferences::saveSoon();
}
void save(std::string_view key, std::string_view value) {
	Preferences::setText(key, value);
	Preferences::saveSoon();
}
// Built from the uid known at the time of the call: uid 42 gives pref_val_liveness42, so accounts
// on one device don't share a value. Without SavedData the key has no uid.
std::string livenessKey() {
	auto* player = SavedData::s_instance.get();
	return "pref_val_liveness" + (player ? player->m_user.m_uid : std::string());
}
std::string headSlot(int i) {
	return std::string(headKey) + std::to_string(i);
}
}  // namespace

// Makes a setter and a getter from one key, so the two can't drift apart.
#define INT_PREF(setter, getter, key)         \
	void PrefValSet::setter(int value) {      \
		PATCHABLE(PrefValSet::setter, value); \
		save(key, value);                     \
	}                                         \
	int PrefValSet::getter() {                \
		PATCHABLE(PrefValSet::getter);        \
		return Preferences::getInt(key);      \
	}
// These keys are the names under which values already lie on the device; once a key is changed,
// the old value is no longer read.
INT_PREF(savePolicy, getPolicy, "pref_val_policy")
INT_PREF(savefirst, getfirst, "pref_val_isFirst")
INT_PREF(savehuazhi, gethuazhi, "pref_val_huazhi")
INT_PREF(savetexiao, gettexiao, "pref_val_texiao")
INT_PREF(saveButtonHid, getButtonHid, "pref_val_btn_hid")
INT_PREF(saveHero, getHero, "pref_val_hero")
INT_PREF(saveAwaken, getAwaken, "pref_val_awaken")
INT_PREF(saveGenius, getGenius, "pref_val_genius")
INT_PREF(saveHoroscope, getHoroscope, "pref_val_horoscope")
INT_PREF(saveFriends, getFriends, "pref_val_friends")
INT_PREF(saveStore, getStore, "pref_val_store")
INT_PREF(saveQuest, getQuest, "pref_val_quest")
INT_PREF(saveInfo, getInfo, "pref_val_info")
INT_PREF(saveHeadSaveIndex, getHeadSaveIndex, "pref_val_head_save_index")
#undef INT_PREF

void PrefValSet::saveUid(std::string_view uid) {
	PATCHABLE(PrefValSet::saveUid, uid);
	save(uidKey, uid);
}

std::string PrefValSet::getUid() {
	PATCHABLE(PrefValSet::getUid);
	return Preferences::getText(uidKey);
}

// Says only that a uid is stored, not that the server still accepts it.
bool PrefValSet::isLogin() {
	PATCHABLE(PrefValSet::isLogin);
	return !getUid().empty();
}

// Unlike the other setters, hands its value to nothing but the store, not even to PATCHABLE.
void PrefValSet::savePasswd(std::string_view password) {
	SecretStore::set(passwordKey, password);
}

std::string PrefValSet::getPasswd() {
	return SecretStore::get(passwordKey);
}

void PrefValSet::clearUid() {
	PATCHABLE(PrefValSet::clearUid);
	Preferences::remove(uidKey);
	SecretStore::remove(passwordKey);
}

void PrefValSet::saveMac(std::string_view key) {
	PATCHABLE(PrefValSet::saveMac, key);
	save(macKey, key);
}

std::string PrefValSet::getmac() {
	PATCHABLE(PrefValSet::getmac);
	return Preferences::getText(macKey);
}

void PrefValSet::saveLiveness(int shown) {
	PATCHABLE(PrefValSet::saveLiveness, shown);
	save(livenessKey(), shown);
}

int PrefValSet::getLiveness() {
	PATCHABLE(PrefValSet::getLiveness);
	return Preferences::getInt(livenessKey());
}

void PrefValSet::saveHeadID(int icon) {
	PATCHABLE(PrefValSet::saveHeadID, icon);
	int last = getHeadSaveIndex();
	// The slots form a ring: after 0 comes 1, after 2 comes 0 again. An index above 2, which
	// saveHeadSaveIndex could have stored, also starts over at 0.
	int slot = last >= headSlots - 1 ? 0 : last + 1;
	// The same key that getHeadSaveIndex reads; the two have to stay equal.
	Preferences::setInt("pref_val_head_save_index", slot);
	if (slot >= 0) Preferences::setInt(headSlot(slot), icon);
	Preferences::saveSoon();
}

int PrefValSet::getHeadID(int i) {
	PATCHABLE(PrefValSet::getHeadID, i);
	return i >= 0 && i < headSlots ? Preferences::getInt(headSlot(i)) : 0;
}

void PrefValSet::clear() {
	PATCHABLE(PrefValSet::clear);
	Preferences::removeAll();
	// The password lies in SecretStore, not in Preferences, so it needs a removal of its own.
	SecretStore::remove(passwordKey);
}

std::string PrefValUpdate::getIfModifiedSince() {
	PATCHABLE(PrefValUpdate::getIfModifiedSince);
	return Preferences::getText(modifiedKey);
}

std::string PrefValUpdate::getETag() {
	PATCHABLE(PrefValUpdate::getETag);
	return Preferences::getText(tagKey);
}

void PrefValUpdate::saveFileModifyData(std::string_view ifModifiedSince, std::string_view etag) {
	PATCHABLE(PrefValUpdate::saveFileModifyData, ifModifiedSince, etag);
	Preferences::setText(modifiedKey, ifModifiedSince);
	Preferences::setText(tagKey, etag);
	Preferences::saveSoon();
}

void PrefValUpdate::clear() {
	PATCHABLE(PrefValUpdate::clear);
	PrefValSet::clear();
}
