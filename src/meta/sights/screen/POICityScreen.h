#pragma once

#include "meta/sights/screen/POIBackdrop.h"
#include "meta/sights/screen/POICard.h"
#include "ui/widgets/lists/PagedScroll.h"

namespace Zelk {

// One city's page: its name and a quote, a row of its faces, and its monuments, two to a row.
class POICityContentController : public engine::Component {
public:
    DESCRIBED;
    void Init(IContext& context, POIScreensSystem& system, const POILocation& city, const POICityPictures& pictures);
    void SetScrollable(bool scrollable) {
        _facesScrollRect->scrollable = _monumentsScrollRect->scrollable = scrollable;
    }
    // Scrolls to that sight's card and reveals it, if the card is here and waits for that.
    void TryPoint(const std::string& entityUid);

protected:
    void OnLateUpdate() override;

private:
    using Cards = std::vector<base::Ref<POICard>>;
    base::Async<> Point(POICard& card, int index);
    base::Async<> ScrollTo(engine::ScrollView& list, engine::Vec2 position, float seconds);

    base::Ref<engine::Label> _cityName, _cityQuote, _cityQuoteAuthor, _facesOfCity;
    base::Ref<engine::RectTransform> _sheet;
    base::Ref<engine::Image> _locationImage;
    base::Ref<engine::ScrollView> _facesScrollRect, _monumentsScrollRect;
    base::Ref<POICard> _facePrefab, _monumentPrefab;
    float _timeBeforeStartPointing = 1, _unlockDelay = 1, _timeToAutoUnlock = 1;
    float _scrollTimeForSingleFace = 0.3f, _scrollTimeForSingleMonumentRow = 0.3f;

    base::Ref<POIScreensSystem> _screenSystem;
    Cards _faces, _monuments;
};

// The second tab: the city and its neighbours, side by side.
class POICityScreen : public POITab {
public:
    DESCRIBED;
    void OnShow(bool allowNavigation) override;
    void OnHide() override { _horizontalScrollRectSnap->PageChanged.RemoveAll(this); }

private:
    std::vector<std::string> CitiesAround(const std::string& locationUid) const;
    void BringToFront(int page, float seconds);
    void OnPageChanged(int page);

    base::Ref<PagedScroll> _horizontalScrollRectSnap;
    base::Ref<engine::SceneObject> _contentTr;
    base::Ref<POICityContentController> _pageTemplate;
    base::Ref<POIBackdrop> _backdrop;
    engine::Vec3 _normalScale{1, 1, 1}, _lesserScale{1, 0.8f, 1};

    std::vector<std::string> _locationUids;
    std::vector<base::Ref<POICityContentController>> _pages;
};

}  // namespace Zelk
