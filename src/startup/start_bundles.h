#pragma once

// The bundles that are needed before the update is through: texts, the paintings of the loading pages, music. The
// newest copy on this device is taken; before the first update that is the one which came with the program.
struct StartBundles {
	static void Open();    // with the texts; those that are open stay so
	static void Reopen();  // after an update
};
