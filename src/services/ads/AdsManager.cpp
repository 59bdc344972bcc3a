/*
 * Carries calls from the game to the ad services, and notices from their placements to the
 * listeners. The first service added makes the placements and supplies the impression data, while
 * one ready service is enough for IsReady, and a pause goes to all.
 */
#include "services/ads/AdsManager.h"

#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/app/Application.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

namespace Zelk {

SERVICE(AdsManager);

void AdsManager::InitializeByContext(IContext& context) {
    _context = &context;
    engine::Application::Paused.Add(this, &AdsManager::OnApplicationPause);
    Notified.Add(this, &AdsManager::CountWatchedAd);
}

std::unique_ptr<IAdsPlacement> AdsManager::CreatePlacement(const AdsPlacementParams& params) {
    return _services.empty() ? nullptr : _services.front()->CreatePlacement(params);
}

bool AdsManager::IsReady() const {
    return std::ranges::any_of(_services, [](const auto& service) { return service->IsReady(); });
}

ImpressionData AdsManager::GetCurrentImpressionData() const {
    return _services.empty() ? ImpressionData{} : _services.front()->GetCurrentImpressionData();
}

void AdsManager::OnApplicationPause(bool pause) {
    for (const auto& service : _services) service->OnApplicationPause(pause);
}

// The notice is taken by value, because the caller's temporary is gone by the end of the frame.
base::Async<> AdsManager::Report(AdsNotice notice) {
    co_await base::EndOfFrame();
    Notified.Guarded(notice);
}

void AdsManager::CountWatchedAd(const AdsNotice& notice) {
    if (notice.kind != AdsNotice::Kind::Rewarded) return;
    // Counted before the event is raised, so its listeners find the film already in the player's
    // record.
    _context->Resolve<IPlayerManager>()->Player()->AddWatchedAd();
    _context->Resolve<MessageDispatcher>()->TriggerEvent(AdWatchedEvent{});
}

}  // namespace Zelk
