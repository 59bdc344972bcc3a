/*
 * Declares an album row for one card set and the snapshot it is drawn from. OnInit receives the
 * model as std::any, and the row reaches the view above it through the Album interface, which can
 * tell whether a row is watched and take opened sets, claims, reward taps and seen states.
 */
#pragma once

#include "collection/CollectionManager.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Button.h"
#include "hud/badges/NotifierWidget.h"
#include "hud/widgets/GenericRewardComponent.h"
#include "ui/widgets/lists/LoopScrollListItem.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// A set only moves forward through these.
ENUM(CardSetState, ComingSoon, Locked, Unlocked, Completed, Claimed);

// Holds no reference to the collection it is built from, so later progress needs a new model.
struct CollectionSetViewModel {
    CollectionSetViewModel(CardSetRow set, const CollectionManager& collection);
    // Relies on the order of CardSetState: Unlocked, Completed and Claimed count as open,
    // ComingSoon and Locked do not.
    bool IsOpen() const { return State >= CardSetState::Unlocked; }

    CardSetRow Set;
    CardSetProgress Progress;
    CardSetState State;
    std::string UnlockLevelName;
    int NewCardsAmount;
    bool IsStateSeen;
};

// One row of the album. A state that is new to the player comes out of the one before it, once he is looking.
class CollectionSetItem : public LoopScrollListItem {
public:
    DESCRIBED;
    // The view above the rows, which gives each a CollectionSetViewModel.
    class Album {
    public:
        virtual ~Album() = default;
        virtual bool IsWatched(const CollectionSetItem& row) const = 0;
        virtual void OnOpenSet(const CardSetRow& set) = 0;
        virtual void OnClaimSet(const CardSetRow& set) = 0;
        virtual void OnShowReward(const CardSetRow& set, const engine::SceneObject& button) = 0;
        virtual void OnStateSeen(const std::string& setUid) = 0;
    };

    void OnInit(int index, const std::any& model) override;
    engine::SceneObject& CenterPoint() const { return _icon->Owner(); }

protected:
    void OnCreate() override;

private:
    // A row must sit beneath an Album in the scene: the lookup runs at each call and its result is
    // dereferenced at once.
    Album& OwnAlbum() const { return *GetComponentInParent<Album>(); }
    void ShowState(CardSetState state);
    base::Async<> PlayTransition();
    void OnTap();
    void OnClaim();

    base::Ref<engine::Button> _setButton, _rewardButton, _openButton;
    base::Ref<engine::Image> _icon;
    base::Ref<engine::CanvasGroup> _greyed;
    base::Ref<LocalizedText> _nameText, _lockedText;
    base::Ref<ProgressBar> _progressBar;
    base::Ref<GenericRewardComponent> _reward;
    base::Ref<NotifierWidget> _notifierWidget;
    base::Ref<engine::SceneObject> _lock, _seal;
    base::Ref<engine::Particles> _burst;
    float _transitionDelaySeconds = 0.4f;

    // Empty until a model has been given.
    std::optional<CollectionSetViewModel> _model;
    BaseNotifier _newCards;
    base::Async<> _transition;
};

}  // namespace Zelk
