/*
 * Joins the account to the windows and screens. AccountScreens subscribes to the account's events
 * and answers them with modals, and it passes the questions of IPlayerUpdater on to
 * AccountManager. When two journeys meet, the player's choice goes back to the account through a
 * promise. LostDeedsPriorityHandler works apart from that: it asks the account whether deeds were
 * lost and tells the player in a popup.
 */
#include "backend/account/AccountManager.h"
#include "base/Format.h"
#include "core/context/Services.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/PreloadCommands.h"

namespace Zelk {

// Where the account meets the screens, which do not know each other: a change of screens is the time for the server's
// save and for a new session, and a change of accounts that fails says why.
class AccountScreens : public base::Service, public IPlayerUpdater, public IContextInitializable {
public:
    // The members are resolved before the subscriptions, since the handlers use them without a
    // check for null.
    void InitializeByContext(IContext& context) override {
        _account = context.Resolve<AccountManager>();
        _messages = context.Resolve<GenericModalFactory>();
        _texts = context.Resolve<ILocalizationManager>();
        _account->FailedForWantOfServer.Add(this, [this] { _messages->ShowNoConnectionModal(); });
        _account->JourneysMeet.Add(this, &AccountScreens::AskWhetherOneMayEnd);
        const auto renewSession = [backend = context.Resolve<BrainCloudManager>()](ScreenType, ScreensController*) {
            backend->OnScreenChangeStarted();
        };
        context.Resolve<IScreensManager>()->OnScreenChangingStarted.Add(this, renewSession);
    }

    base::Async<> TryUpdatePlayer() override { return _account->TryUpdatePlayer(); }
    base::Async<bool> HasNewerPlayer() override { return _account->HasNewerPlayer(); }

private:
    // Both texts get the levels of the account first and those of the device second. Only Ok
    // resolves the promise to true; another button resolves it to false. The promise is captured
    // by copy, as the reference need not outlive this call.
    void AskWhetherOneMayEnd(const TwoJourneys& journeys, const base::Promise<bool>& answer) {
        const char* text = journeys.GoesOnHere() ? "JOURNEYS_DEVICE_GOES_ON" : "JOURNEYS_ACCOUNT_GOES_ON";
        _messages->ShowWithOkCloseButton(
            _texts->getLocalizedText("JOURNEYS_TITLE"),
            base::Format(_texts->getLocalizedText(text), journeys.levelsOfAccount, journeys.levelsOfDevice),
            [answer](GenericModalButton button) { answer.Resolve(button == GenericModalButton::Ok); }, true,
            MessageMood::Serious, "SOCIAL_LOGIN_WHEN_LOGGED_BY_OTHER");
    }

    base::Ref<AccountManager> _account;
    base::Ref<GenericModalFactory> _messages;
    base::Ref<ILocalizationManager> _texts;
};
// InitializeByContext resolves the account, so the account has to be there first.
SERVICE(AccountScreens, IPlayerUpdater).After("IAccountManager");

// The journey of another device has taken the place of this one's.
class LostDeedsPriorityHandler : public PrizePriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    bool ShouldShow(ScreenType) override { return _context->Resolve<AccountManager>()->HasLostDeeds(); }
    base::Async<bool> Show() override {
        // The mark is cleared before the window is shown, so ShouldShow does not ask for the same
        // loss again. The method returns without waiting for the player to press Ok.
        _context->Resolve<AccountManager>()->ForgetLostDeeds();
        const auto texts = _context->Resolve<ILocalizationManager>();
        _context->Resolve<GenericModalFactory>()->ShowWithOkButton(texts->getLocalizedText("FORCE_SYNC_TITLE"),
                                                                   texts->getLocalizedText("JOURNEYS_OTHER_IS_FURTHER"),
                                                                   {}, true, MessageMood::Serious);
        co_return true;
    }

private:
    base::Ref<IContext> _context;
};
POPUP_HANDLER(LostDeedsPriorityHandler);

}  // namespace Zelk
