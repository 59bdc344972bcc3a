/*
 * Grants boosters that cost nothing for a time and watches for the end of each period. "_inf"
 * items in the inventory are turned into minutes, stored in the player's record as an end time in
 * server seconds. A booster with time left also stands in _running, which Update checks every
 * frame until OnPeriodEnd tells listeners that the time is over. During a level, an ended booster
 * moves to _untilLevelEnd and still counts as active until OnLevelEndCleanup. Init needs a loaded
 * player, and the level methods all decide by IsInfiniteBoosterActive.
 */
#include "player/BoostersManager.h"

#include "base/Frame.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/time/TimeText.h"
#include "player/InventoryIds.h"
#include "player/Player.h"

#include <algorithm>

namespace Zelk {

SERVICE(BoostersManager, IBoosterManager);

// Waits for the player's services because Init reaches for the inventory, which throws
// base::BadCall while there is no player.
static void InitBoosters(IContext& context) { context.Resolve<BoostersManager>()->Init(); }
GAME_HOOK(PlayerServicesMade, Boosters, InitBoosters);

// With the clock set back, a stored end may lie in the future again although its period was
// already told as over.
static void FollowClockWithBoosters(IContext& context) { context.Resolve<BoostersManager>()->FollowClock(); }
GAME_HOOK(ClockSetBack, Boosters, FollowClockWithBoosters);

namespace {

constexpr int64_t MaxSeconds = InventoryItems::MostEndlessMinutes * 60;

// Pairs the item that grants the minutes with the booster it makes free. FollowClock goes through
// this table too, so a booster that is not in it would not be watched again after a restart.
constexpr std::pair<const char*, const char*> infiniteItems[] = {
    {InventoryItems::InfRocket, InventoryBoosters::LineCrushBooster},
    {InventoryItems::InfBomb, InventoryBoosters::BombBooster},
    {InventoryItems::InfBolt, InventoryBoosters::LightningStrikeBooster},
};

bool Contains(const std::vector<std::string>& boosters, std::string_view booster) {
    return std::find(boosters.begin(), boosters.end(), booster) != boosters.end();
}

}  // namespace

// Only looks up the services; whatever needs a player is left to Init.
void BoostersManager::InitializeByContext(IContext& context) {
    _playerManager = context.Resolve<IPlayerManager>();
    _messages = context.Resolve<MessageDispatcher>();
}

// The frame handler goes first, before the early return, so that it is removed even if no player
// was ever loaded.
void BoostersManager::ReleaseByContext(IContext&) {
    base::Frame::Update.Remove(this, &BoostersManager::Update);
    auto player = _playerManager ? _playerManager->Player() : nullptr;
    if (!player) return;
    player->Inventory().OnAddedItemToInventoryEvent.RemoveAll(this);
    player->Inventory().OnAddedBoosterToInventoryEvent.RemoveAll(this);
    player->Inventory().OnBoosterSpentEvent.RemoveAll(this);
}

// The handlers are added before the first check, so items that arrive later are converted as well.
// FollowClock then takes up periods whose end was already in the player's record.
void BoostersManager::Init() {
    auto& inventory = _playerManager->PlayerInventory();
    inventory.OnAddedItemToInventoryEvent.Add(this, &BoostersManager::CheckInfinitePowerUpsInInventory);
    inventory.OnAddedBoosterToInventoryEvent.Add(this, &BoostersManager::TellOfBooster);
    inventory.OnBoosterSpentEvent.Add(this, &BoostersManager::TellOfSpentBooster);
    CheckInfinitePowerUpsInInventory("", 0);
    FollowClock();
    base::Frame::Update.Add(this, &BoostersManager::Update);
}

// Each such item is a minute. Spending them comes back here and finds none.
void BoostersManager::CheckInfinitePowerUpsInInventory(const std::string&, int64_t) {
    // The arguments are ignored: all three items are counted anew whichever one was added, which
    // is why Init can call this with an empty name.
    auto player = _playerManager->Player();
    for (const auto& [item, booster] : infiniteItems) {
        int minutes = player->Inventory().GetItemCount(item);
        if (minutes < 1) continue;
        player->Inventory().SpendItem(item, minutes);
        SetInfiniteBoosterTimePeriod(booster, minutes, false);
    }
}

void BoostersManager::TellOfBooster(const std::string& booster) {
    _messages->TriggerEvent(InventoryBoosterUpdatedEvent{booster});
}

void BoostersManager::TellOfSpentBooster(const std::string& booster) {
    _messages->TriggerEvent(InventoryBoosterSpentEvent{booster});
}

// --- Times ---

int64_t BoostersManager::GetTimeLeft(std::string_view booster) const {
    // The record holds the end, not a remainder, so nothing has to be counted down. A booster
    // without an entry and one whose end has passed both give 0.
    const int64_t* end = _playerManager->PlayerInventory().InfiniteBoostersTimeStamps().Find(booster);
    return end && *end > ServerSeconds() ? *end - ServerSeconds() : 0;
}

int64_t BoostersManager::GetMinutesLeft(std::string_view item) const {
    // Cuts the item's name at "_inf": "bomb_inf" is looked up as "bomb". Begun minutes are
    // dropped, so 119 seconds give 1, and a name without "_inf" gives 0.
    size_t end = item.find("_inf");
    return end == item.npos ? 0 : GetTimeLeft(item.substr(0, end)) / 60;
}

// The clock decides first. _untilLevelEnd keeps a booster free to the end of a level in which its
// time ran out.
bool BoostersManager::IsInfiniteBoosterActive(const std::string& booster) {
    if (GetTimeLeft(booster) > 0) return true;
    // Between its end and the next frame it has not been put on that list yet.
    return Contains(_untilLevelEnd, booster) || (GameStarted && Contains(_running, booster));
}

// New minutes are added to what is left: 90 seconds and 2 minutes make 210 seconds from now. A sum
// of zero or less writes nothing.
void BoostersManager::SetInfiniteBoosterTimePeriod(const std::string& booster, int minutes, bool allowNegative) {
    if (minutes < 0 && !allowNegative) return;
    int64_t left = AddAmounts(GetTimeLeft(booster), int64_t(minutes) * 60);
    if (left <= 0) return;
    // Less than a minute more than a day is still a day.
    if (left >= MaxSeconds + 60) left = MaxSeconds;
    _playerManager->PlayerInventory().InfiniteBoostersTimeStamps()[booster] = ServerSeconds() + left;
    WaitForEnd(booster);
}

void BoostersManager::FollowClock() {
    for (const auto& [item, booster] : infiniteItems) {
        WaitForEnd(booster);
        if (GetTimeLeft(booster) > 0) InfiniteBoosterStateChangeEvent.Guarded(booster);
    }
}

// A booster is listed once at most, so prolonging a running period does not make its end be told
// twice.
void BoostersManager::WaitForEnd(const std::string& booster) {
    if (GetTimeLeft(booster) > 0 && !Contains(_running, booster)) _running.push_back(booster);
}

// Periods end by the clock, which runs on while the game is paused or away. A timer in game time would come late.
void BoostersManager::Update() {
    for (size_t i = 0; i < _running.size();) {
        if (GetTimeLeft(_running[i]) > 0) {
            i++;
            continue;
        }
        // The name is copied because erasing destroys the element, and it is erased before the
        // listeners run, as they may start a new period and add to the list. The index stays,
        // since the next entry has moved into its place.
        const std::string booster = _running[i];
        std::erase(_running, booster);
        OnPeriodEnd(booster);
    }
}

void BoostersManager::OnPeriodEnd(const std::string& booster) {
    // Comes before the calls below: the booster has already left _running, so anyone they reach
    // who asks in the middle of a level would otherwise hear that it is no longer active.
    if (GameStarted) _untilLevelEnd.push_back(booster);
    _playerManager->PlayerInventory().UnequipAutoBooster(booster);
    InfiniteBoosterStateChangeEvent.Guarded(booster);
    _messages->TriggerEvent(InfiniteBoosterPeriodEndEvent{booster});
}

// --- Levels ---

void BoostersManager::EquipInfiniteBooster(const std::string& booster) {
    if (IsInfiniteBoosterActive(booster)) _playerManager->PlayerInventory().EquipInfiniteAutoBooster(booster);
}

// Only answers the question and does not set GameStarted. An empty list gives false.
bool BoostersManager::StartedLevelWithBoosters(const std::vector<std::string>& boosters) {
    return std::any_of(boosters.begin(), boosters.end(),
                       [&](auto& booster) { return IsInfiniteBoosterActive(booster); });
}

void BoostersManager::SpendEquippedAutoBoosters(const std::string& booster) {
    if (!IsInfiniteBoosterActive(booster)) _playerManager->PlayerInventory().SpendEquippedAutoBooster(booster);
}

// The counterpart of SpendEquippedAutoBoosters: what was free was not spent, so it is not given
// back, and neither is the bonus booster. Call it before OnLevelEndCleanup, which clears both
// BonusBooster and _untilLevelEnd, the two things this test relies on.
void BoostersManager::RestoreEquippedAutoBooster(const std::string& booster) {
    auto& inventory = _playerManager->PlayerInventory();
    if (!IsInfiniteBoosterActive(booster) && booster != inventory.BonusBooster) {
        inventory.RestoreEquippedAutoBooster(booster);
    }
}

void BoostersManager::OnLevelEndCleanup() {
    _playerManager->PlayerInventory().BonusBooster.clear();
    GameStarted = false;
    _untilLevelEnd.clear();
}

}  // namespace Zelk
