/*
 * Keeps one ribbon view for each wonder that can take stars or be restored, and flies stars to it
 * from the level markers. Setup rebuilds the views and shares the city's unspent stars among them
 * in order. Flights outlive single frames and the views may go meanwhile, so they look the view up
 * by uid and test it again before use.
 */
#include "meta/city/wonders/WonderMapPresenter.h"

#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "meta/city/map/MapLoadable.h"
#include "meta/city/wonders/WondersManager.h"
#include "player/IPlayerManager.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(WonderMapPresenter, BASE(engine::Component), FIELD(_wonderViewPrefab), FIELD(_baseCurrencyPrefab),
         FIELD(_restoreAnimationDelay), FIELD(_starDelay), FIELD(_starFlightTime), FIELD(_startTangentDefaultPosition),
         FIELD(_endTangentDefaultPosition));

void WonderMapPresenter::Setup(IContext& context) {
    Clear();
    _context = &context;
    const auto wonders = context.Resolve<WondersManager>();
    int stars = wonders->GetStarsNumberOnLocation(*context.Resolve<IPlayerManager>()->CurrentLocation());
    for (const Wonder& wonder : wonders->WondersOf()) {
        if (!wonder.CanCollectStars() && !wonder.CanBeRestored()) continue;
        WonderMapView& view = engine::Clone(*_wonderViewPrefab, &Owner());
        view.Setup(wonder, stars);
        _views[wonder.Uid] = &view;
        // The stars go to the earlier wonders first. With 7 stars and prices of 5 and 4, the first
        // view gets 7 and is full, the second gets 2 of 4, and one after that would get 0.
        stars = std::max(0, stars - wonder.StarsPrice);
    }
}

void WonderMapPresenter::Clear() {
    _views.clear();
    Owner().DestroyChildren();
}

void WonderMapPresenter::ShowWonders(bool visible) {
    for (const auto& [uid, view] : _views) view->Show(visible);
}

WonderMapView* WonderMapPresenter::GetWonderView(const std::string& wonderUid) const {
    const auto found = _views.find(wonderUid);
    return found == _views.end() ? nullptr : found->second.Get();
}

base::Async<> WonderMapPresenter::PlayStarsAnimation(Wonder wonder) {
    if (!GetWonderView(wonder.Uid)) co_return;
    std::vector<base::Async<>> flights;
    // The flights overlap, each waiting a little longer than the one before. At the default delays
    // the third star leaves after 0.3 seconds.
    for (int index = 0; index < wonder.StarsPrice; index++) flights.push_back(FlyStar(wonder, index));
    co_await base::All(flights);
}

// It leaves along the wonder's first Curve point and arrives along its second.
base::Async<> WonderMapPresenter::FlyStar(Wonder wonder, int index) {
    co_await base::Seconds(_restoreAnimationDelay + _starDelay * float(index));
    // Looked up only after the wait, since Clear may have emptied the map by then.
    const base::Ref view = GetWonderView(wonder.Uid);
    // The stars count back from the wonder's own level. One at level 12 with a price of 5 takes
    // them from levels 12 to 8, which are those after the wonder before it.
    const std::string level = wonder.LocationUid + std::to_string(wonder.TargetStars - index);
    const auto marker = _context->Resolve<IConfig>()->Get<LevelViewConfig>(level);
    if (!view || !marker) co_return;

    const auto& curve = wonder.Config->Curve;
    const engine::Vec2 from = ToVector2(marker->Position), to = ToVector2(wonder.Config->Position);
    // The points are offsets, added to the start and to the end. Both are needed, so a shorter
    // curve falls back to the defaults for both.
    const engine::Vec2 leaving = curve.size() < 2 ? _startTangentDefaultPosition : ToVector2(&curve[0]);
    const engine::Vec2 arriving = curve.size() < 2 ? _endTangentDefaultPosition : ToVector2(&curve[1]);
    const base::Ref star = &_baseCurrencyPrefab->Instantiate(&Owner());
    star->SetLocalPosition(from);
    AudioProxy::PlaySound("CurrencyFlyStart");
    auto flight = engine::Tween::LocalPath(*star, {from + leaving, to + arriving, to}, _starFlightTime);
    co_await flight.SetEase(engine::Ease::InQuad).Done();
    if (star) star->Destroy();
    if (view) view->StarsReceiver().Receive(index, wonder.StarsPrice, view->Owner().Position());
}

}  // namespace Zelk
