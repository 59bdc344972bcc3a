/*
 * Builds a row of city pages, each with a list of faces and a list of monuments, and keeps the
 * page in front, the backdrop and the system's current city in agreement. OnShow collects the
 * cities, fills the pages and brings the current one forward; later swipes arrive at
 * OnPageChanged. If the screen was opened for a particular sight, the page scrolls to its card and
 * reveals it, with input blocked on the way.
 */
#include "meta/sights/screen/POICityScreen.h"

#include "base/Utf8.h"
#include "config/tables/Map.h"
#include "meta/locations/LevelLocationManager.h"
#include "meta/sights/POILikesManager.h"
#include "meta/sights/POIManager.h"
#include "ui/components/Instances.h"

namespace Zelk {

DESCRIBE(POICityContentController, BASE(engine::Component), FIELD(_sheet), FIELD(_cityName), FIELD(_cityQuote),
         FIELD(_cityQuoteAuthor), FIELD(_facesOfCity), FIELD(_locationImage), FIELD(_facesScrollRect),
         FIELD(_monumentsScrollRect), FIELD(_facePrefab), FIELD(_monumentPrefab), FIELD(_timeBeforeStartPointing),
         FIELD(_unlockDelay), FIELD(_timeToAutoUnlock), FIELD(_scrollTimeForSingleFace),
         FIELD(_scrollTimeForSingleMonumentRow));
DESCRIBE(POICityScreen, BASE(POITab), FIELD(_horizontalScrollRectSnap), FIELD(_contentTr), FIELD(_pageTemplate),
         FIELD(_backdrop), FIELD(_normalScale), FIELD(_lesserScale));

// --- A page ---

void POICityContentController::Init(IContext& context, POIScreensSystem& system, const POILocation& city,
                                    const POICityPictures& pictures) {
    _screenSystem = &system;
    Owner().SetName(city.Uid);
    _cityName->text = city.Name;
    _cityQuote->text = city.Citation;
    _cityQuoteAuthor->text = city.Author;
    _locationImage->sprite = pictures.Panorama;
    _facesOfCity->text = fmt::format("{} <color=#EACE5BFF>{}</color>",
                                     context.Resolve<ILocalizationManager>()->getLocalizedText("POI_FACES_OF"),
                                     base::InCapitals(city.Name));

    const auto fill = [&](Cards& cards, bool people, const POICard& model, engine::ScrollView& list) {
        // A copy, because the next step strikes out the entities that belong in the other list.
        auto entities = city.AllEntities;
        std::erase_if(entities, [&](const auto& entity) { return entity->IsPerson() != people; });
        // The count has to match before the loop, which pairs cards and entities by index.
        SetListItemInstancesExactCount(cards, int(entities.size()), model, list.content->Owner());
        for (size_t i = 0; i < cards.size(); i++) cards[i]->Initialize(system, entities[i]);
        list.content->SetAnchoredPosition({});
    };
    fill(_faces, true, *_facePrefab, *_facesScrollRect);
    fill(_monuments, false, *_monumentPrefab, *_monumentsScrollRect);
    // A row that has nothing to scroll leaves the swipe to the pages.
    _facesScrollRect->horizontal = _faces.size() > 3;
}

// The paper ends below the last monument, and a few faces stand in the middle.
void POICityContentController::OnLateUpdate() {
    const auto spareRoom = [](const engine::ScrollView& list) {
        // Negative where the content is larger than its list. A list 900 high with 600 of content
        // gives an inset of 300; with 1200 of content the inset is held at 0.
        return list.Owner().Rect()->Size() - list.content->Size();
    };
    const engine::Vec4 inset{0, std::max(0.0f, spareRoom(*_monumentsScrollRect).y), 0, 0};
    // Differences of up to half a unit are let pass, so rounding does not set the inset again and
    // again.
    if (std::abs(inset.y - _sheet->Inset().y) > 0.5f) _sheet->SetInset(inset);
    // Too few faces to scroll: half the spare room goes to the left, 200 for content of 600 in a
    // list of 1000.
    if (!_facesScrollRect->horizontal)
        _facesScrollRect->content->SetAnchoredPosition({spareRoom(*_facesScrollRect).x / 2, 0});
}

void POICityContentController::TryPoint(const std::string& entityUid) {
    for (const Cards* cards : {&_faces, &_monuments}) {
        for (int i = 0; i < std::ssize(*cards); i++) {
            POICard& card = *(*cards)[size_t(i)];
            // A sight that is still locked or already visited gets no pointing. The index passed
            // on counts within the card's own list.
            if (card.Entity().Uid() == entityUid && card.CanBeRevealed()) Start(Point(card, i));
        }
    }
}

base::Async<> POICityContentController::Point(POICard& card, int index) {
    _screenSystem->SetInputBlock(true);
    co_await base::Seconds(_timeBeforeStartPointing);
    // Monuments are counted two to a row: index 5 lies in row 2, and seven monuments end with row
    // 3.
    const float row = float(index / 2), lastRow = float((_monuments.size() + 1) / 2) - 1;
    if (card.Entity().IsPerson()) {
        // Face 4 of 9 gives 4 / 8, the middle of the list. The lower bound of 2 avoids a division
        // by zero for a single face.
        const engine::Vec2 position{float(index) / float(std::max<size_t>(_faces.size(), 2) - 1), 0};
        // The first three faces need no scrolling. From there the time grows with the distance:
        // index 4 takes twice the time of a single face.
        if (index >= 3) co_await ScrollTo(*_facesScrollRect, position, _scrollTimeForSingleFace * float(index - 2));
    } else if (row == 0) {
        // The top row is in view already. This branch also covers a city with a single row, where
        // `lastRow` is 0 and must not divide.
        co_await base::Seconds(_unlockDelay);
    } else {
        // The vertical position runs from 1 at the top to 0 at the bottom: row 1 with a last row
        // of 3 gives about 0.67.
        const engine::Vec2 position{0, 1 - row / lastRow};
        co_await ScrollTo(*_monumentsScrollRect, position, _scrollTimeForSingleMonumentRow * row);
    }
    co_await base::Seconds(_timeToAutoUnlock);
    // Released before AutoUnlock, because Reveal sets and lifts a block of its own.
    _screenSystem->SetInputBlock(false);
    // Asked again, since the sight's state may have changed during the waits.
    if (card.CanBeRevealed()) card.AutoUnlock();
}

base::Async<> POICityContentController::ScrollTo(engine::ScrollView& list, engine::Vec2 position, float seconds) {
    // Moves a single axis. A face with an index of 3 or more implies more than three faces, so
    // Init has made that list horizontal.
    const auto move = [&list](engine::Vec2 at) {
        list.horizontal ? list.SetHorizontalPosition(at.x) : list.SetVerticalPosition(at.y);
    };
    return engine::Tween::Value(&list, list.NormalizedPosition(), position, seconds, move)
        .SetEase(engine::Ease::InOutQuad)
        .Done();
}

// --- The tab ---

void POICityScreen::OnShow(bool) {
    _screenSystem->SetBackButtonActive(true);
    _locationUids = CitiesAround(_screenSystem->LocationUid());
    SetListItemInstancesExactCount(_pages, int(_locationUids.size()), *_pageTemplate, *_contentTr);

    std::vector<std::string> contentUids;
    for (size_t i = 0; i < _pages.size(); i++) {
        const POILocation city = _context->Resolve<POIManager>()->GetLocation(_locationUids[i]);
        _pages[i]->Init(*_context, *_screenSystem, city, _backdrop->PicturesOf(city.Uid));
        for (std::string& uid : city.AllUnlockedContentUids()) contentUids.push_back(std::move(uid));
    }
    // One request covers the contents of all pages.
    _context->Resolve<POILikesManager>()->GetAllLikeInfo(std::move(contentUids));

    // Always found, because CitiesAround returns a list that contains this city.
    const int page = int(std::ranges::find(_locationUids, _screenSystem->LocationUid()) - _locationUids.begin());
    // Jumps before subscribing, so a page change raised during the jump does not reach
    // OnPageChanged.
    _horizontalScrollRectSnap->JumpToPage(page);
    _horizontalScrollRectSnap->PageChanged.Add(this, &POICityScreen::OnPageChanged);
    BringToFront(page, 0);
    if (const auto& request = _screenSystem->InitialScreenParameter())
        _pages[size_t(page)]->TryPoint(request->PoiEntityUid);
}

// An event's city is not on the globe, and stands alone.
std::vector<std::string> POICityScreen::CitiesAround(const std::string& locationUid) const {
    const auto city = _context->Resolve<IConfig>()->Get<LocationConfig>(locationUid);
    std::vector<std::string> uids;
    if (city && !city->IsSideMapLocation) {
        for (const auto& neighbour : _context->Resolve<LevelLocationManager>()->GetNeighbourLocations(locationUid)) {
            if (!neighbour->IsComingSoon) uids.push_back(neighbour->Uid);
        }
    }
    // Falls back to the city alone when the neighbours do not include it, for example because it
    // is itself marked as coming soon. The result is thus never empty.
    return std::ranges::count(uids, locationUid) ? uids : std::vector{locationUid};
}

void POICityScreen::BringToFront(int page, float seconds) {
    for (int i = 0; i < std::ssize(_pages); i++) {
        POICityContentController& one = *_pages[size_t(i)];
        const engine::Vec3 scale = i == page ? _normalScale : _lesserScale;
        one.SetScrollable(i == page);
        // A quick second swipe would otherwise leave the earlier scaling running against the new
        // one.
        engine::Tween::KillAll(one.Owner());
        // Zero seconds set the scale at once, for the first showing. The cast to void gives both
        // branches the same type.
        seconds > 0 ? void(engine::Tween::Scale(one.Owner(), scale, seconds)) : one.Owner().SetLocalScale(scale);
    }
    _backdrop->Show(_locationUids[size_t(page)]);
}

void POICityScreen::OnPageChanged(int page) {
    BringToFront(page, 0.25f);
    // The city is set before the navigation bar is refreshed, so that the bar can go by the new
    // one.
    _screenSystem->SetLocationUid(_locationUids[size_t(page)]);
    _screenSystem->RefreshNavigationBar();
}

}  // namespace Zelk
