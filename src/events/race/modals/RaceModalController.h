#pragma once

#include "events/race/RaceEventManager.h"
#include "events/race/RaceFlows.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/modals/EventBaseModalsController.h"

namespace Zelk {

// What the windows of a race share: they keep its uid, and come before others that wait.
template <class TViewPresenter>
class RaceModalController : public EventBaseModalsController<TViewPresenter> {
public:
    using EventBaseModalsController<TViewPresenter>::SetEventUid;
    int DisplayPriority() const override { return -100; }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        this->_services->template Resolve<IPlayerManager>()->Player()->MarkAsVisited(ModalsType::GameEvent);
    }
    RaceFlows& Flows() const { return *this->_services->template Resolve<RaceFlows>(); }
    // Null once it is released.
    RaceEvent* Race() const {
        RaceEvent* race = this->_services ? FindRace(*this->_services, this->EventUid()) : nullptr;
        return race && race->IsLaunched() ? race : nullptr;
    }
};

}  // namespace Zelk
