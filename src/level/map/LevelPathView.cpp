/*
 * Builds the scrolling road and moves the guide and the coins along it. PlaceOf repeats the same
 * list of places on each piece of land, and LayLand lays enough pieces for them. SetStops has to
 * come first, for WalkGuide and FlyCoins use its markers, and ScrollTo the height it gives to the
 * content. Land and markers are kept between calls, and only those lacking are made.
 */
#include "level/map/LevelPathView.h"

#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"

#include <algorithm>

namespace Zelk {

using engine::SceneObject;
using engine::Tween;
using engine::Vec2;

DESCRIBE(LevelPathView, BASE(ScreensViewPresenter), FIELD(_scroll), FIELD(_land), FIELD(_markers), FIELD(_end),
         FIELD(_landTemplates), FIELD(_places), FIELD(_landHeight), FIELD(_foot), FIELD(_markerTemplate),
         FIELD(_wallet), FIELD(_flights), FIELD(_coinTemplate), FIELD(_guide), FIELD(_figure), FIELD(_play),
         FIELD(_playText));

void LevelPathView::OnCreate() {
    ScreensViewPresenter::OnCreate();
    _play->Clicked.Add(this, [this] { PlayClicked(); });
}

Vec2 LevelPathView::PlaceOf(size_t stop) const {
    // With 3 places, stop 7 falls on land 2 at place 1, so 400 + 2 * 1440 is added to that place's
    // height.
    const size_t land = stop / _places.size();
    return _places[stop % _places.size()] + Vec2{0, _foot + _landHeight * float(land)};
}

// As much of it as the road needs. It comes from somewhere below, and goes on under the clouds above.
void LevelPathView::LayLand(size_t stops) {
    const size_t count = (stops + _places.size() - 1) / _places.size();
    // Two extra: child 0 lies one height below the foot, and the last is put at `top`, like the
    // end piece. For 7 stops at 3 places each, count is 3 and 5 pieces are laid.
    while (_land->Children().size() < count + 2) {
        const size_t index = _land->Children().size();
        SceneObject& piece = _landTemplates[index % _landTemplates.size()]->Clone(_land.Get());
        piece.Rect()->SetAnchoredPosition({0, _foot + _landHeight * (float(index) - 1)});
    }
    const float top = _foot + _landHeight * float(count);
    _end->Rect()->SetAnchoredPosition({0, top});
    _scroll->content->SetSizeDelta({0, top + _end->Rect()->Size().y});
}

void LevelPathView::SetStops(const std::vector<Stop>& stops) {
    LayLand(stops.size());
    while (_stops.size() < stops.size()) {
        auto& marker = engine::Clone(*_markerTemplate, _markers.Get());
        marker.Owner().Rect()->SetAnchoredPosition(PlaceOf(_stops.size()));
        marker.Clicked.Add(this, [this](LevelMarker& clicked) { LevelClicked(clicked.LevelUid()); });
        _stops.emplace_back(&marker);
    }
    for (size_t i = 0; i < stops.size(); i++) {
        _stops[i]->Show(stops[i].LevelUid, stops[i].Name, stops[i].State, stops[i].PaletteStage);
    }
}

void LevelPathView::PlaceGuide(size_t stop) {
    _guide->Rect()->SetAnchoredPosition(PlaceOf(stop));
    _figure->Set("Idle");
    ScrollTo(PlaceOf(stop).y);
}

// A little below the middle, to see what comes.
void LevelPathView::ScrollTo(float height) {
    engine::Canvas::Layout();
    const float seen = _scroll->Owner().Rect()->Size().y, hidden = _scroll->content->SizeDelta().y - seen;
    _scroll->StopMoving();
    // 0 is the bottom. With 2000 seen, 3000 hidden and a height of 2000, it is (2000 - 840) /
    // 3000, about 0.39. Near the ends it is clamped, and content that fits whole stays at 0.
    _scroll->SetVerticalPosition(hidden > 0 ? engine::Clamp01((height - seen * 0.42f) / hidden) : 0);
}

base::Async<> LevelPathView::WalkGuide(size_t from, size_t to) {
    PlaceGuide(from);
    _stops[from]->PlayStar();
    co_await base::Seconds(0.6);
    const Vec2 start = PlaceOf(from), way = PlaceOf(to) - start;
    _figure->Once("Celebration");
    const auto hop = [this, start, way](float share) {
        // The arc adds 0 at both ends and 120 half way, as 4 * 0.5 * 0.5 is 1.
        _guide->Rect()->SetAnchoredPosition(start + way * share + Vec2{0, 120 * 4 * share * (1 - share)});
        ScrollTo(start.y + way.y * share);
    };
    auto walk = Tween::Value(_guide.Get(), 0.0f, 1.0f, 0.7f, hop);
    co_await walk.SetEase(engine::Ease::InOutSine).Done();
}

// A handful stands for all. They scatter a little first.
void LevelPathView::FlyCoins(size_t stop) {
    constexpr int count = 8;
    const int64_t coins = _wallet->CoinsOnTheirWay();
    if (coins < 1) return;
    const engine::Matrix toFlights = _flights->ToLocal();
    const engine::Vec3 from = toFlights.Point(_stops[stop]->Owner().Rect()->WorldCentre());
    const engine::Vec3 to = toFlights.Point(_wallet->CoinIcon().Rect()->WorldCentre());
    for (int i = 0; i < count; i++) {
        SceneObject& coin = _coinTemplate->Clone(_flights.Get());
        coin.SetLocalPosition(from);
        const Vec2 aside = Vec2{110, 0}.Rotated(360.0f * float(i) / count);
        // `left` is what is still to come once this coin lands. Of 20 coins the first leaves 20 *
        // 7 / 8 = 17 and the last 0, so rounding loses nothing in the end.
        const auto land = [this, object = base::Ref(&coin), left = coins * (count - 1 - i) / count] {
            if (object) object->Destroy();
            _wallet->SetCoinsOnTheirWay(left);
        };
        // Each coin waits 0.05 seconds longer than the one before, so they land in order and the
        // amount never rises.
        engine::Sequence()
            .Append(Tween::MoveLocal(coin, from + engine::Vec3{aside}, 0.3f).SetEase(engine::Ease::OutQuad))
            .Wait(0.05f * float(i))
            .Append(Tween::MoveLocal(coin, to, 0.5f).SetEase(engine::Ease::InQuad))
            .Call(base::Delegate<>(this, land));
    }
}

}  // namespace Zelk
