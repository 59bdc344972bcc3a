/*
 * Fetches the boards from the backend, or from the cache when offline, and merges the player's own
 * newer scores into them. GetScoresAsync stamps each board it asks for with a fetch number, waits,
 * drops the boards that a later fetch has claimed, and hands the rest to TakeBoard, TakeWeek and
 * the cache. Wins, a new avatar, a change of team and the weekly clock alter the same boards in
 * between. RefreshRanksAndNotifyUI compares the new places with those last shown.
 * InitializeByContext has to run first, as it sets the references that the other methods use.
 */
#include "social/ranks/boards/LeaderboardManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/ResetPlayer.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/EventHudManager.h"
#include "hud/frame/GenericHudManager.h"
#include "logic/locks/ILockManager.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/database/DbManager.h"
#include "player/profile/ProfileMessages.h"
#include "protocol/backend/Leaderboards.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"
#include "social/ranks/windows/LeaderboardModalController.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalSequences.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

SERVICE(LeaderboardManager);

// After the profile is brought up to date, so that the backend ranks what the player has.
static void LoadScores(IContext& context) { context.Resolve<LeaderboardManager>()->ReloadAllData(true); }
GAME_HOOK(PlayerServicesMade, Events, LoadScores);

static void FollowWeek(IContext& context) {
    // Find may come back empty, and then there are no boards to bring into step with the clock.
    const auto leaderboards = context.Find<LeaderboardManager>();
    if (!leaderboards) return;
    leaderboards->FollowClock();
    context.Resolve<WeeklyLeaderboardManager>()->Changed.Guarded();  // it may have been over, and run again
}
GAME_HOOK(ClockSetBack, Events, FollowWeek);

// A week may also begin while the player is at home. One that ends before the ranks open has nobody who would close it.
static void FollowWeekAtHome(IContext& context) {
    const auto leaderboards = context.Resolve<LeaderboardManager>();
    const auto weekly = context.Resolve<WeeklyLeaderboardManager>();
    // The lambda copies both references, because it runs on later refreshes, when this function
    // has long returned.
    context.Resolve<GenericHudManager>()->Elements().Refreshing.Add(leaderboards.Get(), [=] {
        leaderboards->FollowClock();
        if (!leaderboards->IsTrophiesUnlocked()) weekly->EndCurrentWeeklyLeaderboard();
    });
}
GAME_HOOK(PlayerReady, Hud, FollowWeekAtHome);

void LeaderboardManager::InitializeByContext(IContext& context) {
    // The references are set before the subscriptions are made, since the handlers work with them.
    _context = &context;
    _backend = context.Resolve<BrainCloudManager>();
    _account = context.Resolve<IAccountManager>();
    _cache = context.Resolve<DbManager>();
    _weekly = context.Resolve<WeeklyLeaderboardManager>();
    // Coming back online reloads quietly: with affectUi off, the ranks are not compared and no
    // rank event goes out.
    Connectivity::Changed.Add(this, [this](bool isReachable) {
        if (isReachable) ReloadAllData(false);
    });
    _account->Authenticated.Add(this, [this] { ReloadAllData(true); });
    _account->TeamChanged.Add(this, &LeaderboardManager::ReloadTeamsData);
    _account->OnAvatarChanged.Add(this, &LeaderboardManager::UpdateLocalPlayerAvatar);
    _weekly->Changed.Add(this, &LeaderboardManager::UpdateOwnWeek);
    context.Resolve<MessageDispatcher>()->AddListener(this, &LeaderboardManager::OnTrophyWon);
    context.Resolve<ResetPlayer>()->DeleteLocalData.Add(this, &LeaderboardManager::ResetLeaderboards);
}

// A board that is being reloaded does not count, even though its old rows are still there. Neither
// does one without the player, whose UserPosition is still at its initial -1.
bool LeaderboardManager::HasValidDataInAnyCategory() const {
    return std::ranges::any_of(_boards, [](const Board& board) {
        return !board.data.Loading && board.data.UserPosition >= 0 && !board.data.GetScores().empty();
    });
}

// --- Fetching ---

base::Async<> LeaderboardManager::ReloadAllData(bool affectUi) {
    return GetScoresAsync({{LeaderboardFilterTypes::All.begin(), LeaderboardFilterTypes::All.end()}, affectUi});
}

