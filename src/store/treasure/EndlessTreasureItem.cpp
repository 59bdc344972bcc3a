/*
 * One card of the column, which draws a step, moves up a place when the step before it is taken,
 * and reports taps. Setup fills the card for its place and connects the buttons; MoveUp may follow
 * it to animate the change. Both tap handlers go by _place, which therefore decides whether a card
 * can be claimed, is locked or is on its way out.
 */
#include "store/treasure/EndlessTreasureItem.h"

#include "core/log/BDebug.h"
#include "core/text/ILocalizationManager.h"
#include "engine/scene/Template.h"
#include "store/purchases/IapManager.h"
#include "store/treasure/EndlessTreasureLooks.h"
#include "store/widgets/IapPriceButton.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(EndlessTreasureItem, BASE(engine::Component), FIELD(_card), FIELD(_nextCard), FIELD(_chest),
         FIELD(_claimButton), FIELD(_infoButton), FIELD(_price), FIELD(_rewardComponent), FIELD(_lock),
         FIELD(_badgeRoot), FIELD(_spacing), FIELD(_delayBeforeColorTransition), FIELD(_colorTransitionTime),
         FIELD(_rewardInfoAutoHideDelay));

void EndlessTreasureItem::Setup(const EndlessTreasure& step, int place, IContext& services, InfoBubble& bubble) {
    _step = step;
    _place = place;
    _bubble = &bubble;
    Owner().SetName(step.Uid);
    Owner().Rect()->SetAnchoredPosition(PositionOf(place));
    const auto& colors = EndlessTreasureColorsConfig::InUse(services);
    _card->sprite = colors.GetColorSetByIndex(place);
    // The second image has the colour of the place above and is faded in by MoveUp. For place 0
    // the index is -1, which GetColorSetByIndex wraps round to the last colour.
    _nextCard->sprite = colors.GetColorSetByIndex(place - 1);
    _lock->SetActive(place > 0);
    if (step.Discount != 0) {
        // The sign is always written, so 20 is passed on as +20 and -20 as it is.
        engine::Clone(EndlessTreasureItemDiscountBadge::InUse(services), _badgeRoot.Get())
            .Setup(services.Resolve<ILocalizationManager>()->getLocalizedTextWithArgs(
                "LOADING_PROGRESS_TEXT", {fmt::format("{:+}", step.Discount)}));
    }
    ShowContents(services);

    _claimButton->Clicked.Add(this, &EndlessTreasureItem::OnClaimTapped);
    _price->Button().Clicked.Add(this, &EndlessTreasureItem::OnClaimTapped);
    _infoButton->Clicked.Add(this, &EndlessTreasureItem::OnChestTapped);
}

void EndlessTreasureItem::ShowContents(IContext& services) {
    // Just one of the two buttons is active, which is why both can lead to OnClaimTapped.
    _claimButton->Owner().SetActive(_step.Reward.has_value());
    _price->Owner().SetActive(!_step.Reward);
    if (_step.Reward) {
        _reward = *_step.Reward;
    } else if (const auto product = services.Resolve<IapManager>()->GetIapConfig(_step.StoreItemUid)) {
        // The goods of a product go into _reward too, so the card and the bubble treat free and
        // paid steps alike.
        for (const auto& [uid, amount] : GoodsOf(*product)) _reward[uid] = int(amount);
        _price->SetProduct(_step.StoreItemUid);
    } else {
        BDebug::LogError(LogCat::Iap, "Invalid iap {}", _step.Uid);
    }

    // A chest hides its contents on the card; they can be seen only in the bubble behind the info
    // button.
    const bool isChest = _step.VisualType != VisualType::None;
    _infoButton->Owner().SetActive(isChest);
    if (isChest) {
        _chest->sprite = EndlessTreasureVisualConfig::InUse(services).ChestOf(_step.VisualType).Sprite;
    } else {
        _rewardComponent->SetupReward(_reward);
    }
}

void EndlessTreasureItem::MoveUp() {
    using engine::Tween;
    // The place changes before any animation starts, so taps follow the new place at once: the
    // card that leaves ignores them, and the one that arrives at 0 can already be claimed.
    if (--_place < 0) {
        Tween::Play(Owner(), "treasure/taken").OnComplete(this, [this] { Owner().Destroy(); });
        return;
    }
    _moving = Tween::MoveAnchored(Owner(), PositionOf(_place), 0.5f).SetEase(engine::Ease::OutBack).SetDelay(0.45f);
    Tween::Fade(*_nextCard, 1, _colorTransitionTime).SetDelay(_delayBeforeColorTransition);
    if (_place == 0) {
        Tween::Play(*_lock, "treasure/unlock").SetDelay(0.8f).OnStart([] { AudioProxy::PlaySound("Unlock"); });
    } else if (_place == EndlessTreasureManager::NumberOfTreasuresAtATime - 1) {
        // This card was set up one place below the usual column, so it starts invisible and
        // appears as it slides in.
        GetComponent<engine::CanvasGroup>()->alpha = 0;
        Tween::Fade(Owner(), 1, 0.3f).SetDelay(0.55f);
    }
}

void EndlessTreasureItem::OnClaimTapped() {
    if (_place == 0) {
        Claimed(EndlessTreasure(_step));  // a copy: the column is made anew meanwhile
    } else if (_place > 0 && !engine::Tween::IsTweening(*_lock)) {
        AudioProxy::PlaySound("GenericLockedButtonTap");
        engine::Tween::Play(*_lock, "wobble");
    }
}

void EndlessTreasureItem::OnChestTapped() {
    // The bubble is placed by the chest's position, which would be out of date on a moving card.
    if (_place < 0 || _moving.IsActive()) return;
    _bubble->ShowHideRewardButtonPressed(_reward, _chest->Owner().Position());
    // Ends the wait left from an earlier tap, which could otherwise close a bubble that has only
    // just opened.
    engine::Tween::KillAll(*_bubble);
    if (!_bubble->IsShown()) return;
    engine::Tween::Wait(_rewardInfoAutoHideDelay).SetOwner(_bubble.Get()).OnComplete([bubble = _bubble] {
        bubble->HideRewardInfo();
    });
}

}  // namespace Zelk
