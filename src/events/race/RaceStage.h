#pragma once

#include "config/tables/Events.h"
#include "core/formats/RewardsUtility.h"

namespace Zelk {

// What one race is run for: its goal and its prizes. Places count from 0 here.
class RaceStage {
public:
    explicit RaceStage(std::shared_ptr<const RaceStageConfig> row);  // throws BadData without a goal

    const RaceStageConfig& Row() const { return *_row; }
    const std::string& Uid() const { return _row->Uid; }
    int ScoreGoal() const;  // out of reach where the clock ends the race

    int RewardsCount() const { return int(_rewards.size()); }
    bool HasRewardAt(int placeIndex) const { return !GetRewardAt(placeIndex).empty(); }
    RewardDict GetRewardAt(int placeIndex) const;  // empty for a place without one
    std::string GetVictoryTextId(int placeIndex) const;

    // "karting" of worldrace_karting: the names of its pictures begin with that. Empty without an underscore.
    std::string PicturePrefix() const;

private:
    std::shared_ptr<const RaceStageConfig> _row;
    std::vector<RewardDict> _rewards;
};

}  // namespace Zelk
