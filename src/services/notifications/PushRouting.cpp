/*
 * Links the push service to the rest of the game. The request for a token starts from the first
 * screen or from a NotificationEnablingRequested, whichever comes first, and the token that
 * returns goes to the manager, analytics and the help desk. An opened message is reported to
 * analytics and then followed as a deep link; the script step "pushmessage" feeds one into the
 * same path.
 */
#include "config/IConfig.h"
#include "config/tables/Dialogs.h"
#include "core/analytics/Analytics.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/app/PlayScript.h"
#include "player/IPlayerManager.h"
#include "services/helpdesk/HelpDeskManager.h"
#include "services/notifications/NotificationManager.h"
#include "services/notifications/NotificationService.h"
#include "services/sharing/IDeepLinkNotifier.h"

namespace Zelk {

// Gives the push service its meaning: when the token is asked for, who gets it, and what an opened message does.
class PushRouting : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        _service = context.Resolve<NotificationService>();
        // Has to come before any request, because a stored token is told while
        // RefreshNotificationToken is still running.
        _service->TokenReceived.Add(this, &PushRouting::OnToken);
        _service->MessageReceived.Add(this, &PushRouting::OnMessage);
        context.Resolve<MessageDispatcher>()->AddListener(this, &PushRouting::OnEnablingRequested);
        engine::PlayScript::Add("pushmessage", [service = _service](engine::App&, const std::string& arguments) {
            service->Receive(OpenedMessage(arguments));
        });
    }

    void RefreshTokenIfDue() {
        const auto meta = _context->Resolve<IConfig>()->GetDefault<NotificationsMetaConfig>();
        const int session = _context->Resolve<IPlayerManager>()->GetSessionNumber();
        // An empty mode asks at the first screen of any session. With "Session" and a
        // SessionNumber of 3, sessions 1 and 2 pass and the question comes from the third on. Any
        // other mode leaves it to NotificationEnablingRequested.
        if (meta->PermissionMode.empty() || (meta->PermissionMode == "Session" && session >= meta->SessionNumber)) {
            TryRefreshNotifToken();
        }
    }

private:
    // Of the script step "pushmessage ACTION PARAMS".
    static PushMessage OpenedMessage(const std::string& arguments) {
        // Splits at the first space only: "open shop 5" gives the action "open" and the params
        // "shop 5". Without a space the params must be set to empty explicitly, since npos + 1
        // wraps to 0 and substr would return the whole text again.
        const size_t gap = arguments.find(' ');
        // Marked as opened, so Receive passes it on without showing it in the tray. Firebase must
        // be initialized for this step too.
        return {.MessageId = "script",
                .Data = {{"data", NotificationReceived::Payload("script", "debug")},
                         {"action", arguments.substr(0, gap)},
                         {"action_params", gap == std::string::npos ? "" : arguments.substr(gap + 1)}},
                .NotificationOpened = true};
    }

    void OnEnablingRequested(const NotificationEnablingRequested&) { TryRefreshNotifToken(); }

    void TryRefreshNotifToken() {
        // One request per run, whichever of the two callers is first.
        if (!std::exchange(_isTokenRequested, true)) _service->RefreshNotificationToken();
    }

    void OnToken(bool, const std::string& token, const std::string& fcmToken) {
        // TokenReceived can come twice in one request, for the stored token and for the fetched
        // one. The first is handed on and the later one is ignored.
        if (std::exchange(_tokenSent, true)) return;
        _context->Resolve<NotificationManager>()->SetNotificationToken(token, fcmToken);
        Analytics::SetNotificationToken(token);
        _context->Resolve<HelpDeskManager>()->SetNotificationToken(token);
    }

    void OnMessage(const PushMessage& message) {
        try {
            // Comes before the action, so a malformed payload drops the whole message and its link
            // is not followed. A message with no "data" entry does not throw: it is reported with
            // empty fields and its action still counts.
            _context->Resolve<NotificationManager>()->TrackMessageReceived(NotificationReceived::From(message));
        } catch (const base::BadData& error) {
            return BDebug::LogError(LogCat::Notification, "a push message is dropped: {}", error.what());
        }
        const auto entry = [&](const char* key) { return message.Data.contains(key) ? *message.Data.Find(key) : ""; };
        const std::string action = entry("action"), actionParams = entry("action_params");
        // With neither of them, opening the message does no more than the report above. Params
        // alone are still passed on, with an empty action.
        if (action.empty() && actionParams.empty()) return;
        if (const auto links = _context->Find<IDeepLinkNotifier>()) links->NotifyAction(action, actionParams);
    }

    base::Ref<IContext> _context;
    base::Ref<NotificationService> _service;
    bool _isTokenRequested = false, _tokenSent = false;
};
SERVICE(PushRouting).After("NotificationService");

// Not sooner: the question for the permission should come over the game, not over the loading screen.
static void AskForPushToken(IContext& context) { context.Resolve<PushRouting>()->RefreshTokenIfDue(); }
GAME_HOOK(FirstScreenShown, Features, AskForPushToken);

}  // namespace Zelk
