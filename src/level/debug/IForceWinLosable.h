#pragma once

#include <string>
#include <vector>

namespace Zelk {

// Ends or bends the level on the screen from outside the board, for developers.
class IForceWinLosable {
public:
    virtual ~IForceWinLosable() = default;
    virtual void ForceWin() = 0;  // a level that is won already is only skipped to its end
    virtual void ForceLose() = 0;
    virtual void CollectGoals() = 0;   // the next move wins
    virtual void GetReplayData() = 0;  // onto the clipboard
    void SetOneMove() { SetCustomMoves(1); }
    virtual void SetCustomMoves(int moves) = 0;
    virtual void ShowOutOfMoves() = 0;
    virtual std::vector<std::string> GetEligibleBoosters() const = 0;
    virtual void SetCustomBoosterAmount(const std::string& boosterUid, int boosterCount) = 0;  // adds so many
    virtual void SetSuperDiscoBallValue(float value) = 0;  // how strong colour bombs are in this attempt
    virtual void DebugPlayFallGridAnimation() = 0;         // the level goes on
};

}  // namespace Zelk
