#pragma once

#include "backend/chat/ChatMessage.h"
#include "hud/social/ISocialManager.h"
#include "social/teams/TeamRecords.h"
#include "social/webchat/QrCodeReaderController.h"

#include <set>

namespace Zelk {

class BrainCloudChatManager;
class BrainCloudManager;
class IAccountManager;
class IConfig;
class ILivesManager;
class IPlayerManager;
struct BCEntity;
struct BCTeamData;
namespace PBGame {
struct PBPlayer;
}

struct FoundTeams {
    bool isAnswered = true;  // without an answer nobody knows whether there are any
    std::vector<TeamPublicInfo> teams = {};
};

// All that a player can do with teams. It keeps no team of its own: what the server tells goes to the account, whose
// profile has the current one. Nothing here throws; a failure names its text in SocialErrors.
//
// SocialManager_teams.cpp has the membership, SocialManager_help.cpp lives, nudges and gifts.
class SocialManager : public base::Service,
                      public ISocialManager,
                      public IWebChatLogin,
                      public IContextInitializable,
                      public IContextReleasable {
public:
    static constexpr int HELP_REWARD_AMOUNT = 5;
    static base::OrderedMap<std::string, int64_t> CreateTeamPrice() { return {{"regular", 100}}; }

    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;

    bool IsSocialUnlocked() const override;
    base::Async<> ShowSocialModal(bool fromTeamEvent = false) override;
    void HideSocialModal() override;
    bool LastSocialModalOpeningFromTeamEvent() const { return _lastSocialModalOpeningFromTeamEvent; }
    void MarkAllAsRead();
    void SendLoginChallenge(const std::string& code) override;

    // --- Membership

    const RPC::TeamData* CurrentTeam() const override;
    std::vector<RPC::TeamMemberData> TeamMates() const override;
    bool IsTeamMate(std::string_view uid) const override;
    base::Async<> FetchTeamData() override;

    const std::vector<TeamPublicInfo>& BrowsedTeams() const { return _browsedTeams; }  // the last that were not none
    base::Async<FoundTeams> BrowseTeams();
    base::Async<FoundTeams> SearchTeams(std::string query);
    base::Async<SocialResult> CreateTeam(TeamCreationData team);  // and takes its price
    void SettleFounding();  // of a team that a game has founded which ended before it knew
    base::Async<SocialResult> EditTeam(TeamCreationData team);
    base::Async<SocialResult> JoinTeam(std::string teamUid);
    base::Async<SocialResult> LeaveTeam(std::string teamUid);
    base::Async<SocialResult> AdminPlayer(std::string teamUid, TeamMemberInfo member);  // an admin becomes a member
    base::Async<SocialResult> KickPlayer(std::string teamUid, TeamMemberInfo member);

    // --- Helping each other. A second call while the first is on its way fails without a text

    bool CanAskForLives() const override;
    double GetRemainingTimeToAskLives() const override;
    base::Async<SocialResult> AskForLives() override;
    int AskForLivesCooldownPeriod() const;
    void SetAskForLivesCooldownPeriod(int seconds) { _askForLivesCooldownPeriod = seconds; }  // for testers

    bool CanNudgeTeamCoop() const override;
    double GetRemainingTimeToNudgeTeamEvent() const override;
    base::Async<SocialResult> NudgeTeamCoop() override;
    int NudgeCooldownPeriod() const;

    // The server keeps a receipt of each, by which the coins are paid a moment later, or after the next start.
    base::Async<SocialResult> SendHelp(ChatMessage request);
    base::Async<SocialResult> ClaimIap(ChatMessage gift);

private:
    void OnUpdate();
    void OnTeamChanged();
    void OnUnreadMessagesUpdated(int count);
    void BrowseAhead();
    base::Async<> AnswerLoginChallenge(std::string code);
    PBGame::PBPlayer& Record() const;

    std::string CurrentTeamUid() const;
    std::string OwnCountry() const;
    void Enter(const BCTeamData& team);
    void PayForFoundedTeam();
    void OnReachabilityChanged(bool isReachable);
    // The wish to leave is in the save until the server has said what came of it: whoever has left is not told that he
    // was removed.
    bool WishesToLeave() const;
    void SettleWishToLeave();
    // For when the answer to a change of teams was lost: only the server knows then whether it has happened.
    base::Async<> AskForOwnTeam();
    base::Async<SocialResult> Change(base::Async<BCTeamData> change, const char* errorKey);
    static base::Async<FoundTeams> Find(base::Async<std::vector<BCTeamData>> search);

    base::Async<SocialResult> CallTeam(ChatMessageRequest call, double PBGame::PBPlayer::* lastCall,
                                       const char* errorKey);
    void RestoreAskForLivesCooldown();
    void OnChatMessageUpdated(const ChatMessage& message);
    base::Async<> RefreshGifts();
    base::Async<> ApplyGifts(std::vector<BCEntity> entities);
    std::vector<std::string> TakeGifts(const std::vector<BCEntity>& entities);  // the ids of those that may go
    void PayForHelp();

    base::Ref<IContext> _context;
    base::Ref<IAccountManager> _account;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<ILivesManager> _lives;
    base::Ref<BrainCloudManager> _backend;
    base::Ref<BrainCloudChatManager> _chat;
    base::Ref<IConfig> _config;

    double _lastTeamDataFetchTime = 0;  // in real time
    bool _lastSocialModalOpeningFromTeamEvent = false;
    bool _isTeamInDoubt = false, _isFoundingTeam = false, _isLeavingTeam = false;
    std::optional<int> _askForLivesCooldownPeriod;
    std::vector<TeamPublicInfo> _browsedTeams;
    std::set<std::string> _underWay;  // the types of calls to the team, and the ids of messages that are being answered
};

}  // namespace Zelk
