/*
 * Fetches the mayor from the event's last leaderboard and keeps the answer until the event is put
 * away. Launch and remote updates both ask, and a flag keeps them to one request for a period.
 */
#include "events/sidemap/MayorGameEvent.h"

#include "backend/rpc/RpcCommandManager.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "events/core/GameEventKind.h"
#include "protocol/rpc/Leaderboards.h"

namespace Zelk {

GAME_EVENT_KIND(Mayor, MayorGameEvent);

base::Async<> MayorGameEvent::RequestCurrentMayor() {
    // The exchange sets the flag before the wait below, so a second call in the meantime returns
    // at once. Being offline is tested first and leaves the flag alone, so a later call can still
    // ask.
    if (!Connectivity::Reachable || std::exchange(_isMayorRequested, true)) co_return;
    RPC::GetLastLeaderboard question;
    question.EventUid = Uid();
    question.League = base::ToText(League::Silver);
    const auto request = Context().Resolve<RpcCommandManager>()->Send(question);
    const auto answer = co_await request;
    if (!answer.IsStatus(RPC::ResultType::Success)) {
        // A failure lets the next call try again. An answer without users counts as a success: the
        // mayor stays none and the flag stays set.
        _isMayorRequested = false;
        co_return BDebug::LogWarning(LogCat::Events, "The mayor of {} could not be fetched", Uid());
    }
    _cachedMayor.reset();
    if (!answer.Users.empty()) _cachedMayor = PlayerEventLeaderboardItem::Of(answer.Users.front());
    OnRemoteDataUpdated.Guarded(*this);
}

void MayorGameEvent::UpdateRemoteDataIfNeeded() {
    SideMapGameEvent::UpdateRemoteDataIfNeeded();
    if (ShouldUpdateRemoteData(Status())) RequestCurrentMayor();
}

void MayorGameEvent::HandleLaunch() {
    SideMapGameEvent::HandleLaunch();
    RequestCurrentMayor();
}

void MayorGameEvent::OnPutAway() {
    _cachedMayor.reset();
    _isMayorRequested = false;
    SideMapGameEvent::OnPutAway();
}

void MayorGameEvent::MarkClean() {
    SideMapGameEvent::MarkClean();
    _shouldShowInfo = false;
}

std::string MayorGameEvent::GetStartNotificationTitle() const {
    return TextWithCity("GE_MAYORLEAGUE_START_NOTIFICATION_TITLE", GetLocalizedCityName());
}

std::string MayorGameEvent::GetStartNotificationMessage() const {
    return TextOf("GE_MAYORLEAGUE_START_NOTIFICATION_MESSAGE");
}

}  // namespace Zelk
