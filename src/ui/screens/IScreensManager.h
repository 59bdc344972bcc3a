#pragma once

#include "base/Event.h"
#include "ui/views/ScreenType.h"

#include <string>

namespace Zelk {

class ScreensController;

// What happens to the one full screen that is on display.
class IScreensManager {
public:
    virtual ~IScreensManager() = default;

    // In the order in which a switch tells them. Controllers may be null: no screen is shown, or it has failed.
    base::Event<ScreenType, ScreensController*> OnScreenChangingStarted;  // what is left
    base::Event<ScreenType> OnScreenTransitionComplete;                   // the new view is there, behind the curtain
    base::Event<ScreenType> OnCurrentScreenTransitionComplete;            // the same, for this one switch only
    base::Event<ScreenType, ScreensController*> ScreenCreated;            // and what was left has gone
    base::Event<ScreenType, ScreensController*> OnScreenChanged;          // after a failure: still the old one
    base::Event<ScreenType> OnSuccessedScreenTransition;                  // for this one switch only
    base::Event<ScreenType> OnFailedScreenTransition;

    // Three questions, and None where there is no answer yet. What belongs to a screen mostly asks for the target: it
    // is made while the old screen still shows.
    virtual ScreenType ShownScreen() const = 0;   // on display
    virtual ScreenType TargetScreen() const = 0;  // where the switch under way leads; without one, what is shown
    virtual ScreenType LeftScreen() const = 0;    // on display before the latest switch

    virtual ScreensController* ShownController() const = 0;
    virtual std::string GetTransitionSource() const = 0;  // as its request names it
    virtual bool IsTransitionInProgress() const = 0;
    virtual float TransitionProgress() const = 0;
    virtual int GetVisitsCountPerSession(ScreenType type) const = 0;
    virtual std::string GetTrackingPreviousScreenType() const = 0;

    // The next switch starts the whole game again instead.
    virtual void RequestRestart() = 0;
};

}  // namespace Zelk
