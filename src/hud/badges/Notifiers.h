#pragma once

#include "base/Event.h"

#include <vector>

namespace Zelk {

// What a badge reads.
class INotifierStatus : public base::Object {
public:
    base::Event<> StatusUpdated;  // the number has changed, or a reward has come or gone
    virtual int GetStatus() const = 0;
    virtual int GetRewardStatus() const = 0;  // from 1 on the badge looks like a reward; -1: none

    void CheckForStatusUpdate();

private:
    std::pair<int, bool> _shown{0, false};
};

// A count that a feature keeps: how many new things wait behind a button.
class BaseNotifier : public INotifierStatus {
public:
    int GetStatus() const override { return _hidden ? 0 : _internalStatus; }
    int GetRewardStatus() const override { return _rewardStatus; }

    void SetNotifier(int status, int reward = -1);
    void IncrementNotifier() { SetNotifier(_internalStatus + 1, _rewardStatus); }
    void DecrementNotifier();
    void ResetNotifier() { SetNotifier(0, 0); }
    void Hide(bool hidden);

private:
    int _internalStatus = 0, _rewardStatus = 0;
    bool _hidden = false;
};

// The sum of several.
class BaseNotifierAggregator : public INotifierStatus {
public:
    void AddDependency(INotifierStatus& child);
    int GetStatus() const override;
    int GetRewardStatus() const override;

private:
    std::vector<base::Ref<INotifierStatus>> _dependentNotifiers;
};

}  // namespace Zelk