base::Async<> LeaderboardManager::ReloadWeeklyData(bool affectUi) {
    return GetScoresAsync({{LeaderboardFilter::PlayersWeekly}, affectUi});
}

void LeaderboardManager::ReloadTeamsData() {
    const std::vector teams{LeaderboardFilter::TeamsWorld, LeaderboardFilter::TeamsCountry};
    // The old rows mark the former team as the player's own, so they go at once. Emptying them
    // also lets LoadFromCache fill these boards when there is no connection.
    for (const LeaderboardFilter category : teams) BoardOf(category).data = {};
    GetScoresAsync({teams, true});
}

base::Async<> LeaderboardManager::GetScoresAsync(Fetch fetch) {
    // If fetch 4 asks for all the boards and fetch 5 for the weekly one before 4 is answered, the
    // weekly board carries 5. The answer to 4 then fills only the others.
    const int number = ++_fetches;
    GetLeaderboardsInput input;
    for (const LeaderboardFilter category : fetch.categories) {
        BoardOf(category).data.Loading = true;
        BoardOf(category).lastFetch = number;
        const bool isGroup = LeaderboardFilterTypes::IsGroupCategory(category);
        (isGroup ? input.groupLeaderboardIds : input.playerLeaderboardIds).push_back(base::ToText(category));
    }
    // Before the first wait this tells whether the fetch includes the board. Afterwards it also
    // turns false when a later fetch has stamped the board anew, or ResetWeeklyData has cleared
    // the stamp.
    const auto isAskedFor = [&](LeaderboardFilter category) { return BoardOf(category).lastFetch == number; };

    bool isWeekKnown = true;
    if (isAskedFor(LeaderboardFilter::PlayersWeekly)) {
        isWeekKnown = co_await _weekly->GetWeeklyLeaderboardConfigAsync();
        // The context may go away during a wait, so it is checked again after each one before the
        // other references are used.
        if (!_context) co_return;
        input.debugMode = _weekly->DebugMode();
        // Filled only when the weekly board is asked for, which is why a non-empty map also
        // decides further down whether late trophies are submitted.
        input.joinedPeriodsParams[_weekly->GetWeeklyLeaderboardUidForBrainCloud()] = _weekly->ParamsLastJoinedPeriod();
    }
    // Noted before the question goes out, so that TakeWeek can tell an answer about this week from
    // one that comes after the player has moved on to another.
    const int64_t week = _weekly->ParamsLastJoinedPeriod().endTimeOfLastJoinedPeriod;
    const bool isOnline = Connectivity::Reachable && _backend->IsAuthenticated();
    BCLeaderboardsData boards;
    bool isAnswered = false;
    try {
        if (isOnline) {
            // Whoever asks for the final board closes it, even if a later question takes the answer's place.
            if (!input.joinedPeriodsParams.empty()) co_await _weekly->SubmitLateTrophies();
            if (!_context) co_return;
            boards = co_await _backend->Send(Backend::GetLeaderboards, input);
            // Set only once the server has replied. Boards from the cache, like those of a failed
            // call, still count as unanswered.
            _gotAtLeastOneResponse = isAnswered = true;
        } else {
            boards = LoadFromCache(fetch.categories);
        }
    } catch (const BackendError&) {  // every row stays as it was
    }
    if (!_context) co_return;

    for (const LeaderboardFilter category : fetch.categories) {
        // A board claimed by a later fetch is also taken out of the answer, so that neither
        // TakeWeek nor SaveToCache works with the outdated copy. Its Loading flag is left for the
        // later fetch to clear.
        if (!isAskedFor(category)) {
            boards.PlayerLeaderboards.erase(base::ToText(category));
            boards.GroupLeaderboards.erase(base::ToText(category));
            continue;
        }
        BoardOf(category).data.Loading = false;
        // The weekly board needs two things, the reply itself and the week's configuration. If the
        // latter could not be had, the board counts as unanswered even though the others are not.
        BoardOf(category).data.IsUnanswered =
            !isAnswered || (category == LeaderboardFilter::PlayersWeekly && !isWeekKnown);
        TakeBoard(category, boards);
    }
    // Has to come before SaveToCache: it may erase the weekly board from the answer, which would
    // otherwise end up in the cache, and saving moves the boards away. What was read from the
    // cache is not written back.
    TakeWeek(week, boards, fetch, isOnline);
    if (isOnline) SaveToCache(std::move(boards));
    // The deltas are worked out before ScoresChanged goes out, so that its listeners already get
    // the new value from TakeDelta.
    if (fetch.affectUi) RefreshRanksAndNotifyUI();
    ScoresChanged.Guarded();
}

