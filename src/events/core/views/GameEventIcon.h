#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class ClockCountdownText;
class GameEventBase;
class GameEventManager;
class InfoBubble;
class TimedEvent;

ENUM(DisplayIconType, EventIcon, ScoreIcon, HudIcon, OOMWarningIcon)

// "eventcore/Icon": an event's picture, with the multiplier of its streak or else with its time. It is switched off
// while it has no event, and when that ends.
class GameEventIcon : public ContextedUiBehaviour {
public:
    DESCRIBED;

    void Refresh() { RefreshForGameEvent(GetCurrentGameEventUid()); }
    void RefreshForGameEvent(const std::string& eventUid);  // of any family
    // The foremost event, if that level brings anything.
    void RefreshByLevel(const std::string& levelUid, bool isRetry);

    std::string GetCurrentGameEventUid();
    std::string GetIconName(const std::string& eventUid) const;

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnUpdate() override;

private:
    const TimedEvent* GetGameEvent(const std::string& eventUid) const;
    bool IsEnabledForGameEvent(const std::string& eventUid) const;
    void RefreshMultiplierStatus(const TimedEvent& event);
    void UpdateBadgeSprite(const std::string& eventUid);
    void GameEventExpiredHandler(GameEventBase& event);

    base::Ref<engine::Image> _image, _badge;
    DisplayIconType _iconType = DisplayIconType::EventIcon;
    base::Ref<engine::Label> _multiplierText;
    base::Ref<ClockCountdownText> _timer;
    base::Ref<engine::Button> _infoButton;
    base::Ref<InfoBubble> _infoBubble;
    engine::Asset<engine::Sprite> _normalEventBadgeSprite, _competitionEventBadgeSprite, _newPopupCityEventBadgeSprite;
    std::vector<std::string> _hideForSpecificGameEvents;
    float _scale = 1;  // of a collection's tile, which fills its picture more than others do

    static inline std::string _latestUsedGameEventUid;  // by any icon
    base::Ref<IContext> _services;
    base::Ref<GameEventManager> _events;
    std::string _eventUid;
    int _lowestMultiplier = 1;
    bool _isRetry = false, _isRunning = false;
};

// By its uid, or by that without digits and up to the first underscore: "summer" names summer2_cup.
bool IsGameEventAmong(const std::vector<std::string>& names, const std::string& eventUid);

}  // namespace Zelk
