#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "events/team/TeamCoopLeaderboardData.h"

namespace Zelk {

class BrainCloudManager;
class DbManager;
class TeamEvent;

// Talks to the server for one team event, and keeps its last reply on the device.
class TeamEventLeaderboard : public base::Object {
public:
    TeamEventLeaderboard(TeamEvent& ownerEvent, IContext& context);
    void LoadStoredReply();
    void Release();  // also of the replies that are still on their way

    // Both are true if there is a board afterwards; offline, the stored one will do. A score that the server lacks
    // goes with the next fetch.
    base::Async<bool> FetchData();
    base::Async<bool> SubmitScore();

    const TeamCoopLeaderboardData* LeaderboardData() const { return _data ? &*_data : nullptr; }
    bool FetchingDataNow() const { return _requestsUnderWay > 0; }
    bool HasFinalBoard() const { return _hasFinalBoard; }  // the server says that the time is up
    void UpdateLastNudgedTimestampLocally(std::string_view playerId, double now);

private:
    bool IsOnline() const;
    bool ShouldSyncScore() const;
    base::Async<bool> Receive(base::Async<BCTeamEventData> request);
    void UpdateCachedScore();
    TeamBoardAdditions AdditionsTo(const BCTeamEventData& reply) const;

    TeamEvent& _ownerEvent;
    base::Ref<IContext> _context;
    base::Ref<BrainCloudManager> _backend;
    base::Ref<DbManager> _database;
    std::optional<TeamCoopLeaderboardData> _data;
    int _requestsUnderWay = 0, _releases = 0, _requests = 0, _lastAnswered = 0;
    bool _shouldSubmitScore = false, _hasFinalBoard = false;
};

}  // namespace Zelk