// Position stays 0 here. FilteredScoresData::Take fills it in when the row has to be appended.
Score LeaderboardManager::OwnScore(int trophies) const {
    const Profile& profile = _account->Profile();
    return {.Uid = _backend->ProfileId(),
            .Name = profile.Name(),
            .Country = profile.Country(),
            .Trophies = trophies,
            .Avatar = profile.Avatar(),
            .LastLocation = profile.LastUnlockedLocationId(),
            .LastLevel = profile.HighestPassedLevelId(),
            .IsOwnPlayer = true};
}

void LeaderboardManager::TakeBoard(LeaderboardFilter category, const BCLeaderboardsData& boards) {
    FilteredScoresData& data = BoardOf(category).data;
    const std::string name = base::ToText(category);
    // A board may be missing from the answer or be there without content, hence the two checks. A
    // period that the backend does not find leaves the rows alone here, and TakeWeek deals with
    // it.
    if (const auto* board = boards.PlayerLeaderboards.Find(name); board && *board && !(*board)->PeriodNotFound) {
        const bool isWeekly = category == LeaderboardFilter::PlayersWeekly;
        const Score own = OwnScore(isWeekly ? _weekly->WeeklyTrophiesScore() : _account->Profile().Trophies());
        data.Take(**board, own);
        // The server may not know of the last wins yet. The places of a week pay, so those are left to it.
        const auto& rows = (*board)->Leaderboard;
        // Compared with the raw entry, because Take has already lifted the own row's trophies
        // without moving the row. If the backend lists 50, 42 and the player's 40 while the device
        // has 45, the player moves up to second.
        const auto sent = std::ranges::find(rows, own.Uid, &BCPlayerLeaderboardEntry::PlayerId);
        if (!isWeekly && sent != rows.end() && sent->Score < own.Trophies)
            data.RaiseOwnScore(own.Trophies, own.LastLocation, own.LastLevel);
    }
    if (const auto* board = boards.GroupLeaderboards.Find(name); board && *board) {
        const RPC::TeamData* team = _account->Profile().CurrentTeam();
        // Without a team the rows are still taken, but none is marked as the player's own and none
        // is appended.
        if (!team) return data.Take(**board, nullptr);
        const Score own{.Uid = team->TeamUid.Or(""),
                        .Name = team->Name.Or(""),
                        .Country = team->Country.Or(""),
                        .Trophies = team->Score,
                        .Avatar = team->Icon.Or(""),
                        .IsOwnPlayer = true};
        data.Take(**board, &own);
    }
}

// `asked`: which week the question was about. The player may be in another one by now.
void LeaderboardManager::TakeWeek(int64_t asked, BCLeaderboardsData& boards, const Fetch& fetch, bool isFromServer) {
    const auto* board = boards.PlayerLeaderboards.Find("PlayersWeekly");
    if (!board || !*board) return;
    const bool isInHand = _weekly->ParamsLastJoinedPeriod().endTimeOfLastJoinedPeriod == asked;
    // The board is erased in either case, so that it is not cached. The player goes on to another
    // week only if the answer is about the week in hand; a late answer about an earlier one must
    // not end the current one.
    if ((*board)->PeriodNotFound || ((*board)->IsFinal && _weekly->HasNoTrophyOn(**board))) {
        boards.PlayerLeaderboards.erase("PlayersWeekly");
        if (isInHand) GoOnToNextWeek(fetch);
    } else if (isInHand) {
        // Boards from the cache pass through here too, so the weekly manager is told which kind it
        // gets.
        _weekly->OnBoardArrived(**board, isFromServer);
    }
}

// If the week that is joined instead fails too, the next ordinary reload tries again.
void LeaderboardManager::GoOnToNextWeek(const Fetch& fetch) {
    ResetWeeklyData();
    // The remembered places belong to the old week. If they stayed, a 3rd place there and a 20th
    // in the new week would count as 17 places lost.
    ClearLastSeenRanks(LeaderboardFilter::PlayersWeekly);
    _weekly->LeaveWeek();
    if (!fetch.isRetry) GetScoresAsync({{LeaderboardFilter::PlayersWeekly}, true, true});
}

