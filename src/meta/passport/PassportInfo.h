#pragma once

#include "player/schema/JournalRecords.h"

namespace Zelk {

// The passport's records of timed events in the player's save. Make one where it is needed and keep none, for the
// player may be replaced. An empty uid reads as nothing and changes nothing.
class PassportInfo {
public:
    using Record = PBGame::PBPassportGameEventRecord;
    explicit PassportInfo(std::vector<Record>& records) : _records(records) {}

    // "koalas" for "koalas2": events that differ only in their digits share a stamp.
    static std::string FamilyOf(std::string gameEventUid);
    static std::string PictureOfStamp(const std::string& gameEventUid) {
        return FamilyOf(gameEventUid) + "_mainbackground_Preview";
    }

    std::vector<std::string> GetGameEventsWithExistingData() const;
    bool IsFamilyEvent(const std::string& gameEventUid) const;
    int GetGameEventFamilyCompletedCount(const std::string& gameEventUid) const;  // the members completed at least once
    int GetGameEventCompletedCount(const std::string& gameEventUid) const;        // for a family, the count above
    std::vector<int> GetGameEventCompletedTimeStamps(const std::string& uid) const {
        return Read(uid).PassedTimestamps;
    }
    int GetLastVisitedStarIndex(const std::string& uid) const { return Read(uid).MaxVisitedStarIndex; }
    int GetLastSeenCompletedCount(const std::string& uid) const { return Read(uid).MaxSeenProgressIndex; }
    bool IsFullProgressRewardCollected(const std::string& uid) const { return Read(uid).IsFullProgressRewardCollected; }

    void IncrementGameEventCompletedCount(const std::string& gameEventUid, int timeStamp);
    void SetLastVisitedStarIndex(const std::string& gameEventUid, int value);
    void SetLastSeenCompletedCount(const std::string& gameEventUid, int value);
    bool SetFullProgressRewardCollected(const std::string& gameEventUid);  // false if it was so already

private:
    Record* Find(const std::string& gameEventUid) const;
    const Record& Read(const std::string& gameEventUid) const;
    Record* FindOrAdd(const std::string& gameEventUid);

    std::vector<Record>& _records;
};

}  // namespace Zelk
