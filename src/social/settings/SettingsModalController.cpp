/*
 * Runs the settings window: profile, language, login and logout, reset and deletion of the
 * account, purchases, help and links. OnSetView connects the view's buttons to the private
 * methods, most of them through OnTap, and OnShow fills the view with the present state. Actions
 * that need the server check the connection first, and those that cannot be undone lightly go
 * through Confirm. Changing the language restarts the game, while changing the name hides this
 * window and brings it back afterwards.
 */
#include "backend/transport/ITransport.h"
#include "base/Clock.h"
#include "base/Format.h"
#include "config/ConfigsLoader.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/device/IRestartable.h"
#include "core/text/LanguageHelper.h"
#include "hud/frame/IPurchaseRestorer.h"
#include "hud/frame/WindowDoor.h"
#include "logic/actions/SimpleAction.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/IExternalLinksOpener.h"
#include "services/helpdesk/HelpDeskManager.h"
#include "services/platform/VantorManager.h"
#include "social/settings/SocialLoginViewPresenter.h"
#include "ui/audio/AudioProxy.h"
#include "ui/audio/UserSettings.h"
#include "ui/connection/AskServer.h"
#include "ui/connection/CheckConnection.h"
#include "ui/effects/IFloatingTextManager.h"

namespace Zelk {

class SettingsModalController : public BaseModalsController<SocialLoginViewPresenter> {
public:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _account = context.Resolve<IAccountManager>();
        _localization = context.Resolve<ILocalizationManager>();
        _links = context.Resolve<IExternalLinksOpener>();
        // The profile may change while the window is hidden. It is not drawn then, because OnShow
        // does so anyway.
        _account->ProfileProcessingStateChanged.Add(this, [this](bool) {
            if (IsVisible()) ShowProfile();
        });
    }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

private:
    void OnSetView() override {
        auto& view = View();
        view.BackgroundButton->Clicked.Add(&view, &ViewPresenter::HideFromCloseButton);
        view.ChangeNameButton->Clicked.Add(this, [this] { ChangeName(); });
        view.LanguageSelected.Add(this, &SettingsModalController::OnSelect);
        OnTap(*view.SaveProgressButton, "", [this] { LogInOrOut(); });
        // The confirmation gets the method to call as a member pointer, so that nothing is reset
        // before the player agrees.
        OnTap(*view.ResetAccountButton, "", [this] {
            Confirm("RESET_ACCOUNT_TITLE", _localization->getLocalizedText("RESET_ACCOUNT_MESSAGE"), "SETTINGS_RESET",
                    &IAccountManager::ResetProgression);
        });
        OnTap(*view.DeleteAccountButton, "", [this] { OfferDeletion(); });
        OnTap(*view.HelpButton, "faq", [this] { OpenHelp(); });
        OnTap(*view.RestoreButton, "restore", [this] { RestorePurchases(); });
        OnTap(*view.CommunityButton, "community", [this] { _links->Open(OwnPage::Community); });
        OnTap(*view.FacebookButton, "fb", [this] { OpenOnce(OwnPage::Facebook); });
        OnTap(*view.FacebookGroupButton, "fb_group", [this] { OpenOnce(OwnPage::FacebookGroup); });
        OnTap(*view.InstagramButton, "insta", [this] { OpenOnce(OwnPage::InstagramWeb); });
        OnTap(*view.PrivacyPolicyButton, "privacy", [this] {
            // The connection is checked outside of OpenOnce, so a tap that fails for lack of it
            // does not use up the pause between links.
            if (CheckConnection(*_services)) OpenOnce([this] { _services->Resolve<VantorManager>()->showPrivacy(); });
        });
        OnTap(*view.TermsServiceButton, "terms", [this] {
            if (CheckConnection(*_services)) _services->Resolve<VantorManager>()->showTerms();
        });
    }

