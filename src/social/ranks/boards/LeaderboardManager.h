#pragma once
#include "base/Async.h"
#include "base/Event.h"
#include "core/context/IContext.h"
#include "social/ranks/boards/Scores.h"
#include "ui/modals/IModalsManager.h"
#include "ui/modals/ModalRequest.h"

namespace Zelk {

class BrainCloudManager;
class DbManager;
class IAccountManager;
class WeeklyLeaderboardManager;
struct BCLeaderboardsData;
struct TrophyWonEvent;

// The five leaderboards: fetched in one call, cached for a start without a connection, and kept in step with the
// player's wins in between.
class LeaderboardManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // --- What it knows ---
    base::Event<> ScoresChanged;
    const FilteredScoresData& GetFilteredScoresData(LeaderboardFilter category) const { return BoardOf(category).data; }
    bool HasData(LeaderboardFilter category) const { return !GetFilteredScoresData(category).GetScores().empty(); }
    bool HasValidDataInAnyCategory() const;
    bool GotAtLeastOneResponse() const { return _gotAtLeastOneResponse; }
    int GetOwnPlayerRankPosition(LeaderboardFilter category) const { return BoardOf(category).data.UserPosition; }

    // --- Fetching. Offline these take the cache. `affectUi`: a changed rank gets its badge ---
    base::Async<> ReloadAllData(bool affectUi);
    base::Async<> ReloadWeeklyData(bool affectUi);
    void FollowClock();  // which may have brought another week of the tournament
    void ResetWeeklyData();
    void ResetLeaderboards();  // empties the cache

    // --- What the player has seen ---
    // By how many places they have climbed since; 0 from then on.
    int TakeDelta(LeaderboardFilter category) { return std::exchange(BoardOf(category).delta, 0); }
    void MarkAsSeen(LeaderboardFilter category);
    void ClearLastSeenRanks(LeaderboardFilter category);
    // The first board with a badge and that badge's count, or else the players of the country.
    std::pair<LeaderboardFilter, int> GetCategoryBasedOnNotifications() const;

    // --- Its window ---
    bool IsTrophiesUnlocked() const;
    base::Async<> ShowLeaderboard(LeaderboardFilter category, ShowMode mode = ShowMode::Delayed);  // until it closes

private:
    struct Board {
        FilteredScoresData data;
        int delta = 0;
        int lastFetch = 0;  // the reply to an earlier one is passed over
    };
    struct Fetch {
        std::vector<LeaderboardFilter> categories;
        bool affectUi = false, isRetry = false;
    };

    Board& BoardOf(LeaderboardFilter category) { return _boards[size_t(category)]; }
    const Board& BoardOf(LeaderboardFilter category) const { return _boards[size_t(category)]; }
    SeenRank SeenRankOf(LeaderboardFilter category) const;
    Score OwnScore(int trophies) const;

    base::Async<> GetScoresAsync(Fetch fetch);
    BCLeaderboardsData LoadFromCache(const std::vector<LeaderboardFilter>& categories) const;
    void SaveToCache(BCLeaderboardsData boards) const;
    void TakeBoard(LeaderboardFilter category, const BCLeaderboardsData& boards);
    void TakeWeek(int64_t asked, BCLeaderboardsData& boards, const Fetch& fetch, bool isFromServer);
    void GoOnToNextWeek(const Fetch& fetch);

    void OnTrophyWon(const TrophyWonEvent& won);
    void UpdateOwnWeek();
    void UpdateLocalPlayerAvatar();
    void ReloadTeamsData();
    void RefreshRanksAndNotifyUI();

    base::Ref<IContext> _context;
    base::Ref<BrainCloudManager> _backend;
    base::Ref<IAccountManager> _account;
    base::Ref<DbManager> _cache;
    base::Ref<WeeklyLeaderboardManager> _weekly;
    std::array<Board, LeaderboardFilterTypes::All.size()> _boards;
    int _fetches = 0;
    bool _gotAtLeastOneResponse = false;
};

}  // namespace Zelk
