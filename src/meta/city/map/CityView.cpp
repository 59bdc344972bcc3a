/*
 * Cuts the painting of a city into horizontal strips and keeps a scene object only for those near
 * the camera. Init reckons where every strip lies, and from then on each change of the viewport
 * leads to LoadObjects, which makes and destroys the views. A new view fetches its picture in its
 * own time, while BuildingsView is handed the same view to paint on its material. Readiness is
 * asked only of the views that exist at that moment.
 */
#include "meta/city/map/CityView.h"

#include "config/IConfig.h"
#include "config/tables/Map.h"
#include "engine/assets/Assets.h"
#include "engine/ui/RectTransform.h"
#include "logic/locks/ILockManager.h"
#include "meta/city/map/BuildingsView.h"
#include "meta/city/map/MapLoadable.h"

namespace Zelk {

DESCRIBE(CityBackgroundSpriteView, BASE(engine::Component));
DESCRIBE(CityView, BASE(engine::Component), FIELD(_mapCamera), FIELD(_buildingsView));

// Every strip starts at a multiple of the usual height, so an odd size changes only the last one.
// With three strips of usual height 1000 and a last one of 700, they cover 0 to 1000, 1000 to 2000
// and 2000 to 2700. Each is centred on x = 0, whatever its width.
std::vector<CityStrip> CityBackgrounds(const LocationConfig& city) {
    const engine::Vec2 usual = city.FragmentSize ? ToVector2(city.FragmentSize) : engine::Vec2{MapWidth, MapWidth};
    std::vector<CityStrip> strips;
    for (int number = 1; number <= city.NumberOfFragments; number++) {
        const bool isOdd = number == city.NumberOfFragments && city.LastFragmentSize;
        const engine::Vec2 size = isOdd ? ToVector2(city.LastFragmentSize) : usual;
        strips.push_back({fmt::format("{}_{:02}", city.AssetPrefix, number),
                          {-size.x / 2, usual.y * float(number - 1), size.x, size.y}});
    }
    return strips;
}

// --- One strip ---

base::Async<> CityBackgroundSpriteView::Setup(CityStrip strip) {
    constexpr float overlap = 4;  // is painted beyond each edge, or a line would show where two strips meet
    auto& image = Owner().AddComponent<engine::Image>();
    // The material is made before the wait for the picture, because LoadObjects passes this view
    // to BuildingsView right after calling Setup.
    image.material = std::make_shared<engine::Material>(strip.AssetName, "Veils");
    image.SetEnabled(false);
    Owner().Rect()->SetSize(strip.Bounds.Expanded(overlap).Size());
    Owner().SetLocalPosition(strip.Bounds.Centre());
    try {
        image.sprite = co_await engine::Assets::Load<engine::Sprite>(strip.AssetName);
        if (!image.sprite) throw base::NotFound("Resource " + strip.AssetName + " not found");
        image.SetEnabled(true);
    } catch (const std::exception& error) {
        base::LogError("Exception {}", error.what());
    }
    // Also reached after a failure: a picture that is missing is logged and stays disabled, but
    // must not keep IsReady false for ever.
    _isLoaded = true;
}

engine::Material& CityBackgroundSpriteView::Material() const { return *GetComponent<engine::Image>()->material; }

// --- All of them ---

void CityView::Init(IContext& context, const std::string& locationUid) {
    constexpr float whileMapStands = 600, whileMapScrolls = 2900;
    DisposeResources();
    _screenBuffer = context.Resolve<ILockManager>()->IsInterfaceLocked("mapscroll") ? whileMapStands : whileMapScrolls;
    if (const auto city = context.Resolve<IConfig>()->Get<LocationConfig>(locationUid)) {
        for (const CityStrip& strip : CityBackgrounds(*city)) _strips.push_back({strip});
    }
    // Must come before LoadObjects, which already calls ShowBuilding for the first strips.
    _buildingsView->Init(context, *this);
    _mapCamera->OnViewportChanged.Add(this, &CityView::LoadObjects);
    LoadObjects();
}

void CityView::DisposeResources() {
    for (auto* view : Views()) view->Owner().DestroyNow();
    _strips.clear();
}

void CityView::LoadObjects() {
    // With a viewport from 1000 to 2000 and a buffer of 600, strips between 400 and 2600 are
    // wanted.
    const engine::Rect area = _mapCamera->Viewport().Expanded(_screenBuffer);
    for (Strip& strip : _strips) {
        const bool isNear = IsInView(area, strip.Bounds.y, strip.Bounds.Max().y);
        // The reference is not cleared by hand. The strip can be made again later only because the
        // reference reads as empty once its object is destroyed.
        if (strip.view && !isNear) strip.view->Owner().DestroyNow();
        if (strip.view || !isNear) continue;
        strip.view = &engine::SceneObject::Create(strip.AssetName, &Owner()).AddComponent<CityBackgroundSpriteView>();
        strip.view->Setup(strip);
        _buildingsView->ShowBuilding(*strip.view);
    }
}

std::vector<CityBackgroundSpriteView*> CityView::Views() const {
    std::vector<CityBackgroundSpriteView*> views;
    for (const Strip& strip : _strips) {
        if (strip.view) views.push_back(strip.view.Get());
    }
    return views;
}

// True without any views, so a location that is not in the config does not hold up its screen.
bool CityView::IsReady() const { return std::ranges::all_of(Views(), &CityBackgroundSpriteView::IsReady); }

void CityView::ReportWhyNotReady() const {
    for (const auto* view : Views()) {
        if (!view->IsReady()) base::LogError("CityBackgroundSpriteView not loaded: {}", view->GetSpriteName());
    }
}

}  // namespace Zelk
