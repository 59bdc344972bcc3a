#pragma once

#include "backend/transport/ITransport.h"
#include "base/Clock.h"
#include "base/Event.h"
#include "core/context/IContext.h"
#include "core/device/Guid.h"
#include "protocol/GameSettings.h"
#include "protocol/backend/Accounts.h"
#include "protocol/backend/Envelope.h"
#include "protocol/json/JsonConvertExtensions.h"

namespace Zelk {

class MessageDispatcher;
class MultiDevice;
class NetworkMetricsManager;
class Preferences;
struct BCFileUploadedResponse;
struct BCIapData;
struct BCPostDynamicScoreInput;
struct BCPush;
struct BCRTTChatResponse;
struct BCRTTPresenceResponse;

// The session is lost and a screen is changing: the time for the account to sign in again.
struct SessionRenewEvent {};

// The game's session with the backend. What can be asked stands in protocol/backend, each call beside its records:
//
//     try {
//         BCUserRaceData race = co_await _backend->Send(Backend::JoinRaceEvent, eventUid, stageId, sortOrder);
//     } catch (const BackendError& error) { … error.Status, error.ReasonCode … }
//
// Every call ends, and fails only with a BackendError, which has been logged already if it is worth that.
class BrainCloudManager : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    template <class Result>
    using Reply = base::Async<std::conditional_t<std::is_same_v<Result, BCNothing>, void, Result>>;

    explicit BrainCloudManager(GameSettings settings) : _settings(std::move(settings)) {}
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;

    // --- The session

    // Signs in as the user of this device. `profile` is JSON. Fails at once while another sign-in is under way. A
    // server other than the one named lets nobody in, and only tells its own id.
    base::Async<BCAuthData> RequestAuthentication(std::string profile, int maxLevel, std::string serverId = {});
    // How many levels the stored save of that user has won; nothing if there is no such user. It changes nothing for
    // anybody.
    base::Async<std::optional<int>> ProgressOf(std::string userId);
    // A new session for whoever has signed in last, after a long pause. Nothing is told of how it goes. A call that
    // finds its session ended does the same, and is sent once more.
    void Reconnect();
    // Nothing more is asked for whoever has signed in last, also by somebody who has copied a session of this device.
    // False if no server has answered; then all goes on.
    base::Async<bool> SignOut();
    // Forgets him here.
    void Logout();
    // To be called when a change of screens starts; it sends the SessionRenewEvent if one is due.
    void OnScreenChangeStarted();

    bool IsAuthenticated() const { return _isAuthenticated; }
    bool SessionExpired() const { return _sessionExpired; }
    std::string ProfileId() const;  // also offline, once there has been a sign-in
    const std::string& SessionId() const { return _sessionId; }
    base::Event<> OnAuthenticationFinished;

    // Sets Clock::ServerNow. It runs by itself after each sign-in, and when the device's clock has jumped.
    base::Async<> SyncTimeManager();
    base::Event<base::Moment> OnServerTime;

    // --- Any call

    // The arguments are the fields of the call's body in their order, or the body itself.
    template <class Body, class Result, class... Fields>
    Reply<Result> Send(const Endpoint<Body, Result>& endpoint, Fields&&... fields) {
        const Body body{std::forward<Fields>(fields)...};
        return Ask<Result>(&endpoint, RequestFor(endpoint, JsonConvertExtensions::SerializeObject(body)));
    }
    // The same for what a player does to others. If nobody answers, it is sent again before that counts as a failure:
    // perhaps only the answer was lost, and the server knows a repeat.
    template <class Body, class Result, class... Fields>
    Reply<Result> SendSurely(const Endpoint<Body, Result>& endpoint, Fields&&... fields) {
        const Body body{std::forward<Fields>(fields)...};
        HttpRequest request = RequestFor(endpoint, JsonConvertExtensions::SerializeObject(body));
        request.headers[RequestIdHeader] = NewGuid();
        return Ask<Result>(&endpoint, std::move(request));
    }
    // The same as Send for a caller who does not care how it goes.
    template <class Body, class Result, class... Fields>
    void Tell(const Endpoint<Body, Result>& endpoint, Fields&&... fields) {
        Send(endpoint, std::forward<Fields>(fields)...).Then([](const auto& reply) { reply.Error(); });
    }

