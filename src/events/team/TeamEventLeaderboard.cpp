/*
 * Keeps the board of one team event, from the server when it can be reached and otherwise from the
 * device. FetchData and SubmitScore both pass their request to Receive, which drops outdated
 * replies, builds the board and stores the reply. LoadStoredReply builds the same board from the
 * stored reply, and AdditionsTo supplies both with what the reply itself lacks. Counters of
 * requests and releases tell Receive whether a reply still matters when it arrives.
 */
#include "events/team/TeamEventLeaderboard.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "events/team/TeamEvent.h"
#include "hud/social/ISocialManager.h"
#include "player/IAccountManager.h"
#include "player/database/DbManager.h"

namespace Zelk {

// The owner is held by reference, so it must outlive this object.
TeamEventLeaderboard::TeamEventLeaderboard(TeamEvent& ownerEvent, IContext& context)
    : _ownerEvent(ownerEvent),
      _context(&context),
      _backend(context.Resolve<BrainCloudManager>()),
      _database(context.Resolve<DbManager>()) {}

// Leaves the present board alone if nothing fitting is stored. It does not set _hasFinalBoard
// either: only a reply from the server does.
void TeamEventLeaderboard::LoadStoredReply() {
    const auto stored = _database->LoadDataById<BCTeamEventData>(_ownerEvent.Uid());
    // A save from the server may be in another episode than the one that this device has seen last.
    if (stored && stored->LocalLeaderboardVersion == _ownerEvent.LocalLeaderboardVersion())
        _data = TeamCoopLeaderboardData::Of(*stored, AdditionsTo(*stored));
}

void TeamEventLeaderboard::Release() {
    if (_database->LoadDataById<BCTeamEventData>(_ownerEvent.Uid()))
        _database->DeleteDataById<BCTeamEventData>(_ownerEvent.Uid());
    _data.reset();
    _shouldSubmitScore = _hasFinalBoard = false;
    // Receive compares this count before and after its wait, so replies to earlier requests are
    // dropped. _requestsUnderWay is not reset, because those requests still count themselves out.
    _releases++;
}

bool TeamEventLeaderboard::IsOnline() const { return _ownerEvent.MayAskServer() && _backend->IsAuthenticated(); }

bool TeamEventLeaderboard::ShouldSyncScore() const {
    if (!_ownerEvent.Joined() || _hasFinalBoard) return false;
    // With a score of 120 and 100 submitted, the next fetch becomes a submission. Nothing more is
    // sent once the final board is in.
    return _shouldSubmitScore || _ownerEvent.CurrentOwnScore() != _ownerEvent.CurrentSubmittedOwnScore();
}

base::Async<bool> TeamEventLeaderboard::FetchData() {
    if (!IsOnline()) co_return _data.has_value();
    // A submission is answered with a board as well, so it takes the place of the fetch.
    const auto received = ShouldSyncScore() ? SubmitScore() : Receive(_ownerEvent.FetchTeamEvent(*_backend));
    co_return co_await received;
}

base::Async<bool> TeamEventLeaderboard::SubmitScore() {
    if (!IsOnline()) {
        // Remembered for the next fetch; meanwhile the stored board gets the new score, so that
        // the player sees it offline too.
        _shouldSubmitScore = true;
        UpdateCachedScore();
        co_return _data.has_value();
    }
    const auto received = Receive(_ownerEvent.SubmitTeamEventScore(*_backend));
    const bool hasArrived = co_await received;
    if (!hasArrived) _shouldSubmitScore = true;
    co_return hasArrived;
}

base::Async<bool> TeamEventLeaderboard::Receive(base::Async<BCTeamEventData> request) {
    // Both are noted before the wait, to be compared with the members as they are when the reply
    // comes.
    const int releases = _releases, number = ++_requests;
    std::optional<BCTeamEventData> reply;
    _requestsUnderWay++;
    try {
        reply = co_await request;
    } catch (const BackendError&) {  // the next fetch asks again
    }
    _requestsUnderWay--;
    if (!reply || releases != _releases) co_return false;
    // A reply for another episode is dropped before it can count as answered. One that names no
    // period is accepted.
    if (reply->CurrentPeriod && reply->CurrentPeriod->VersionId != _ownerEvent.PeriodVersion()) co_return false;
    // If request 2 is answered before request 1, _lastAnswered is 2 when reply 1 comes, and 2 > 1
    // drops it. The result is still true, as the newer reply has already given a board. In the
    // usual order 1 > 2 fails and reply 2 is used.
    if (std::exchange(_lastAnswered, std::max(_lastAnswered, number)) > number) co_return true;  // it was overtaken

    _data = TeamCoopLeaderboardData::Of(*reply, AdditionsTo(*reply));
    _hasFinalBoard = reply->IsFinal;
    // ShouldSyncScore compares the player's score with this one, so it must be what the server
    // has.
    _ownerEvent.SetSubmittedScore(_data->OwnScore);
    // Set before the comparison and the saving, since the record is looked up by this uid.
    reply->EventUid = _ownerEvent.Uid();
    const auto stored = _database->LoadDataById<BCTeamEventData>(reply->EventUid);
    // An unchanged reply is not written again. The move must stay the last use of the reply.
    if (!stored || *stored != *reply) _database->SaveData(std::move(*reply));
    co_return true;
}

void TeamEventLeaderboard::UpdateCachedScore() {
    const int score = _ownerEvent.CurrentOwnScore();
    if (!_data || _data->OwnScore == score) return;
    // Changes the stored reply and rebuilds the board from it, so that both agree on the score.
    _database->UpdateDataById<BCTeamEventData>(_ownerEvent.Uid(), [&](BCTeamEventData& stored) {
        for (BCTeamEventMembersData& member : stored.Members) {
            if (member.PlayerId == _backend->ProfileId()) member.Score = score;
        }
    });
    LoadStoredReply();
}

// Changes only the board in memory; the next one that is built replaces it.
void TeamEventLeaderboard::UpdateLastNudgedTimestampLocally(std::string_view playerId, double now) {
    if (!_data) return;
    for (auto& member : _data->TeamLeaderboardEntries) {
        if (member.PlayerId == playerId) member.LastNudgedTimestamp = now;
    }
}

TeamBoardAdditions TeamEventLeaderboard::AdditionsTo(const BCTeamEventData& reply) const {
    const auto& profile = _context->Resolve<IAccountManager>()->Profile();
    TeamBoardAdditions additions{
        .own = {_backend->ProfileId(), profile.Name(), profile.Avatar(), profile.Country(),
                _ownerEvent.CurrentOwnScore()},
        .memberReward = [this](int index) { return _ownerEvent.GetContributionRewardBasedOnRankIndex(index); },
        .teamReward = [this](int index) { return _ownerEvent.GetTeamRewardBasedOnRankIndex(index); }};
    const auto* team = profile.CurrentTeam();
    // After a change of team an old reply still names the former one, and the new mates must not
    // be mixed into its board. A reply that names no team passes.
    if (!team || (!reply.OwnTeamUid.empty() && team->TeamUid.View() != reply.OwnTeamUid)) return additions;
    for (const RPC::TeamMemberData& mate : _context->Resolve<ISocialManager>()->TeamMates())
        additions.mates.push_back({mate.Uid.Or(""), mate.Name.Or(""), mate.Avatar.Or(""), mate.Country.Or("")});
    if (_ownerEvent.Type() == TeamEventType::TeamVsTeam)
        additions.ownTeam = {team->TeamUid.Or(""), team->Name.Or(""), team->Icon.Or("")};
    return additions;
}

}  // namespace Zelk
