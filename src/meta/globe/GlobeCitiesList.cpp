/*
 * Builds a strip of cards, one for each city given, and reports which card is in the middle and
 * which was tapped. Show turns each city into a LocationItem through ItemOf and fills a cloned
 * card from it; _locationItems and _cards grow in step, so one page number serves both.
 * SelectLocation moves the strip, and a change of page goes out as LocationSelected. The badges
 * share one bubble, which lists the mechanics of the tapped card's city.
 */
#include "meta/globe/GlobeCitiesList.h"

#include "config/tables/Map.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "meta/locations/LocationManager.h"
#include "player/IEpisodes.h"

namespace Zelk {

DESCRIBE(M3MechanicConfig, FIELD(Sprite), FIELD(TitleUid), FIELD(DescriptionUid));
DESCRIBE(LocationsPanelMapping, FIELD(M3MechanicConfigs));
DESCRIBE(GlobeCityItemView, BASE(engine::Component), FIELD(_button), FIELD(_badgeButton), FIELD(_titleText),
         FIELD(_numberText), FIELD(_progressText), FIELD(_thumbnail), FIELD(_globalProgressImage), FIELD(_badgeIcon),
         FIELD(_unlockedObjects), FIELD(_previewObjects), FIELD(_lockedObjects));
DESCRIBE(GlobeCitiesList, BASE(engine::Component), FIELD(_scroll), FIELD(_citiesRoot), FIELD(_bubble),
         FIELD(_mechanicsRoot), FIELD(_cardTemplate), FIELD(_mechanicTemplate));

void GlobeCityItemView::Setup(const LocationItem& item) {
    _titleText->text = item.Title;
    _numberText->text = item.Number;
    _thumbnail->sprite = engine::Asset<engine::Sprite>(item.Thumbnail);
    // Grey is 0 only for a city that is open and not on preview. Of the three groups of objects
    // below exactly one is on, because being open is tested ahead of the preview.
    _thumbnail->grey = item.Unlocked && !item.CanBePreviewed ? 0 : 1;
    _unlockedObjects->SetActive(item.Unlocked);
    _previewObjects->SetActive(!item.Unlocked && item.CanBePreviewed);
    _lockedObjects->SetActive(!item.Unlocked && !item.CanBePreviewed);
    _badgeButton->Owner().SetActive(!item.Match3Mechanics.empty());
    if (!item.Match3Mechanics.empty()) _badgeIcon->sprite = item.Match3Mechanics.front().Sprite;
    // A city that is not open shows 0 whatever its tasks say. The percentage is cut and not
    // rounded: 2 of 3 tasks give 66.
    const float progress = item.Unlocked ? item.GlobalProgress : 0;
    _progressText->FormatSetArgs({int(progress * 100)});
    _globalProgressImage->fillAmount = progress;
}

static LocationItem ItemOf(IContext& context, const LocationConfig& city, const LocationsPanelMapping& mapping) {
    const auto locations = context.Resolve<LocationManager>();
    const auto tasks = context.Resolve<IEpisodeTaskManager>();
    const auto scenes = context.Resolve<IEpisodicScenesManager>()->OrderedScenes();
    LocationItem item{.LocationUid = city.Uid,
                      .Title = context.Resolve<ILocalizationManager>()->getLocalizedText(city.LocationName),
                      .Number = std::to_string(locations->GetGlobeLocationOrder(city.Uid)),
                      .Thumbnail = city.CityListImageName,
                      .Unlocked = locations->IsLocationUnlocked(city.Uid),
                      .CanBePreviewed = locations->IsLocationAvailableForPreview(city.Uid)};
    // A city without a scene keeps the progress of 0, and its tasks are not asked for.
    if (std::ranges::count(scenes, city.Uid, &ScenesConfig::Uid) > 0) {
        const size_t all = tasks->GetOrCreateConfigsOf(city.Uid).size();
        // 3 of 4 tasks give 0.75; the test avoids dividing by zero when there are none.
        item.GlobalProgress = all > 0 ? float(tasks->GetProgressOf(city.Uid).size()) / float(all) : 0;
    }
    if (!city.LocationsPanelSettings) return item;
    item.Thumbnail = city.LocationsPanelSettings->Thumbnail;
    for (const std::string& uid : city.LocationsPanelSettings->M3) {
        // A uid that the mapping does not have is left out. If none is found, the list stays empty
        // and the card shows no badge.
        if (const auto* mechanic = mapping.M3MechanicConfigs.Find(uid)) item.Match3Mechanics.push_back(*mechanic);
    }
    return item;
}

void GlobeCitiesList::OnCreate() {
    _scroll->PageChanged.Add(this, &GlobeCitiesList::CityPageSelectedHandler);
    _scroll->Settled.Add(this, &GlobeCitiesList::SnappedPageHandler);
}

void GlobeCitiesList::Show(IContext& context, const Globe::Cities& cities) {
    // Clears the cards of the last showing, so that a second Show replaces them and does not add
    // to them.
    OnHide();
    _context = &context;
    const engine::Asset<LocationsPanelMapping> mapping("LocationsPanelMapping");
    for (const auto& city : cities) {
        const size_t index = _cards.size();
        GlobeCityItemView& card = engine::Clone(*_cardTemplate, _citiesRoot.Get());
        card.Owner().SetName(city->Uid + "Card");
        card.Setup(_locationItems.emplace_back(ItemOf(context, *city, *mapping)));
        card._button->Clicked.Add(this, [this, uid = city->Uid] { LocationClicked(uid); });
        // Holds the index and not a pointer to the item, because _locationItems may move its items
        // as it grows.
        card._badgeButton->Clicked.Add(this, [this, index] { BadgeClickedHandler(index); });
        _cards.push_back(&card);
    }
}

void GlobeCitiesList::OnHide() {
    _bubble->SetActive(false);
    // With the lists empty, a page event that still comes in fails the range tests of the handlers
    // and does nothing.
    _locationItems.clear();
    for (const auto& card : std::exchange(_cards, {})) card->Owner().DestroyNow();
}

void GlobeCitiesList::SelectLocation(const std::string& uid, bool atOnce) {
    // For an unknown uid the search ends at the size of the list, the test below fails, and the
    // strip stays where it is.
    const auto page = std::ranges::find(_locationItems, uid, &LocationItem::LocationUid) - _locationItems.begin();
    if (page < std::ssize(_locationItems)) atOnce ? _scroll->JumpToPage(int(page)) : _scroll->GoToPage(int(page));
}

void GlobeCitiesList::CityPageSelectedHandler(int page) {
    // The bubble speaks of one city only, so it goes when the strip moves to another page.
    _bubble->SetActive(false);
    if (page < std::ssize(_locationItems)) LocationSelected(_locationItems[size_t(page)].LocationUid);
}

void GlobeCitiesList::SnappedPageHandler(int page) {
    if (page >= std::ssize(_cards)) return;
    _cards[size_t(page)]->Settle();
    PlayHaptic();
}

void GlobeCitiesList::PlayHaptic() const {
    // Vibration is optional: without the service this does nothing.
    if (const auto vibrations = _context->Find<IVibrationsWrapper>())
        vibrations->PlayHaptic(ImpactPreset::MediumImpact);
}

void GlobeCitiesList::BadgeClickedHandler(size_t index) {
    constexpr float shownFor = 6;
    // The old timer has to go first. For a bubble opened at 0, closed at 2 and opened again at 3
    // seconds, it would otherwise hide the bubble at 6 and not at 9.
    _bubbleTime.Kill();
    // A tap on any badge while the bubble is open closes it. The icons are built anew at each
    // opening, from the item of the badge that was tapped.
    _bubble->SetActive(!_bubble->Active());
    if (!_bubble->Active()) return;
    PlayHaptic();
    _mechanicsRoot->DestroyChildren();
    for (const M3MechanicConfig& mechanic : _locationItems[index].Match3Mechanics) {
        engine::SceneObject& icon = _mechanicTemplate->Clone(_mechanicsRoot.Get());
        icon.GetComponentInChildren<engine::Image>()->sprite = mechanic.Sprite;
        icon.GetComponentInChildren<LocalizedText>()->SetTextId(mechanic.TitleUid);
    }
    _bubbleTime = engine::Tween::Wait(shownFor).OnComplete(this, [this] { _bubble->SetActive(false); });
}

}  // namespace Zelk
