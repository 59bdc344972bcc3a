/*
 * Shows one node of the badge tree on a button. The node comes from the name in the view or from a
 * call to Init, and the widget then redraws whenever the node reports a change. Visibility needs
 * both a count of at least 1 and the permission set by SetEnabledChangeToActiveStatus.
 */
#include "hud/badges/NotifierWidget.h"

#include "hud/badges/GameNotificationManager.h"

namespace Zelk {

DESCRIBE(NotifierWidget, BASE(ContextedUiBehaviour), FIELD(_node), FIELD(_boolNotifier), FIELD(_image), FIELD(_label),
         FIELD(_normalSprite), FIELD(_rewardSprite), FIELD(_normalOutline), FIELD(_rewardOutline),
         FIELD(_objectsToActivate), FIELD(_objectsToDeactivate));

void NotifierWidget::InitWithContextInternal(IContext& context) {
    const auto badges = context.Find<GameNotificationManager>();
    if (badges && !_node.empty()) Init(badges->Node(_node));
}

void NotifierWidget::OnEnable() {
    LazyInit();
    UpdateStatus();
}

void NotifierWidget::Init(INotifierStatus& notifier) {
    // Without this, a widget bound a second time would go on being redrawn by its former node.
    if (_notifier) _notifier->StatusUpdated.Remove(this, &NotifierWidget::UpdateStatus);
    _notifier = &notifier;
    notifier.StatusUpdated.Add(this, &NotifierWidget::UpdateStatus);
    UpdateStatus();
}

void NotifierWidget::SetEnabledChangeToActiveStatus(bool isAllowed) {
    _isAllowedEnabling = isAllowed;
    UpdateStatus();
}

void NotifierWidget::UpdateStatus() {
    const int status = _notifier ? _notifier->GetStatus() : 0;
    const bool isShown = status >= 1 && _isAllowedEnabling;
    _image->Owner().SetActive(isShown);
    for (const auto& object : _objectsToActivate) object->SetActive(isShown);
    for (const auto& object : _objectsToDeactivate) object->SetActive(!isShown);
    // Past this point _notifier is set, since without one the status is 0 and nothing is shown.
    if (!isShown) return;

    const int reward = _notifier->GetRewardStatus();
    _image->sprite = reward >= 1 ? _rewardSprite : _normalSprite;
    _label->outlineColor = reward >= 1 ? _rewardOutline : _normalOutline;
    // The first match wins: "!" hides any number, and a reward comes before the count. A count of
    // 9 reads "9" and 10 reads "9+", while a reward of 12 is written in full.
    _label->text = _boolNotifier               ? "!"
                   : reward >= 1               ? std::to_string(reward)
                   : status < MaxNotifierCount ? std::to_string(status)
                                               : "9+";
}

}  // namespace Zelk