    // Marks the session as lost, or logs the failure, or passes over it.
    void ProcessError(const BackendError& error);

    // --- Calls that are more than one Send

    base::Async<BCTeamData> CreateGroup(std::string name, bool isPublic, BCGroupSummaryData summary);
    base::Async<BCTeamData> EditGroup(std::string teamUid, std::string name, bool isPublic, BCGroupSummaryData summary);
    base::Async<BCTeamData> FetchTeamInfo(std::string teamUid);
    base::Async<BCTeamData> ToggleAdminPrivileges(std::string teamUid, std::string memberUid, bool isLeader);
    base::Async<BCTeamData> KickPlayerFromGroup(std::string teamUid, std::string memberUid);
    base::Async<> LeaveGroup(std::string teamUid);
    base::Event<const std::string&> OnLeavingGroup;  // the time for the chat to disconnect from the team's channel
    std::string GetChannelIdForTeam(const std::string& teamUid) const;
    // Why it has failed; nothing if the help was given.
    base::Async<std::optional<BCSendHelpError>> SendHelp(BCSendHelpData help);

    // `receipt` is the store's JSON. What comes back has a summary with details.
    base::Async<BCIapData> ValidateIap(std::string storeSpecificId, std::string transactionId, std::string receipt);
    base::Async<> PostScoreToLeaderboard(std::string leaderboardId, int score, std::string otherData = {});
    base::Async<> PostScoreToDynamicLeaderboardUtc(BCPostDynamicScoreInput post);
    void DebugAddCurrency(const std::string& uid, int64_t value, bool reset);
    // The address that comes back can be given to ImageContentCacheSystem.
    base::Async<BCFileUploadedResponse> UploadFileFromMemory(std::string cloudPath, std::string name,
                                                             std::string bytes);

    // --- Pushes

    base::Async<> EnableRTT();
    void DisableRTT();
    bool IsRTTEnabled() const { return !_polling.IsDone(); }
    base::Event<const BCRTTChatResponse&> RTTChatCallbackReceived;
    base::Event<const BCRTTPresenceResponse&> RTTPresenceCallbackReceived;

private:
    template <class Result>
    Reply<Result> Ask(const EndpointInfo* endpoint, HttpRequest request) {
        auto result = std::make_shared<Result>();
        auto asked = Exchange(endpoint, std::move(request), &base::TypeOf<Result>(), result);
        co_await asked;
        if constexpr (!std::is_same_v<Result, BCNothing>) co_return std::move(*result);
    }

    HttpRequest RequestFor(const EndpointInfo& endpoint, std::string body) const;
    base::Async<> Exchange(const EndpointInfo* endpoint, HttpRequest request, const base::Type* type,
                           std::shared_ptr<void> result);
    base::Async<> ExchangeOnce(const EndpointInfo* endpoint, HttpRequest request, const base::Type* type,
                               std::shared_ptr<void> result);
    base::Async<HttpReply> SendUntilAnswered(HttpRequest request, double timeout);
    void TakeSession(const std::string& sessionId);
    BCAuthInput CredentialsOf(const std::string& userId) const;
    base::Async<> RenewSession();
    base::Async<> TakeNewSession();
    void WatchClock();
    base::Async<> Poll(int64_t received);
    void Deliver(const BCPush& push);

    const GameSettings _settings;
    base::Ref<ITransport> _transport;
    base::Ref<MultiDevice> _multiDevice;
    base::Ref<Preferences> _preferences;
    base::Ref<MessageDispatcher> _dispatcher;
    base::Ref<NetworkMetricsManager> _metrics;
    bool _isDebugBuild = false;

    std::string _sessionId, _signedInUserId, _serverId;
    bool _isAuthenticated = false, _isAuthenticating = false, _sessionExpired = false;
    double _clockAgainstStopwatch = 0;  // seconds
    base::Async<> _polling, _renewal;
    int _rttSwitches = 0;
};

}  // namespace Zelk
