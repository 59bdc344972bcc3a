#pragma once

#include "events/core/GameEventManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/EventBaseModalsController.h"

namespace Zelk {

// What the windows of collection and completion events share. Once one has closed, nothing about its event is new.
template <class TEvent, class TViewPresenter>
class MilestoneEventModal : public EventBaseModalsController<TViewPresenter> {
public:
    // `wantsToPlay` is set if it is closed by its main button.
    void SetupEvent(std::string eventUid, std::shared_ptr<bool> wantsToPlay) {
        this->SetEventUid(std::move(eventUid));
        _wantsToPlay = std::move(wantsToPlay);
    }
    int DisplayPriority() const override { return -100; }

protected:
    virtual void ShowEvent(TEvent& event) = 0;

    // Null if it has been released.
    TEvent* Event() const {
        auto* event = this->_services->template Resolve<GameEventManager>()->template FindGameEventByUid<TEvent>(
            this->EventUid());
        return event && event->IsLaunched() ? event : nullptr;
    }
    std::function<double()> Countdown() const {
        return [modal = base::Ref<const MilestoneEventModal>(this)] {
            const TEvent* event = modal ? modal->Event() : nullptr;
            return event && ShouldRunTimer(event->Status()) && !event->IsOver() ? event->GetTimeLeft() : 0;
        };
    }
    void CloseToPlay() {
        if (_wantsToPlay) *_wantsToPlay = true;
        this->Hide();
    }

    void PlayOpeningSound() override { AudioProxy::PlaySound("GameEventModalOpenning"); }
    void OnShow() override {
        ModalsController::OnShow();
        TEvent* event = Event();
        if (!event) return;
        this->_services->template Resolve<IPlayerManager>()->Player()->MarkAsVisited(ModalsType::GameEvent);
        event->TriggerLiveOpsEvent("snapshot");
        _shownStart = event->GetLastStartTime();
        ShowEvent(*event);
    }
    bool IsInvitationOpen() const override {
        const TEvent* event = Event();
        return event && event->IsActive() && !event->IsOver() && event->GetLastStartTime() == _shownStart;
    }
    // An event that has something to say at its end says it here.
    void OnInvitationOver() override {
        this->_services->template Resolve<GameEventManager>()->ProcessEventStates();
        TEvent* event = Event();
        event && !event->IsActive() ? ShowEvent(*event) : this->Hide();
    }
    void OnInvitationBack() override { ShowEvent(*Event()); }
    void OnPostShow() override {
        EventBaseModalsController<TViewPresenter>::OnPostShow();
        if (this->IsVisible() && !Event()) this->Hide();  // released while it waited for its turn
    }
    void OnPostHide() override {
        EventBaseModalsController<TViewPresenter>::OnPostHide();
        _wantsToPlay.reset();
        if (TEvent* event = Event()) event->MarkClean();
        this->_services->template Resolve<IPlayerManager>()->Save();
    }

private:
    std::shared_ptr<bool> _wantsToPlay;
    base::Moment _shownStart;
};

}  // namespace Zelk
