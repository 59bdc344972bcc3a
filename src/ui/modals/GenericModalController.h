#pragma once

#include "engine/ui/Label.h"
#include "ui/components/StateSwitcher.h"
#include "ui/modals/ModalsController.h"

#include <functional>

namespace Zelk {

class LocalizedText;

enum class GenericModalButton { Close, Ok };

// What the picture over a message tells: the post brings news, or something is at stake.
enum class MessageMood { News, Serious };

// What a short message says, and what happens then.
struct GenericMessage {
    std::string title, message;
    bool hasOk = true, hasClose = false;
    bool closesOnOk = true;  // without a callback it always does
    std::function<void(GenericModalButton)> callback;
    MessageMood mood = MessageMood::News;
    std::string okTextId = "GENERIC_OK";
};

class GenericModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void SetupView(const GenericMessage& message);
    base::Event<> OkClicked;

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Label> _title, _message;
    std::vector<base::Ref<LocalizedText>> _okTexts;
    base::Ref<engine::Button> _okButton;
    base::Ref<GameObjectSetActiveSwitcher> _looks;  // 1: News; 2: Serious; 4: OK to something serious
};

// A title, a few words, and OK or a way out. A new message takes the place of the one that is open.
class GenericModalController : public BaseModalsController<GenericModalViewPresenter> {
public:
    void SetupMessage(GenericMessage message);
    bool CanBypassTransition() const override { return true; }

protected:
    void OnSetView() override;
    void OnPostHide() override;

private:
    void OnOk();
    GenericMessage _message;
};

}  // namespace Zelk
