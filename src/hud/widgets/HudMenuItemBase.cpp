/*
 * Draws a menu entry from the answers of its virtual methods. Refresh asks IsLocked once and
 * derives the greying, the reason and the badge from that one answer, so these cannot disagree.
 */
#include "hud/widgets/HudMenuItemBase.h"

namespace Zelk {

DESCRIBE(HudMenuItemBase, BASE(engine::Component), FIELD(_button), FIELD(_lockReasonText), FIELD(_notifierHolder));

void HudMenuItemBase::Refresh() {
    const bool isLocked = IsLocked();
    Owner().GetOrAddComponent<engine::CanvasGroup>().grey = isLocked ? 1 : 0;
    if (_lockReasonText) {
        _lockReasonText->Owner().Parent()->SetActive(isLocked);
        if (isLocked) _lockReasonText->text = GetLocalizedLockReason();
    }
    if (_notifierHolder) _notifierHolder->SetActive(!isLocked);
    _button->Clicked.Add(this, &HudMenuItemBase::OnClickAction);
}

}  // namespace Zelk
