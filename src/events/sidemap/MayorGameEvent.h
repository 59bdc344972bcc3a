#pragma once

#include "events/sidemap/SideMapGameEvent.h"

namespace Zelk {

// An election: each won level is a vote, and the winner of the last period is the city's mayor.
class MayorGameEvent : public SideMapGameEvent {
public:
    using SideMapGameEvent::SideMapGameEvent;

    GameEventGameplayType GameplayType() const override { return GameEventGameplayType::Mayor; }
    ScreenType HomeScreen() const override { return ScreenType::MayorScreen; }
    ScreenType LevelScreen() const override { return ScreenType::MayorLevelScreen; }

    // None until the server has told it, which OnRemoteDataUpdated announces.
    const std::optional<PlayerEventLeaderboardItem>& CachedMayor() const { return _cachedMayor; }
    base::Async<> RequestCurrentMayor();  // once for each period, unless it fails
    void UpdateRemoteDataIfNeeded() override;

    bool ShouldShowInfo() const { return _shouldShowInfo; }
    void MarkClean() override;
    std::string GetLocalizedCityName() const { return CityNameAfter("mayor_"); }
    std::string GetStartNotificationTitle() const override;
    std::string GetStartNotificationMessage() const override;

protected:
    void HandleLaunch() override;
    void OnPutAway() override;

private:
    std::optional<PlayerEventLeaderboardItem> _cachedMayor;
    bool _isMayorRequested = false, _shouldShowInfo = true;
};

}  // namespace Zelk