    void OnShow() override {
        ModalsController::OnShow();
        // The panel may have been left open when the window was last hidden. Switching it off
        // makes the next opening begin at its first question.
        View().DeletePanel->Owner().SetActive(false);
        View().OfferPages(*_links);
        // The list has to be offered before SetLanguage marks an entry of it.
        View().OfferLanguages(SpokenLanguages());
        View().SetLanguage(ShownLanguage());
        ShowProfile();
    }
    void OnHide() override { _services->Resolve<UserSettings>()->Save(); }

    // `family` names the button for analytics; empty: they do not hear of it.
    void OnTap(engine::Button& button, std::string family, std::function<void()> action) {
        // Both are copied into the handler, which lives on after this call. The sound and the log
        // come before the action, as that may leave the window or the game.
        button.Clicked.Add(this, [family, action] {
            if (!family.empty()) LogInteraction("tap_on_settings", family);
            AudioProxy::PlaySound("GenericButtonTap");
            action();
        });
    }

    // --- Language and name ---

    // Those whose texts the device has. The others would all be English.
    std::vector<SystemLanguage> SpokenLanguages() const {
        const auto tables = _services->Resolve<ConfigsLoader>()->GetInitialMetaConfigs();
        std::vector<SystemLanguage> spoken;
        for (const auto& [language, code] : LanguageHelper::GetAGLanguages()) {
            // An empty table means that the device has no texts for this language, so it is left
            // out of the choice.
            if (!tables.at(LanguageHelper::GetTextConfigName(code)).empty()) spoken.push_back(language);
        }
        return spoken;
    }

    // The stored one may be the device's, and one that the game does not speak: then it is in English.
    SystemLanguage ShownLanguage() const {
        const std::string shown = LanguageHelper::GetISOCodeFromSystemLanguageEx(*_services->Resolve<Preferences>());
        for (const SystemLanguage language : SpokenLanguages()) {
            // The codes are compared, not the enum values, since several system languages may
            // share one code. If none matches, the answer is English.
            if (LanguageHelper::GetAGLanguages().at(language) == shown) return language;
        }
        return SystemLanguage::English;
    }

    // The first counts where two fingers choose: the restart is on its way.
    void OnSelect(SystemLanguage language) {
        // The exchange returns the old value: false for the first choice, which goes on, and true
        // for a later one, which stops here. The flag is not reset, since the restart ends this
        // window.
        if (std::exchange(_hasChosenLanguage, true)) return;
        _localization->setCurrentLanguage(language);
        View().SetLanguage(language);
        CrashLoggerService::Log("Restart due to language change in modal");
        _services->Resolve<IRestartable>()->Restart();
    }

    void ShowProfile() { View().ShowProfile(_account->Profile(), _account->IsAnyPlatformLoggedIn()); }

    base::Async<> ChangeName() {
        if (!CheckConnection(*_services)) co_return;
        // The other window is requested before this one hides, so that it is already waiting when
        // the place becomes free.
        const auto changing = ModalsBuilder->Open(ModalsType::ChangeName, ShowMode::Delayed);
        Hide();
        const ModalEnd end = co_await changing;
        // This window returns only if the other was closed in the regular way. Other endings leave
        // the settings hidden.
        if (end == ModalEnd::Closed) ShowModal(ShowMode::Delayed);
    }

    // --- The account ---

    void LogInOrOut() {
        // One button serves both ways, and the login state at the time of the tap decides. Logging
        // out asks first, logging in does not.
        if (_account->IsAnyPlatformLoggedIn()) {
            Confirm("GENERIC_LOGOUT_TITLE", WhereJourneyWaits(), "SOCIAL_LOGOUT",
                    &IAccountManager::LogoutFromPlatforms);
        } else if (CheckConnection(*_services)) {
            _account->LoginToPlatforms();
        }
    }

    // A shared server keeps it there, and the game at home knows an older one.
    std::string WhereJourneyWaits() const {
        const std::string server = _services->Resolve<ITransport>()->Address();
        // An empty address selects the plain text for logging out, without the name of a server.
        if (server.empty()) return _localization->getLocalizedText("GENERIC_LOGOUT_CONFIRMATION");
        // The message names the server without its scheme: the text begins right behind the two
        // slashes.
        return base::Format(_localization->getLocalizedText("LOGOUT_FROM_SERVER_CONFIRMATION"),
                            server.substr(server.find("//") + 2));
    }

