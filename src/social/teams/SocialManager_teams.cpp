/*
 * Keeps the player's membership in step with the server. An operation sends its request, turns a
 * BackendError into a result, and writes what the server said into the account, from where
 * CurrentTeam reads it. After a failed founding or joining the server is asked for the player's
 * own teams, because a lost reply looks just like a refusal. Founding and leaving are also noted
 * in the saved record before the request goes out, so that a later answer can still finish them.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/chat/BrainCloudChatManager.h"
#include "backend/connectivity/TimeManager.h"
#include "base/Trimmed.h"
#include "config/IConfig.h"
#include "config/tables/Match3.h"
#include "core/states/Finally.h"
#include "core/time/TimeText.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/OpenDeeds.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "protocol/backend/OrdinaryRefusals.h"
#include "social/teams/SocialErrors.h"
#include "social/teams/SocialManager.h"

#include <cfloat>

namespace Zelk {

// A key in the saved ValuesTable. Its presence is what counts; the number stored under it is not
// read.
static constexpr const char* wishToLeave = "leaving_team";

static BCGroupSummaryData SummaryOfTeam(const TeamCreationData& team, std::string country) {
    return {.Description = team.Description, .Icon = team.Icon, .Country = std::move(country)};
}

// Null means that the player has no team. The pointer leads into the profile, so ask again after a
// co_await: SetTeamData may have run meanwhile.
const RPC::TeamData* SocialManager::CurrentTeam() const { return _account->Profile().CurrentTeam(); }

// Empty without a team, so a comparison with a real uid then fails as it should.
std::string SocialManager::CurrentTeamUid() const {
    return CurrentTeam() ? CurrentTeam()->TeamUid.Or("") : std::string();
}

std::string SocialManager::OwnCountry() const {
    const std::string& country = _account->Profile().Country();
    return country.empty() ? "US" : country;
}

// A copy, without the local player. Empty if there is no team.
std::vector<RPC::TeamMemberData> SocialManager::TeamMates() const {
    if (!CurrentTeam()) return {};
    std::vector<RPC::TeamMemberData> mates = CurrentTeam()->Members;
    std::erase_if(mates, [this](const RPC::TeamMemberData& member) { return _chat->IsLocalUser(member.Uid.View()); });
    return mates;
}

bool SocialManager::IsTeamMate(std::string_view uid) const {
    const auto isThatOne = [uid](const RPC::TeamMemberData& member) { return member.Uid.View() == uid; };
    return CurrentTeam() && !_chat->IsLocalUser(uid) && std::ranges::any_of(CurrentTeam()->Members, isThatOne);
}

// Three outcomes: fresh data replaces the old; an error saying that the group is gone clears the
// team; another error leaves the membership as it was. CurrentTeamFetched fires after each of
// them, unless the player has changed teams during the wait.
base::Async<> SocialManager::FetchTeamData() {
    if (!CurrentTeam()) co_return;
    // Copied before the wait, to tell afterwards whether the reply is still about the current
    // team.
    const std::string teamUid = CurrentTeamUid();
    // Noted before the request, so a failed fetch counts as well.
    _lastTeamDataFetchTime = base::Clock::RealTime();
    std::optional<RPC::TeamData> team;
    bool isKnown = true;
    try {
        const BCTeamData reply = co_await _backend->FetchTeamInfo(teamUid);
        team = reply.ToTeamData();
    } catch (const BackendError& error) {
        // These two errors are an answer too: `team` stays empty and isKnown true, which removes
        // the team below.
        isKnown = error.Is(BrainCloudError::MissingGroupId) || error.Is(BrainCloudError::NoSuchGroup);
    }
    // A late reply must not put the player back into a team that he has left meanwhile.
    if (!_account || CurrentTeamUid() != teamUid) co_return;
    if (isKnown) {
        _account->SetTeamData(std::move(team), _lastSocialModalOpeningFromTeamEvent);
        // Comes after SetTeamData, since it judges the wish by the membership just stored.
        SettleWishToLeave();
    }
    CurrentTeamFetched.Guarded();
}

// --- Finding one

base::Async<FoundTeams> SocialManager::Find(base::Async<std::vector<BCTeamData>> search) {
    FoundTeams found;
    try {
        const std::vector<BCTeamData> groups = co_await search;
        for (const BCTeamData& group : groups) found.teams.emplace_back(group.ToTeamData());
    } catch (const BackendError&) {
        // Tells a failed search from one that found nothing; the lists show the two differently.
        found.isAnswered = false;
    }
    co_return found;
}

base::Async<FoundTeams> SocialManager::BrowseTeams() {
    const std::string levelId = _account->Profile().HighestPassedLevelId();
    const auto level = _config->Get<ProgressionLevelConfig>(levelId);
    // No level passed gives 0. A level that the config does not know gives the largest float, as
    // if the player were beyond the known ones.
    const float levelValue = levelId.empty() ? 0 : level ? float(level->SortOrder) : FLT_MAX;
    // A level with SortOrder 120 on day 3 after the install gives 120 / 4 = 30. The max and the +
    // 1 keep the divisor at 1 or more, even for a negative day count.
    const float winsADay = levelValue / float(std::max(_context->Resolve<TimeManager>()->DaysSinceInstall(), 0) + 1);

    auto finding = Find(_backend->Send(Backend::BrowseGroups, winsADay));
    FoundTeams found = co_await finding;
    // An empty or failed answer keeps the earlier suggestions, which the window can show without
    // waiting.
    if (!found.teams.empty()) _browsedTeams = found.teams;
    co_return found;
}

base::Async<FoundTeams> SocialManager::SearchTeams(std::string query) {
    return Find(_backend->Send(Backend::SearchGroupsByName, std::move(query)));
}

// --- Coming and going

// JoinedAt is compared with the dates of messages, so it is by the server's clock.
void SocialManager::Enter(const BCTeamData& team) {
    // Founding, joining and the recovery in AskForOwnTeam all come in through here, so the join
    // date and the event are the same for each.
    RPC::TeamData joined = team.ToTeamData();
    joined.JoinedAt = ServerSeconds();
    _account->SetTeamData(std::move(joined), _lastSocialModalOpeningFromTeamEvent);
    CurrentTeamFetched.Guarded();
}

// Finds out where the player stands when a request has ended without a clear answer. The doubt is
// raised before asking and stays if this fails too; OnReachabilityChanged then asks again.
base::Async<> SocialManager::AskForOwnTeam() {
    _isTeamInDoubt = true;
    std::vector<BCTeamData> teams;
    try {
        teams = co_await _backend->Send(Backend::GetMyGroups);
    } catch (const BackendError&) {
        co_return;
    }
    _isTeamInDoubt = false;
    // A team already stored is left alone, as Enter would give it a new JoinedAt.
    if (!teams.empty() && !CurrentTeam()) Enter(teams.front());
    // Called even if no team was found, so that a noted founding is settled either way.
    PayForFoundedTeam();
}

// Takes up what the lost connection left open: the question of the own team, and a leaving whose
// outcome is unknown. For the latter FetchTeamData is enough, as it settles the wish.
void SocialManager::OnReachabilityChanged(bool isReachable) {
    if (isReachable && _isTeamInDoubt) AskForOwnTeam();
    if (isReachable && WishesToLeave()) FetchTeamData();
}

bool SocialManager::WishesToLeave() const {
    return Record().GameEventPersistentState->ValuesTable.contains(wishToLeave);
}

// Runs once the server has said whether the team still has the player. If he is out, that was his
// own doing: the help count starts anew and no lost team is announced. If he is still in, the
// leaving has failed and only the wish is dropped.
void SocialManager::SettleWishToLeave() {
    if (!WishesToLeave() || (_isLeavingTeam && CurrentTeam())) return;  // the wish may be newer than the news
    Record().GameEventPersistentState->ValuesTable.erase(wishToLeave);
    _playerManager->Save();
    if (CurrentTeam()) return;
    _account->ResetHelpCount();
    _account->ForgetLostTeam();
}

// By its name, until it is known whether there is that team.
static constexpr const char* teamFounding = "team_founding";

// Coins may have gone while the server was asked. Then the team costs what is left.
void SocialManager::PayForFoundedTeam() {
    // Saves are held until the function ends, so the note and the fee change together. A game that
    // ended between two saves could otherwise lose one of them.
    const base::Hold oneSave = _playerManager->HoldSaves();
    const auto asked = OpenDeeds(Record()).Take(teamFounding);
    // The note holds a name, so a team of another name costs nothing here.
    if (!CurrentTeam() || !asked.contains(CurrentTeam()->Name.Or(""))) return;
    const auto wallet = _context->Resolve<IWalletManager>();
    Transaction fee;
    for (const auto& [currency, amount] : CreateTeamPrice()) {
        const CurrencyDictionary lacking = wallet->GetInsufficientForTransaction(Transaction().Spend(currency, amount));
        // The sum expects the missing amount as a negative number: a price of 100 with -70 missing
        // makes a fee of 30. The max keeps the fee from turning into a gift.
        const int64_t* missing = lacking.Find(currency);
        fee.Spend(currency, std::max<int64_t>(amount + (missing ? *missing : 0), 0));
    }
    wallet->MakeTransaction(fee.SetAnalyticsData("social", "create_team", "").AddTag(TransactionTag::Teams));
    _context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Teams);
}

// A game that has ended before the answer came finds the team with its next sign-in.
static void SettleTeamFounding(IContext& context) { context.Resolve<SocialManager>()->SettleFounding(); }
SETTLES_DEEDS(SettleTeamFounding);

void SocialManager::SettleFounding() {
    // While CreateTeam waits, the note is its own. Settling now would find no team yet, and the
    // founding would go unpaid.
    if (!_isFoundingTeam) PayForFoundedTeam();
}

// Notes the founding, saves, asks the server, and pays only once the team exists. On an error the
// server's list of own teams decides: no answer means that the server is away, a team of the
// wanted name means success, and anything else is a refusal.
base::Async<SocialResult> SocialManager::CreateTeam(TeamCreationData team) {
    _isFoundingTeam = true;
    // Lowers the flag on every way out, the early returns included.
    const Finally done([&] { _isFoundingTeam = false; });
    // Trimmed here and in the check below, so blanks around the typed name cannot spoil the
    // comparison.
    OpenDeeds(Record()).Note(teamFounding, std::string(base::Trimmed(team.Name)), 1);
    // Must be finished before the request: if the game ends while waiting, the note is what lets
    // the next sign-in charge for the team.
    co_await _playerManager->ForceSave();
    bool succeeded = true;
    try {
        auto creating = _backend->CreateGroup(team.Name, team.TeamType == TeamType::TeamTypePublic,
                                              SummaryOfTeam(team, OwnCountry()));
        Enter(co_await creating);
        PayForFoundedTeam();
    } catch (const BackendError&) {
        // C++ allows no co_await inside a catch block, so the failure is remembered and dealt with
        // after it.
        succeeded = false;
    }
    if (!succeeded) {
        co_await AskForOwnTeam();
        if (_isTeamInDoubt) co_return SocialResult::Failure(SocialErrors::SERVER_AWAY_ERROR);
        const bool isFounded = CurrentTeam() && CurrentTeam()->Name.View() == base::Trimmed(team.Name);
        if (!isFounded) co_return SocialResult::Failure(SocialErrors::CREATE_TEAM_ERROR);
    }
    _lastTeamDataFetchTime = base::Clock::RealTime();
    co_return SocialResult();
}

base::Async<SocialResult> SocialManager::JoinTeam(std::string teamUid) {
    const char* errorKey = nullptr;
    try {
        auto joining = _backend->Send(Backend::JoinGroup, teamUid);
        Enter(co_await joining);
    } catch (const BackendError& error) {
        errorKey = error.Is(BrainCloudError::RemovedFromGroup) ? SocialErrors::JOIN_TEAM_ERROR_KICKED_FROM_TEAM
                   : error.Is(BrainCloudError::GroupIsFull)    ? SocialErrors::JOIN_TEAM_ERROR_FULL_TEAM
                                                               : SocialErrors::JOIN_TEAM_ERROR;
    }
    // The reply may have been lost after the server let the player in, so it is asked again before
    // failure is reported.
    if (errorKey) co_await AskForOwnTeam();
    // While the membership is unknown, the more exact reason could be wrong.
    if (errorKey && _isTeamInDoubt) errorKey = SocialErrors::SERVER_AWAY_ERROR;
    // Being in the wanted team counts as success despite the error. Being in another one, or in
    // none, does not.
    if (errorKey && CurrentTeamUid() != teamUid) co_return SocialResult::Failure(errorKey);
    co_return SocialResult();
}

base::Async<SocialResult> SocialManager::LeaveTeam(std::string teamUid) {
    if (!CurrentTeam()) co_return SocialResult::Failure(SocialErrors::LEAVE_TEAM_NOT_IN_TEAM_ERROR);
    if (teamUid != CurrentTeamUid()) {
        base::LogError("Attempt to leave different team from current: {}, {}", CurrentTeamUid(), teamUid);
        co_return SocialResult::Failure(SocialErrors::LEAVE_TEAM_DIFFERENT_TEAM_ERROR);
    }
    // Saved before the request, so that FetchTeamData can later tell a wished leaving from a lost
    // team.
    Record().GameEventPersistentState->ValuesTable[wishToLeave] = 1;
    _playerManager->Save();
    bool succeeded = true;
    {
        // While this is up, news that the player is still a member does not cancel the wish. The
        // block ends before the fetch below, which must be free to settle it.
        _isLeavingTeam = true;
        const Finally done([&] { _isLeavingTeam = false; });
        try {
            co_await _backend->LeaveGroup(teamUid);
        } catch (const BackendError&) {
            succeeded = false;
        }
    }
    if (succeeded) _account->SetTeamData(std::nullopt, _lastSocialModalOpeningFromTeamEvent);
    if (!succeeded) co_await FetchTeamData();  // which may say that the player has left
    // Reached both by a plain success and by a fetch which showed that the team is gone.
    if (!CurrentTeam()) co_return SocialResult();
    _chat->UpdateChatConnection();  // it was cut for the leaving
    // If the wish is still there, the fetch got no clear answer. If it is gone, the server has
    // confirmed that the player is still a member.
    co_return SocialResult::Failure(WishesToLeave() ? SocialErrors::SERVER_AWAY_ERROR : SocialErrors::LEAVE_TEAM_ERROR);
}

// --- Leading

base::Async<SocialResult> SocialManager::Change(base::Async<BCTeamData> change, const char* errorKey) {
    // Change is shared by editing, promoting and kicking. They differ in the request and in the
    // error text.
    BCTeamData changed;
    std::optional<BackendError> refusal;
    try {
        changed = co_await change;
    } catch (const BackendError& error) {
        refusal = error;
    }
    if (refusal) {
        if (refusal->Is(Overtaken)) co_await FetchTeamData();  // what the player sees is no longer so
        co_return SocialResult::Failure(errorKey);
    }
    // The player may have changed teams during the wait; the reply must not bring the old one
    // back.
    if (changed.groupId == CurrentTeamUid())
        _account->SetTeamData(changed.ToTeamData(), _lastSocialModalOpeningFromTeamEvent);
    _lastTeamDataFetchTime = base::Clock::RealTime();
    CurrentTeamFetched.Guarded();
    co_return SocialResult();
}

base::Async<SocialResult> SocialManager::EditTeam(TeamCreationData team) {
    const RPC::TeamData* current = CurrentTeam();
    // The team keeps its country. Otherwise an edit by an admin from elsewhere would move it to
    // his.
    const std::string country = current && !current->Country.IsEmpty() ? *current->Country : OwnCountry();
    const bool isPublic = team.TeamType == TeamType::TeamTypePublic;
    return Change(_backend->EditGroup(CurrentTeamUid(), team.Name, isPublic, SummaryOfTeam(team, country)),
                  SocialErrors::EDIT_TEAM_ERROR);
}

// IsLeader is the state before the change: true asks for a demotion, and picks the error text to
// match.
base::Async<SocialResult> SocialManager::AdminPlayer(std::string teamUid, TeamMemberInfo member) {
    return Change(_backend->ToggleAdminPrivileges(teamUid, member.Uid, member.IsLeader),
                  member.IsLeader ? SocialErrors::REMOVE_PLAYER_ADMIN_ERROR : SocialErrors::MAKE_PLAYER_ADMIN_ERROR);
}

base::Async<SocialResult> SocialManager::KickPlayer(std::string teamUid, TeamMemberInfo member) {
    return Change(_backend->KickPlayerFromGroup(teamUid, member.Uid), SocialErrors::KICK_PLAYER_ERROR);
}

}  // namespace Zelk
