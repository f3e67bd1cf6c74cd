#pragma once

#include <string>
#include <vector>

#include "devserver/ledger.h"

// Puts a letter into a player's mailbox; anything may come along, and is paid once when he takes it. Whoever calls this
// holds the players' lock, as route handlers do:
//
//	sendMail(*player, "You won the raffle", "Nobody else bought a ticket.", goodsOf("1:100043:500"));
//
// It is gone after that many days, taken or not.
void sendMail(Player& player, const std::string& title, const std::string& text,
              const std::vector<Goods>& attachments = {}, int days = 15);

// What the post has brought since he last looked, and the news of it in "/getdata".
void bringMail(Player& player);
