#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "player/Location.h"
#include "ui/views/ScreenType.h"

#include <functional>

namespace Zelk {

class LocationController;
class LocationManager;
class ScreensController;

// What the map asks of the event that has brought the city. Capture uids, not the event: it is rebuilt now and then.
struct PopupCityHost {
    std::function<double()> secondsLeft = nullptr;  // 0 once it has ended or is missing; none: it never ends
    std::function<void()> tryCompleteRelativeEvent = nullptr;
    bool kickOutIfNoNetworkConnection = false;
    int64_t periodStart = 0;  // of the event, as the PeriodLedger knows it: its wonders are paid once for that
};

// The city that an event brings for a while:
//
//     _city->Open(state.Location, levelStates, {.secondsLeft = …});
//     _city->Enter();
class PopupCity : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // The record's UId names the city; both are part of the save. It takes the place of the one that was open. A save
    // from the server closes it, so open it again then.
    std::shared_ptr<Location> Open(std::shared_ptr<PBGame::PBLocation> record,
                                   std::shared_ptr<PBGame::LevelStateList> levelStates, PopupCityHost host = {});
    // Pays a wonder that was earned and not shown. A player who is there finishes his level, and is then sent back.
    void Close();
    bool IsOpen() const { return _location && !_isClosing; }
    std::shared_ptr<Location> OpenLocation() const { return IsOpen() ? _location : nullptr; }

    // 0 for any other city. It holds until the last visitor has left.
    int64_t PeriodStartOf(const std::string& locationUid) const {
        return _location && _location->Uid() == locationUid ? _periodStart : 0;
    }

    // Leads to its map, through the loading window if it is not downloaded yet. False if he did not go.
    base::Async<bool> Enter();
    void Leave() { LeaveRequested(); }  // back to the map from which he came

    // --- For its screen ---
    base::Event<> LeaveRequested;
    const PopupCityHost& Host() const { return _host; }
    bool IsGameEventEnded() const;
    void SetLocationController(LocationController* map);
    // Modals wait for both.
    bool IsMoveToLevelInProgress() const;
    bool IsCoinsFlightActive() const;

private:
    void Unregister();
    void FinishClosing();
    void OnScreenChanged(ScreenType screen, ScreensController*);

    base::Ref<IContext> _context;
    base::Ref<LocationManager> _locations;
    base::Ref<LocationController> _map;
    std::shared_ptr<Location> _location;
    PopupCityHost _host;
    std::string _shownCityUid;
    int64_t _periodStart = 0;
    bool _isClosing = false;
};

}  // namespace Zelk
