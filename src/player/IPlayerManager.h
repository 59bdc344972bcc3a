#pragma once

#include "base/Async.h"
#include "base/Hold.h"
#include "player/LevelOutcome.h"
#include "player/wallet/IWalletTransactionObserver.h"

namespace Zelk {

class ILevel;
class Inventory;
class Location;
class Player;

// What a finished level says about how the player plays.
struct LevelResult {
    LevelOutcome Outcome = LevelOutcome::Lose;
    int MovesLeft = 0;
    int Plus5MovesUsed = 0;  // how often more moves were bought
    int TargetWinRate = 0;   // of the level
    float WinValue = 0;      // how close it was, as the assist measures it
    bool AimedAtWinning = false;
    bool UsedAssistAfterIap = false;
};

// The way to the current player, who may be replaced at any time, and to saving.
class IPlayerManager : public IWalletTransactionObserver {
public:
    virtual std::shared_ptr<Zelk::Player> Player() const = 0;  // null before the first is loaded

    // Short ways into the current player, who must be there.
    Inventory& PlayerInventory() const;
    int StarCount() const;
    void AddStar(int amount);
    void SpendStar(int amount);
    float GetOnAimToWinSkillModifier() const;
    float GetOnAimToLoseSkillModifier() const;
    void SetOnAimToWinSkillModifier(float modifier);
    void SetOnAimToLoseSkillModifier(float modifier);
    int GetSessionNumber() const;  // how often the game was started
    void IncSessionsNumber();

    // Transactions save by themselves; whoever changes the record otherwise asks for it here. Save gathers what changes
    // within a tenth of a second; ForceSave takes the state of this moment. True once that state is safe on the disk.
    virtual base::Async<bool> Save() = 0;
    virtual base::Async<bool> ForceSave() = 0;
    // For several changes that belong into one save: meanwhile ForceSave is as slow as Save. Never held over a wait.
    virtual base::Hold HoldSaves() = 0;

    // Where on the map the player is. Never a side map; the last unlocked place where nothing else is known.
    virtual std::string CurrentLocationUid() = 0;
    virtual std::shared_ptr<Location> CurrentLocation() = 0;
    virtual void SetCurrentLocation(const std::string& uid) = 0;

    virtual std::shared_ptr<ILevel> CurrentLevel() const = 0;  // null between levels
    virtual void SetCurrentLevel(std::shared_ptr<ILevel> level) = 0;
    // Moves the skill modifiers, by which later levels help or hinder.
    virtual void OnLevelEnded(const LevelResult& result) = 0;

    virtual void RecordIap(const std::string& uid, double priceUsd) = 0;
};

}  // namespace Zelk
