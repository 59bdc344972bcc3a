/*
 * Keeps the leaderboard of one competition in step with the server and turns it into the standings
 * shown to the player. BelongTo must come first, as the rest works through the owner. FetchItems
 * decides between submitting a score and asking for the list; either way the answer passes
 * ReplyTo, which drops stale ones, then TakeIn, which stores it, and UpdateScore, which rebuilds
 * the standings. Scores sent by hand are also noted in the player's record until the server has
 * answered. Changes to saved values go through Change, and TryForceSave reports them together.
 */
#include "events/competition/CompetitionEventLeaderboard.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "core/messages/SaveMessages.h"
#include "events/competition/CompetitionGameEvent.h"
#include "hud/social/ISocialManager.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/OpenDeeds.h"
#include "player/Player.h"

#include <strings.h>

namespace Zelk {

void CompetitionEventLeaderboard::BelongTo(CompetitionGameEvent& owner, const CompetitionGameEventConfig& config) {
    _owner = &owner;
    _zoneSizes.clear();
    if (config.LeagueRatios.empty() && owner.SpecialType() != SpecialCompetitionEventType::SideMap)
        BDebug::LogError(LogCat::Events, "Promotion demotion ratios config not found");
    // Names are matched without regard to case, and a name that fits no league is ignored. Two
    // names for the same league, differing only in case, throw instead of one silently replacing
    // the other.
    for (const auto& [name, ratios] : config.LeagueRatios) {
        for (const League league : {League::Silver, League::Golden, League::Fire}) {
            if (strcasecmp(name.c_str(), base::ToText(league).c_str()) != 0) continue;
            if (_zoneSizes.contains(league)) throw base::BadData("League enum parsing issue for " + name);
            _zoneSizes[league] = {int(ratios.PromotionRatio), int(ratios.DemotionRatio)};
        }
    }
}

// T is deduced from the saved field alone, and the value is converted to it. The flag is only ever
// added to here, so a later assignment of an equal value does not hide an earlier change.
template <class T>
void CompetitionEventLeaderboard::Change(T& saved, const std::type_identity_t<T>& value) {
    _isDirty |= saved != value;
    saved = value;
}

void CompetitionEventLeaderboard::TryForceSave() {
    // Cleared before the event goes out: several changes make one message, and a change made by a
    // listener counts for the next.
    if (std::exchange(_isDirty, false))
        _owner->Context().Resolve<MessageDispatcher>()->TriggerEvent(LeaderboardMadeDirty{});
}

// --- The server ---

// Of which an answer is missing, by the event and its period.
static constexpr const char* submittedRun = "submitted_run";

PBGame::PBPlayer& CompetitionEventLeaderboard::Record() const { return _owner->PlayerManager().Player()->PlayerDO(); }

// The period is part of the name, so a run owed from an earlier period is not mistaken for one of
// the current period.
std::string CompetitionEventLeaderboard::RunName() const {
    return fmt::format("{} {}", _owner->Uid(), _owner->PeriodVersion());
}

// 0 stands for no run owed, and ShouldSyncScore and EndSubmittedRun test for just that.
int CompetitionEventLeaderboard::SubmittedRun() const {
    const auto runs = OpenDeeds(Record()).Of(submittedRun);
    const int* score = runs.Find(RunName());
    return score ? *score : 0;
}

std::string CompetitionEventLeaderboard::GetLeaderboardId() const {
    return _owner->State ? _owner->State->LocalLeaderboardId.value_or("") : "";
}

int CompetitionEventLeaderboard::GetSubmittedScore() const { return _owner->Saved().CurrentSubmittedScore; }

bool CompetitionEventLeaderboard::ShouldSyncScore() const {
    // A final list takes no more scores, and an ended event without a leaderboard id has nowhere
    // to send them.
    if (_isFinal || (_owner->IsEnded() && GetLeaderboardId().empty())) return false;
    // With automatic submission a difference is enough: 120 now against 100 submitted asks for a
    // sync. Otherwise only a run already handed in and still unanswered counts, not the one being
    // played.
    return _owner->ShouldAutoSubmit() ? _owner->CurrentScore() != GetSubmittedScore() : SubmittedRun() > 0;
}

// Nothing if it has failed, or if it is not about the period in hand: that one may have been released meanwhile.
base::Async<std::optional<BCCompEventLeaderboardData>>
CompetitionEventLeaderboard::ReplyTo(base::Async<BCCompEventLeaderboardData> request) {
    // Both numbers are taken before the wait, to be compared with the members after it.
    const int releases = _releases, number = ++_requests;
    std::optional<BCCompEventLeaderboardData> reply;
    _requestsUnderWay++;
    try {
        reply = co_await request;
    } catch (const BackendError&) {  // it has been logged, if it is worth that
    }
    // Reached after a BackendError too, so a failed request does not count as under way for good.
    _requestsUnderWay--;
    if (releases != _releases || !_owner || !_owner->State) reply.reset();
    if (reply && reply->CurrentPeriod && reply->CurrentPeriod->VersionId != _owner->PeriodVersion()) reply.reset();
    // If request 2 is answered before request 1, _lastAnswered is 2 when 1 arrives, and 1 is
    // dropped. The maximum keeps the late answer from setting the mark back.
    if (reply && std::exchange(_lastAnswered, std::max(_lastAnswered, number)) > number) reply.reset();  // overtaken
    co_return reply;
}

base::Async<bool> CompetitionEventLeaderboard::FetchItems() {
    const auto state = _owner->State;
    if (!state) co_return false;
    if (state->LocalLeaderboardVersion == 0) state->LocalLeaderboardVersion = -1;
    // A question is still open but the time has run out, so the score is handed in without waiting
    // for the answer.
    const bool isTooLateToAnswer = _questions.Any() && _owner->IsOver() && !_isFinal;
    if (isTooLateToAnswer && _owner->GetCurrentAction() == CompetitionEventAvailableAction::Submit)
        co_return co_await SubmitCurrentScore();
    // Owed scores go before a plain request, since the reply to a submission brings the list as
    // well. By hand, it is the noted run that is sent again, not the current score.
    if (ShouldSyncScore())
        co_return co_await SubmitScore(_owner->ShouldAutoSubmit() ? _owner->CurrentScore() : SubmittedRun());
    // Holds back only the plain request; the submissions above do not wait for UpdatingData().
    if (UpdatingData() || !_owner->MayAskServer()) co_return false;

    const auto asked = ReplyTo(_owner->Context().Resolve<BrainCloudManager>()->Send(
        Backend::GetCompEventLeaderboard, _owner->Uid(), base::ToText(CurrentLeague()),
        int64_t(state->LocalLeaderboardVersion), state->LocalLeaderboardId, _owner->PeriodVersion()));
    const auto reply = co_await asked;
    if (!reply) co_return false;

    TakeIn(*reply);
    // The run that is under way is none of the server's business.
    if (_hasServerLostScore) co_return co_await SubmitScore(GetSubmittedScore());
    // SubmitScore makes this call itself once its reply is taken in, so the path above does not
    // need it.
    _owner->RemoteDataUpdated();
    co_return true;
}

// A run is owed to the server until it says that it has it, whatever becomes of this game.
base::Async<bool> CompetitionEventLeaderboard::SubmitCurrentScore() {
    if (!_owner->State) co_return false;
    const int score = _owner->CurrentScore();
    if (!_owner->ShouldAutoSubmit()) {
        // Noted and saved before it is sent: if the game ends in between, FetchItems finds the run
        // through SubmittedRun and sends it again. Automatic submission needs no note, as the
        // score differing from the submitted one is reminder enough.
        OpenDeeds(Record()).Note(submittedRun, RunName(), score);
        co_await _owner->PlayerManager().ForceSave();
    }
    // The save suspends the coroutine, so the owner is checked again after it.
    if (_owner) co_return co_await SubmitScore(score);
    co_return false;
}

base::Async<bool> CompetitionEventLeaderboard::SubmitScore(int score) {
    const auto state = _owner->State;
    if (!state || !_owner->MayAskServer()) co_return false;

    const auto asked = ReplyTo(_owner->Context().Resolve<BrainCloudManager>()->Send(
        Backend::SubmitCompEventScore, _owner->Uid(), base::ToText(CurrentLeague()), score,
        state->LocalLeaderboardVersion, state->LocalLeaderboardId, _owner->PeriodVersion()));
    const auto reply = co_await asked;
    // On failure the note of the owed run is left untouched, so a later fetch tries again.
    if (!reply) co_return false;

    // Before TakeIn, because that rebuilds the standings from CurrentScore. The other way round,
    // the run would still be in there after the server had already counted it.
    EndSubmittedRun(score);
    TakeIn(*reply);
    _owner->RemoteDataUpdated();
    co_return true;
}

// Once, however often it was sent. What was won since is the next run.
void CompetitionEventLeaderboard::EndSubmittedRun(int score) {
    // With 80 owed, 95 now and 80 sent, the note is closed and 15 stay as the next run. A second
    // answer for the same run finds 0 owed and changes nothing. With automatic submission no note
    // is made, so this ends here as well.
    const int ended = std::min(score, SubmittedRun());
    if (ended < 1) return;
    OpenDeeds deeds(Record());
    deeds.Note(submittedRun, RunName(), SubmittedRun() - ended);
    if (SubmittedRun() == 0) deeds.Close(submittedRun, RunName());
    Change(_owner->State->CurrentScore, std::max(0, _owner->State->CurrentScore - ended));
}

void CompetitionEventLeaderboard::TakeIn(BCCompEventLeaderboardData data) {
    auto& state = *_owner->State;
    _owner->UpdateLastRemoteDataSyncTime();
    if (!data.UserDataList || data.UserDataList->empty()) {
        BDebug::LogError(LogCat::Leaderboards, "EventLeaderboard: {} leaderboard list returned from server",
                         data.UserDataList ? "empty" : "null");
    }
    // A missing list becomes an empty one, so _entries without a value keeps meaning that nothing
    // has been taken in since the last release.
    _entries = std::move(data.UserDataList).value_or(std::vector<BCLeaderboardUserData>());
    _isFinal = data.IsFinal;
    Change(state.LocalLeaderboardVersion, data.UpdatedLeaderboardVersion);
    Change(state.LocalLeaderboardId, data.UpdatedLeaderboardId);

    const BCLeaderboardUserData* own = OwnEntry();
    // A player who is not in the list counts as 0, so a submitted score of 250 is then taken for
    // lost unless the list is final.
    const int onServer = own ? own->Score : 0;
    // It gets the score again, however often that fails.
    _hasServerLostScore = !_isFinal && onServer < GetSubmittedScore();
    // The final list settles the matter: a run still owed is dropped and the server's score
    // replaces the local one.
    if (_isFinal) {
        OpenDeeds(Record()).Close(submittedRun, RunName());
        Change(state.CurrentScore, onServer);
    }
    // A lost score must not lower the submitted one, which is the value that FetchItems sends
    // again.
    if (own && !_hasServerLostScore) Change(_owner->CState().CurrentSubmittedScore, own->Score);
    // A player who takes part but is missing is added locally. This comes after the final score is
    // set, as that decides the test. An empty list stays empty.
    if (!own && !_entries->empty() && (_owner->IsQualified() || state.CurrentScore >= 1)) {
        BDebug::LogWarning(LogCat::General, "Player entry was not in the list for {}", _owner->Uid());
        _entries->push_back(MakeOwnEntry());
    }
    // Also saves the changes made above, since UpdateScore ends in TryForceSave.
    UpdateScore();
}

// --- The list ---

BCLeaderboardUserData* CompetitionEventLeaderboard::OwnEntry() {
    // _entries must hold a value. The result points into it and is valid until the list is changed
    // or released; null means that the player is not listed.
    const std::string profileId = _owner->Context().Resolve<BrainCloudManager>()->ProfileId();
    const auto own = std::ranges::find(*_entries, profileId, &BCLeaderboardUserData::UserId);
    return own == _entries->end() ? nullptr : &*own;
}

BCLeaderboardUserData CompetitionEventLeaderboard::MakeOwnEntry() const {
    const Profile& profile = _owner->Context().Resolve<IAccountManager>()->Profile();
    const std::string profileId = _owner->Context().Resolve<BrainCloudManager>()->ProfileId();
    return {profileId, _owner->CurrentScore(), profile.Name(), profile.Avatar(),
            BCSummaryFriendData{.Uid = profileId, .Country = profile.Country()}};
}

PlayerEventLeaderboardItem CompetitionEventLeaderboard::RowOf(const BCLeaderboardUserData& entry, bool isOwn) const {
    auto row = PlayerEventLeaderboardItem::Of(entry);
    if (isOwn) {
        row.Type = PlayerItemType::OwnSubmitted;
        row.Name = _owner->TextOf("YOU_STANDART");
        // By hand, the own row shows what the server has been given; the run in play gets a row of
        // its own in UpdateScore.
        row.Score = _owner->ShouldAutoSubmit() ? _owner->CurrentScore() : GetSubmittedScore();
    } else if (const auto team = _owner->Context().Find<ISocialManager>()) {
        // A rival's entry has an id of its own; its summary tells who it is elsewhere.
        const std::string& uid = entry.SummaryFriendData ? entry.SummaryFriendData->Uid : entry.UserId;
        if (team->IsTeamMate(uid)) row.Type = PlayerItemType::Friend;
    }
    return row;
}

StandingsRules CompetitionEventLeaderboard::Rules() const {
    StandingsRules rules{.rewards = _owner->Prizes(),
                         .league = CurrentLeague(),
                         .hasZones = _owner->SpecialType() != SpecialCompetitionEventType::SideMap,
                         .isEnded = !_owner->IsActive(),
                         .wasInDemotionZone = _owner->Saved().LastTimeInDemotionZone,
                         .localScore = _owner->CurrentScore()};
    // Without ratios for this league the zone sizes keep their defaults.
    if (const auto* sizes = _zoneSizes.Find(rules.league)) std::tie(rules.promoted, rules.demoted) = *sizes;
    return rules;
}

// Rebuilds the whole list from the stored entries, without a request, so it can be called whenever
// the local score changes. Before the first answer it does nothing.
void CompetitionEventLeaderboard::UpdateScore() {
    if (!_entries || !_owner->State) return;
    const BCLeaderboardUserData* own = OwnEntry();
    std::vector<PlayerEventLeaderboardItem> players;
    // Entries are compared by address, which works because the loop takes them by reference. A
    // null own matches none.
    for (const BCLeaderboardUserData& entry : *_entries) players.push_back(RowOf(entry, &entry == own));

    const StandingsRules rules = Rules();
    _standings.emplace(std::move(players), rules);
    // Under manual submission the current run gets a second row beside the submitted one, for
    // example 40 next to 200. It is left out once the event has ended and the player has an entry.
    if (!_owner->ShouldAutoSubmit() && !(rules.isEnded && own)) {
        PlayerEventLeaderboardItem run = RowOf(MakeOwnEntry(), true);
        // RowOf fills in the submitted score in this mode, so it is replaced by that of the run.
        run.Score = _owner->CurrentScore();
        _standings->AddUnsubmitted(std::move(run), rules, rules.isEnded);
    }
    // Rules() has read the earlier value by now, so each rebuild works with the zone of the one
    // before. After the end the value is left as it was.
    if (!rules.isEnded) Change(_owner->CState().LastTimeInDemotionZone, _owner->MeInDemotionZone());
    TryForceSave();
}

void CompetitionEventLeaderboard::Release() {
    // The rows are copied before the standings go, so the last list can still be had after a
    // release.
    if (_standings) _lastItems = _standings->Items();
    _entries.reset();
    _standings.reset();
    _hasServerLostScore = _isFinal = false;
    // Makes ReplyTo discard answers to requests sent before this point.
    _releases++;
}

// Returns a reference, so the empty case needs a vector that outlives the call.
const std::vector<PlayerEventLeaderboardItem>& CompetitionEventLeaderboard::Players() const {
    static const std::vector<PlayerEventLeaderboardItem> nobody;
    return _standings ? _standings->Players() : nobody;
}

int CompetitionEventLeaderboard::GetBotCountForThisRace() const {
    return int(std::ranges::count_if(Players(), GameEventBase::IsBot, &PlayerEventLeaderboardItem::Uid));
}

// --- The player in it ---

League CompetitionEventLeaderboard::CurrentLeague() const {
    // Once the reward is collected, the league that was played is used instead of the player's
    // present one, which may have moved on.
    const bool isOver = _owner->Status() == GameEventStatus::EndRewardCollected;
    const League league =
        isOver ? League(_owner->Saved().LastPlayedLeague) : _owner->StateProxy().GetCurrentLeague(_owner->Uid());
    // A saved number outside the known leagues is brought to the nearest one.
    return std::clamp(league, League::Silver, League::Fire);
}

bool CompetitionEventLeaderboard::IsOwnInAnyWinningPlace() const {
    // Places count from 1 here and from 0 in the prizes: first place asks for 0.
    return _owner->Prizes().HasRewardForPlace(CurrentLeague(), GetOwnSubmittedPlace() - 1);
}

RewardDict CompetitionEventLeaderboard::GetOwnEndReward() const {
    return _owner->Prizes().GetEndReward(CurrentLeague(), GetOwnSubmittedPlace() - 1);
}

bool CompetitionEventLeaderboard::HasFailureReward() const {
    return _owner->Prizes().HasFailureReward(CurrentLeague());
}

bool CompetitionEventLeaderboard::CanGetToWinningPlace(int score) const {
    // Equal scores count as ahead. With rows of 300, 200 and 150, a score of 200 has two ahead and
    // is tested as place 2 counted from 0, the third.
    const auto ahead = std::ranges::count_if(Players(), [score](const auto& row) { return row.Score >= score; });
    return _owner->Prizes().HasRewardForPlace(CurrentLeague(), int(ahead));
}

// A snapshot to be taken before play and handed to CheckForAutoShowCondition afterwards. Friends
// are counted among the people behind too.
LeaderboardAutoShowState CompetitionEventLeaderboard::GetAutoShowState() const {
    const int score = _owner->CurrentScore();
    LeaderboardAutoShowState state{.CanSubmit = GetSubmittedScore() < score};
    for (const PlayerEventLeaderboardItem& row : Players()) {
        state.PeopleBehind += row.Score < score;
        state.FriendsBehind += row.Score < score && row.Type == PlayerItemType::Friend;
    }
    return state;
}

bool CompetitionEventLeaderboard::CheckForAutoShowCondition(const LeaderboardAutoShowState& before) const {
    constexpr int scoreDeltaToAutoShow = 100, overtakenToAutoShow = 3;
    const LeaderboardAutoShowState now = GetAutoShowState();
    const int score = _owner->CurrentScore(), lastShown = _owner->GetLastScoreShownInCurrentLeague();
    // The first row is read only after the loaded check, which therefore has to imply at least one
    // row. A tie with the leader counts as being on top.
    const bool isOnTop = IsPlayerDataLoaded() && (score >= Players().front().Score || Players().front().IsOwn());
    // Going from 2 people behind to 5 is enough, as the limit itself counts.
    if (isOnTop || now.PeopleBehind - before.PeopleBehind >= overtakenToAutoShow) return true;
    // For special competitions the two reasons above are the only ones.
    if (_owner->SpecialType() != SpecialCompetitionEventType::None) return false;
    // -1 as the last shown score passes at once. Otherwise the gain must exceed 100: from 50, a
    // score of 150 is not enough and 151 is.
    const bool hasJumped = lastShown == -1 || score - lastShown > scoreDeltaToAutoShow;
    // The second reason is having just passed the submitted score, and it needs an earlier
    // submission of at least 1.
    return hasJumped || (now.CanSubmit && !before.CanSubmit && GetSubmittedScore() >= 1);
}

}  // namespace Zelk
