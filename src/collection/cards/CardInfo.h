#pragma once

#include "collection/cards/CardFlight.h"
#include "collection/cards/CardView.h"

namespace Zelk {

// Takes a card out of its set, and shows it large with its description until the next tap.
class CardInfo : public engine::Component {
public:
    DESCRIBED;
    void Show(CardView& original);

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    base::Async<> PutBack();

    base::Ref<CardView> _card;
    base::Ref<engine::SceneObject> _place;  // where the card rests
    base::Ref<LocalizedText> _description, _rarity;
    base::Ref<engine::Button> _closeButton;
    CardFlight _out, _back;

    base::Ref<CardView> _original;
    engine::Tween _flight;
};

}  // namespace Zelk
