/*
 * Shows an event's picture, name and texts in a window, once to introduce the event and once to
 * close it. Both kinds of window share one view, which the controllers fill in OnShow after
 * checking that the event still exists. The introduction reports back through a shared bool:
 * ShowEventIntro creates it, the Play button sets it, and the coroutine reads it after the window
 * has ended. The completion window has no such flag and hands its ModalEnd straight to the caller.
 */
#include "events/sidemap/windows/EventPictureModals.h"

#include "core/device/Connectivity.h"
#include "core/text/ILocalizationManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "events/competition/modals/CompetitionModalController.h"
#include "events/competition/modals/CompetitionPalette.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/ModalSequences.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

class EventPictureViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    // Fills what both windows have in common. The button, the info text and the clock are public
    // members because they are left to the controllers; the completion window doesn't touch the
    // clock.
    void Refresh(const GameEventBase& event, const CompetitionArt& art) {
        GetComponent<CompetitionPalette>()->Apply(art);
        _headerText->text = event.NameText();
        _headerDescriptionText->text = event.ShortNameText();
        _image->sprite = art.Sprite("modal_background");
        _icon->sprite = art.Sprite("icon");
    }

    base::Ref<engine::Button> _button;
    base::Ref<engine::Label> _infoText;
    base::Ref<ClockCountdownText> _clockText;  // only in the introduction

private:
    base::Ref<engine::Label> _headerText, _headerDescriptionText;
    base::Ref<engine::Image> _image, _icon;
};
DESCRIBE(EventPictureViewPresenter, BASE(ModalsViewPresenter), FIELD(_button), FIELD(_infoText), FIELD(_clockText),
         FIELD(_headerText), FIELD(_headerDescriptionText), FIELD(_image), FIELD(_icon));

class EventIntroModalController : public CompetitionModalController<EventPictureViewPresenter> {
public:
    // The flag is shared with the waiting ShowEventIntro, so the answer outlives this controller.
    void Setup(std::string eventUid, std::shared_ptr<bool> plays) {
        SetEventUid(std::move(eventUid));
        _plays = std::move(plays);
    }
    int DisplayPriority() const override { return -100; }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        // With no event there is nothing to draw, so the window is closed before the visit is
        // recorded or the button is connected.
        if (!Event()) return HideSoon();
        _services->Resolve<IPlayerManager>()->Player()->MarkAsVisited(ModalsType::EventIntroModal);
        View().Refresh(*Event(), Art());
        // The text id is the event's uid with a suffix: uid "abc" gives "abc_INTRO_DESCRIPTION".
        View()._infoText->text =
            _services->Resolve<ILocalizationManager>()->getLocalizedText(EventUid() + "_INTRO_DESCRIPTION");
        const auto type = Event()->GameplayType();
        // These two types are shown without a countdown. The clock's object is switched off for
        // them, though Init still runs.
        const bool hasClock =
            type != GameEventGameplayType::EndOfContent && type != GameEventGameplayType::NewPopupCity;
        View()._clockText->Owner().SetActive(hasClock);
        View()._clockText->Init(SecondsLeftOf(*_services, EventUid()));
        View()._button->Clicked.Add(this, &EventIntroModalController::PlayButtonHandler);
    }

    void OnHide() override {
        // Runs however the window was closed, so dismissing it without Play also marks the
        // introduction as read. The event is looked up anew, and one that isn't launched is left
        // unmarked.
        if (!Event() || !Event()->IsLaunched()) return;
        Event()->MarkClean();
        Event()->MarkIntroRead();
    }

private:
    void PlayButtonHandler() {
        // An active event can't be started offline. The player gets a floating text and the window
        // stays open, so he can tap again once connected. If the event is inactive or gone, the
        // tap goes through even offline.
        if (Event() && Event()->IsActive() && !Connectivity::Reachable) {
            _services->Resolve<IFloatingTextManager>()->ShowFloatingText(&View()._button->Owner(),
                                                                         "OFFLINE_EVENT_START", {Event()->NameText()});
            return;
        }
        *_plays = true;
        // The flag is set before this, because ShowEventIntro reads it as soon as the window has
        // ended.
        Hide();
    }

    // Starts with a bool of its own, false, so that PlayButtonHandler has something to write to
    // even before Setup.
    std::shared_ptr<bool> _plays = std::make_shared<bool>();
};
MODAL(EventIntroModal, EventIntroModalController);

class EventCompleteModalController : public CompetitionModalController<EventPictureViewPresenter> {
public:
    int DisplayPriority() const override { return -100; }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        if (!Event()) return HideSoon();
        _services->Resolve<IPlayerManager>()->Player()->MarkAsVisited(ModalsType::EventCompleteModal);
        View().Refresh(*Event(), Art());
        View()._button->Clicked.Add(this, &ModalsController::Hide);
    }
};
MODAL(EventCompleteModal, EventCompleteModalController);

// The completion window with two more records: a visit under its own modal type as well as the one
// the base makes, and the time at which it was shown.
class EventCompleteLocationModalController : public EventCompleteModalController {
    void OnShow() override {
        EventCompleteModalController::OnShow();
        const auto player = _services->Resolve<IPlayerManager>()->Player();
        player->MarkAsVisited(ModalsType::EventCompleteLocationModal);
        // The suffix in CityCompleteKey keeps this time apart from one stored under the bare event
        // uid, as the mayor's leaderboard does. It is server time, so the device's clock has no
        // say.
        player->UpdateLastInteractionTimestamp(CityCompleteKey(EventUid()),
                                               TimedEvent::UnixSeconds(base::Clock::ServerNow()));
    }
};
MODAL(EventCompleteLocationModal, EventCompleteLocationModalController);

base::Async<bool> ShowEventIntro(IContext& context, std::string eventUid, ModalOptions options) {
    // Held by this coroutine and by the window together, so neither depends on the other's
    // lifetime.
    const auto plays = std::make_shared<bool>(false);
    options.params = About(eventUid);
    const auto window = context.Resolve<IModalsBuilder>()->Open<EventIntroModalController>(
        [eventUid, plays](auto& modal) { modal.Setup(eventUid, plays); }, std::move(options));
    const ModalEnd end = co_await window;
    // Both are needed: Play was tapped, and the window ended as Closed. A window that ended in
    // another way gives false even after a tap.
    co_return (*plays && end == ModalEnd::Closed);
}

// Not a coroutine: it passes on the operation that Open returns, so the caller awaits the window
// itself.
base::Async<ModalEnd> ShowEventComplete(IContext& context, std::string eventUid, ModalOptions options) {
    options.params = About(eventUid);
    return context.Resolve<IModalsBuilder>()->Open<EventCompleteModalController>(
        [eventUid](auto& modal) { modal.SetEventUid(eventUid); }, std::move(options));
}

}  // namespace Zelk
