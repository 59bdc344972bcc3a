/*
 * Chooses levels by walking a place's level states in the order in which the place gives them and
 * taking the first or last that fits. Nothing is sorted here, so that order decides the result.
 * The event flow builds on the level flow and looks further only when that finds nothing.
 */
#include "player/LevelSelectionHelper.h"

#include "base/Log.h"

#include <algorithm>
#include <charconv>

namespace Zelk::LevelSelectionHelper {

namespace {

std::vector<std::string> OpenLevelsAt(int stage, Location& location) {
    std::vector<std::string> uids;
    for (const auto& state : location.GetLevelStates()) {
        if (state->Stage == stage && state->Type == int(LevelStateType::AvailableToPlay)) {
            uids.emplace_back(state->SourceUid.View());
        }
    }
    return uids;
}

// Goes by the stage alone and, unlike OpenLevelsAt, does not ask whether the level is open.
std::shared_ptr<PBGame::LevelState> FirstLevelBelow(Stage stage, Location& location) {
    for (const auto& state : location.GetLevelStates()) {
        if (state->Stage < int(stage)) return state;
    }
    return nullptr;
}

}  // namespace

std::string GetHighestNonPassedLevel(Location& location) {
    const auto open = OpenLevelsAt(0, location);
    // Several open levels at stage 0 are logged as an error, but the first is still returned.
    if (open.size() > 1) {
        std::string list;
        for (const std::string& uid : open) list += (list.empty() ? "" : ", ") + uid;
        base::LogError("There are more than 1: ({}) levels available to play with stage == 0", list);
    }
    return open.empty() ? "" : open.front();
}

std::string GetHighestAvailableToPlayLevel(Location& location) {
    const std::string next = GetHighestNonPassedLevel(location);
    return next.empty() ? location.GetHighestPassedLevelUid() : next;
}

std::string GetHighestAvailableToPlayLevelWithStage(int stage, Location& location) {
    // Stages above Complete start at Complete, and a negative one goes straight to the fallback.
    // If stage 1 has no open level, the last open one at stage 0 is taken.
    for (stage = std::min(stage, int(Stage::Complete)); stage >= 0; stage--) {
        if (const auto open = OpenLevelsAt(stage, location); !open.empty()) return open.back();
    }
    return location.GetFallbackLevelUid();
}

int GetLevelIndex(std::string_view levelUid) {
    // Digits are joined wherever they stand: "level12_3" gives 123. A number too big for an int
    // leaves the index at 0.
    std::string digits(levelUid);
    std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
    int index = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), index);
    return index;
}

std::shared_ptr<PBGame::LevelState> GetNextLevelInLevelFlow(Location& location) {
    if (location.ReplayMode()) return location.NextReplayLevel();
    return location.GetLevelState(GetHighestNonPassedLevel(location));
}

std::shared_ptr<PBGame::LevelState> GetNextLevelInEventFlow(Location& location) {
    auto next = GetNextLevelInLevelFlow(location);
    // Levels below Best come before those below Complete, and each search runs only if there is no
    // result yet.
    if (!next && location.SilverMasteryUnlocked()) next = FirstLevelBelow(Stage::Best, location);
    if (!next && location.GoldMasteryUnlocked()) next = FirstLevelBelow(Stage::Complete, location);
    return next;
}

}  // namespace Zelk::LevelSelectionHelper
