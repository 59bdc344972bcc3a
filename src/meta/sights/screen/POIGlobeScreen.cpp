/*
 * Turns a small earth to the city on which a scrolling wheel has settled, and leads from there to
 * that city's page. OnShow rebuilds the rows, picks the starting page and sets the earth without
 * motion; after that the wheel's Settled event drives OnPageChanged, which updates rows, texts,
 * backdrop and earth together. They share _page and _visibleLocations through Current(), so
 * InitScroll has to run before anything asks for the current city. On the first show the controls
 * stay hidden until a spinning intro has ended.
 */
#include "meta/sights/screen/POIGlobeScreen.h"

#include "base/Clock.h"
#include "config/tables/Map.h"
#include "meta/sights/POIManager.h"
#include "player/IEpisodes.h"
#include "player/ILocationManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/components/Instances.h"
#include "ui/images/ImageContentCacheSystem.h"

#include <cmath>

namespace Zelk {

DESCRIBE(POIGlobe, BASE(engine::Component), FIELD(_introCircles), FIELD(_introTime), FIELD(_locationRotTime),
         FIELD(_earth), FIELD(_pin));
DESCRIBE(GlobePOIUIItem, BASE(engine::Component), FIELD(_scaleChangeDistance), FIELD(_selectedColor),
         FIELD(_notSelectedColor), FIELD(_cityNameLabel), FIELD(_picture), FIELD(_name));
DESCRIBE(POIGlobeScreen, BASE(POITab), FIELD(_globe), FIELD(_backdrop), FIELD(_scrollRect), FIELD(_contentTr),
         FIELD(_rowTemplate), FIELD(_controls), FIELD(_goToLocationButton), FIELD(_locationText), FIELD(_progressText),
         FIELD(_lockedText), FIELD(_progress));

// --- The earth ---

static GlobeAngles AnglesOfCity(const LocationConfig& city) {
    // A city without a marker point gets the default angles, so the earth still has somewhere to
    // turn.
    const auto& point = city.MarkerPoint;
    return point ? GlobeAngles::OfMarker({point->X, point->Y, point->Z}) : GlobeAngles();
}

// With 5 circles the yaw runs from, say, 30 to 1830, which is the same facing. The pin is shrunk
// to nothing at once and grows again with the GoToLocation that follows the intro.
base::Async<> POIGlobe::PlayIntro() {
    _pin->SetLocalScale({});
    TurnTo({_earth->from.yaw + _introCircles * 360, _earth->from.pitch}, _introTime, engine::Ease::OutQuad);
    return _tweener.Done();
}

void POIGlobe::GoToLocation(const LocationConfig& city) {
    engine::Tween::KillAll(*_pin);
    engine::Tween::Scale(*_pin, 0, 0.15f);
    // For the generated row no turn is started and the pin stays hidden.
    if (DummyLocationGenerator::IsDummy(city)) return;
    GlobeAngles target = AnglesOfCity(city);
    // The remainder lies between -180 and 180. From yaw 350 to a city at 10, the difference of
    // -340 becomes 20 and the target 370, where a plain 10 would turn the earth back almost a full
    // circle. This also absorbs the circles that the intro added to the yaw.
    target.yaw = _earth->from.yaw + std::remainder(target.yaw - _earth->from.yaw, 360.0f);  // the shorter way
    TurnTo(target, _locationRotTime, engine::Ease::InOutQuad);
    DropPin(_locationRotTime * 0.8f);
}

void POIGlobe::InstantGoToLocation(const LocationConfig& city) {
    // A turn still running would overwrite the angles set here on its next step.
    _tweener.Kill();
    _earth->from = AnglesOfCity(city);
    DropPin(0);
}

void POIGlobe::TurnTo(GlobeAngles target, float seconds, engine::Ease ease) {
    _tweener.Kill();
    // Starts from the angles of this moment, so a turn that interrupts another goes on from there
    // without a jump.
    const engine::Vec2 from{_earth->from.yaw, _earth->from.pitch};
    _tweener = engine::Tween::Value(this, from, {target.yaw, target.pitch}, seconds,
                                    [this](engine::Vec2 angles) { _earth->from = {angles.x, angles.y}; });
    _tweener.SetEase(ease);
}

void POIGlobe::DropPin(float delay) {
    engine::Tween::Scale(*_pin, 1, 0.35f).SetDelay(delay).SetEase(engine::Ease::OutBack);
}

// --- A row ---

void GlobePOIUIItem::InitItem(const engine::SceneObject& wheel, const LocationConfig& city,
                              const POICityPictures& pictures) {
    _wheel = &wheel;
    Owner().SetName(city.Uid);
    _cityNameLabel->SetTextId(city.LocationName);
    _picture->sprite = pictures.Panorama;
}

void GlobePOIUIItem::Refresh(bool selected) {
    _selected = selected;
    _cityNameLabel->GetComponent<engine::Label>()->color = selected ? _selectedColor : _notSelectedColor;
}

void GlobePOIUIItem::OnLateUpdate() {
    if (!_wheel) return;
    // The division gives the distance in the wheel's own units, so _scaleChangeDistance holds
    // however large the wheel is drawn.
    const float distance = std::abs(Owner().Position().y - _wheel->Position().y) / _wheel->WorldScale().y;
    const float nearness = _selected ? 1 : 1 - std::min(distance / _scaleChangeDistance, 1.0f);
    // An unselected row 165 units off, with _scaleChangeDistance at 330, has a nearness of 0.5:
    // scale 0.975 and half opacity. From 330 on it is fully transparent. The selected row ignores
    // its distance.
    const float wanted = _selected ? SelectedScale : std::lerp(MinScale, MaxScale, nearness);
    // Closes the gap to the wanted scale by the time passed, not by the number of frames: after
    // 0.05 seconds about 37% of it is left.
    const float scale =
        std::lerp(wanted, _name->Owner().LocalScale().x, float(std::exp(-20 * base::Clock::RealDelta())));
    _name->Owner().SetLocalScale({scale, scale, 1});
    _name->alpha = nearness;
}

// --- The tab ---

void POIGlobeScreen::OnShow(bool) {
    _screenSystem->SetBackButtonActive(false);
    _goToLocationButton->Clicked.Add(this, &POIGlobeScreen::OnLocationClicked);
    InitScroll();
    RefreshViewForLocation();
    _globe->InstantGoToLocation(Current());
    // An intro stopped halfway by leaving the tab would otherwise leave the controls hidden on the
    // next show.
    _controls->alpha = _controls->catchesTouches = _controls->interactable = true;
    if (std::exchange(_initialShow, false)) Start(PlayIntro());
    _scrollRect->Settled.Add(this, &POIGlobeScreen::OnPageChanged);
    _context->Resolve<ImageContentCacheSystem>()->CleanRamCacheForTag(POIScreensSystem::PictureTag);
}

void POIGlobeScreen::InitScroll() {
    _visibleLocations = _context->Resolve<LevelLocationManager>()->GetAccessibleLocations();
    // The generated row keeps the list from ever being empty, on which the modulo below and
    // Current() rely.
    _visibleLocations.push_back(DummyLocationGenerator::GenerateDummy());
    SetListItemInstancesExactCount(_locationItems, int(_visibleLocations.size()), *_rowTemplate, *_contentTr);

    // A city that is not on the globe, such as an event's, gives way to the player's newest.
    auto current = std::ranges::find(_visibleLocations, _screenSystem->LocationUid(), &LocationConfig::Uid);
    if (current == _visibleLocations.end()) {
        const std::string newest = _context->Resolve<ILocationManager>()->GetLastUnlockedLocation();
        current = std::ranges::find(_visibleLocations, newest, &LocationConfig::Uid);
    }
    // If the newest city is not in the list either, current is the end: with 6 rows, 6 % 6 gives
    // the first row.
    _page = size_t(current - _visibleLocations.begin()) % _visibleLocations.size();

    for (size_t i = 0; i < _locationItems.size(); i++) {
        const LocationConfig& city = *_visibleLocations[i];
        _locationItems[i]->InitItem(_scrollRect->Owner(), city, _backdrop->PicturesOf(city.Uid));
        _locationItems[i]->Refresh(i == _page);
        auto& clicked = _locationItems[i]->GetComponent<engine::Button>()->Clicked;
        // A row may be kept from an earlier show, so its former handler goes before the new one is
        // added. The handler just moves the wheel; the selection follows in OnPageChanged.
        clicked.RemoveAll(this);
        clicked.Add(this, [this, i] { _scrollRect->GoToPage(int(i)); });
    }
    _scrollRect->JumpToPage(int(_page));
}

base::Async<> POIGlobeScreen::PlayIntro() {
    _controls->alpha = _controls->catchesTouches = _controls->interactable = false;
    co_await _globe->PlayIntro();
    _globe->GoToLocation(Current());
    _controls->catchesTouches = _controls->interactable = true;
    engine::Tween::Fade(_controls->Owner(), 1, 0.3f);
}

void POIGlobeScreen::OnPageChanged(int page) {
    // Settling again on the same page must not repeat the sound or lift and drop the pin. The
    // exchange also stores the new page before Current() is read below.
    if (std::exchange(_page, size_t(page)) == size_t(page)) return;
    for (size_t i = 0; i < _locationItems.size(); i++) _locationItems[i]->Refresh(i == _page);
    RefreshViewForLocation();
    AudioProxy::PlaySound("ScrollTick");
    _globe->GoToLocation(Current());
}

void POIGlobeScreen::RefreshViewForLocation() {
    const LocationConfig& city = Current();
    const auto cities = _context->Resolve<LevelLocationManager>();
    const bool isDummy = DummyLocationGenerator::IsDummy(city);
    _backdrop->Show(city.Uid);
    _locationText->SetTextId(city.IsComingSoon && !isDummy ? "COMING_SOON" : "POI_SIGHTS");
    // A city that is merely locked keeps its button, since OnLocationClicked answers the tap by
    // pulsing the reason.
    _goToLocationButton->interactable = !city.IsComingSoon;
    _progress->SetActive(!city.IsComingSoon);
    if (city.IsComingSoon) {
        return _lockedText->SetTextId(isDummy ? DummyLocationGenerator::DummyLocationDesc : "COMING_SOON");
    }
    _progressText->SetRawText(GetLocationProgress(city.Uid));
    _lockedText->SetRawText(cities->IsAllowedForExamination(city.Uid) ? ""
                                                                      : cities->GetFinishPrevLocationText(city.Uid));
}

// The cities of the globe have no levels. What counts is how much of their scene is built.
std::string POIGlobeScreen::GetLocationProgress(const std::string& locationUid) const {
    const auto tasks = _context->Resolve<IEpisodeTaskManager>();
    return fmt::format("{}/{}", tasks->GetProgressOf(locationUid).size(),
                       tasks->GetOrCreateConfigsOf(locationUid).size());
}

void POIGlobeScreen::OnLocationClicked() {
    if (!_context->Resolve<LevelLocationManager>()->IsAllowedForExamination(Current().Uid)) {
        // The former pulse is ended first, because the yoyo returns to whatever scale it started
        // from.
        engine::Tween::KillAll(_lockedText->Owner(), true);
        engine::Tween::Scale(_lockedText->Owner(), 1.3f, 0.1f).SetLoops(2, engine::Tween::Loop::Yoyo);
        return;
    }
    // The city is set before the switch, which reads it for the navigation bar. The new sights are
    // forgotten after it, when the city tab's OnShow has already been called.
    _screenSystem->SetLocationUid(Current().Uid);
    _screenSystem->SwitchScreen(POIScreenType::Location);
    _context->Resolve<POIManager>()->ForgetNewSights();
}

}  // namespace Zelk
