/*
 * Turns a few words and a callback into a GenericMessage and asks the modals builder to open it.
 * The plain variants differ in their buttons and go through Show, which decides whether a repeat
 * is left out or may be merged. The variants for a failure first pass through Explain, which picks
 * the window and the words by whether there is a connection. OfferToTryAgain opens its window
 * itself, since it has to follow it until the player answers or the moment comes to ask again.
 */
#include "ui/modals/GenericModalFactory.h"

#include "core/context/Services.h"
#include "core/device/AskingAgain.h"
#include "core/device/Connectivity.h"
#include "engine/app/Application.h"
#include "ui/modals/ModalSequences.h"

namespace Zelk {

SERVICE(GenericModalFactory);

void GenericModalFactory::InitializeByContext(IContext& context) {
    _modals = context.Resolve<IModalsBuilder>();
    _manager = context.Resolve<IModalsManager>();
    _localization = context.Resolve<ILocalizationManager>();
}

void GenericModalFactory::Show(ModalsType type, GenericMessage message) {
    // Each message gets its turn, once. Of the lack of a connection one is enough, whatever its words.
    if (type == ModalsType::NoConnectionModal && !message.callback && _manager->IsShowingModal(type, true)) return;
    ModalOptions options{.type = type};
    // Without a callback, equal messages may be merged; with one, somebody waits for the answer.
    // The line break keeps the title "A" with the text "BC" apart from "AB" with "C".
    if (!message.callback) options.params = About(message.title + "\n" + message.message);
    _modals->Open<GenericModalController>([message](auto& modal) { modal.SetupMessage(message); }, options);
}

void GenericModalFactory::ShowWithCloseButton(const std::string& title, const std::string& description,
                                              Callback callback) {
    Show(ModalsType::GenericModal,
         {.title = title, .message = description, .hasOk = false, .hasClose = true, .callback = std::move(callback)});
}

void GenericModalFactory::ShowWithOkButton(const std::string& title, const std::string& description, Callback callback,
                                           bool autocloseOnOk, MessageMood mood) {
    // The values go by position, so they must follow the order of the fields in GenericMessage.
    Show(ModalsType::GenericModal, {title, description, true, false, autocloseOnOk, std::move(callback), mood});
}

void GenericModalFactory::ShowWithOkCloseButton(const std::string& title, const std::string& description,
                                                Callback callback, bool autocloseOnOk, MessageMood mood,
                                                const std::string& okTextId) {
    Show(ModalsType::GenericModal,
         {title, description, true, true, autocloseOnOk, std::move(callback), mood, okTextId});
}

void GenericModalFactory::ShowExitAppPrompt() {
    const auto leave = [](GenericModalButton button) {
        if (button == GenericModalButton::Ok) engine::Application::Quit();
    };
    ShowWithOkCloseButton(_localization->getLocalizedText("APP_QUIT_TITLE"),
                          _localization->getLocalizedText("MM_EXIT_TITLE"), leave, true, MessageMood::Serious,
                          "APP_QUIT_BUTTON");
}

// Nobody who has a connection should be sent to look for it.
ModalsType GenericModalFactory::Explain(GenericMessage& offline, const FailureTexts& texts) const {
    // Offline, the words that the caller put in stay; online, the texts of the failure replace
    // them.
    if (!Connectivity::Reachable) return ModalsType::NoConnectionModal;
    offline.title = _localization->getLocalizedText(texts.titleId);
    offline.message = _localization->getLocalizedText(texts.textId);
    return ModalsType::GenericModal;
}

void GenericModalFactory::ShowFailure(GenericMessage offline) {
    // Explain may rewrite the message, so it has to finish before the message is moved away.
    // Within a single call that order would not be certain.
    const ModalsType type = Explain(offline);
    Show(type, std::move(offline));
}

void GenericModalFactory::ShowNoConnectionModal(Callback callback) {
    ShowFailure(
        {.message = _localization->getLocalizedText("DEFAULT_NO_CONNECTION_DESC"), .callback = std::move(callback)});
}

void GenericModalFactory::ShowVipProductsNoConnectionModal(Callback callback) {
    ShowFailure({.title = _localization->getLocalizedText("MONETIZR_NO_CONNECTION_DESCRIPTION1"),
                 .message = _localization->getLocalizedText("MONETIZR_NO_CONNECTION_DESCRIPTION2"),
                 .callback = std::move(callback)});
}

base::Async<bool> GenericModalFactory::OfferToTryAgain(int failures, FailureTexts texts) {
    struct Offer {
        bool isOpen = false, isTaken = false;
    };
    // Shared, because the callbacks of the window hold it too and may outlive this coroutine.
    const auto offer = std::make_shared<Offer>();
    GenericMessage message{.message = _localization->getLocalizedText("DEFAULT_NO_CONNECTION_DESC"),
                           .hasClose = true,
                           .callback = [offer](auto button) { offer->isTaken = button == GenericModalButton::Ok; },
                           .okTextId = "CONNECTION_TRY_AGAIN"};
    const ModalsType type = Explain(message, texts);
    // It copies the message, so Explain has to have changed the words by now.
    const auto open = [offer, message](GenericModalController& modal) {
        offer->isOpen = true;  // until then the window may show another message
        modal.SetupMessage(message);
    };
    const auto closed = _modals->Open<GenericModalController>(open, {.type = type});
    const auto moment = UntilWorthAskingAgain(failures);
    // Open has already made the controller of this type, so this fetches the same one.
    const base::Ref window(&_modals->CreateModalView<GenericModalController>(type));
    const auto isOnDisplay = [&] { return offer->isOpen && window && window->IsVisible(); };
    while (!closed.IsDone() && !(moment.IsDone() && isOnDisplay())) co_await base::NextFrame();
    // An answer wins if it comes in the same frame as the moment. A request that ended unseen
    // gives false, as nothing was taken.
    if (closed.IsDone()) co_return offer->isTaken;
    // The moment has come and the message is still unanswered. The result is true whatever the
    // callback makes of this hiding, but the request has to end first.
    window->Hide();
    co_await closed;
    co_return true;
}

}  // namespace Zelk
