/*
 * Turns each change of the shown flag into one slide between the object's place in the view and
 * that place plus _away.
 */
#include "hud/frame/SlidingPanel.h"

#include "engine/ui/CanvasPart.h"
#include "engine/ui/RectTransform.h"

namespace Zelk {

DESCRIBE(SlidingPanel, BASE(engine::Component), FIELD(_away), FIELD(_delay));

void SlidingPanel::SetShown(bool shown) {
    if (std::exchange(_isShown, shown) == shown) return;
    engine::RectTransform& rect = *Owner().Rect();
    // Taken once, before the first slide, because later calls may find the object on its way.
    if (!_home) _home = rect.AnchoredPosition();
    auto& group = Owner().GetOrAddComponent<engine::CanvasGroup>();
    group.catchesTouches = shown;
    _slide.Kill();
    if (!shown) {
        _slide = engine::Tween::MoveAnchored(Owner(), *_home + _away, 0.2f).SetEase(engine::Ease::InQuad);
        _slide.OnComplete(this, [this] { Owner().SetActive(false); });
        return;
    }
    // A panel still sliding out is active and turns back from where it is.
    if (!Owner().Active()) rect.SetAnchoredPosition(*_home + _away);
    Owner().SetActive(true);
    _slide = engine::Tween::MoveAnchored(Owner(), *_home, 0.32f).SetEase(engine::Ease::OutBack, 0.9f).SetDelay(_delay);
}

}  // namespace Zelk
