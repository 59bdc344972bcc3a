#include "backend/rpc/GameServerCalls.h"

#include "backend/forms/RPCFactory.h"
#include "base/Clock.h"
#include "config/ConfigsLoader.h"
#include "core/context/GameHooks.h"
#include "engine/assets/Assets.h"
#include "protocol/GameSettings.h"
#include "protocol/forms/FormPost.h"

namespace Zelk {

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
    const auto commands = context.Find<RpcCommandManager>();
    if (!commands) return;
    commands->Send(RPC::LeavingApp());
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
    _lastAskedForConfigs = base::Clock::RealTime();
    _loadingConfigs = LoadConfigs(isStart);
}

base::Async<> GameServerCalls::UntilTablesHaveCome() {
    const auto loader = _context->Resolve<ConfigsLoader>();
    const auto isOnItsWay = [&] { return !_loadingConfigs.IsDone() && !IsServerSilent(); };
    while (isOnItsWay() || loader->IsProcessingMessage()) co_await base::NextFrame();
}

bool GameServerCalls::IsServerSilent() const {
    constexpr double longestSilence = 2;
    return !_loadingConfigs.IsDone() && base::Clock::RealTime() >= _lastAskedForConfigs + longestSilence;
}

base::Async<> GameServerCalls::LoadConfigs(bool isStart) {
    const auto loader = _context->Resolve<ConfigsLoader>();
    RPC::Configs request;
    request.ClientConfigs = loader->GetExistingMetaConfigs();
    request.OnlyRequested = true;
    if (isStart) loader->SetWaitForRPCCallFlag(true);
    auto sending = _commands->Send(std::move(request));
    _commands->SendAll();
    RPC::Configs reply = co_await sending;
    if (isStart) loader->SetWaitForRPCCallFlag(false);

    ConfigMessage message;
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

base::Async<> GameServerCalls::ReportWatchedVideo(std::string userId) {
    HttpRequest report{.path = FormPost::WatchedVideoPath,
                       .body = FormPost::WatchedVideoReport(*engine::Asset<GameSettings>("Game"), userId)};
    const HttpReply reply = co_await _context->Resolve<ITransport>()->Send(std::move(report));
    if (reply.Succeeded()) co_return;
    _unreportedViewers.push_back(std::move(userId));
    throw base::Unavailable("the game server has not heard of the film");
}

base::Async<bool> GameServerCalls::HaveHeardOfAllVideos() {
    for (std::string& viewer : std::exchange(_unreportedViewers, {})) {
        try {
            co_await ReportWatchedVideo(std::move(viewer));
        } catch (const base::Unavailable&) {  // it is in the list again
        }
    }
    co_return _unreportedViewers.empty();
}

}  // namespace Zelk
