/*
 * Shows the cards of one set in a window of their own: a view draws the set and a controller links
 * it to the collection. The controller's SetupData merely stores the set, which the album hands
 * over in the setup callback of Open. A press on an owned card ends in MarkCardAsSeen.
 */
#pragma once

#include "collection/album/AlbumModalController.h"
#include "collection/album/SetRewardBubble.h"
#include "collection/cards/CardInfo.h"
#include "hud/widgets/GenericRewardComponent.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

// The cards of one set: those that the player has, and the gaps.
class CollectionContentModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<const CollectionCardsConfig&> OnOwnedCardPressed;
    void SetupData(CardSetRow set, CollectionManager& collection);  // again after each change

protected:
    void OnCreate() override;
    // The card details go away with the window, or they could still be active when it opens for
    // another set.
    void OnHide() override { _cardInfo->Owner().SetActive(false); }

private:
    void OnCardPressed(CardView& item);

    base::Ref<LocalizedText> _title;
    base::Ref<CardPicture> _icon;
    base::Ref<engine::SceneObject> _progressHolder, _collectedHolder, _cardsHolder;
    base::Ref<ProgressBar> _progress;
    base::Ref<engine::Button> _progressButton, _rewardButton;
    base::Ref<GenericRewardComponent> _reward;
    base::Ref<GenericSpeechBubble> _speechBubble;
    base::Ref<SetRewardBubble> _rewardSpeechBubble;
    base::Ref<CardView> _cardTemplate;
    base::Ref<CardInfo> _cardInfo;

    base::Ref<CollectionManager> _collection;
    CardSetRow _set;
    std::vector<base::Ref<CardView>> _cardItems;
};

class CollectionContentModalController : public AlbumModalController<CollectionContentModalViewPresenter> {
public:
    void SetupData(CardSetRow set) { _set = std::move(set); }

protected:
    void OnShow() override;
    // Takes this controller off the event, or the collection would go on calling it after the
    // window has closed.
    void OnHide() override { _collection->CollectionSetChanged.RemoveAll(this); }

private:
    void OnSetChanged(const std::string& setUid);
    void OnOwnedCardPressed(const CollectionCardsConfig& card) { _collection->MarkCardAsSeen(card); }

    CardSetRow _set;
};

}  // namespace Zelk
