#pragma once

#include "base/Async.h"
#include "base/Hold.h"
#include "events/competition/CompetitionStandings.h"
#include "protocol/backend/Competitions.h"

#include <climits>

namespace Zelk {

namespace PBGame {
struct PBPlayer;
}
class CompetitionGameEvent;
struct CompetitionGameEventConfig;

struct LeaderboardAutoShowState {
    bool CanSubmit = false;
    int FriendsBehind = 0, PeopleBehind = 0;
};

// The player's group in one competition: asks the server for it, submits the score, and ranks what comes back. When
// the events are rebuilt it passes to the new event object, with the requests that are under way.
class CompetitionEventLeaderboard : public base::Object {
public:
    static constexpr int NoPlace = INT_MAX;

    void BelongTo(CompetitionGameEvent& owner, const CompetitionGameEventConfig& config);

    // --- The server. True if it has answered ---
    base::Async<bool> FetchItems();  // a score that is owed goes out instead
    base::Async<bool> SubmitCurrentScore();
    // Take it while the player is being asked whether to submit his run. If the time is up before he has answered, the
    // run goes out: it would be lost otherwise.
    base::Hold AskToSubmit() { return _questions.Take("submit"); }
    bool UpdatingData() const { return _requestsUnderWay > 0; }
    bool ShouldSyncScore() const;
    std::string GetLeaderboardId() const;
    int GetSubmittedScore() const;
    int SubmittedRun() const;  // the part of the score that is on its way to the server, and no longer at stake

    // --- The list ---
    void UpdateScore();  // ranks the player's own score anew among those that are known
    const EventLeaderboardItems* CachedLeaderboardItems() const { return _standings ? &_standings->Items() : nullptr; }
    const EventLeaderboardItems* LastLeaderboardItems() const { return _lastItems ? &*_lastItems : nullptr; }
    bool IsPlayerDataLoaded() const { return GetTotalPlayerCount() > 0; }
    // The server says that the period is over. Nothing is paid or released by any others.
    bool HasFinalStandings() const { return _isFinal && IsPlayerDataLoaded(); }
    int GetTotalPlayerCount() const { return int(Players().size()); }
    int GetBotCountForThisRace() const;
    void Release();
    void Reopen() { _isFinal = false; }  // the period goes on

    // --- The player in it ---
    League CurrentLeague() const;  // once the end reward is collected: the one that was played
    bool DoesOwnItemExist() const { return _standings && _standings->Own(); }
    int GetOwnSubmittedPlace() const { return DoesOwnItemExist() ? _standings->Own()->Place : NoPlace; }
    int GetOwnPlace() const { return std::min(GetOwnSubmittedPlace(), GetTotalPlayerCount() + 1); }
    bool IsOwnInAnyWinningPlace() const;
    RewardDict GetOwnEndReward() const;
    bool HasFailureReward() const;
    bool CanGetToWinningPlace(int score) const;
    bool IsInPromotionZone() const { return _standings && _standings->IsInPromotionZone(); }
    bool IsInDemotionZone() const { return _standings && _standings->IsInDemotionZone(); }

    // Whether a gain is worth a badge: take the state before it, and ask after it.
    LeaderboardAutoShowState GetAutoShowState() const;
    bool CheckForAutoShowCondition(const LeaderboardAutoShowState& before) const;

private:
    const std::vector<PlayerEventLeaderboardItem>& Players() const;
    base::Async<bool> SubmitScore(int score);
    void EndSubmittedRun(int score);
    std::string RunName() const;
    PBGame::PBPlayer& Record() const;
    base::Async<std::optional<BCCompEventLeaderboardData>> ReplyTo(base::Async<BCCompEventLeaderboardData> request);
    void TakeIn(BCCompEventLeaderboardData data);
    BCLeaderboardUserData* OwnEntry();
    BCLeaderboardUserData MakeOwnEntry() const;
    PlayerEventLeaderboardItem RowOf(const BCLeaderboardUserData& entry, bool isOwn) const;
    StandingsRules Rules() const;
    template <class T>
    void Change(T& saved, const std::type_identity_t<T>& value);
    void TryForceSave();

    base::Ref<CompetitionGameEvent> _owner;
    base::OrderedMap<League, std::pair<int, int>> _zoneSizes;  // promoted, demoted

    std::optional<std::vector<BCLeaderboardUserData>> _entries;
    std::optional<CompetitionStandings> _standings;
    std::optional<EventLeaderboardItems> _lastItems;
    base::Holds _questions;
    int _requestsUnderWay = 0, _requests = 0, _lastAnswered = 0;
    int _releases = 0;  // a reply to an earlier period's request is dropped
    bool _hasServerLostScore = false, _isFinal = false, _isDirty = false;
};

}  // namespace Zelk
