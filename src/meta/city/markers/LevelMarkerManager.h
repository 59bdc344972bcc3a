#pragma once

#include "meta/city/markers/LevelIntroduction.h"
#include "meta/city/markers/LevelLinkInstantiator.h"
#include "meta/city/markers/LevelMarkerController.h"

#include <map>

namespace Zelk {

struct LevelViewConfig;

// How the markers of a new group land: each gap is a share of the one before.
struct LevelsRevealingSettings {
    DESCRIBED;
    float BaseDelayBetweenMarkersAppearing = 0.4f;
    float DelayBetweenMarkersAppearingMultiplier = 0.8f;
    float MovingLength = 0;  // after which the map goes on, whether or not all have landed
};

// The markers of the player's city and the lines between them, as far as they are near the camera.
class LevelMarkerManager : public engine::Component {
public:
    DESCRIBED;

    base::Event<POIMarkerController&> POIMarkerClicked;

    // Takes over what the last level has left to be shown, so each of its animations plays once.
    void InitializeItems(IContext& context);
    void ReleaseItems();
    void TryLoad(const engine::Rect& view);
    LevelMarkerController* GetLevelMarker(const std::string& levelUid) const;  // null if it has none just now
    void RefreshPOIMarkers();
    void OnTapPanelClicked();  // for testers: as if the next level's marker were tapped

    bool IsWaitingForLocationIntroduce() const { return _introduction.IsWaitingForLocationIntroduce; }
    bool IsWaitingForNextDestinationFlow() const { return _introduction.IsWaitingForNextDestinationFlow; }
    // The last level has completed this city, and thereby opened the one after it.
    bool IsWaitingForNextLocationUnlock() const;
    // Lets all markers land that wait for it. Done at once if there are none, or they are landing already.
    base::Async<> RevealLevels();
    bool IsLanding() const { return !_landing.IsDone(); }

private:
    enum class Arrival { IsThere, Lands, LandsLast };
    struct Item {
        std::shared_ptr<PBGame::LevelState> level;
        std::shared_ptr<const LevelViewConfig> place;
        bool leadsOn = false;  // to a level that can be seen
        base::Ref<LevelMarkerController> marker = {};
        LevelLinkInstantiator::Lines links = {};
    };
    void TakeAnimationsOfLastLevel();
    bool ShouldBeShown(const Item& item) const;
    void Show(Item& item, Arrival arrival);
    void Hide(Item& item);
    void QueueAnimations(const Item& item, Arrival arrival);
    base::Async<> LandOneByOne(std::vector<size_t> waiting);
    void PickInteractiveItem(LevelMarkerController& marker);

    engine::Asset<engine::Template> _levelMarkerPrefab, _linkPrefab;
    base::Ref<engine::SceneObject> _lines;
    LevelsRevealingSettings _levelsRevealingSettings;

    base::Ref<IContext> _context;
    std::vector<Item> _items;
    std::vector<base::Ref<LevelMarkerController>> _pool;
    engine::Rect _loadingArea;
    LevelIntroduction _introduction;
    base::Async<> _landing;
    std::string _levelForFillingAnimation, _levelForNewStageAnimation, _nextLevelUid;
    bool _isPreview = false, _unlocksLate = false;
};

}  // namespace Zelk