    void Confirm(const char* title, const std::string& text, const char* button, void (IAccountManager::*deed)()) {
        if (!CheckConnection(*_services)) return;
        // Holds the context and not this controller, so the answer still works if the settings are
        // gone by then. The connection is checked again, as it may be lost while the question
        // stands open.
        const auto onAnswer = [context = _services, deed](GenericModalButton button) {
            if (button == GenericModalButton::Ok && CheckConnection(*context))
                (*context->Resolve<IAccountManager>().*deed)();
        };
        _services->Resolve<GenericModalFactory>()->ShowWithOkCloseButton(_localization->getLocalizedText(title), text,
                                                                         onAnswer, true, MessageMood::Serious, button);
    }

    void OfferDeletion() {
        if (!CheckConnection(*_services)) return;
        PlayOpeningSound();
        // Switching the object on is enough to start the panel, which sets its first state
        // whenever it is enabled.
        View().DeletePanel->Owner().SetActive(true);
    }

    base::Async<> RestorePurchases() {
        // Read before the request, so that the text at the end speaks of the player as known when
        // the button was tapped.
        const bool hasBought = _services->Resolve<IPlayerManager>()->Player()->IsPayer();
        if (const auto store = _services->Find<IPurchaseRestorer>()) {
            const auto restore = [store] { return store->RestorePurchases(); };
            const auto asking = AskServer(*this, _services, restore, {"IAP_NOT_READY_TITLE", "IAP_NOT_READY_DESC"});
            const std::optional<bool> isRestored = co_await asking;
            // No value means that no answer came, and it ends here just like a success. Only a
            // clear "no" goes on to the text below, and only while the button it floats over is in
            // view.
            if (isRestored.value_or(true) || !IsVisible()) co_return;
        }
        // Reached at once where there is no store to ask. A player who has paid reads that the
        // purchases are restored already, another that there is nothing to restore.
        _services->Resolve<IFloatingTextManager>()->ShowFloatingText(&View().RestoreButton->Owner(),
                                                                     hasBought ? "IAP_ALREADY_RESTORED_PRODUCTS"
                                                                               : "IAP_NOTHING_RESTORED_PRODUCTS");
    }

    // --- Pages outside of the game ---

    void OpenHelp() {
        if (!CheckConnection(*_services)) return;
        const auto desk = _services->Resolve<HelpDeskManager>();
        // An answer waiting from support leads straight to the player's tickets, otherwise the
        // general help opens.
        desk->HasNewTicketResponse() ? desk->ShowAllMyTickets() : desk->ShowHelpCenter();
    }

    // A double tap opens one page.
    void OpenOnce(const std::function<void()>& open) {
        // One pause is shared by all links that come through here. A tap at 10.0 opens its page
        // and sets the limit to 11.0; a tap at 10.3 is dropped, and one at 11.0 opens again.
        if (base::Clock::Time() < _nextLinkAt) return;
        // Set before the page opens, so that a tap during the opening is already held back.
        _nextLinkAt = base::Clock::Time() + 1;
        open();
    }
    void OpenOnce(OwnPage page) {
        OpenOnce([this, page] { _links->Open(page); });
    }

    base::Ref<IAccountManager> _account;
    base::Ref<ILocalizationManager> _localization;
    base::Ref<IExternalLinksOpener> _links;
    double _nextLinkAt = 0;
    bool _hasChosenLanguage = false;
};
MODAL(SettingsModal, SettingsModalController);
WINDOW_DOOR(SettingsModal, {});

static base::Async<> OpenSettingsModal(IContext& context, ActionParams) {
    // The action is finished as soon as the window has been requested. It does not wait for the
    // player to close it.
    context.Resolve<IModalsBuilder>()->Open(ModalsType::SettingsModal, ShowMode::Immediate);
    co_return;
}
NAMED_ACTION("OpenSettingsModal", OpenSettingsModal);

}  // namespace Zelk