void LeaderboardManager::FollowClock() {
    // Nothing is reset or fetched unless the clock has brought a change, so this can run at every
    // refresh of the HUD.
    if (!_weekly->FollowClock()) return;
    ResetWeeklyData();
    ClearLastSeenRanks(LeaderboardFilter::PlayersWeekly);
    ReloadWeeklyData(true);
}

void LeaderboardManager::ResetWeeklyData() {
    Board& week = BoardOf(LeaderboardFilter::PlayersWeekly);
    week.data = {};
    // Fetch numbers start at 1, so 0 matches none of them, and a reply about the old week that is
    // still on its way is passed over.
    week.lastFetch = 0;
    if (_cache->LoadDataById<BCPlayerLeaderboardData>("PlayersWeekly"))
        _cache->DeleteDataById<BCPlayerLeaderboardData>("PlayersWeekly");
}

// --- The cache ---

// Only for boards without rows: those that have some may be ahead of the cache.
BCLeaderboardsData LeaderboardManager::LoadFromCache(const std::vector<LeaderboardFilter>& categories) const {
    BCLeaderboardsData boards;
    for (const LeaderboardFilter category : categories) {
        if (HasData(category)) continue;
        const std::string name = base::ToText(category);
        if (const auto board = _cache->LoadDataById<BCPlayerLeaderboardData>(name))
            boards.PlayerLeaderboards[name] = *board;
        if (const auto board = _cache->LoadDataById<BCGroupLeaderboardData>(name))
            boards.GroupLeaderboards[name] = *board;
    }
    return boards;
}

template <class Data>
static void SaveBoards(DbManager& cache, base::OrderedMap<std::string, std::optional<Data>>& boards) {
    std::vector<Data> records;
    for (auto& [category, board] : boards) {
        if (!board) continue;
        // The name is the map's key. It is written into the record because the records leave the
        // map here.
        board->Category = category;
        records.push_back(std::move(*board));
    }
    if (!records.empty()) cache.SaveAll(std::move(records));
}

// Takes the boards by value, since SaveBoards moves the records out of them.
void LeaderboardManager::SaveToCache(BCLeaderboardsData boards) const {
    SaveBoards(*_cache, boards.PlayerLeaderboards);
    SaveBoards(*_cache, boards.GroupLeaderboards);
}

// Only the stored copies go. The rows in memory are left alone.
void LeaderboardManager::ResetLeaderboards() {
    _cache->DropAllCollections<BCPlayerLeaderboardData>();
    _cache->DropAllCollections<BCGroupLeaderboardData>();
}

// --- What changes on this device ---

void LeaderboardManager::OnTrophyWon(const TrophyWonEvent&) {
    // The win is counted before the check for trophies below, so it reaches the week in any case.
    // When a reload is coming, the refresh at the end is skipped, as the ranks are about to be
    // fetched anew.
    const bool isReloadComing = _weekly->CountWin() > 0;
    const Profile& profile = _account->Profile();
    if (profile.Trophies() < 1) return;
    // The weekly row is not raised here but in UpdateOwnWeek, when the weekly manager reports a
    // change. A board without an own row is left as it is.
    for (const auto category : {LeaderboardFilter::PlayersWorld, LeaderboardFilter::PlayersCountry}) {
        BoardOf(category).data.RaiseOwnScore(profile.Trophies(), profile.LastUnlockedLocationId(),
                                             profile.HighestPassedLevelId());
    }
    if (!isReloadComing) RefreshRanksAndNotifyUI();
}

void LeaderboardManager::UpdateOwnWeek() {
    // Outside an active week the own row keeps the score and place it has.
    if (_weekly->Status() != WeeklyLeaderboardStatus::Active) return;
    const Profile& profile = _account->Profile();
    BoardOf(LeaderboardFilter::PlayersWeekly)
        .data.RaiseOwnScore(_weekly->WeeklyTrophiesScore(), profile.LastUnlockedLocationId(),
                            profile.HighestPassedLevelId());
}

