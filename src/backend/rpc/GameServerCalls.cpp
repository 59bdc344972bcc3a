/*
 * Carries the game's dealings with its server: newer config tables, client issues, notifications
 * and watched films. Most calls become commands in the RpcCommandManager queue, and those that
 * cannot wait for its next flush call SendAll themselves. Config loading keeps its Async and the
 * time of asking, from which the waiting methods tell whether the server is silent. Film reports
 * bypass the queue: they are written to the preferences first and sent over the transport one by
 * one until the stored list is empty.
 */
#include "backend/rpc/GameServerCalls.h"

#include "backend/forms/RPCFactory.h"
#include "base/Clock.h"
#include "config/ConfigsLoader.h"
#include "core/context/GameHooks.h"
#include "core/device/Preferences.h"
#include "engine/assets/Assets.h"
#include "protocol/GameSettings.h"
#include "protocol/forms/FormPost.h"

namespace Zelk {

// One GameServerCalls object is registered under four types, so all who resolve any of them share
// its state, such as the film report in progress.
static base::Async<> SetupRpc(IncrementalContext& game) {
    const auto calls = std::make_shared<GameServerCalls>();
    game.AddServiceToRegister<RpcCommandManager>(std::make_shared<RpcCommandManager>());
    game.AddServiceToRegister<GameServerCalls>(calls);
    game.AddServiceToRegister<IClientIssues>(calls);
    game.AddServiceToRegister<INotificationServer>(calls);
    game.AddServiceToRegister<IAdRewardServer>(calls);
    game.RegisterContext();
    co_return;
}
START_STEP("SetupRpcCommand", SetupRpc);

// After all other hooks, so that what they have queued goes along.
static void TellOfLeaving(IContext& context) {
    // The hook can run in a context that has no command queue; then there is nothing to send.
    const auto commands = context.Find<RpcCommandManager>();
    if (!commands) return;
    commands->Send(RPC::LeavingApp());
    // The queue's own flush depends on further frames, which may not come once the game is in the
    // background.
    commands->SendAll();
}
GAME_HOOK(GoingToBackground, Last, TellOfLeaving);

static void TellOfLogout(IContext& context) {
    const auto commands = context.Find<RpcCommandManager>();
    if (!commands) return;
    RPC::Logout logout;
    logout.SessionId = context.Resolve<RpcComm>()->GetSessionId();
    commands->Send(logout);
    commands->SendAll();
}
GAME_HOOK(Ending, Last, TellOfLogout);

void GameServerCalls::InitializeByContext(IContext& context) {
    _context = &context;
    _commands = context.Resolve<RpcCommandManager>();
}

void GameServerCalls::SendLoadConfigsCommand(bool isStart) {
    // Each new request restarts the two seconds after which IsServerSilent gives up on the server.
    _lastAskedForConfigs = base::Clock::RealTime();
    _loadingConfigs = LoadConfigs(isStart);
}

base::Async<> GameServerCalls::UntilTablesHaveCome() {
    const auto loader = _context->Resolve<ConfigsLoader>();
    // The silence limit applies to the request alone. Once the loader is working on a message,
    // this waits until it has finished, however long that takes.
    const auto isOnItsWay = [&] { return !_loadingConfigs.IsDone() && !IsServerSilent(); };
    while (isOnItsWay() || loader->IsProcessingMessage()) co_await base::NextFrame();
}

bool GameServerCalls::IsServerSilent() const {
    constexpr double longestSilence = 2;
    // Asked at 10.0, this turns true at 12.0 if the request is still open, and false again when a
    // late answer ends it.
    return !_loadingConfigs.IsDone() && base::Clock::RealTime() >= _lastAskedForConfigs + longestSilence;
}

base::Async<> GameServerCalls::LoadConfigs(bool isStart) {
    const auto loader = _context->Resolve<ConfigsLoader>();
    RPC::Configs request;
    request.ClientConfigs = loader->GetExistingMetaConfigs();
    request.OnlyRequested = true;
    if (isStart) loader->SetWaitForRPCCallFlag(true);
    // The result is kept and awaited only after SendAll; awaiting it here would leave the command
    // queued until the next flush.
    auto sending = _commands->Send(std::move(request));
    _commands->SendAll();
    RPC::Configs reply = co_await sending;
    // Reached without a connection too, since a command ends as NoInternet and not with an
    // exception. Otherwise the loader would go on waiting.
    if (isStart) loader->SetWaitForRPCCallFlag(false);

    ConfigMessage message;
    // When the exchange fails, the reply is the request's own record, whose ConfigsResponse was
    // not filled here. The message still goes out, only without tables. Entries without a table
    // are left out as well.
    for (auto& [name, table] : reply.ConfigsResponse) {
        if (table) message.configs[name] = std::move(*table);
    }
    _context->Resolve<GameMessenger>()->TriggerMessage(message);
}

void GameServerCalls::Report(const std::string& text) {
    RPC::ClientIssue issue;
    issue.Message = text;
    _commands->Send(issue);
}

void GameServerCalls::SaveNotificationToken(const std::string& token, const std::string& fcmToken) {
    _context->Resolve<RPCService>()->Send(RPCFactory::SaveNotificationToken(token, fcmToken));
}

void GameServerCalls::ScheduleNotifications(std::vector<RPC::NotificationData> notifications) {
    RPC::ScheduleNotifications schedule;
    schedule.Notifications = std::move(notifications);
    _commands->Send(std::move(schedule));
    _commands->SendAll();
}

// The viewers of films of which the server has not heard, each with a blank behind: a game that ends in a tunnel must
// not forget that the player has watched one.
static constexpr const char* unreportedFilmsKey = "Ads/UnreportedFilms";

base::Async<> GameServerCalls::ReportWatchedVideo(std::string userId) {
    const auto preferences = _context->Resolve<Preferences>();
    // The film is stored before the attempt to report it, so a failure below loses nothing. The
    // list may name a viewer twice, once per film, and an id must not contain a blank, because the
    // first blank ends an entry.
    preferences->SetString(unreportedFilmsKey, preferences->GetString(unreportedFilmsKey) + userId + " ");
    preferences->Save();
    const bool isHeard = co_await HaveHeardOfAllVideos();
    if (!isHeard) throw base::Unavailable("the game server has not heard of the film");
}

base::Async<bool> GameServerCalls::HaveHeardOfAllVideos() {
    // Callers that arrive during a run join it; a second run beside it would report the same first
    // entry twice.
    if (_reportingFilms.IsDone()) _reportingFilms = ReportFilms();
    const auto reporting = _reportingFilms;
    co_await reporting;
    // The answer covers the whole list: a film left over from earlier makes it false, even if the
    // caller's own was the last one added.
    co_return _context->Resolve<Preferences>()->GetString(unreportedFilmsKey).empty();
}

base::Async<> GameServerCalls::ReportFilms() {
    const auto preferences = _context->Resolve<Preferences>();
    for (std::string viewers; !(viewers = preferences->GetString(unreportedFilmsKey)).empty();) {
        HttpRequest report{.path = FormPost::WatchedVideoPath,
                           .body = FormPost::WatchedVideoReport(*engine::Asset<GameSettings>("Game"),
                                                                viewers.substr(0, viewers.find(' ')))};
        const HttpReply reply = co_await _context->Resolve<ITransport>()->Send(std::move(report));
        // So 200 and 404 both take the film off the list, while 0 and 503 leave it there for a
        // later run.
        const bool isAnswered = reply.status > 0 && reply.status < 500;  // perhaps by a no: the account may be gone
        if (!isAnswered) co_return;
        // The list is read again because films may have been added during the request. If "a b "
        // has become "a b c ", cutting the first entry leaves "b c "; writing back the older copy
        // would lose c.
        viewers = preferences->GetString(unreportedFilmsKey);
        preferences->SetString(unreportedFilmsKey, viewers.substr(viewers.find(' ') + 1));
    }
}

}  // namespace Zelk
