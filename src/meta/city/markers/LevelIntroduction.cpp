/*
 * Decides which hidden levels of a city become visible, and changes the passed level states in
 * place. The levels are walked in order, in groups that end with a monument. The first group is
 * opened whatever the progress, a later one only once the level before it has a stage above zero.
 * The walk ends at the first later group that is new, so one call lets at most one of those land.
 */
#include "meta/city/markers/LevelIntroduction.h"

#include <span>

namespace Zelk {

namespace {

using LevelGroup = std::span<const std::shared_ptr<PBGame::LevelState>>;

bool IsInvisible(const PBGame::LevelState& level) { return level.Type == int(LevelStateType::Invisible); }
void LetLand(PBGame::LevelState& level) { level.BuildingWaiting = int(IntroducingAnimationState::Required); }

void MakeVisible(PBGame::LevelState& level) {
    if (IsInvisible(level)) level.Type = int(LevelStateType::Lock);
}

// Its first level and its monument are there from the start.
bool IntroduceFirstGroup(LevelGroup group) {
    bool isAnyNew = false;
    for (const auto& level : group) {
        if (!IsInvisible(*level)) continue;
        MakeVisible(*level);
        LetLand(*level);
        isAnyNew = true;
    }
    return isAnyNew;
}

// One that the player has begun already is simply there.
bool IntroduceLaterGroup(LevelGroup group) {
    const bool isBegun = group.front()->Stage > 0;
    // The second level tells whether the group is still hidden, so a group of a single level never
    // counts as new.
    const bool isNew = !isBegun && group.size() > 1 && IsInvisible(*group[1]);
    if (!isBegun && !isNew) return false;
    for (const auto& level : group) {
        MakeVisible(*level);
        if (isNew) LetLand(*level);
    }
    return isNew;
}

}  // namespace

LevelIntroduction LevelIntroduction::Apply(const Location::LevelStates& levels, const IsMonument& isMonument) {
    LevelIntroduction introduction;
    // With five levels and a monument at index 2, the groups are 0 to 2 and 3 to 4: last stops on
    // a monument or on the final level, and ++last starts the next group behind it.
    for (size_t first = 0, last = 0; first < levels.size(); first = ++last) {
        while (last + 1 < levels.size() && !isMonument(*levels[last])) last++;
        const LevelGroup group(&levels[first], last - first + 1);
        if (first == 0) {
            introduction.IsWaitingForLocationIntroduce = IntroduceFirstGroup(group);
        } else if (levels[first - 1]->Stage > 0 && IntroduceLaterGroup(group)) {
            introduction.IsWaitingForNextDestinationFlow = true;
            break;
        }
    }
    return introduction;
}

}  // namespace Zelk
