#pragma once

#include "events/sidemap/SideMapGameEvent.h"

namespace Zelk {

class Location;

// Brings a city for as long as it runs. The city's levels are saved with the event, and vanish with it.
class PopupCityGameEvent : public SideMapGameEvent {
public:
    using SideMapGameEvent::SideMapGameEvent;

    GameEventGameplayType GameplayType() const override { return GameEventGameplayType::PopupCity; }
    ScreenType HomeScreen() const override { return ScreenType::PopupCityScreen; }
    ScreenType LevelScreen() const override { return ScreenType::PopupCityLevelScreen; }
    virtual bool KickOutIfNoNetworkConnection() const { return false; }

    std::string RequiredLocationUid() const override { return EventConfig().LevelsConfigName; }
    std::shared_ptr<Location> City() const;  // null unless the city that is open is this event's
    void OpenCity();                         // nothing if it is open, or the event does not run
    void TryProcessState() override;

    bool ShowVictoryModal() const override { return false; }
    std::string GetLocalizedCityName() const { return CityNameAfter("popup_"); }
    std::string GetStartNotificationTitle() const override;
    std::string GetStartNotificationMessage() const override;

protected:
    void HandleLaunch() override;
    void OnPutAway() override;
    void OnClockFollowed() override;
};

// The pop-up city with a leaderboard after every level. Its score is the moves that are left.
class NewPopupCityGameEvent : public PopupCityGameEvent {
public:
    using PopupCityGameEvent::PopupCityGameEvent;

    GameEventGameplayType GameplayType() const override { return GameEventGameplayType::NewPopupCity; }
    bool KickOutIfNoNetworkConnection() const override { return true; }
    bool ShouldGoToNextLevelFromInfoModal() const override { return true; }
    bool ShowCurrencyOnLevelSuccessPlayNextButton() const override { return true; }
    bool ShowExplore() const override { return false; }
    bool CanCloseInfoModal() const override { return false; }

protected:
    void HandleLaunch() override;
};

}  // namespace Zelk
