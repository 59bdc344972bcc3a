/*
 * Declares the view of the album window, which lists the sets as rows and owns the tutorial of the
 * first visit. Data comes in through Setup, and the player's wishes go out through the events. The
 * view does not change the collection itself but leaves that to the subscribers. It is also the
 * Album that its rows talk to, by way of the overrides.
 */
#pragma once

#include "collection/album/CollectionSetItem.h"
#include "collection/album/SetRewardBubble.h"
#include "collection/wild/WildCardWidgets.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/widgets/lists/LoopScroll.h"

namespace Zelk {

class IModalsManager;

// The album: all sets one below the other, how far the player is, and his wild cards.
class CollectionMainModalViewPresenter : public ModalsViewPresenter, public CollectionSetItem::Album {
public:
    DESCRIBED;
    base::Event<> InfoModalButtonPressed;
    base::Event<const CardSetRow&> CardsModalButtonPressed, ClaimSetButtonPressed;
    base::Event<const std::string&> StateSeen;

    void Setup(std::vector<CollectionSetViewModel> sets);  // again after each change
    void ScrollToNewCards();
    // Use the row at once: it belongs to the list, which is refilled by Setup and cleared when the
    // album hides.
    CollectionSetItem* FocusOnSet(const std::string& setUid);  // null if it is not listed
    void PlayTutorial() { Start(Tutorial()); }
    void HideBubbles();
    bool IsOnTop() const;  // no other modal covers it

    WildCardTokenProgressWidget& TokenProgress() const { return *_tokenProgressWidget; }
    WildCardButtonWidget& WildCardButton() const { return *_wildCardButtonWidget; }

    bool IsWatched(const CollectionSetItem& row) const override;
    void OnOpenSet(const CardSetRow& set) override;
    void OnClaimSet(const CardSetRow& set) override;
    void OnShowReward(const CardSetRow& set, const engine::SceneObject& button) override;
    void OnStateSeen(const std::string& setUid) override;

protected:
    void OnContextInitialized(IContext& context) override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnHide() override;

private:
    struct Totals {
        int sets = 0, unlockedSets = 0, completedSets = 0, cards = 0, collectedCards = 0;
    };

    CollectionSetViewModel& ModelOf(int index) const;
    int IndexOf(const std::string& setUid) const;  // -1: none
    void OnInfo();
    engine::Tween ScrollToListItem(int index, float seconds);
    base::Async<> Tutorial();
    base::Async<> PointAt(const engine::SceneObject& target, const char* textId);

    // Its contentModel holds the view models in the order given to Setup; an index in this class
    // is an index into it.
    base::Ref<LoopScroll> _list;
    base::Ref<CollectionSetItem> _setItemTemplate;
    // OnCreate subscribes to these without a null check, so they have to be set by then.
    base::Ref<engine::Button> _topButton, _bottomButton, _infoButton, _setsProgressButton, _cardsProgressButton;
    base::Ref<ProgressBar> _setsProgress, _cardsProgress;
    base::Ref<GenericSpeechBubble> _speechBubble;
    base::Ref<SetRewardBubble> _rewardSpeechBubble;
    base::Ref<WildCardTokenProgressWidget> _tokenProgressWidget;
    base::Ref<WildCardButtonWidget> _wildCardButtonWidget;
    base::Ref<engine::SceneObject> _tutorialHolder, _tutorialTip;
    base::Ref<engine::Button> _tutorialTarget;
    base::Ref<LocalizedText> _tutorialText;
    float _focusScrollDuration = 1, _scrollDuration = 1, _jumpButtonsSeconds = 1.2f;

    base::Ref<IModalsManager> _modals;
    // Kept from Setup because the progress bubbles read it later, at the time of the tap.
    Totals _totals;
    // A point on the real-time clock, not a length of time.
    double _jumpButtonsUntil = 0;
    bool _isTargetTapped = false;
};

}  // namespace Zelk
