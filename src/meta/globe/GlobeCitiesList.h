#pragma once

#include "meta/globe/Globe.h"
#include "ui/widgets/lists/PagedScroll.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// Something that is met on the boards of a city.
struct M3MechanicConfig {
    DESCRIBED;
    engine::Asset<engine::Sprite> Sprite;
    std::string TitleUid, DescriptionUid;
};

// content/settings/LocationsPanelMapping.json
struct LocationsPanelMapping {
    DESCRIBED;
    base::OrderedMap<std::string, M3MechanicConfig> M3MechanicConfigs;
};

// What a card says of its city.
struct LocationItem {
    std::string LocationUid, Title, Number, Thumbnail;
    bool Unlocked = false, CanBePreviewed = false;
    float GlobalProgress = 0;  // of the tasks of its scene
    std::vector<M3MechanicConfig> Match3Mechanics;
};

class GlobeCityItemView : public engine::Component {
public:
    DESCRIBED;
    void Setup(const LocationItem& item);
    void Settle() { GetComponent<engine::Animator>()->SetTrigger("Settle"); }

    base::Ref<engine::Button> _button, _badgeButton;

private:
    base::Ref<engine::Label> _titleText, _numberText;
    base::Ref<LocalizedText> _progressText;
    base::Ref<engine::Image> _thumbnail, _globalProgressImage, _badgeIcon;
    base::Ref<engine::SceneObject> _unlockedObjects, _previewObjects, _lockedObjects;
};

// The strip of cards under the globe.
class GlobeCitiesList : public engine::Component {
public:
    DESCRIBED;
    base::Event<const std::string&> LocationSelected, LocationClicked;  // its card is in the middle; was tapped

    void Show(IContext& context, const Globe::Cities& cities);
    void SelectLocation(const std::string& uid, bool atOnce = false);
    void OnHide();

protected:
    void OnCreate() override;

private:
    void CityPageSelectedHandler(int page);
    void SnappedPageHandler(int page);
    void BadgeClickedHandler(size_t index);
    void PlayHaptic() const;

    base::Ref<PagedScroll> _scroll;
    base::Ref<engine::SceneObject> _citiesRoot, _bubble, _mechanicsRoot;
    base::Ref<GlobeCityItemView> _cardTemplate;
    base::Ref<engine::SceneObject> _mechanicTemplate;

    base::Ref<IContext> _context;
    std::vector<LocationItem> _locationItems;
    std::vector<base::Ref<GlobeCityItemView>> _cards;
    engine::Tween _bubbleTime;
};

}  // namespace Zelk
