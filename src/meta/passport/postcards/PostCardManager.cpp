/*
 * Shows one post card at a time and starts fetching card pictures early, when a city's levels
 * open. Both setups pass through Show, which makes the view from its template on first use and
 * keeps it for later cards. Whether a card is up is read from the view's object being active, so
 * there is no separate flag to keep in step.
 */
#include "meta/passport/postcards/PostCardManager.h"

#include "core/context/Services.h"
#include "engine/scene/Template.h"
#include "meta/city/wonders/WondersManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "ui/screens/IScreensManager.h"

#include <algorithm>

namespace Zelk {

SERVICE(PostCardManager).After("PassportManager");

void PostCardManager::InitializeByContext(IContext& context) {
    _context = &context;
    context.Resolve<IScreensManager>()->OnScreenChangingStarted.Add(this,
                                                                    &PostCardManager::OnScreenChangingStartedHandler);
}

std::shared_ptr<const HelpingHandsConfig>
PostCardManager::TryGetHelpingHandsConfigForEntity(const std::string& poiEntityUid) const {
    return _context->Resolve<IConfig>()->Get<HelpingHandsConfig>(poiEntityUid);
}

base::Async<> PostCardManager::SetupForPassport(PostCard card) {
    // The passport's card goes without a place, whatever the caller filled in; the view hands this
    // uid to the mascot.
    card.locationUid.clear();
    return Show(std::move(card), PostCardView::Setting::Passport);
}

base::Async<> PostCardManager::Show(PostCard card, PostCardView::Setting setting) {
    // Tested before the view is touched, since a second Show would overwrite the card on display.
    // The new card is dropped, not queued.
    if (IsPostCardAnimating()) co_return;
    if (!_view)
        _view = engine::Asset<engine::Template>("passport/PostCard")->Instantiate().GetComponent<PostCardView>();
    auto showing = _view->Show(std::move(card), setting);
    co_await showing;
}

// The cards that the player will earn next come first.
void PostCardManager::OnScreenChangingStartedHandler(ScreenType, ScreensController*) {
    if (!HasAny(_context->Resolve<IScreensManager>()->TargetScreen(), ScreenType::Levels)) return;
    const std::string location = _context->Resolve<IPlayerManager>()->CurrentLocationUid();
    if (location == LocationConstants::MainProgression) return;

    std::vector<Wonder> wonders = _context->Resolve<WondersManager>()->WondersOf(location);
    // False sorts before true, and equal ones keep the order of WondersOf: restored A, open B,
    // open C becomes B, C, A.
    std::ranges::stable_sort(wonders, {}, &Wonder::Restored);
    const auto cache = _context->Resolve<ImageContentCacheSystem>();
    int downloads = 0;
    const auto fetch = [&](const std::string& address) {
        if (address.empty() || cache->IsSpriteCached(address)) return false;
        cache->TryCacheSprite(address, PictureTag);
        downloads++;
        return true;
    };
    for (const Wonder& wonder : wonders) {
        const auto card = TryGetHelpingHandsConfigForEntity(wonder.POIEntityUid);
        if (card && fetch(card->ImageUrl) && fetch(card->RuveduImageUrl) && downloads == MaxDownloadPerScreenChange)
            return;
    }
}

}  // namespace Zelk
