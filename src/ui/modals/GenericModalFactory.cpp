#include "ui/modals/GenericModalFactory.h"

#include "core/context/Services.h"
#include "core/device/AskingAgain.h"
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
    Show(ModalsType::GenericModal, {title, description, true, false, autocloseOnOk, std::move(callback), mood});
}

void GenericModalFactory::ShowWithOkCloseButton(const std::string& title, const std::string& description,
                                                Callback callback, bool autocloseOnOk, MessageMood mood) {
    Show(ModalsType::GenericModal, {title, description, true, true, autocloseOnOk, std::move(callback), mood});
}

void GenericModalFactory::ShowExitAppPrompt() {
    const auto leave = [](GenericModalButton button) {
        if (button == GenericModalButton::Ok) engine::Application::Quit();
    };
    ShowWithOkCloseButton(_localization->getLocalizedText("APP_QUIT_TITLE"),
                          _localization->getLocalizedText("MM_EXIT_TITLE"), leave, true, MessageMood::Serious);
}

void GenericModalFactory::ShowNoConnectionModal(Callback callback) {
    Show(ModalsType::NoConnectionModal,
         {.message = _localization->getLocalizedText("DEFAULT_NO_CONNECTION_DESC"), .callback = std::move(callback)});
}

void GenericModalFactory::ShowVipProductsNoConnectionModal(Callback callback) {
    Show(ModalsType::NoConnectionModal,
         {.title = _localization->getLocalizedText("MONETIZR_NO_CONNECTION_DESCRIPTION1"),
          .message = _localization->getLocalizedText("MONETIZR_NO_CONNECTION_DESCRIPTION2"),
          .callback = std::move(callback)});
}

base::Async<bool> GenericModalFactory::OfferToTryAgain(int failures) {
    const auto triesAgain = std::make_shared<bool>(false);
    const GenericMessage message{
        .message = _localization->getLocalizedText("DEFAULT_NO_CONNECTION_DESC"),
        .hasClose = true,
        .callback = [triesAgain](auto button) { *triesAgain = button == GenericModalButton::Ok; },
        .okTextId = "CONNECTION_TRY_AGAIN"};
    constexpr ModalsType type = ModalsType::NoConnectionModal;
    const auto closed =
        _modals->Open<GenericModalController>([message](auto& modal) { modal.SetupMessage(message); }, {.type = type});
    const auto moment = UntilWorthAskingAgain(failures);
    const base::Ref window(&_modals->CreateModalView<GenericModalController>(type));
    while (!closed.IsDone() && !(moment.IsDone() && window && window->IsVisible())) co_await base::NextFrame();
    if (closed.IsDone()) co_return *triesAgain;
    window->Hide();
    co_await closed;
    co_return true;
}

}  // namespace Zelk
