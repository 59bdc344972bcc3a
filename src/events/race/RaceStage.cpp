/*
 * Checks a stage's config row once, when the stage is made, and parses its prizes. The other
 * methods answer from the row and the parsed list, by a place that counts from 0.
 */
#include "events/race/RaceStage.h"

#include <climits>

namespace Zelk {

RaceStage::RaceStage(std::shared_ptr<const RaceStageConfig> row) : _row(std::move(row)) {
    if (ScoreGoal() < 1) throw base::BadData("Race stage " + Uid() + " has no goal");
    for (const std::string& reward : {_row->FirstPlaceReward, _row->SecondPlaceReward, _row->ThirdPlaceReward}) {
        // The first entry is kept even if it is empty, so RewardsCount is at least 1.
        if (_rewards.empty() || !reward.empty())
            _rewards.push_back(RewardsUtility::RewardStringToDict(reward).value_or(RewardDict()));
    }
}

// With a time limit the goal is INT_MAX, which also lets such a stage pass the constructor's check
// without a goal of its own.
int RaceStage::ScoreGoal() const { return _row->RoundTimeLimit > 0 ? INT_MAX : _row->ScoreGoal; }

RewardDict RaceStage::GetRewardAt(int placeIndex) const {
    return placeIndex >= 0 && placeIndex < RewardsCount() ? _rewards[placeIndex] : RewardDict();
}

std::string RaceStage::GetVictoryTextId(int placeIndex) const {
    switch (placeIndex) {
    case 0:
        return _row->FirstPlaceVictoryMainModalTextId;
    case 1:
        return _row->SecondPlaceVictoryMainModalTextId;
    case 2:
        return _row->ThirdPlaceVictoryMainModalTextId;
    default:
        return {};
    }
}

std::string RaceStage::PicturePrefix() const {
    const size_t last = Uid().rfind('_');
    return last == std::string::npos ? "" : Uid().substr(last + 1);
}

}  // namespace Zelk
