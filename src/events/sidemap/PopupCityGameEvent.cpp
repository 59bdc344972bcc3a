#include "events/sidemap/PopupCityGameEvent.h"

#include "events/core/GameEventKind.h"
#include "events/core/GameEventManager.h"
#include "meta/city/PopupCity.h"
#include "meta/city/wonders/WondersManager.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "player/Player.h"

namespace Zelk {

GAME_EVENT_KIND(PopupCity, PopupCityGameEvent);
GAME_EVENT_KIND(NewPopupCity, NewPopupCityGameEvent);

std::shared_ptr<Location> PopupCityGameEvent::City() const {
    auto city = Context().Resolve<PopupCity>()->OpenLocation();
    return city && &city->GetSource() == Saved().Location.get() ? city : nullptr;
}

void PopupCityGameEvent::OpenCity() {
    if (!IsActive() || City()) return;
    PBGame::PBCompetitiveGameEventState& saved = CState();
    if (!saved.Location) {
        saved.Location = std::make_shared<PBGame::PBLocation>();
        saved.Location->UId = RequiredLocationUid();
    }
    // An older save has the city's levels among the player's own places.
    const auto* own = PlayerManager().Player()->PlayerDO().Locations.Find(RequiredLocationUid());
    if (own && *own && saved.LevelStates.empty()) saved.LevelStates = std::exchange((*own)->LevelStates, {});

    PopupCityHost host;
    host.secondsLeft = SecondsLeftOf(Context(), Uid());
    host.tryCompleteRelativeEvent = [context = base::Ref(&Context()), uid = Uid()] {
        if (auto* event = FindSideMap(*context, uid)) event->TryCompleteRelativeEvent();
    };
    host.kickOutIfNoNetworkConnection = KickOutIfNoNetworkConnection();
    host.periodStart = StartOf(*State);
    Context().Resolve<PopupCity>()->Open(saved.Location, {State, &saved.LevelStates}, std::move(host));
    Context().Resolve<WondersManager>()->ValidateWondersState();
}

// This also follows every rebuild, and so every save from the server, which closes the city.
void PopupCityGameEvent::TryProcessState() {
    SideMapGameEvent::TryProcessState();
    if (IsActive()) return OpenCity();
    if (City()) Context().Resolve<PopupCity>()->Close();
}

void PopupCityGameEvent::HandleLaunch() {
    SideMapGameEvent::HandleLaunch();
    // What the city's last visit has earned and not shown is paid before it is forgotten.
    const auto wonders = Context().Resolve<WondersManager>();
    wonders->ValidateWondersState();
    wonders->ResetWondersStateOnLocation(RequiredLocationUid());
    OpenCity();
}

void NewPopupCityGameEvent::HandleLaunch() {
    PopupCityGameEvent::HandleLaunch();
    CState().InfoAlreadyShown = CState().QualificationRewardCollected = true;
}

void PopupCityGameEvent::OnPutAway() {
    if (City()) Context().Resolve<PopupCity>()->Close();
    Context().Resolve<WondersManager>()->NoteAsPaid(RequiredLocationUid(), StartOf(*State));
    SideMapGameEvent::OnPutAway();
}

// The wonders may be those of another running. The levels tell which ones stand.
void PopupCityGameEvent::OnClockFollowed() {
    if (State) Context().Resolve<WondersManager>()->ResetWondersStateOnLocation(RequiredLocationUid());
    SideMapGameEvent::OnClockFollowed();
}

std::string PopupCityGameEvent::GetStartNotificationTitle() const {
    return TextWithCity("GE_POPUP_CITY_START_NOTIFICATION_TITLE", GetLocalizedCityName());
}

std::string PopupCityGameEvent::GetStartNotificationMessage() const {
    return TextOf("GE_POPUP_CITY_START_NOTIFICATION_MESSAGE");
}

}  // namespace Zelk
