// What the shop offers each player: lists that are drawn anew from time to time, and special offers.
#pragma once

#include <string>
#include <vector>

#include "src/shared/records/economy/Offer.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

class Server;
struct User;

// Draws the lists whose date is past, from what the player's version of the game knows. False when none was.
bool RenewShopLists(Server& server, const std::string& appVersion, UserInventory& inventory);
// Those that run for the player now and that they haven't bought.
std::vector<Offer> GetSpecialOffers(const Server& server, const User& user, const UserInventory& inventory);
// One that runs for some minutes after races.
AdOffer MakeAdOffer(const Server& server);

// Takes the price of an offer, or refuses with the code that the client knows: NOT_ENOUGH_COINS.
void Spend(UserInventory& inventory, int price, VirtualCurrency currency);

}
