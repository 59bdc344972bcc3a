/*
 * Keeps the game's session with the backend and carries its calls. RequestFor builds a request
 * with the session id in a header, Exchange renews an ended session and repeats the call once, and
 * ExchangeOnce sends, measures and reads it. These share _sessionId and the flags beside it: a
 * sign-in or a renewal puts a new session there, and ProcessError marks its loss. WatchClock runs
 * each frame and asks for the server's time again when the device's clock has jumped.
 */
#include "backend/braincloud/BrainCloudManager.h"

#include "backend/rpc/RpcComm.h"
#include "base/Frame.h"
#include "config/CurrentBundleVersion.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/metrics/NetworkMetricsManager.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/GameFacts.h"
#include "core/device/MultiDevice.h"
#include "core/log/BDebug.h"
#include "core/log/ShortId.h"
#include "core/messages/MessageDispatcher.h"
#include "core/states/Finally.h"
#include "core/text/LanguageHelper.h"
#include "engine/assets/Assets.h"
#include "player/Ownership.h"
#include "player/SaveMemory.h"
#include "protocol/backend/OrdinaryRefusals.h"
#include "protocol/backend/SaveHeader.h"
#include "protocol/backend/Teams.h"

#include <fmt/format.h>
#include <openssl/sha.h>

namespace Zelk {

SERVICE(BrainCloudManager).After("RPCService").MadeBy([](IContext&) {
    return std::make_shared<BrainCloudManager>(*engine::Asset<GameSettings>("Game"));
});

namespace {

constexpr const char* profileIdKey = "BC/ProfileId";
constexpr double smallestClockJump = 2;  // seconds

// The password is worked out from the user id alone, so the same id gives the same one on another
// device. It is the SHA-1 digest as upper-case hex pairs with dashes: bytes 0x0A 0xFF give 0A-FF,
// and all 20 make 59 characters. Another format would no longer match existing accounts.
std::string PasswordOf(const std::string& userId) {
    unsigned char digest[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(userId.data()), userId.size(), digest);
    return fmt::format("{:02X}", fmt::join(digest, "-"));
}

// Stays the same until the clock is set. With the clock at 1000 and the stopwatch at 40 it is 960,
// a second later 1001 - 41 is still 960, and a clock set an hour ahead makes it 4560.
double ClockAgainstStopwatch() {
    return std::chrono::duration<double>(base::Clock::Now().time_since_epoch()).count() - base::Clock::Stopwatch();
}

void ReadReply(const EndpointInfo& endpoint, const HttpReply& reply, const base::Type& type, void* result) {
    // Both cases get the reason TimeOut, so callers that test for it also cover a missing
    // connection.
    if (reply.status == 0) {
        throw BackendError(BackendError::ClientStatus, BrainCloudError::TimeOut,
                           reply.timedOut ? "the server has not answered in time" : "no connection");
    }
    try {
        Envelope::Open(endpoint, reply.body, type, result);
    } catch (const base::BadData& error) {
        // A refusal whose body is no envelope, such as a 502 with an HTML page, keeps its own
        // status. Only under a successful status is it a fault in the data.
        if (!reply.Succeeded()) throw BackendError(reply.status, BrainCloudError::Unknown, "refused");
        JsonConvertExtensions::HandleDeserializationException(error, endpoint.name, type);
        throw BackendError(BackendError::ClientStatus, BrainCloudError::Unknown, "the reply cannot be read");
    }
}

// The caller tells the player, and nobody else need know.
bool IsOrdinary(const EndpointInfo& endpoint, const BackendError& error) {
    if (&endpoint == &Backend::SendHelp) {
        return error.Is(BCSendHelpError::TooLate) || error.Is(BCSendHelpError::NotInTeam) ||
               error.Is(BCSendHelpError::MemberDoesntExists);
    }
    if (&endpoint == &Backend::SignOut) return error.Is(BrainCloudError::NoSuchScript);  // at an older server
    return error.Is(PeriodRefused) || error.Is(Overtaken) || error.Is(BrainCloudError::GroupIsFull) ||
           error.Is(BrainCloudError::RemovedFromGroup) || error.Is(BrainCloudError::NoSuchGroup);
}

}  // namespace

void BrainCloudManager::InitializeByContext(IContext& context) {
    _transport = context.Resolve<ITransport>();
    _multiDevice = context.Resolve<MultiDevice>();
    _preferences = context.Resolve<Preferences>();
    _sessionId = _preferences->GetString(RpcComm::BackendSessionKey);  // tells that this device has been signed in
    _dispatcher = context.Resolve<MessageDispatcher>();
    _metrics = context.Find<NetworkMetricsManager>();
    _isDebugBuild = context.Resolve<GameFacts>()->flags.ZelkDebug;
    _clockAgainstStopwatch = ClockAgainstStopwatch();
    base::Frame::Update.Add(this, &BrainCloudManager::WatchClock);
}

void BrainCloudManager::ReleaseByContext(IContext&) {
    base::Frame::Update.Remove(this, &BrainCloudManager::WatchClock);
    _polling.Stop();
}

// --- The session

void BrainCloudManager::TakeSession(const std::string& sessionId) {
    _sessionId = sessionId;
    _preferences->SetString(RpcComm::BackendSessionKey, sessionId);
}

BCAuthInput BrainCloudManager::CredentialsOf(const std::string& userId) const {
    return {.appId = _settings.brainCloudAppId,
            .secretKey = _settings.secretKey,
            .appVersion = CurrentBundleVersion::GetVersion(),
            .externalId = userId,
            .authenticationToken = PasswordOf(userId),
            .countryCode = _multiDevice->GetCountryCode(),
            .languageCode = LanguageHelper::GetISOCodeFromSystemLanguageEx(*_preferences)};
}

base::Async<BCAuthData> BrainCloudManager::RequestAuthentication(std::string profile, int maxLevel,
                                                                 std::string serverId) {
    // Thrown ahead of the try block, so the flags of the sign-in under way are not touched.
    if (_isAuthenticating) {
        throw BackendError(BackendError::ClientStatus, BackendError::NotAuthenticated, "a sign-in is under way");
    }
    const std::string userId = _multiDevice->GetUserId();
    CrashLoggerService::Log("[Braincloud] Auth with externalId userId:" + ShortId(userId));
    if (userId.find('-') != std::string::npos) {
        BDebug::LogError(LogCat::General, "UserID not Rave Format :${}", ShortId(userId));
    }
    BCAuthInput input = CredentialsOf(userId);
    input.extraJson = BCAuthExtraData{{std::move(profile)}, {maxLevel}};
    input.serverId = serverId;
    _sessionId = _preferences->GetString(RpcComm::BackendSessionKey);  // that of this server

    BCAuthData reply;
    try {
        _isAuthenticating = true;
        // Lowered on each way out of the try block. Nothing is awaited between there and
        // TakeSession, so a call that waits for this flag in Exchange finds the new session in
        // place.
        const Finally end([this] { _isAuthenticating = false; });
        reply = co_await Send(Backend::Authenticate, input);
        // A server that signs in without giving an id gets this one, so that the comparison below
        // turns it away too when a certain server was asked for.
        if (reply.ServerId.empty() && !reply.sessionId.empty()) reply.ServerId = namelessServer;
        if (!serverId.empty() && !reply.ServerId.empty() && reply.ServerId != serverId) {
            reply.sessionId.clear();  // a nameless one has not looked whom the game has meant
            _isAuthenticated = false;
            co_return reply;
        }
        if (reply.sessionId.empty() || reply.profileId.empty()) {
            throw BackendError(BackendError::ClientStatus, BrainCloudError::Unknown, "the reply has no session");
        }
    } catch (const BackendError& error) {
        const bool isUnanswered = error.Is(BrainCloudError::TimeOut);  // playing offline is no fault
        base::Log(isUnanswered ? base::LogLevel::Warning : base::LogLevel::Error,
                  fmt::format("Auth failed. error={} code={}", error.what(), error.ReasonCode));
        _isAuthenticated = false;
        throw;
    }
    // All this comes before OnAuthenticationFinished, because a listener may make calls at once,
    // and ExchangeOnce refuses checked ones while nobody counts as signed in.
    TakeSession(reply.sessionId);
    _signedInUserId = userId;
    _serverId = reply.ServerId;
    _preferences->SetString(profileIdKey, reply.profileId);
    _isAuthenticated = true;
    _sessionExpired = false;
    // Lives are counted right after a login, which must not happen by a device's clock that was set forward.
    if (reply.server_time > 0) base::Clock::SetServerTime(base::Moment(std::chrono::milliseconds(reply.server_time)));
    OnAuthenticationFinished.Guarded();
    SyncTimeManager().Then([](const auto& synced) { synced.Error(); });
    co_return reply;
}

base::Async<std::optional<int>> BrainCloudManager::ProgressOf(std::string userId) {
    // Signs in as that user without keeping the session. With forceCreate off no account comes
    // into being, and the refusal WrongPassword is taken to mean that there is none.
    BCAuthInput input = CredentialsOf(userId);
    input.forceCreate = false;
    try {
        const BCAuthData reply = co_await Send(Backend::Authenticate, input);
        co_return reply.StoredMaxLevel;
    } catch (const BackendError& error) {
        if (!error.Is(BrainCloudError::WrongPassword)) throw;
        co_return std::nullopt;
    }
}

void BrainCloudManager::Reconnect() {
    RenewSession().Then([](const auto& renewed) {
        if (renewed.Error()) BDebug::LogWarning(LogCat::Login, "the session was not renewed");
    });
}

base::Async<> BrainCloudManager::RenewSession() {
    // One renewal serves all who ask while it runs: if three calls find their session ended
    // together, a single Authenticate goes out and all three await it.
    if (_renewal.IsDone()) _renewal = TakeNewSession();
    return _renewal;
}

base::Async<> BrainCloudManager::TakeNewSession() {
    // Ends without an error though nothing was renewed, so whoever needs a new session must
    // compare _sessionId, as Exchange does.
    if (_signedInUserId.empty() || _isAuthenticating) co_return;
    const std::string before = _sessionId;
    BCAuthInput input = CredentialsOf(_signedInUserId);
    input.forceCreate = false;
    input.serverId = _serverId;
    const BCAuthData reply = co_await Send(Backend::Authenticate, input);
    // If a full sign-in has put another session in place meanwhile, this reply is out of date and
    // must not replace it.
    if (_sessionId != before || reply.sessionId.empty()) co_return;
    TakeSession(reply.sessionId);
    _isAuthenticated = true;
}

base::Async<bool> BrainCloudManager::SignOut() {
    try {
        co_await SendSurely(Backend::SignOut);
    } catch (const BackendError& error) {
        if (!error.Is(BrainCloudError::NoSuchScript)) co_return false;
    }
    _signedInUserId.clear();
    _isAuthenticated = false;
    co_return true;
}

void BrainCloudManager::Logout() {
    _signedInUserId.clear();
    _preferences->DeleteKey(profileIdKey);
    _preferences->DeleteKey(RpcComm::BackendSessionKey);
}

std::string BrainCloudManager::ProfileId() const { return _preferences->GetString(profileIdKey); }

void BrainCloudManager::OnScreenChangeStarted() {
    // _sessionExpired is lowered only by RequestAuthentication, so the event comes again at the
    // next change of screens if nobody has signed in by then.
    if (_sessionExpired && !_isAuthenticating) _dispatcher->TriggerEvent(SessionRenewEvent{});
}

base::Async<> BrainCloudManager::SyncTimeManager() {
    const BCTimeData time = co_await Send(Backend::ReadServerTime);
    if (time.ServerTime <= 0) throw BackendError(BackendError::ClientStatus, BrainCloudError::Unknown, "no time");
    const base::Moment now{std::chrono::milliseconds(time.ServerTime)};
    base::Clock::SetServerTime(now);
    OnServerTime.Guarded(base::Clock::ServerNow());
}

// Somebody has set the clock. Only the server can tell whether it is right now.
void BrainCloudManager::WatchClock() {
    // The new reading replaces the old one each frame, so a jump is seen once and slow drift does
    // not add up to one. From 960 to 4560 the difference of 3600 asks for the time; the next frame
    // compares 4560 with 4560.
    const double before = std::exchange(_clockAgainstStopwatch, ClockAgainstStopwatch());
    if (std::abs(_clockAgainstStopwatch - before) < smallestClockJump || !_isAuthenticated) return;
    SyncTimeManager().Then([](const auto& synced) { synced.Error(); });
}

// --- Any call

HttpRequest BrainCloudManager::RequestFor(const EndpointInfo& endpoint, std::string body) const {
    HttpRequest request{.path = endpoint.Path(), .body = std::move(body)};
    if (!_sessionId.empty()) request.headers[BrainCloudConstants::SessionHeader] = _sessionId;
    if (&endpoint == &Backend::SaveGame || &endpoint == &Backend::Authenticate) {
        const std::string untouched = SaveMemory(*_preferences).UntouchedSave();
        if (!untouched.empty()) request.headers[BrainCloudConstants::UntouchedSaveHeader] = untouched;
    }
    return request;
}

// A session may have ended unnoticed. Then the server has done nothing, and gets the call once more with a new one.
base::Async<> BrainCloudManager::Exchange(const EndpointInfo* endpoint, HttpRequest request, const base::Type* type,
                                          std::shared_ptr<void> result) {
    // RenewSession itself sends Authenticate through here. Without this way out, a refused one
    // would wait for the renewal it belongs to and never end.
    if (endpoint == &Backend::Authenticate) co_return co_await ExchangeOnce(endpoint, request, type, result);
    const std::string session = _sessionId;
    // Kept for later because C++ allows no co_await inside a handler.
    std::optional<BackendError> loss;
    try {
        co_return co_await ExchangeOnce(endpoint, request, type, result);
    } catch (const BackendError& error) {
        if (!error.Is(BrainCloudError::SessionExpired) && !error.Is(BrainCloudError::NoSession)) throw;
        loss = error;
    }
    while (_isAuthenticating) co_await base::NextFrame();
    // Nobody else has got a new session yet. Had a sign-in changed it from A to B, the call would
    // just go out again with B.
    if (_sessionId == session) {
        try {
            co_await RenewSession();
        } catch (const BackendError& error) {
            // The caller learns that nobody answers. Other refusals are dropped here, and the
            // first loss is thrown below.
            if (error.Is(BrainCloudError::TimeOut)) throw;
        }
    }
    if (_sessionId == session) throw *loss;
    // Only the session changes: body and request id are still those of the first attempt, which
    // was given a copy. A second failure goes to the caller.
    request.headers[BrainCloudConstants::SessionHeader] = _sessionId;
    co_await ExchangeOnce(endpoint, request, type, result);
}

base::Async<> BrainCloudManager::ExchangeOnce(const EndpointInfo* endpoint, HttpRequest request, const base::Type* type,
                                              std::shared_ptr<void> result) {
    // After a lost session the call still goes out, because only the server's refusal makes
    // Exchange renew the session.
    if (endpoint->check == EndpointInfo::Checked && !_isAuthenticated && !_sessionExpired) {
        throw BackendError(BackendError::ClientStatus, BackendError::NotAuthenticated, "nobody is signed in");
    }
    const std::string session = _sessionId;
    NetworkMetricsManager::Request measured{endpoint->name, request.method, _metrics ? _metrics->Now() : base::Moment(),
                                            200, request.body.size()};
    constexpr double slowestUpload = 200'000;  // bytes a second
    // One second more for each full 200,000 bytes: a body of 150,000 gets the usual time, one of
    // 1,000,000 gets 5 seconds on top.
    const double timeout = ITransport::usualTimeout + std::floor(double(request.body.size()) / slowestUpload);
    auto sent = request.headers.contains(RequestIdHeader) ? SendUntilAnswered(std::move(request), timeout)
                                                          : _transport->Send(std::move(request), timeout);
    const HttpReply reply = co_await sent;
    measured.responseSize = reply.body.size();
    // Runs when the function is left, so it reports the reason code that the handler below writes
    // in place of 200.
    const Finally report([&] {
        if (_metrics && endpoint->kind != EndpointInfo::Operation) _metrics->ReportHttpRequest(measured);
    });
    try {
        ReadReply(*endpoint, reply, *type, result.get());
    } catch (const BackendError& error) {
        measured.statusCode = error.ReasonCode;
        // An ordinary refusal is only a warning, a failed Authenticate is left to its sender, and
        // the rest goes to ProcessError. The caller gets the error in each case.
        if (IsOrdinary(*endpoint, error)) {
            BDebug::LogWarning(LogCat::General, "{}: {}", endpoint->name, error.what());
        } else if (endpoint != &Backend::Authenticate && session == _sessionId) {
            ProcessError(error);  // what has happened to an earlier session says nothing about this one
        }
        throw;
    }
}

// At least twice, and for some seconds. The request keeps its id.
base::Async<HttpReply> BrainCloudManager::SendUntilAnswered(HttpRequest request, double timeout) {
    constexpr double patience = 5;
    const double end = base::Clock::RealTime() + patience;
    for (double pause = 1;; pause *= 2) {
        auto sent = _transport->Send(request, timeout);
        HttpReply reply = co_await sent;
        // Any status but 0 is an answer, even a refusal. Attempts that fail at once go out at 0,
        // 1, 3 and 7 seconds. If the first alone outlasts the 5 seconds, pause > 1 still grants a
        // second.
        if (reply.status != 0 || (pause > 1 && base::Clock::RealTime() >= end)) co_return reply;
        co_await base::RealSeconds(pause);
    }
}

void BrainCloudManager::ProcessError(const BackendError& error) {
    if (error.Is(BrainCloudError::SessionExpired) || error.Is(BrainCloudError::NoSession) ||
        error.Is(BrainCloudError::ClientDisabled)) {
        if (_isAuthenticating) return;
        // With this set, checked calls still pass ExchangeOnce, and OnScreenChangeStarted sends
        // its event.
        _sessionExpired = true;
        _isAuthenticated = false;
        return;
    }
    if (error.Is(BrainCloudError::ErrorCodeRTTClosed) && error.Status == 400) return;
    // Silence is expected while offline; it is logged only when the network seems to be there.
    if (error.Is(BrainCloudError::TimeOut) && !(Connectivity::Reachable && Network::IsOnline)) return;
    BDebug::LogError(LogCat::General, "BC Manager failed {} code={} error={} cbObject:", error.Status, error.ReasonCode,
                     error.what());
}

}  // namespace Zelk
