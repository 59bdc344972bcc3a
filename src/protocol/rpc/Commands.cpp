/*
 * Keeps one table that ties the wire name of a command to the class description of its record and
 * to the record members that script arguments fill. ListCommands builds the table on the first
 * call of AllCommands, and both FindCommand overloads then scan it through FindBy. The entries are
 * not changed afterwards, so a pointer handed out stays good for as long as the static table
 * lives. A record that is described but not listed here, such as SyncRemote or Steal, is not
 * found.
 */
#include "protocol/rpc/Commands.h"

#include "protocol/rpc/Core.h"
#include "protocol/rpc/Leaderboards.h"
#include "protocol/rpc/Social.h"
#include "protocol/rpc/Teams.h"

#include <algorithm>

namespace Zelk::RPC {

namespace {

// Name and arguments are kept as views, so the text behind them must outlive the table;
// ListCommands passes string literals, which do. The record is kept as the address of its
// description, the same value that FindCommand later compares.
template <class Record>
CommandInfo Command(std::string_view name, std::vector<std::string_view> arguments = {}) {
    return {name, &base::ClassOf<Record>(), std::move(arguments)};
}

std::vector<CommandInfo> ListCommands() {
    // Both event commands share this list, so GameEventGetLeaderboard and GameEventSubmitScore
    // must keep these member names alike. The places do not follow the field numbers: the second
    // argument fills CurrentLeague, which is field 6 in both records.
    const std::vector<std::string_view> eventStanding{"UnsubmittedScore",   "CurrentLeague",
                                                      "WatchedIds",         "EventId",
                                                      "LastSubmittedScore", "LocalEndDateOfLastStarted"};
    // The argument names are plain text, so the compiler does not notice when a member of a record
    // is renamed and its name here is not. A list may leave members out, which shifts the places:
    // Login's has no NotificationId, so its third argument is AppleId, field 4.
    return {
        Command<CheckForRestart>("CheckForRestartCommand"),
        Command<FetchAdminGifts>("FetchAdminGiftsCommand"),
        Command<LeavingApp>("LeavingAppCommand"),
        Command<Configs>("LoadConfigsCommand", {"ClientConfigs"}),
        Command<Login>("LoginCommand",
                       {"Uid", "FbId", "AppleId", "AppleIdToken", "LineId", "LineToken", "GoogleId", "GoogleToken"}),
        Command<Logout>("LogoutCommand", {"SessionId"}),
        Command<Resume>("ResumeCommand", {"", "", "NotificationId"}),
        Command<SaveGame>("SaveGameCommandV2",
                          {"Data", "SaveNumber", "ClientSaveGameCreationTimeStamp", "IntentionalForceSave"}),
        Command<ScheduleNotifications>("ScheduleNotificationsCommand", {"Notifications"}),
        Command<ClientIssue>("ClientIssueCommand", {"Message"}),
        Command<ChatLoginChallenge>("ChatLoginChallengeCommand", {"Uuid"}),
        Command<LoadAppleData>("LoadAppleDataCommand", {"AppleId"}),
        Command<SaveAppleData>("SaveAppleDataCommand",
                               {"AppleId", "AppleIdToken", "AppleGivenName", "AppleFamilyName", "AppleEmail"}),

        Command<CreateTeam>("CreateTeamCommand", {"TeamUid", "Name", "Desc", "TeamType", "MinTrophyCount"}),
        Command<FetchTeamInfo>("FetchTeamInfoCommand", {"TeamUid"}),
        Command<JoinTeam>("JoinTeamCommand", {"TeamUid"}),
        Command<KickTeamMember>("KickTeamMemberCommand", {"TeamUid", "UserId"}),
        Command<LeaveTeam>("LeaveTeamCommand", {"TeamUid"}),
        Command<SearchTeams>("SearchTeamsCommand", {"Query"}),
        Command<SendHelp>("SendHelpCommand", {"UserId", "Type", "Count"}),
        Command<TopTeams>("TopTeamsCommand"),
        Command<EditTeam>("EditTeamCommand", {"TeamUid", "Name", "Desc", "TeamType", "MinTrophyCount", "Icon"}),
        Command<ToggleTeamAdminPrivileges>("ToggleTeamAdminPrivilegesCommand", {"TeamUid", "UserId"}),
        Command<RequestJoinTeam>("RequestJoinTeamCommand", {"TeamUid"}),
        Command<CancelRequestJoinTeam>("CancelRequestJoinTeamCommand", {"TeamUid", "MessageId"}),
        Command<AcceptRequestJoinTeam>("AcceptRequestJoinTeamCommand", {"TeamUid", "UserId", "MessageId"}),

        Command<FetchRaceState>("FetchRaceStateCommand", {"EventUid", "StageUid"}),
        Command<JoinRace>("JoinRaceCommand", {"EventUid", "StageUid"}),
        Command<LeaveRace>("LeaveRaceCommand", {"EventUid", "StageUid"}),
        Command<SubmitRaceScore>("SubmitRaceScoreCommand", {"EventUid", "Score", "StageUid"}),
        Command<GameEventGetLeaderboard>("GetEventLeaderboardCommand", eventStanding),
        Command<GameEventSubmitScore>("SubmitEventScoreCommand", eventStanding),
        Command<GetLastLeaderboard>("GetLastLeaderboardCommand", {"EventUid", "League"}),
        Command<GetLeaderboards>("GetLeaderboardsCommand", {"Types", "Categories", "LastSubmittedWeeklyScore",
                                                            "LocalEndDateOfLastWeeklyStarted"}),
        Command<GetLotteryParticipation>("GetLotteryParticipationCommand", {"EventId"}),
        Command<ParticipateInLottery>("ParticipateInLotteryCommand", {"EventId"}),
        Command<SocialUseLink>("SocialUseLinkCommand", {"LinkUrl"}),
        Command<GetFriendLevelResults>("GetFriendLevelResultsCommand", {"LevelIds"}),

        Command<ClaimVIPCoinsForLocation>("ClaimVIPCoinsForLocationCommand", {"LocationUid"}),
        Command<ClaimVIPCoinsForWonder>("ClaimVIPCoinsForWonderCommand", {"WondersUid"}),
        Command<ExchangeItemForVIPCoins>("ExchangeItemForVIPCoinsCommand", {"ItemUid"}),
    };
}

// Compares one member of each entry, chosen by the member pointer, and takes the first match.
// AllCommands returns a span by value; a span is a borrowed range, so the iterator found stays
// usable after that temporary is gone, which would not hold for a vector returned by value. For
// "LoadConfigsCommand" three entries are passed over and the fourth, whose record is Configs, is
// returned.
template <class Value, class Field>
const CommandInfo* FindBy(Field field, const Value& value) {
    const auto found = std::ranges::find(AllCommands(), value, field);
    return found == AllCommands().end() ? nullptr : &*found;
}

}  // namespace

std::span<const CommandInfo> AllCommands() {
    // A local static is built once, even if several threads make the first call together, and does
    // not depend on the order in which other files set up their globals.
    static const std::vector<CommandInfo> commands = ListCommands();
    return commands;
}

const CommandInfo* FindCommand(std::string_view name) { return FindBy(&CommandInfo::name, name); }

// Descriptions are matched by address, not by content, so this works only while a class has a
// single description that both ClassOf and ClassOfObject lead to.
const CommandInfo* FindCommand(const CommandBase& record) {
    return FindBy(&CommandInfo::record, base::ClassOfObject(record));
}

}  // namespace Zelk::RPC
