#pragma once

// What players have to do with each other and with the game's makers: friends, letters, ranking boards, the manual,
// settings and feedback. Call before any template loads.
void registerSocial();
