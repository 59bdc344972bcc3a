// Analytics and crash reporting through the life of a game: from its start, over the login and each pause, to its end.
#include "app/monitors/AnalyticsStartup.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "config/IConfig.h"
#include "config/tables/System.h"
#include "core/analytics/FunnelTracker.h"
#include "core/analytics/metrics/LoadingTimeMetricsManager.h"
#include "core/analytics/metrics/NetworkMetricsManager.h"
#include "core/analytics/metrics/OfflineSessionTrackingManager.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/GameFacts.h"
#include "core/device/MemoryTracker.h"
#include "core/device/MultiDevice.h"
#include "engine/app/Application.h"
#include "engine/assets/Assets.h"
#include "player/IAccountManager.h"
#include "protocol/GameSettings.h"
#include "services/analytics/AmplitudeWrapper.h"
#include "services/analytics/AppsFlyerWrapper.h"
#include "services/analytics/BugsnagWrapper.h"
#include "services/analytics/FirebaseCrashlyticsWrapper.h"
#include "services/analytics/LumenportAnalyticsWrapper.h"
#include "services/liveops/LeanplumManager.h"
#include "services/platform/VantorManager.h"

namespace Zelk {

// The helper is made first because the three managers after it take a reference to it.
// RegisterAnalytics later resolves the helper and the performance metrics from the game, so both
// must have been added by then.
void AddMeasuringServices(ContextBase& game, const std::filesystem::path& writableFolder) {
    const auto metrics = std::make_shared<MetricsManagerHelper>();
    game.AddServiceToRegister<MetricsManagerHelper>(metrics);
    game.AddServiceToRegister<NetworkMetricsManager>(std::make_shared<NetworkMetricsManager>(*metrics));
    game.AddServiceToRegister<LoadingTimeMetricsManager>(std::make_shared<LoadingTimeMetricsManager>(*metrics));
    game.AddServiceToRegister<OfflineSessionTrackingManager>(std::make_shared<OfflineSessionTrackingManager>(*metrics));
    game.AddServiceToRegister<FPSTracker>(std::make_shared<FPSTracker>());
    game.AddServiceToRegister<PerformanceMetricsManager>(std::make_shared<PerformanceMetricsManager>());
    game.AddServiceToRegister<FunnelTracker>(std::make_shared<FunnelTracker>(writableFolder));
    const auto memory = std::make_shared<MemoryTracker>();
    // Attached while the tracker is still in hand, with a plain pointer; the shared pointer given
    // to the game on the next line is what keeps the tracker alive.
    engine::Application::LowMemory.Add(memory.get(), &MemoryTracker::OnLowMemory);
    game.AddServiceToRegister<MemoryTracker>(memory);
}

namespace {

// Crash logging comes up before the analytics sinks, so that trouble while those are made can
// already be reported. In both groups the services are added first and initialized afterwards.
base::Async<> RegisterAnalytics(IncrementalContext& game) {
    const GameSettings keys = *engine::Asset<GameSettings>("Game");
    const auto facts = game.Resolve<GameFacts>();
    auto& performance = *game.Resolve<PerformanceMetricsManager>();

    CrashLoggerService::AddService(std::make_shared<FirebaseCrashlyticsWrapper>(game));
    CrashLoggerService::AddService(std::make_shared<BugsnagWrapper>(facts->writableFolder, keys.crashReportingKey,
                                                                    *game.Resolve<MetricsManagerHelper>()));
    CrashLoggerService::Initialize();
    // Nothing but the user id is told here. TellAnalyticsOfPlayer does it again with the highest
    // passed level and the profile id, once the player is ready.
    CrashLoggerService::InitializeUser({.UserId = game.Resolve<MultiDevice>()->GetUserId()});

    // Refers into keys, which is a local copy and so lives as long as this step. Debug games
    // report under a key of their own.
    const std::string& productKey = facts->flags.ZelkDebug ? keys.productAnalyticsDebugKey : keys.productAnalyticsKey;
    Analytics::AddService(std::make_shared<AmplitudeWrapper>(facts->writableFolder, productKey, performance));
    Analytics::AddService(std::make_shared<LumenportAnalyticsWrapper>(game));
    Analytics::AddService(Share<LeanplumManager>(game));
    Analytics::AddService(std::make_shared<AppsFlyerWrapper>());
    Analytics::InitializeAsync();  // takes a frame for each sink, beside the next steps: the login is far behind them
    co_return;
}
START_STEP("RegisterAnalyticsCommand", RegisterAnalytics);

void TellAnalyticsOfPlayer(IContext& context) {
    const std::string userId = context.Resolve<MultiDevice>()->GetUserId();
    Analytics::InitializeWithContext(context);
    Analytics::SetUserId(userId);
    CrashLoggerService::InitializeUser({userId, context.Resolve<IAccountManager>()->Profile().HighestPassedLevelId(),
                                        context.Resolve<BrainCloudManager>()->ProfileId()});
    const auto publisher = context.Resolve<VantorManager>();
    Analytics::SetUserProperty("vantor_uid", publisher->vantorUDID());
    const float share = context.Resolve<IConfig>()->GetDefault<SystemConfig>()->DetailedAnalyticsUsersPercent;
    // The remainder runs from 0 to 99 and stays the same for a player, so nobody drifts in and out
    // of the detailed group. With a share of 10, user 1207 has place 7 and is in, while user 1210
    // has place 10 and is out. The comparison is strict, so a share of 0 takes nobody and a share
    // of 100 everybody.
    const auto place = float(publisher->userID() % 100);
    context.Resolve<MetricsManagerHelper>()->SetDetailedAnalytics(share > place);
}
// Comes first, so that what later hooks log already goes out under the right user.
GAME_HOOK(PlayerReady, First, TellAnalyticsOfPlayer);

void TellAnalyticsOfPause(IContext& context, bool paused) {
    CrashLoggerService::Log(paused ? "OnApplicationPause True" : "OnApplicationPause False");
    Analytics::OnApplicationPause(paused);
    context.Resolve<MetricsManagerHelper>()->OnApplicationPause(paused);
    context.Resolve<OfflineSessionTrackingManager>()->OnApplicationPause(paused);
}
// A hook is handed the context alone, so these two carry the direction of the change.
void PauseAnalytics(IContext& context) { TellAnalyticsOfPause(context, true); }
void ResumeAnalytics(IContext& context) { TellAnalyticsOfPause(context, false); }
// Last on the way out and first on the way back, so that what other hooks log at a pause still
// falls into the active time.
GAME_HOOK(GoingToBackground, Last, PauseAnalytics);
GAME_HOOK(CameBack, First, ResumeAnalytics);

// Analytics ends before crash logging, in the reverse order of the start, so that trouble while it
// shuts down can still be reported.
void EndAnalytics(IContext&) {
    Analytics::Restart();
    CrashLoggerService::Restart();
}
GAME_HOOK(Ending, Last, EndAnalytics);

}  // namespace

}  // namespace Zelk
