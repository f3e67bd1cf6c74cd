#pragma once

// Where letters go that the player types. One field at a time has it: the focused one, without which there is none to
// move.
struct Caret {
	enum Way { Left, Right, Home, End };
	static void move(Way way);
	static void markAll();  // what comes next takes the place of everything
	static void erase();    // the letter behind it

	// How the field tells its text about it, in the words themselves: nothing that is typed has these letters.
	static constexpr char sign = '\1', markedSign = '\2';
};
