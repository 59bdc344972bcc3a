/*
 * Reads and changes the event records in the player's save through a reference, so a change is in
 * the player's data at once, but writing it out is left to the caller. Getters go through Read and
 * add nothing; setters go through FindOrAdd and make the record if need be. Events of one family
 * are counted together as soon as two of them have records.
 */
#include "meta/passport/PassportInfo.h"

#include <algorithm>
#include <utility>

namespace Zelk {

std::string PassportInfo::FamilyOf(std::string gameEventUid) {
    std::erase_if(gameEventUid, [](char letter) { return letter >= '0' && letter <= '9'; });
    return gameEventUid;
}

PassportInfo::Record* PassportInfo::Find(const std::string& gameEventUid) const {
    const auto found = std::ranges::find_if(
        _records, [&](const Record& record) { return record.GameEventUid.View() == gameEventUid; });
    // The first match wins. The pointer leads into the vector, so it holds only until a record is
    // added.
    return gameEventUid.empty() || found == _records.end() ? nullptr : &*found;
}

const PassportInfo::Record& PassportInfo::Read(const std::string& gameEventUid) const {
    // Stands in for an unknown event, so that its counts and flags read as defaults without a
    // record being made.
    static const Record nothing;
    const Record* record = Find(gameEventUid);
    return record ? *record : nothing;
}

PassportInfo::Record* PassportInfo::FindOrAdd(const std::string& gameEventUid) {
    if (Record* record = Find(gameEventUid); record || gameEventUid.empty()) return record;
    _records.emplace_back().GameEventUid = gameEventUid;
    return &_records.back();
}

std::vector<std::string> PassportInfo::GetGameEventsWithExistingData() const {
    std::vector<std::string> uids;
    for (const Record& record : _records) uids.push_back(record.GameEventUid.Or(""));
    return uids;
}

bool PassportInfo::IsFamilyEvent(const std::string& gameEventUid) const {
    // Counts records, not completions: "koalas1" and "koalas2" make a family even if neither was
    // completed, so any setter that adds a record can bring one about.
    return !gameEventUid.empty() &&
           std::ranges::count(GetGameEventsWithExistingData(), FamilyOf(gameEventUid), FamilyOf) > 1;
}

int PassportInfo::GetGameEventFamilyCompletedCount(const std::string& gameEventUid) const {
    if (gameEventUid.empty()) return 0;
    // Each member counts once: koalas1 passed three times, koalas2 once and koalas3 never gives 2.
    return int(std::ranges::count_if(_records, [family = FamilyOf(gameEventUid)](const Record& record) {
        return record.TotalPassedTimes() > 0 && FamilyOf(record.GameEventUid.Or("")) == family;
    }));
}

int PassportInfo::GetGameEventCompletedCount(const std::string& gameEventUid) const {
    return IsFamilyEvent(gameEventUid) ? GetGameEventFamilyCompletedCount(gameEventUid)
                                       : Read(gameEventUid).TotalPassedTimes();
}

void PassportInfo::IncrementGameEventCompletedCount(const std::string& gameEventUid, int timeStamp) {
    if (Record* record = FindOrAdd(gameEventUid)) record->PassedTimestamps.push_back(timeStamp);
}

void PassportInfo::SetLastVisitedStarIndex(const std::string& gameEventUid, int value) {
    if (Record* record = FindOrAdd(gameEventUid)) record->MaxVisitedStarIndex = value;
}

void PassportInfo::SetLastSeenCompletedCount(const std::string& gameEventUid, int value) {
    if (Record* record = FindOrAdd(gameEventUid)) record->MaxSeenProgressIndex = value;
}

bool PassportInfo::SetFullProgressRewardCollected(const std::string& gameEventUid) {
    Record* record = FindOrAdd(gameEventUid);
    // The exchange sets the flag and tells what it was, so only the first call for an event
    // returns true.
    return record && !std::exchange(record->IsFullProgressRewardCollected, true);
}

}  // namespace Zelk
