/*
 * Declares the panel that swaps its buttons with the kind of map. Init connects them and stores
 * the context and the HUD, so it has to come before SetShown and Refresh. The private methods each
 * fill in one part of what Refresh has cleared.
 */
#pragma once

#include "core/context/IContext.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "hud/frame/IHudEvents.h"

namespace Zelk {

class ClockCountdownText;
class CurrencyImpactReceiver;
class GenericHudManager;
class LevelFlowButton;
class MapScreenCombinedFlowButtonsController;
class ProgressBar;
class SlidingPanel;

// The buttons over the bottom bar, which offer the next step on each kind of map.
class MapScreenFlowButtonsController : public engine::Component {
public:
    DESCRIBED;
    void Init(IContext& context);
    void SetShown(bool shown);  // said in every frame
    void Refresh();

private:
    void RefreshForEventMap(const HudMapEvent& event);
    void RefreshForCity(const std::optional<HudMapEvent>& event);
    // With needsQualifying, the button can't be pressed until the event says the player is ready
    // to qualify.
    void ShowRank(const HudMapEvent& event, bool needsQualifying);
    // hasGrown tells that a wonder has just been restored, so the bar moves up by that one step.
    void ShowWonders(bool hasGrown);
    void OnRankTap();
    void OnEventsChanged();

    base::Ref<SlidingPanel> _panel;
    base::Ref<MapScreenCombinedFlowButtonsController> _mapScreenButtons;
    base::Ref<LevelFlowButton> _levelFlowButton;
    base::Ref<engine::Button> _rankButton, _leaveButton;
    base::Ref<engine::Label> _rankText, _cityName;
    base::Ref<ClockCountdownText> _eventCountdown;
    base::Ref<engine::SceneObject> _cityCompletedHolder, _wonderNotifier;
    base::Ref<engine::Image> _citySticker;
    base::Ref<ProgressBar> _wondersBar;
    base::Ref<CurrencyImpactReceiver> _starReceiver;  // on that bar

    base::Ref<IContext> _context;
    base::Ref<GenericHudManager> _hud;
};

}  // namespace Zelk
