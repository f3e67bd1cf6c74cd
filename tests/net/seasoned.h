#pragma once

// Somebody who has been in Wickmoor for a while, for tests of what newcomers don't have yet. What isn't said is as the
// servers give it to everybody.
inline constexpr const char* seasonedPlayer = R"({
	"userData": {
		"level": 12, "exp": 4380, "section": 1160, "stone": 380, "gold": 12450, "grail": 26, "talent": 3, "skinTicket": 2,
		"TarotCard": 4, "candy": 15, "crystal": 90, "squama": 6, "cat": 1, "protect": 2, "fans": 13, "follow": 8, "like": 42
	},
	"heroData": [
		{"gsid": 1, "level": 5, "skin": 0},
		{"gsid": 2, "level": 4, "skin": 0},
		{"gsid": 4, "level": 3, "skin": 0},
		{"gsid": 7, "level": 2, "skin": 0},
		{"gsid": 11, "level": 1, "skin": 0}
	],
	"lineupData": [
		{"id": 1, "sid": 1, "magicBook": 51, "attackSkin": 41, "pet": 21, "footprint": 61, "flag": 1, "genius": ""},
		{"id": 2, "sid": 4, "magicBook": 53, "attackSkin": 43, "pet": 22, "footprint": 61, "flag": 0, "genius": ""},
		{"id": 3, "sid": 11, "magicBook": 0, "attackSkin": 41, "pet": 0, "footprint": 0, "flag": 0, "genius": ""}
	],
	"fragment": [
		{"surface": 2, "gsid": 203, "num": 20},
		{"surface": 2, "gsid": 205, "num": 12},
		{"surface": 2, "gsid": 209, "num": 31},
		{"surface": 2, "gsid": 323, "num": 8},
		{"surface": 2, "gsid": 354, "num": 14},
		{"surface": 2, "gsid": 501, "num": 24},
		{"surface": 2, "gsid": 503, "num": 9},
		{"surface": 2, "gsid": 506, "num": 2},
		{"surface": 4, "gsid": 1, "num": 1},
		{"surface": 4, "gsid": 2, "num": 1},
		{"surface": 4, "gsid": 4, "num": 1},
		{"surface": 4, "gsid": 7, "num": 1},
		{"surface": 4, "gsid": 11, "num": 1},
		{"surface": 4, "gsid": 21, "num": 1},
		{"surface": 4, "gsid": 22, "num": 1},
		{"surface": 4, "gsid": 41, "num": 1},
		{"surface": 4, "gsid": 43, "num": 1},
		{"surface": 4, "gsid": 51, "num": 1},
		{"surface": 4, "gsid": 53, "num": 1},
		{"surface": 4, "gsid": 61, "num": 1},
		{"surface": 5, "gsid": 4, "num": 1},
		{"surface": 5, "gsid": 1, "num": 1},
		{"surface": 5, "gsid": 2, "num": 1},
		{"surface": 5, "gsid": 7, "num": 1},
		{"surface": 5, "gsid": 11, "num": 1},
		{"surface": 6, "gsid": 1, "num": 1},
		{"surface": 6, "gsid": 2, "num": 1},
		{"surface": 6, "gsid": 4, "num": 1}
	],
	"maxSection": 1160,
	"day": 3
})";
