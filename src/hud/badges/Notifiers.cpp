/*
 * Holds the counting behind the badges: leaves store numbers, and aggregators add up their
 * children whenever they are asked. A change in a leaf raises its event, which makes each parent
 * check its own sum and raise its event in turn, up to the widgets.
 */
#include "hud/badges/Notifiers.h"

namespace Zelk {

void INotifierStatus::CheckForStatusUpdate() {
    const std::pair shown{GetStatus(), GetRewardStatus() >= 1};
    // The new state is stored before the event goes out, so a listener that causes another check
    // is compared with the latest values.
    if (std::exchange(_shown, shown) != shown) StatusUpdated.Guarded();
}

void BaseNotifier::SetNotifier(int status, int reward) {
    _internalStatus = status;
    _rewardStatus = reward;
    CheckForStatusUpdate();
}

void BaseNotifier::DecrementNotifier() {
    if (_internalStatus > 0) SetNotifier(_internalStatus - 1, _rewardStatus);
}

void BaseNotifier::Hide(bool hidden) {
    _hidden = hidden;
    // The count lives on while hidden: 2, hidden and then incremented, reads 0, and reads 3 once
    // shown again.
    CheckForStatusUpdate();
}

void BaseNotifierAggregator::AddDependency(INotifierStatus& child) {
    // A child added twice would be counted twice.
    if (std::find(_dependentNotifiers.begin(), _dependentNotifiers.end(), &child) != _dependentNotifiers.end()) return;
    _dependentNotifiers.emplace_back(&child);
    child.StatusUpdated.Add(this, &BaseNotifierAggregator::CheckForStatusUpdate);
}

int BaseNotifierAggregator::GetStatus() const {
    int sum = 0;
    for (const auto& child : _dependentNotifiers) sum += child ? child->GetStatus() : 0;
    return sum;
}

int BaseNotifierAggregator::GetRewardStatus() const {
    int sum = 0;
    for (const auto& child : _dependentNotifiers) sum += child ? child->GetRewardStatus() : 0;
    return sum;
}

}  // namespace Zelk
