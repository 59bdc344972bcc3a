/*
 * Moves the cards sideways with tweens gathered in one sequence, which _motion holds so that a new
 * run can kill the one before. The intro turns scrolling off, so that it does not interfere with
 * the tweens, and on again at its end. After an outro it stays off until another intro has ended.
 */
#include "ui/widgets/lists/HorizontalScrollCardsAnimator.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(CardsMotion, FIELD(delayBeforeStart), FIELD(delayBetweenCards), FIELD(time), FIELD(offset), FIELD(ease));
DESCRIBE(HorizontalScrollCardsAnimator, BASE(engine::Component), FIELD(_introAnimParameters),
         FIELD(_outroAnimParameters), FIELD(_itemsRoot), FIELD(_itemScrollRect), FIELD(_pages));

void HorizontalScrollCardsAnimator::SetScrolling(bool scrolls) {
    _itemScrollRect->SetEnabled(scrolls);
    _pages->SetEnabled(scrolls);
}

void HorizontalScrollCardsAnimator::ShowIntroAnimation(base::Delegate<> onComplete, base::Delegate<int> onCardShown) {
    constexpr float shareOfWidthBetweenCards = 0.65f;
    const CardsMotion& way = _introAnimParameters;
    _motion.Kill();
    SetScrolling(false);
    _itemsRoot->SetActive(false);
    const engine::RectTransform& window = *_itemScrollRect->Owner().Rect();
    // The middle of the window in the cards' own space: there the first card comes to rest.
    const float first = _itemsRoot->ToLocal().Point(window.WorldCentre()).x;

    engine::Sequence dealing;
    dealing.CallAt(way.delayBeforeStart, {this, [this] {
                                              _itemsRoot->SetActive(true);
                                              AudioProxy::PlaySound("Quests_Settle_In");
                                          }});
    for (int index = 0; engine::SceneObject * card : _itemsRoot->Children()) {
        card->Rect()->SetPivot({0.5f, 1});
        // Later cards start farther out. With first at 0, a window 1000 wide and an offset of
        // 1000, three cards start at 1000, 2000 and 3000 and come to rest at 0, 650 and 1300.
        card->SetLocalPosition({first + way.offset * float(index + 1), 0, 0});
        const float place = first + window.Size().x * shareOfWidthBetweenCards * float(index);
        const float start = way.delayBeforeStart + way.delayBetweenCards * float(index);
        dealing.Insert(start, engine::Tween::MoveLocalX(*card, place, way.time).SetEase(way.ease));
        // Told when the card arrives, not when it sets out: with the default times, the first at
        // 0.35 seconds and the second at 0.43.
        dealing.CallAt(start + way.time, {this, [onCardShown, index] { onCardShown(index); }});
        index++;
    }
    _motion = dealing.SetOwner(this).OnComplete(this, [this, onComplete] {
        SetScrolling(true);
        // Done before the caller is told, so that a page chosen in onComplete is not overruled.
        _pages->JumpToPage(0);
        onComplete();
    });
}

void HorizontalScrollCardsAnimator::ShowOutroAnimation(base::Delegate<> onComplete) {
    const CardsMotion& way = _outroAnimParameters;
    _motion.Kill();
    SetScrolling(false);
    AudioProxy::PlaySound("Quests_Settle_Out");
    engine::Sequence leaving;
    for (float start = 0; engine::SceneObject * card : _itemsRoot->Children()) {
        // Counted from where the card is now, so an outro that interrupts an intro begins without
        // a leap.
        const float away = card->LocalPosition().x + way.offset;
        leaving.Insert(start, engine::Tween::MoveLocalX(*card, away, way.time).SetEase(way.ease));
        start += way.delayBetweenCards;
    }
    _motion = leaving.SetOwner(this).OnComplete(this, [onComplete] { onComplete(); });
}

}  // namespace Zelk
