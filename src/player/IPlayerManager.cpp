/*
 * Gives short access to the current player's inventory, stars, skill modifiers and session number.
 * Nothing is stored here: every call goes through Current to the player's record, so after a
 * change of player the next call reads and writes the new one. Before the first player is loaded,
 * all of them throw base::BadCall.
 */
#include "player/IPlayerManager.h"

#include "player/InventoryIds.h"
#include "player/Player.h"

#include <climits>

namespace Zelk {

namespace {

// The shared pointer ends with this function, so the reference is good only while the account
// keeps that player. Use it at once and do not store it.
Player& Current(const IPlayerManager& manager) {
    auto player = manager.Player();
    if (!player) throw base::BadCall("there is no player yet");
    return *player;  // the account holds it
}

}  // namespace

Inventory& IPlayerManager::PlayerInventory() const { return Current(*this).Inventory(); }

// Stars are an ordinary inventory item, with no counter of their own.
int IPlayerManager::StarCount() const { return PlayerInventory().GetItemCount(InventoryItems::Star); }
void IPlayerManager::AddStar(int amount) { PlayerInventory().AddItem(InventoryItems::Star, amount); }
void IPlayerManager::SpendStar(int amount) { PlayerInventory().SpendItem(InventoryItems::Star, amount); }

float IPlayerManager::GetOnAimToWinSkillModifier() const { return Current(*this).PlayerDO().OnAimToWinSkillModifier; }
float IPlayerManager::GetOnAimToLoseSkillModifier() const { return Current(*this).PlayerDO().OnAimToLoseSkillModifier; }

void IPlayerManager::SetOnAimToWinSkillModifier(float modifier) {
    Current(*this).PlayerDO().OnAimToWinSkillModifier = modifier;
}

void IPlayerManager::SetOnAimToLoseSkillModifier(float modifier) {
    Current(*this).PlayerDO().OnAimToLoseSkillModifier = modifier;
}

int IPlayerManager::GetSessionNumber() const { return Current(*this).PlayerDO().Stats->SessionsNumber; }

void IPlayerManager::IncSessionsNumber() {
    int& sessions = Current(*this).PlayerDO().Stats->SessionsNumber;
    // Stops at INT_MAX, because going one further would overflow a signed int, which is undefined.
    if (sessions < INT_MAX) sessions++;
}

}  // namespace Zelk
