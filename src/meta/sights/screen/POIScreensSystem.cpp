/*
 * Keeps one tab of the sights screen shown at a time, together with the current city, the current
 * sight and the trail of tabs that led there. Init must run first, since it gives the context to
 * the system and its tabs. SwitchScreen is the way between tabs: it hides the former, trims the
 * trail, redraws the navigation bar and then shows the new one. GoBack walks the trail upwards and
 * calls Exit when nothing is left above.
 */
#include "meta/sights/screen/POIScreensSystem.h"

#include "config/tables/Map.h"
#include "core/messages/MessageDispatcher.h"
#include "meta/locations/SafeMapOpener.h"
#include "meta/sights/POIManager.h"
#include "meta/sights/film/POIFullScreenPlayer.h"
#include "meta/sights/screen/POIBackdrop.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(POITab, BASE(engine::Component));
DESCRIBE(POIScreensSystem, BASE(engine::Component), FIELD(_tabs), FIELD(_navigationBar), FIELD(_backButton),
         FIELD(_closeButton), FIELD(_inputBlocker));

void POIScreensSystem::Init(IContext& context, std::optional<POIScreenParameter> request) {
    // The tab of an earlier visit is closed while it still has its old context.
    HideTab();
    _context = &context;
    _initialScreenParameter = std::move(request);
    _tabStack.clear();
    SetLocationUid({});
    for (const auto& tab : _tabs) {
        tab->_context = &context;
        tab->_screenSystem = this;
        tab->Owner().SetActive(false);
    }
    _backButton->Clicked.Add(this, &POIScreensSystem::GoBack);
    _closeButton->Clicked.Add(this, &POIScreensSystem::Exit);
}

POIFullScreenPlayer& POIScreensSystem::FullScreenPlayer() const {
    return *GetComponentInChildren<POIFullScreenPlayer>(true);
}

// --- Where the player is ---

void POIScreensSystem::SetLocationUid(std::string uid) {
    _locationUid = std::move(uid);
    _entityUid.clear();
}

void POIScreensSystem::SetEntityUid(std::string uid) {
    _entityUid = std::move(uid);
    // An unknown sight leaves the city as it was, while a sight without a city empties it.
    if (const auto entity = Entity()) _locationUid = entity->LocationUid();
}

std::shared_ptr<POIEntity> POIScreensSystem::Entity() const {
    return _context->Resolve<POIManager>()->GetEntity(_entityUid);
}

POITab* POIScreensSystem::TabOf(POIScreenType type) const {
    // None is -1 and would become a huge index. The order of _tabs has to match the enum.
    return type == POIScreenType::None ? nullptr : _tabs.at(size_t(type)).Get();
}

void POIScreensSystem::SwitchScreen(POIScreenType type, bool allowNavigation, bool hideEntityText) {
    if (type == POIScreenType::Entity && !ShowsGalleries()) type = POIScreenType::Zereruvorev;
    // Asking for the tab already shown does nothing, even if the city or sight has changed in the
    // meantime.
    if (type == _currentScreenType) return;
    // The former tab is looked up before HideTab, which resets the current type to None.
    if (POITab* former = TabOf(_currentScreenType)) {
        HideTab();
        former->Owner().SetActive(false);
    }
    _currentScreenType = type;
    SetNavigationBar(type, hideEntityText);
    RefreshNavigationBar();
    // A request may lead straight to a sight, past the two tabs that choose the picture as they scroll.
    if (type > POIScreenType::Location) GetComponentInChildren<POIBackdrop>()->Show(_locationUid);
    TabOf(type)->Owner().SetActive(true);
    TabOf(type)->OnShow(allowNavigation);
    // Sent last, so listeners find the new tab active and its OnShow called.
    _context->Resolve<MessageDispatcher>()->TriggerEvent(POIScreenChanged{type});
}

void POIScreensSystem::OpenFeed(const std::string& entityUid, std::string contentUid) {
    SetEntityUid(entityUid);
    // Stored before the switch, so the post is there to be taken when the feed's OnShow runs.
    _selectedContentUid = std::move(contentUid);
    SwitchScreen(POIScreenType::Zereruvorev, true);
}

void POIScreensSystem::HideTab() {
    SetInputBlock(false);
    // The exchange makes a second call harmless, so OnHide runs once for each show. The tab's
    // object stays active here; SwitchScreen and Init turn it off.
    POITab* tab = TabOf(std::exchange(_currentScreenType, POIScreenType::None));
    if (!tab) return;
    for (auto* part : tab->GetComponentsInChildren<engine::Component>()) part->StopAll();
    tab->OnHide();
}

// --- The way back ---

