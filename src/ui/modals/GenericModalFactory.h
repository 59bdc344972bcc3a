#pragma once

#include "core/context/IContext.h"
#include "core/text/ILocalizationManager.h"
#include "ui/modals/GenericModalController.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

// What a player reads of something that has failed although there is a connection.
struct FailureTexts {
    std::string titleId = "TEAM_ERROR_TITLE", textId = "GENERIC_MODAL_CONNECTION_ERROR_MESSAGE";
};

// Short messages for the whole game, over whatever there is:
//
//     _messages->ShowWithOkButton(title, text);
//     _messages->ShowWithOkCloseButton(title, text, [](GenericModalButton button) { … });
class GenericModalFactory : public base::Service, public IContextInitializable {
public:
    using Callback = std::function<void(GenericModalButton)>;

    void InitializeByContext(IContext& context) override;

    void ShowWithCloseButton(const std::string& title, const std::string& description, Callback callback = {});
    void ShowWithOkButton(const std::string& title, const std::string& description, Callback callback = {},
                          bool autocloseOnOk = true, MessageMood mood = MessageMood::News);
    void ShowWithOkCloseButton(const std::string& title, const std::string& description, Callback callback = {},
                               bool autocloseOnOk = true, MessageMood mood = MessageMood::News,
                               const std::string& okTextId = "GENERIC_OK");
    void ShowExitAppPrompt();
    // OK closes them. With a connection they say that something else went wrong.
    void ShowNoConnectionModal(Callback callback = {});
    void ShowVipProductsNoConnectionModal(Callback callback = {});
    // The same with a button to try again; AskServer is made of it. True when that is tapped, or worth it by itself;
    // false if the player closes the message.
    base::Async<bool> OfferToTryAgain(int failures = 1, FailureTexts texts = {});

private:
    void Show(ModalsType type, GenericMessage message);
    void ShowFailure(GenericMessage offline);
    ModalsType Explain(GenericMessage& offline, const FailureTexts& texts = {}) const;
    base::Ref<IModalsBuilder> _modals;
    base::Ref<IModalsManager> _manager;
    base::Ref<ILocalizationManager> _localization;
};

}  // namespace Zelk
