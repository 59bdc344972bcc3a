#pragma once

#include "level/LevelFixture.h"
#include "meta/episodes/screen/EpisodeScreenController.h"

namespace Zelk {

class HomeFixture : public LevelFixture {
protected:
    base::Ref<EpisodicScenesManager> Scenes() { return Service<EpisodicScenesManager>(); }
    std::vector<std::string> Built(const std::string& scene) {
        return Service<IEpisodeTaskManager>()->GetProgressOf(scene);
    }
    int Stars() { return Service<IPlayerManager>()->StarCount(); }
    void SetStars(int count) {
        Service<IPlayerManager>()->SpendStar(Stars());
        Service<IPlayerManager>()->AddStar(count);
    }

    EpisodeScreenController& Home() { return dynamic_cast<EpisodeScreenController&>(*Screens().ShownController()); }
    bool FlowEnds() {
        return WaitUntil([&] { return IsOnMap() && !Home().IsFlowInProgress(); }, 20);
    }
    // At home with nothing open. In the first levels the next one offers itself only to those who have asked once.
    void ComeHome(int level) {
        StartFrom(level);
        ASSERT_TRUE(FlowEnds());
    }
    bool OffersTasks() {
        return WaitUntil(
            [&] { return Home().Construction()->IsOpen() && Home().Construction()->CanHideConstruction(); }, 20);
    }
    // Build buttons answer taps in their own way, so Tap does not know them.
    void TouchOn(const std::string& name) {
        scene.Visit([&](engine::SceneObject& object) {
            if (object.IsActive() && object.Name() == name) _touched = object.Rect()->WorldCentre().Xy();
        });
        Touch(std::exchange(_touched, {}));
    }

private:
    engine::Vec2 _touched;
};

}  // namespace Zelk