void LeaderboardManager::UpdateLocalPlayerAvatar() {
    for (const LeaderboardFilter category : LeaderboardFilterTypes::All) {
        // Team rows carry the team's icon as their avatar, so the player's picture must not get
        // into them.
        if (!LeaderboardFilterTypes::IsGroupCategory(category))
            BoardOf(category).data.SetOwnAvatar(_account->Profile().Avatar());
    }
}

// --- What the player has seen ---

SeenRank LeaderboardManager::SeenRankOf(LeaderboardFilter category) const {
    // The result holds references into the player's save, so writing to its fields changes the
    // save itself, even through a const SeenRank. It must not outlive the player's data.
    return SeenRank::Of(*_context->Resolve<IPlayerManager>()->Player()->PlayerDO().SocialData, category);
}

void LeaderboardManager::RefreshRanksAndNotifyUI() {
    // While the social feature is locked, no place is recorded and no event goes out.
    if (_context->Resolve<ILockManager>()->IsLocked("social", LockItemType::Social)) return;
    for (const LeaderboardFilter category : LeaderboardFilterTypes::All) {
        Board& board = BoardOf(category);
        const SeenRank rank = SeenRankOf(category);
        // A position of 0 or less is no rank, so the last known one is kept.
        if (board.data.UserPosition > 0) rank.seen = board.data.UserPosition;
        // Someone at the bottom of the list, such as a player appended after the last row, has
        // nobody below whom they could have passed. Their place is still noted above, but the
        // delta is not touched and no event goes out.
        const auto isBelow = [&](const Score& score) { return score.Position > rank.seen; };
        if (std::ranges::none_of(board.data.GetScores(), isBelow)) continue;
        // Last shown at 12 and now at 9 gives 3. A fall from 9 to 12 gives -3, which raises the
        // event as well.
        board.delta = rank.PlacesGained();
        if (board.delta != 0)
            _context->Resolve<MessageDispatcher>()->TriggerEvent(LeaderboardRankChangedEvent{category});
    }
}

void LeaderboardManager::MarkAsSeen(LeaderboardFilter category) {
    _context->Resolve<GameNotificationManager>()->Leaf(base::ToText(category)).ResetNotifier();
    // The shown place catches up with the latest one, so the next delta counts from here. Both are
    // part of the player's save, hence the Save that follows.
    SeenRankOf(category).AssignSeenToVisualized();
    _context->Resolve<IPlayerManager>()->Save();
}

void LeaderboardManager::ClearLastSeenRanks(LeaderboardFilter category) {
    // The seen place goes to 0 first and is then copied to the shown one, so PlacesGained is 0.
    // Unlike MarkAsSeen, this does not save.
    SeenRankOf(category).seen = 0;
    SeenRankOf(category).AssignSeenToVisualized();
    BoardOf(category).delta = 0;
}

std::pair<LeaderboardFilter, int> LeaderboardManager::GetCategoryBasedOnNotifications() const {
    using enum LeaderboardNotifierType;
    // The order is the priority when several boards have a badge. It differs from that of
    // LeaderboardFilterTypes::All: here the country comes before the world.
    for (const LeaderboardFilter category : {PlayersWeekly, PlayersCountry, PlayersWorld, TeamsCountry, TeamsWorld}) {
        const int status = _context->Resolve<GameNotificationManager>()->Leaf(base::ToText(category)).GetStatus();
        if (status >= 1) return {category, status};
    }
    return {PlayersCountry, 0};
}

// --- Its window ---

bool LeaderboardManager::IsTrophiesUnlocked() const {
    return !_context->Resolve<ILockManager>()->IsLocked("trophies", LockItemType::Quests);
}

base::Async<> LeaderboardManager::ShowLeaderboard(LeaderboardFilter category, ShowMode mode) {
    // While trophies are locked this ends at once, and a caller that waits for it goes on without
    // a window having opened.
    if (!IsTrophiesUnlocked()) co_return;
    auto window = _context->Resolve<IModalsBuilder>()->Open<LeaderboardModalController>(
        [category](auto& modal) { modal.SetupCategory(category); },
        {.mode = mode, .tag = ModalsTags::Social, .params = About(std::string(base::ToText(category)))});
    // Keeps the returned Async running until the window has closed, which is what callers wait
    // for.
    co_await window;
}

}  // namespace Zelk
