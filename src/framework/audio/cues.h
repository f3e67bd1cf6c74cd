/*
 * Declares one static function for each cue, so that callers name a cue and not a clip. The sound
 * cues stand in the list macro SOUND_CUES, which is expanded here to declare them and in cues.cpp
 * to define them, so a cue is added or removed in that one list. The music cues are written out by
 * hand in both places, and a change to one needs both. All calls end at the shared Audio2D, and do
 * nothing until it exists.
 */
#pragma once

// Everything that can be played, by what it is for.

struct MusicPlay {
	// Asking for the track that is already set changes nothing, so a page may call its cue again
	// without starting the music over. This holds for all seven tracks.
	static void main_login();  // update and start pages
	// Plays "turning_point", the one music clip without "yy_" in front. Music names are written
	// whole in cues.cpp, while sounds get their "yx_" from the macro.
	static void kof();         // the opening story
	// The clip is "yy_main_interface". "yy_main_login" belongs to main_login, so the two are easy
	// to mix up.
	static void login();       // the lobby
	// The four map tracks differ in the number of their clip alone. The caller picks the function,
	// and a new track takes the place of the one before, since there is one music player.
	static void fight_map1();
	static void fight_map2();
	static void fight_map3();
	static void fight_map4();
	// Holds the track without giving it up: its name and its mark in the cache stay, so resume can
	// go on with it. Sound effects are not touched, and with no music set the call does nothing.
	static void pause();
	static void resume();
};

// Cue and clip. The clips' names in the bundles begin with "yx_".
#define SOUND_CUES(CUE)                                     \
	CUE(sevendays_card, "sevendays_card")                   \
	CUE(astrology_drag, "astrology_sliding")                \
	CUE(OpenPayBox, "astrology_payBox")                     \
	CUE(OpenTimeBox, "astrology_timeBox")                   \
	CUE(astrology_symbolAppear, "astrology_symbolAppear")   \
	CUE(astrology_symbolFly, "astrology_symbolFly")         \
	CUE(magician_upgradeTalent, "magician_upgradeTalent")   \
	CUE(magician_compound, "magician_compound")             \
	CUE(magician_resetTalent, "magician_resetTalent")       \
	CUE(magician_diary, "magician_diary")                   \
	CUE(magician_changeClothes, "magician_changeClothes")   \
	CUE(magician_information, "magician_information")       \
	CUE(magician_theBattle, "magician_theBattle")           \
	CUE(awaken_fate, "awaken_fate")                         \
	CUE(awaken_meditationSkills, "awaken_meditationSkills") \
	CUE(awaken_meditation, "awaken_meditation")             \
	CUE(share_bounceDigital, "share_bounceDigital")         \
	CUE(share_reward, "share_reward")                       \
	CUE(skill_attack0, "skill_attack0")                     \
	CUE(skill_attack1, "skill_attack1")                     \
	CUE(skill_attack2, "skill_attack2")                     \
	CUE(skill_attack3, "skill_attack3")                     \
	CUE(skill_attack4, "skill_attack4")                     \
	CUE(skill_attack5, "skill_attack5")                     \
	CUE(skill_attack6, "skill_attack6")                     \
	CUE(skill_attack7, "skill_attack7")                     \
	CUE(skill_attack8, "skill_attack8")                     \
	CUE(skill_attack9, "skill_attack9")                     \
	CUE(skill_attack10, "skill_attack10")                   \
	CUE(skill_attack11, "skill_attack11")                   \
	CUE(skill_attack12, "skill_attack12")                   \
	CUE(fight_score, "fight_score")                         \
	CUE(fight_manaStone, "fight_manaStone")                 \
	CUE(fight_brokenEggs, "fight_brokenEggs")               \
	CUE(fight_skillUp, "fight_skillUp")                     \
	CUE(skill_flash, "skill_flash")                         \
	CUE(skill_dragonBreath, "skill_dragon'sBreath")         \
	CUE(skill_waterBless, "skill_waterBless")               \
	CUE(skill_frostmourne, "skill_frostmourne")             \
	CUE(skill_soilShield, "skill_soilShield")               \
	CUE(skill_soilBear, "skill_soilBear")                   \
	CUE(skill_angryThorns, "skill_angryThorns")             \
	CUE(skill_thornsSeeds, "skill_thornsSeeds")             \
	CUE(skill_tornado, "skill_tornado")                     \
	CUE(skill_holyLight, "skill_holyLight")                 \
	CUE(skill_thunderArmour, "skill_thunderArmour")         \
	CUE(skill_darklyJudge, "skill_darklyJudge")             \
	CUE(skill_soilMusic, "skill_soilMusic")                 \
	CUE(share_check, "share_check")                         \
	CUE(Pray, "share_thumbs")                               \
	CUE(share_cancelCheck, "share_cancelCheck")             \
	CUE(btnClick, "share_dianJiAnNiu")                      \
	CUE(PopUp, "share_popup")                               \
	CUE(cardClick, "main_kaiPai")                           \
	CUE(btnHide, "main_shouQi")                             \
	CUE(btnActive, "main_zhanKai")                          \
	CUE(fight_happy, "fight_happy")                         \
	CUE(fight_amazed, "fight_amazed")                       \
	CUE(fight_cry, "fight_cry")                             \
	CUE(fight_record, "fight_record")                       \
	CUE(deadMan, "deadMan")                                 \
	CUE(deadWoman, "deadWoman")                             \
	CUE(main_upgrade, "main_upgrade")                       \
	CUE(fight_sprayPaint, "fight_sprayPaint")               \
	CUE(hotfix_update, "hotfix_update")                     \
	CUE(fight_trap, "fight_trap")                           \
	CUE(skill_paralysis, "skill_paralysis")                 \
	CUE(grading_jiaxing, "grading_jiaxing")                 \
	CUE(grading_jianxing, "grading_jianxing")               \
	CUE(grading_upgrade, "grading_upgrade")                 \
	CUE(grading_falling, "grading_falling")                 \
	CUE(share_unlock, "share_unlock")                       \
	CUE(fight_passive, "fight_passive")                     \
	CUE(fight_crystal1, "fight_crystal1")                   \
	CUE(fight_crystal2, "fight_crystal2")                   \
	CUE(fight_boss, "fight_boss")

// SoundPlay::btnClick() and so on, each once over whatever plays.
struct SoundPlay {
// The clip is left out here because a declaration needs the name alone: CUE(Pray, "share_thumbs")
// becomes static void Pray();.
#define CUE(name, clip) static void name();
	// SOUND_CUES takes the name of a macro and applies it to each pair in the list. CUE has to be
	// defined before this line, and is undefined after it so that cues.cpp can give it another
	// meaning.
	SOUND_CUES(CUE)
#undef CUE
};
