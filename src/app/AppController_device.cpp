// What the device tells, and what the game asks of it.
#include "app/AppController.h"
#include "app/commands/AsyncCommandManager.h"
#include "app/monitors/AnalyticsPropertiesMonitor.h"
#include "backend/account/AccountManager.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/context/GameHooks.h"
#include "core/log/BDebug.h"
#include "core/log/ShortId.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/app/Device.h"
#include "engine/audio/Audio.h"
#include "hud/flow/FlowMessages.h"
#include "services/IInbox.h"
#include "services/platform/VantorManager.h"
#include "services/store/VantorPurchase.h"

namespace Zelk {

namespace {

constexpr double longestIdleSession = 60;  // seconds after which the backend may have dropped it

// What another device has done meanwhile comes before the windows that open by themselves: they show the player's
// state, and pay.
base::Async<> GreetAgain(AccountManager& account, base::Ref<MessageDispatcher> messages) {
    account.LookForNewerPlayer();
    const auto asking = account.HasNewerPlayer();
    const bool isReplaced = co_await asking;
    if (messages && !isReplaced) messages->TriggerEvent(NextVisitEvent{});
}

}  // namespace

void AppController::OpenWebAddress(const std::string& url) {
    const auto platform = _gameContext.Find<VantorManager>();
    if (!platform || !platform->ShowOwnPage(url)) engine::Device::OpenUrl(url);
}

void AppController::OnApplicationPause(bool paused) {
    BDebug::Log(LogCat::General, "OnApplicationPause {}", paused ? "True" : "False");
    engine::Audio::SetPaused(paused);
    if (paused) {
        GoToBackground();
    } else {
        ComeBack();
    }
}

// The process may end there without another word.
void AppController::GoToBackground() {
    _pauseStartTime = base::Clock::Now();
    RunGameHooks(GameMoment::GoingToBackground, WidestContext());
    SavePlayer();
    CrashLoggerService::Log("SendAppToBackground");
    if (_hasPlayerServices) _asyncCommandManager->Pause();
}

base::Async<> AppController::SendLastSave() {
    SavePlayer();
    co_await _account->UntilSaveSent();
}

void AppController::ComeBack() {
    if (auto settings = _gameContext.Find<UserSettings>()) settings->RefreshSettingApplication();
    const auto left = std::exchange(_pauseStartTime, std::nullopt);
    if (!left) return;
    if (_asyncCommandManager) _asyncCommandManager->Resume();
    RunGameHooks(GameMoment::CameBack, WidestContext());
    if (!_login) return;  // the start is still to ask for all that follows

    const double away = std::chrono::duration<double>(base::Clock::Now() - *left).count();
    CrashLoggerService::Log(fmt::format("Unpause: {:.0f} s away, {:.0f} s at most, uid:{}", away, _maxSleptTime,
                                        ShortId(_account->UserId())));
    if (away > longestIdleSession) _gameContext.Resolve<BrainCloudManager>()->Reconnect();
    if (away >= _maxSleptTime) {
        CrashLoggerService::Log("Restart due to large pause duration");
        // Paying takes the player out of the game. A save from the server must not replace the one who has just paid.
        const auto store = _gameContext.Find<VantorPurchase>();
        if (store && store->isPurchaseActive()) return;
        _account->Synchronize();
        GreetAgain(*_account, _gameContext.Resolve<MessageDispatcher>());
    } else if (_hasPlayerServices) {
        CrashLoggerService::Log("ResumeAppFromBackground");
        _account->Resume();
        _gameContext.Resolve<MessageDispatcher>()->TriggerEvent(GetAllMessagesTimerResetEvent{});
        _appContext.Resolve<AnalyticsPropertiesMonitor>()->UpdatePlayerAnalyticsProperties();
    }
}

}  // namespace Zelk
