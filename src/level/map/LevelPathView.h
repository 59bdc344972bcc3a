#pragma once

#include "engine/motion/Skeleton.h"
#include "engine/ui/ScrollView.h"
#include "hud/widgets/WalletPanel.h"
#include "level/map/LevelMarker.h"
#include "ui/screens/ScreensViewPresenter.h"

namespace Zelk {

// The road through the land, with a marker for each level, and the guide at the one where the player is.
class LevelPathView : public ScreensViewPresenter {
public:
    DESCRIBED;

    struct Stop {
        std::string LevelUid, Name;
        LevelMarker::State State = LevelMarker::State::Locked;
        Stage PaletteStage = Stage::Good;
    };
    void SetStops(const std::vector<Stop>& stops);
    // The guide stands there, and it is in sight.
    void PlaceGuide(size_t stop);
    base::Async<> WalkGuide(size_t from, size_t to);
    // Those that the wallet waits for come from that stop.
    void FlyCoins(size_t stop);
    WalletPanel& Wallet() const { return *_wallet; }

    base::Event<const std::string&> LevelClicked;
    base::Event<> PlayClicked;
    void SetPlayText(const std::string& text) { _playText->text = text; }

protected:
    void OnCreate() override;

private:
    engine::Vec2 PlaceOf(size_t stop) const;
    void LayLand(size_t stops);
    void ScrollTo(float height);

    base::Ref<engine::ScrollView> _scroll;
    base::Ref<engine::SceneObject> _land, _markers, _end;
    std::vector<base::Ref<engine::SceneObject>> _landTemplates;  // one above the other, in turn
    std::vector<engine::Vec2> _places;                           // of the stops in each, from its lower middle
    float _landHeight = 1440, _foot = 400;                       // _foot: what lies below the first of them
    base::Ref<LevelMarker> _markerTemplate;
    base::Ref<WalletPanel> _wallet;
    base::Ref<engine::SceneObject> _flights, _coinTemplate;
    base::Ref<engine::SceneObject> _guide;
    base::Ref<engine::Skeleton> _figure;
    base::Ref<engine::Button> _play;
    base::Ref<engine::Label> _playText;
    std::vector<base::Ref<LevelMarker>> _stops;
};

}  // namespace Zelk
