/*
 * Works out which levels of a location are passed, open or locked, and records new wins. The
 * constructor only reads the location's row and reward; the first question about levels goes
 * through LevelStatesByUid, which fits the shared state list to the level order and indexes it by
 * uid. List and index hold the same state objects, so a stage that SetLevelStateStage writes is
 * seen through both. Stage 0 means not passed yet, and the other methods count or search on that
 * basis.
 */
#include "player/Location.h"

#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "core/log/BDebug.h"

#include <algorithm>

namespace Zelk {

namespace {

// The letter is taken as unsigned char because tolower and toupper are undefined for negative
// values, which bytes beyond ASCII can be where char is signed.
std::string WithCase(std::string text, int (*convert)(int)) {
    std::transform(text.begin(), text.end(), text.begin(), [&](unsigned char letter) { return char(convert(letter)); });
    return text;
}

}  // namespace

// The row is looked up by the source's uid before the source is moved into its member. This relies
// on _config being declared before _source in the class.
Location::Location(const IConfig& config, ILevelsOrderingManager& levelsOrdering,
                   std::shared_ptr<PBGame::PBLocation> source, std::shared_ptr<PBGame::LevelStateList> levelStates)
    : _levelConfigs(config.Get<ProgressionLevelConfig>()),
      _levelViewConfigs(config.Get<LevelViewConfig>()),
      _levelsOrdering(&levelsOrdering),
      _config(config.Get<LocationConfig>(source->UId.View())),
      _source(std::move(source)),
      _allStates(std::move(levelStates)) {
    if (!_config) {
        // An empty row keeps _config from ever being null, so the getters can read it without a
        // check.
        _config = std::make_shared<const LocationConfig>();
        return;  // the main progression has no row, and no reward of its own
    }
    std::string_view reward = _config->CompletionReward;
    if (reward.empty()) {
        base::LogError("No reward for location completion is not expected, fallback will be used");
        reward = "vip=10, regular=3000, lightningstrike=2, bomb=3, linecrush=5";
    }
    // A text that can't be parsed leaves the completion reward empty.
    if (auto parsed = RewardsUtility::RewardStringToDict(reward)) _completionReward = *parsed;
}

bool Location::IsSideMapLocation() const { return _config->IsSideMapLocation; }
bool Location::IsOutGlobeLocation() const { return _config->IsOutGlobeLocation; }
// With the name prefix "Paris" this gives "paris_FlagSprite", while Greetings gives
// "PARIS_GREETINGS".
std::string Location::Flag() const { return WithCase(NamePrefix(), std::tolower) + "_FlagSprite"; }
std::string Location::Greetings() const { return TextId("_GREETINGS"); }
std::string Location::TextId(const char* suffix) const { return WithCase(NamePrefix(), std::toupper) + suffix; }
bool Location::HasLevels() const { return !_levelsOrdering->GetOrderedLevelUidsByLocation(LevelPrefix()).empty(); }

std::string Location::LocalizedName(ILocalizationManager& localization) const {
    return localization.getLocalizedText(_config->LocationName);
}

std::string Location::StickerThumbnail() const {
    return _config->LocationsPanelSettings ? _config->LocationsPanelSettings->Thumbnail : "";
}

// --- Making the list whole ---

void Location::InitStateOfLocation() {
    // The list is fitted once per object. A level order that changes later is not picked up.
    if (!std::exchange(_isInitialized, true)) ValidateLevelStates();
}

const base::OrderedMap<std::string, std::shared_ptr<PBGame::LevelState>>& Location::LevelStatesByUid() {
    InitStateOfLocation();
    return _levelStatesByUid;
}

// Side maps and the main progression use the position in the level order. For the others, sort
// order 1 gives place 0 and 57 gives 56, while 0 or 100001 gives -1 and the level is left out.
int Location::PlaceOf(const std::string& levelUid, int position) const {
    auto config = _levelConfigs.Get(levelUid);
    if (!config) return -1;
    if (IsSideMapLocation() || IsMainProgression()) return position;
    // A list as long as a damaged table says would take all memory.
    return config->SortOrder >= 1 && config->SortOrder <= 100'000 ? int(config->SortOrder) - 1 : -1;
}

void Location::ValidateLevelStates() {
    const auto& uids = _levelsOrdering->GetOrderedLevelUidsByLocation(LevelPrefix());
    if (uids.empty() && (IsSideMapLocation() || IsMainProgression())) {
        BDebug::LogError(LogCat::Config, "[ValidateLevelStates] Can't find any level for location {}", Uid());
    }
    // Starts as if a passed level stood before the first one, which is therefore open. Stages 2,
    // 1, 0, 1 leave the first three levels open, while the fourth is locked and set back to 0, as
    // is everything after it.
    int previousStage = int(Stage::Complete);
    for (size_t i = 0; i < uids.size(); i++) {
        int place = PlaceOf(uids[i], int(i));
        if (place < 0) {
            BDebug::LogError(LogCat::Config, "Level {} has no row or no sort order and is left out", uids[i]);
            // previousStage is not touched, so the level after this one is judged by the last
            // level that had a place.
            continue;
        }
        // New places are null until a level claims them or the last loop fills them. The reference
        // below is taken after the resize, which may move the elements.
        if (_allStates->size() <= size_t(place)) _allStates->resize(size_t(place) + 1);
        auto& state = (*_allStates)[size_t(place)];
        if (!state) state = std::make_shared<LevelState>();
        state->SourceUid = uids[i];

        auto view = _levelViewConfigs.Get(uids[i]);
        bool hasPoi = !IsMainProgression() && view && !view->PoiEntityUid.empty();
        state->POIMarkerState = int(hasPoi ? POIMarkerStateType::Lock : POIMarkerStateType::None);
        // Only lasts if the level is not reachable, since a reachable one is opened just below.
        // Without such a marker an Invisible level stays Invisible, because the locked branch
        // changes only AvailableToPlay.
        if (hasPoi) state->Type = int(LevelStateType::Lock);
        if (previousStage >= 1) {
            previousStage = state->Stage;
            state->Type = int(LevelStateType::AvailableToPlay);
        } else {
            if (state->Type == int(LevelStateType::AvailableToPlay)) state->Type = int(LevelStateType::Lock);
            state->Stage = 0;
        }
        _levelStatesByUid[uids[i]] = state;
    }
    // Places between the cities belong to levels that no table knows yet.
    for (auto& state : *_allStates) {
        if (!state) state = std::make_shared<LevelState>();
    }
}

// --- How far the player is ---

Location::LevelStates Location::GetLevelStates() {
    // The vector is new, but the states in it are the location's own: changing one changes the
    // player's progress.
    LevelStates states;
    for (const auto& [uid, state] : LevelStatesByUid()) states.push_back(state);
    return states;
}

Location::LevelStates Location::GetAllLevelsPlayed() {
    LevelStates states = GetLevelStates();
    std::erase_if(states, [](const auto& state) { return state->Stage < 1; });
    return states;
}

std::shared_ptr<PBGame::LevelState> Location::GetLevelState(std::string_view levelUid) {
    const auto* state = LevelStatesByUid().Find(levelUid);
    return state ? *state : nullptr;
}

int Location::GetLevelStage(std::string_view levelUid) {
    auto state = GetLevelState(levelUid);
    return state ? state->Stage : -1;
}

int Location::GetTotalLevelsAtMinStage(int stage) {
    const auto& states = LevelStatesByUid();
    return int(std::count_if(states.begin(), states.end(), [&](auto& entry) { return entry.second->Stage >= stage; }));
}

// Those at this stage or further, less those further. Stages 3, 1, 1, 0 have three levels at 1 or
// more and one at 2 or more, so two stand at exactly 1.
int Location::GetTotalLevelsAtStage(int stage) {
    return GetTotalLevelsAtMinStage(stage) - GetTotalLevelsAtMinStage(stage + 1);
}

int Location::GetLowestStage() {
    // The minimum starts at the top stage and is pulled down by the levels. A location without
    // levels gives 0, not Complete.
    int lowest = TotalLevelNumber() > 0 ? int(Stage::Complete) : 0;
    for (const auto& state : GetLevelStates()) lowest = std::min(lowest, state->Stage);
    return lowest;
}

float Location::GetStageProgress(int stage) {
    int total = TotalLevelNumber();
    // For stages 3, 1, 1, 0 and stage 0, three of four levels are further, which gives 0.75.
    // Without levels it is 0 instead of a division by zero.
    return total > 0 ? float(GetTotalLevelsAtMinStage(stage + 1)) / float(total) : 0;
}

std::string Location::GetLastUnlockedLevel() {
    for (const auto& state : GetLevelStates()) {
        if (state->Stage == 0) return *state->SourceUid;
    }
    return GetFallbackLevelUid();
}

std::string Location::GetHighestPassedLevelUid() {
    std::string passed;
    for (const auto& state : GetLevelStates()) {
        // The variable trails one level behind the loop: stages 1, 1, 0 give the second level's
        // uid.
        if (state->Stage == 0) return passed.empty() ? GetFallbackLevelUid() : passed;
        passed = *state->SourceUid;
    }
    return GetFallbackLevelUid();
}

std::shared_ptr<PBGame::LevelState> Location::NextReplayLevel() {
    std::string next;
    if (!_source->LastLevelPlayed.IsEmpty()) next = _levelsOrdering->GetNextLevelUid(*_source->LastLevelPlayed, true);
    // Null if the chosen uid, be it the next level or the fallback, is not a level of this
    // location.
    return GetLevelState(next.empty() ? GetFallbackLevelUid() : next);
}

void Location::OpenLevel(const std::string& levelUid) {
    if (auto state = GetLevelState(levelUid)) {
        state->Type = int(LevelStateType::AvailableToPlay);
    } else if (!levelUid.empty()) {
        // An empty uid means there is no level to open and passes silently. Only an unknown one is
        // logged.
        base::LogError("Couldn't find level state with uid: {}", levelUid);
    }
}

void Location::SetLevelStateStage(LevelState& level, int stage, bool force) {
    std::string uid(level.SourceUid.View());
    // Compared by address, not by uid. A state that is not the location's own just takes the stage
    // as given: no level opens, nothing is noted as last played, and the stage may even go down.
    if (auto own = GetLevelState(uid); own.get() != &level) {
        if (own) {
            base::LogError("Virtual level state is used, instance is different from instance in location: {}", uid);
        } else {
            base::LogError("Couldn't find level state with uid: {}", uid);
        }
        level.Stage = stage;
        return;
    }
    // Both steps come before the returns below, so winning an already passed level again still
    // opens the next one and counts as last played.
    if (stage > 0) OpenLevel(_levelsOrdering->GetNextLevelUid(uid, true));
    SetLastLevelPlayed(uid);
    if (!force && (ReplayMode() || level.Stage != 0)) return;
    if (stage > 0 && !IsSideMapLocation()) {
        std::string previous = _levelsOrdering->GetPreviousLevelUid(uid, false);
        // GetLevelStage gives -1 for a uid that is no level here, so a level without a predecessor
        // in this location gets through. The check holds for forced calls too.
        if (GetLevelStage(previous) == 0) {
            BDebug::LogError(LogCat::General, "Attempt to set level stage {} for {}, when previous level has 0 stage",
                             stage, uid);
            return;
        }
    }
    // Even a forced call can't lower a stage: 3 set to 1 stays 3.
    level.Stage = std::max(level.Stage, stage);
}

}  // namespace Zelk
