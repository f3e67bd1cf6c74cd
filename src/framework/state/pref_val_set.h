#pragma once

#include <string>
#include <string_view>

// What the client remembers across launches. Every setter saves at once, so that a value survives a crash right
// after it. Passwords go to the platform's protected store.
struct PrefValSet {
	// The account of the last successful login.
	static void saveUid(std::string_view uid);
	static std::string getUid();
	static bool isLogin();  // one is remembered
	static void savePasswd(std::string_view password);
	static std::string getPasswd();
	static void clearUid();                     // forgets both
	static void saveMac(std::string_view key);  // the guest account's key
	static std::string getmac();

	static void savePolicy(int accepted);
	static int getPolicy();
	static void savefirst(int passed);  // 1 once the opening story has been seen
	static int getfirst();
	static void savehuazhi(int quality);  // graphics: 0 smooth, 2 normal, 5 fine
	static int gethuazhi();
	static void savetexiao(int effects);  // 1 high, 2 low, 3 off
	static int gettexiao();
	static void saveButtonHid(int hidden);
	static int getButtonHid();

	// Whether a page has shown its one-time help: 0 not yet, 1 done.
	static void saveHero(int shown);
	static int getHero();
	static void saveAwaken(int shown);
	static int getAwaken();
	static void saveGenius(int shown);
	static int getGenius();
	static void saveHoroscope(int shown);
	static int getHoroscope();
	static void saveFriends(int shown);
	static int getFriends();
	static void saveStore(int shown);
	static int getStore();
	static void saveQuest(int shown);
	static int getQuest();
	static void saveInfo(int shown);
	static int getInfo();
	static void saveLiveness(int shown);  // for each player of this device
	static int getLiveness();

	// The three avatars chosen last, in a ring.
	static void saveHeadID(int icon);
	static int getHeadID(int i);  // 0 to 2; 0 for any other
	static void saveHeadSaveIndex(int index);
	static int getHeadSaveIndex();

	static void clear();  // every preference there is
};

// What the last update check answered, sent back with the next.
struct PrefValUpdate {
	static std::string getIfModifiedSince();
	static std::string getETag();
	static void saveFileModifyData(std::string_view ifModifiedSince, std::string_view etag);
	static void clear();
};
