#pragma once

#include "collection/album/AlbumModalController.h"
#include "collection/cards/CardFlight.h"
#include "engine/motion/Particles.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

struct WildCardArrival {
    std::string textId;                       // under the title
    base::Ref<engine::SceneObject> from, to;  // the wild card on the token bar, and its button
    base::Delegate<> onShown;                 // the titles are up
    base::Delegate<> onHitIcon;
};

// The wild card leaves the full bar, shows itself, and flies into its button at a tap. Then the next takes its place.
class WildCardRewardScreenViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void StartWcReceiveAnimation(WildCardArrival arrival);

protected:
    void OnCloseButtonClick() override;
    void OnHide() override;

private:
    base::Async<> Arrive();
    base::Async<> Depart();
    base::Async<> FlyTo(const CardFlight& flight, const engine::SceneObject& target);

    base::Ref<engine::Animator> _stage;  // of all but the card: "Dim", "Titles", "Ready", "Leave"
    base::Ref<LocalizedText> _text;
    base::Ref<engine::SceneObject> _wildCard, _wcTargetPosition;
    base::Ref<engine::Particles> _trailFx, _impactFx;
    CardFlight _receive, _flyToIcon, _reveal, _return, _finalBounce;

    WildCardArrival _arrival;
};

class WildCardRewardScreenController : public AlbumModalController<WildCardRewardScreenViewPresenter> {
public:
    void SetWildCard(WildCardArrival arrival) { _arrival = std::move(arrival); }

protected:
    void OnShow() override;

private:
    WildCardArrival _arrival;
};

}  // namespace Zelk
