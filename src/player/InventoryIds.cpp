/*
 * Sorts ids into boosters, endless items and event scores, and builds the ids of event currencies,
 * by searching small fixed tables. One table of pairs serves both directions between event type
 * and score, so the two cannot drift apart. What has no row gets a shared value instead of an
 * error.
 */
#include "player/InventoryIds.h"

#include <algorithm>

namespace Zelk {

namespace {

// Both lookups stop at the first match, so a type or score listed twice would hide its later row.
constexpr std::pair<GameEventGameplayType, std::string_view> scores[] = {
    {GameEventGameplayType::Competition, InventoryItems::CompetitionGameEventScore},
    {GameEventGameplayType::Collection, InventoryItems::CollectionGameEventScore},
    {GameEventGameplayType::SideMap, InventoryItems::SideMapEventScore},
    {GameEventGameplayType::Mayor, InventoryItems::MayorEventScore},
    {GameEventGameplayType::PopupCity, InventoryItems::PopupCityEventScore},
    {GameEventGameplayType::NewPopupCity, InventoryItems::NewPopupCityEventScore},
    {GameEventGameplayType::EndOfContent, InventoryItems::EndOfContentEventScore},
};

// The order matters: GetKnownStageUid takes the first entry that fits, and falls back to the first
// of all.
constexpr std::string_view raceStages[] = {"worldrace_karting",   "discorush_colorbomb", "foodcarnival_stage1",
                                           "foodcarnival_stage2", "foodcarnival_stage3", "foodcarnival_stage4"};

template <class Ids>
bool Contains(const Ids& ids, std::string_view id) {
    return std::find(std::begin(ids), std::end(ids), id) != std::end(ids);
}

}  // namespace

bool InventoryBoosters::IsBooster(std::string_view id) { return Contains(All, id); }

bool InventoryItems::IsInfinite(std::string_view id) { return Contains(InfItems, id); }

std::string_view InventoryItems::GetGameEventScoreUid(GameEventGameplayType type) {
    for (const auto& [special, score] : scores) {
        if (special == type) return score;
    }
    return GameEventScore;
}

GameEventGameplayType InventoryItems::GetGameplayTypeByScoreUid(std::string_view id) {
    for (const auto& [type, score] : scores) {
        if (score == id) return type;
    }
    return GameEventGameplayType::None;
}

// Matches anywhere in the uid, so "foodcarnival_stage2_b" gives "foodcarnival_stage2". An entry
// that is part of a longer one would have to stand after it.
std::string_view InventoryItems::GetKnownStageUid(std::string_view stageUid) {
    for (std::string_view stage : raceStages) {
        if (stageUid.find(stage) != stageUid.npos) return stage;
    }
    return raceStages[0];
}

// Variants of a stage share one currency this way; an unknown stage gets
// "race_event_worldrace_karting".
std::string InventoryItems::GetRaceEventStageCurrency(std::string_view stageUid) {
    return "race_event_" + std::string(GetKnownStageUid(stageUid));
}

std::string InventoryItems::GetTeamEventCurrency(std::string_view eventUid) {
    return "team_coop_event_" + std::string(eventUid);
}

}  // namespace Zelk