void POIScreensSystem::SetNavigationBar(POIScreenType screen, bool hideEntityText) {
    // A screen opened deep down gets the trail it would have had from the globe: for the feed that
    // is Globe, Location, Entity. Later switches find the trail filled, so hideEntityText matters
    // just for the first.
    if (_tabStack.empty()) {
        for (auto above : {POIScreenType::Globe, POIScreenType::Location, POIScreenType::Entity}) {
            if (above < screen && (above != POIScreenType::Entity || !hideEntityText)) _tabStack.push_back(above);
        }
    }
    // Keeps the trail strictly rising in depth. Going from the feed to Location cuts Globe,
    // Location, Entity, Zereruvorev down to Globe and then adds Location again.
    std::erase_if(_tabStack, [&](POIScreenType type) { return type >= screen; });
    _tabStack.push_back(screen);
}

void POIScreensSystem::RefreshNavigationBar() {
    std::vector<NavigationTabParams> steps;
    for (const POIScreenType type : _tabStack) {
        auto step = GetTabParams(type);
        // A step without a name cuts off what lies above it: when the city has no config, the
        // globe goes too and the sight stands first. The feed gives no step at all and is passed
        // over.
        if (step && step->Name.empty()) steps.clear();
        if (step && !step->Name.empty()) steps.push_back(std::move(*step));
    }
    if (steps.empty()) return;
    steps.size() > 1 ? _navigationBar->Setup(steps) : _navigationBar->Clear();  // the first step needs no way back
}

std::optional<NavigationTabParams> POIScreensSystem::GetTabParams(POIScreenType type) {
    const auto texts = _context->Resolve<ILocalizationManager>();
    NavigationTabParams step{.Name = "", .PressAction = base::Delegate<>(this, [this, type] { SwitchScreen(type); })};
    if (type == POIScreenType::Globe) {
        step.Name = texts->getLocalizedText("EARTH_LOC");
    } else if (type == POIScreenType::Location) {
        const auto city = _context->Resolve<IConfig>()->Get<LocationConfig>(_locationUid);
        // The nameless step tells RefreshNavigationBar to drop the steps before it.
        if (!city) return step;
        step.Name = texts->getLocalizedText(city->LocationName);
        step.IconImageName = city->IconName;
    } else if (type == POIScreenType::Entity) {
        const auto entity = Entity();
        if (!entity) throw base::NotFound("Trying to open tab for entity " + _entityUid + " but it is not found");
        step.Name = entity->Name();
        if (!entity->LocationUid().empty()) step.IconImageName = entity->IconName();
    } else {
        return std::nullopt;
    }
    return step;
}

void POIScreensSystem::GoBack() {
    // The feed is the sight's page, so the step that names the sight leads nowhere.
    auto above = _tabStack;
    // Works on a copy, as SwitchScreen trims the real trail itself. From the feed, Globe and
    // Location remain and Location opens; with galleries Entity remains as well and comes first.
    // From the globe nothing remains.
    std::erase_if(above, [&](POIScreenType type) {
        return type >= _currentScreenType || (type == POIScreenType::Entity && !ShowsGalleries());
    });
    above.empty() ? Exit() : SwitchScreen(above.back());
}

void POIScreensSystem::Exit() {
    // A second press during the transition is ignored, so one exit cannot start another.
    if (_context->Resolve<IScreensManager>()->IsTransitionInProgress()) return;
    _context->Resolve<MessageDispatcher>()->TriggerEventNextFrame(POIScreenSystemExitEvent{});
    _context->Resolve<IScreensBuilder>()->ShowPreviousIfAnyOf(
        [this] { ShowFallbackScreen(); },
        {ScreenType::MayorScreen, ScreenType::PopupCityScreen, ScreenType::EpisodeScreen});
    HideTab();
}

// From a level the way leads to its map.
void POIScreensSystem::ShowFallbackScreen() {
    // The first group that matches the screen left behind decides: after a Mayor screen the way
    // leads to MayorScreen, and with no match to EpisodeScreen.
    const ScreenType left = _context->Resolve<IScreensManager>()->LeftScreen();
    for (const auto& [group, map] : {std::pair(ScreenType::PopupCity, ScreenType::PopupCityScreen),
                                     std::pair(ScreenType::Mayor, ScreenType::MayorScreen),
                                     std::pair(ScreenType::SideMap, ScreenType::SideMapScreen)}) {
        if (HasAny(group, left)) return _context->Resolve<IScreensBuilder>()->Show({.type = map, .source = "PoiExit"});
    }
    SafeMapOpener::Show(*_context, ScreenType::EpisodeScreen, "PoiExit");
}

}  // namespace Zelk
