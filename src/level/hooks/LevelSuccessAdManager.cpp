/*
 * Offers a video that brings a won level's event score once more. The constructor picks one
 * manager and keeps its score, Offer tells whether that still holds, and AdWatchedHandler uses it
 * up. It has to be built when the managers' WinScore is ready, as the choice is made only there.
 */
#include "level/hooks/LevelSuccessAdManager.h"

#include "core/log/BDebug.h"
#include "hud/frame/HudDoors.h"
#include "hud/frame/IHudEvents.h"
#include "player/IPlayerManager.h"

namespace Zelk {

LevelSuccessAdManager::LevelSuccessAdManager(IContext& context, std::shared_ptr<const Level> level,
                                             const GameEventMatch3ManagersCollection& events, ScreenType screen)
    : _context(&context), _level(std::move(level)) {
    const auto videos = context.Find<IRewardedVideos>();
    if (!videos) return;
    const bool isOnEventMap = HasAny(ScreenType::AlternateMapScreen, screen);
    const auto maps = context.Find<IHudEvents>();
    const auto mapEvent = isOnEventMap && maps ? maps->GetCurrentSideMapEvent() : std::nullopt;
    for (const auto& manager : events.Managers()) {
        // On an event's map only that event's manager counts, and none does without a current map
        // event. Elsewhere, managers with a map of their own are left out.
        const bool counts = isOnEventMap ? mapEvent && manager->ActiveGameEventUid() == mapEvent->uid
                                         : !manager->IsAlternateMapScreen();
        const auto won = counts ? manager->WinScore() : std::nullopt;
        if (!won || won->score < 1 || won->adPlacementUid.empty() || !videos->IsAdAvailable(won->adPlacementUid))
            continue;
        _manager = manager;
        _offer = *won;
        return;
    }
}

const EventWinScore* LevelSuccessAdManager::Offer() const {
    // The manager is asked again because its event may have ended since, but the score offered
    // stays the one first kept.
    const auto won = _manager ? _manager->WinScore() : std::nullopt;
    return won && !won->adPlacementUid.empty() ? &_offer : nullptr;
}

void LevelSuccessAdManager::AdWatchedHandler() {
    // Has to be read before the exchange empties _manager. A second callback then finds no manager
    // and adds nothing.
    const bool counts = Offer();
    const auto manager = std::exchange(_manager, nullptr);
    if (manager && !counts) return BDebug::LogWarning(LogCat::Match3, "The event has ended during the video");
    if (!manager) return BDebug::LogError(LogCat::Match3, "Received AdWatchedHandler callback, but not event setup");
    manager->SubmitScore(_offer.score, true);
    ShowEventScore(*_context, *_level, manager->GetGameplayType(), manager->ActiveGameEventUid(), _offer.score);
    // Saved after SubmitScore, so that the added score is part of what is stored.
    _context->Resolve<IPlayerManager>()->Save();
}

}  // namespace Zelk
