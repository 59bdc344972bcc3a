/*
 * Opens the windows about stars and about the end of content. ShowNotEnoughStars and ShowEarnStars
 * share one controller, which differs by its earn state and remembers whether the player pressed
 * the continue button. That press merely hides the window; the request for a level goes out as a
 * message once hiding is over, and whoever waited can still ask the controller about it.
 */
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowMessages.h"
#include "hud/modals/HudModals.h"
#include "player/IEpisodes.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class NotEnoughStarsViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Button> _continueButton;
    base::Ref<LocalizedText> _title;
};
DESCRIBE(NotEnoughStarsViewPresenter, BASE(ModalsViewPresenter), FIELD(_continueButton), FIELD(_title));

// Tells where stars come from, and sends the player there.
class NotEnoughStarsController : public BaseModalsController<NotEnoughStarsViewPresenter> {
public:
    void SetEarnState(bool earnState) { _earnState = earnState; }
    // Holds its answer after the window has hidden, until the next OnShow clears it;
    // ShowNotEnoughStars reads it in that span.
    bool HasAskedForLevel() const { return _asksForLevel; }

protected:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _messages = context.Resolve<MessageDispatcher>();
    }
    void OnShow() override {
        ModalsController::OnShow();
        _asksForLevel = false;
        _isOpen = true;
        View()._title->SetTextId(_earnState ? "EARN_STARS" : "NOT_ENOUGH_STARS");
        View()._continueButton->Clicked.Add(this, &NotEnoughStarsController::OnContinueButtonClicked);
    }
    void OnPostHide() override {
        // The exchange lets one showing be finished once: a second call, or one without an OnShow
        // before it, sends no second request.
        if (!std::exchange(_isOpen, false)) return;
        // The controller may be opened again without SetEarnState, and must then show the title
        // for missing stars.
        _earnState = false;
        if (_asksForLevel) _messages->TriggerEvent(LevelFlowRequestedEvent{});
    }

private:
    void OnContinueButtonClicked() {
        _asksForLevel = true;
        Hide();
    }

    base::Ref<MessageDispatcher> _messages;
    bool _earnState = false, _asksForLevel = false, _isOpen = false;
};
MODAL(NotEnoughStarsModal, NotEnoughStarsController);

base::Async<bool> ShowNotEnoughStars(IContext& context) {
    const auto modals = context.Resolve<IModalsBuilder>();
    const base::Ref window = &modals->CreateModalView<NotEnoughStarsController>(ModalsType::NotEnoughStarsModal);
    const ModalEnd end = co_await modals->Open(ModalsType::NotEnoughStarsModal);
    // True means that the player closed the window and did not ask for a level. Any other end, or
    // a window that no longer exists, gives false.
    co_return (end == ModalEnd::Closed && window && !window->HasAskedForLevel());
}

base::Async<> ShowEarnStars(IContext& context) {
    const auto modals = context.Resolve<IModalsBuilder>();
    const std::string scene = context.Resolve<IEpisodicScenesManager>()->CurrentScene();
    // With no tasks left in the current scene, there is nothing to earn stars for, so the other
    // window opens instead.
    if (context.Resolve<IEpisodeTaskManager>()->IsSceneCompleted(scene)) {
        co_await modals->Open(ModalsType::EndOfContentInfo, ShowMode::Delayed);
        co_return;
    }
    auto window = modals->Open<NotEnoughStarsController>([](auto& modal) { modal.SetEarnState(true); },
                                                         {.mode = ShowMode::Delayed});
    co_await window;
}

class EndOfContentInfoModalController : public BaseModalsController<> {};
MODAL(EndOfContentInfo, EndOfContentInfoModalController);

}  // namespace Zelk
