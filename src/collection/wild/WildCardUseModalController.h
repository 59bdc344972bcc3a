/*
 * Declares the window for spending a wild card and the widget that it repeats for each set. The
 * presenter keeps the choice in _selected, and the controller reads it through Selected when the
 * use button is clicked. The result goes into a shared CardRow handed in through Setup, so it can
 * outlive the window.
 */
#pragma once

#include "collection/album/AlbumModalController.h"
#include "collection/cards/CardView.h"
#include "engine/ui/ScrollView.h"
#include "hud/widgets/GenericRewardComponent.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

// The missing cards of one set, face up.
class LockedCardsWidget : public engine::Component {
public:
    DESCRIBED;
    void Setup(const CollectionSetConfig& set, const CollectionManager& collection);
    // Changes with each Setup, which keeps one item for each missing card.
    const std::vector<base::Ref<CardView>>& Cards() const { return _cardItems; }

private:
    base::Ref<LocalizedText> _nameLabel;
    base::Ref<ProgressBar> _cardsProgress;
    base::Ref<GenericRewardComponent> _reward;
    base::Ref<engine::SceneObject> _cardsRoot, _speechBubble;
    base::Ref<CardView> _cardTemplate;
    std::vector<base::Ref<CardView>> _cardItems;
};

class WildCardUseModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<>& OnUseButton() const { return _useButton->Clicked; }
    void Setup(const CollectionManager& collection);
    const CardRow& Selected() const { return _selected; }  // null: none

private:
    // Pressing the chosen card again clears the choice.
    void OnCardPressed(CardView& card) { Select(card.Card() == _selected ? nullptr : card.Card()); }
    void Select(CardRow card);

    base::Ref<engine::ScrollView> _scroll;
    base::Ref<LockedCardsWidget> _setTemplate;
    base::Ref<engine::Button> _useButton;

    std::vector<base::Ref<LockedCardsWidget>> _lockedCardsWidgets;
    CardRow _selected;
};

// Spends a wild card on the card that the player picks.
class WildCardUseModalController : public AlbumModalController<WildCardUseModalViewPresenter> {
public:
    // That card is written there once it is his.
    void Setup(std::shared_ptr<CardRow> received) { _received = std::move(received); }
    using ModalsController::Setup;

protected:
    void OnShow() override;
    // Drops only this share; a caller that kept its own can still read the card.
    void OnHide() override { _received.reset(); }

private:
    void UseClickedHandler();

    // Has to be set before the use button is clicked, or UseClickedHandler returns without
    // spending anything.
    std::shared_ptr<CardRow> _received;
};

}  // namespace Zelk
