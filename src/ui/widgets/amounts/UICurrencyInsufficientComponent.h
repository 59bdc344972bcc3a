#pragma once

#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

namespace Zelk {

// An amount that one must have: a part of a price, or a goal to be reached. Its number shows when that is not so yet.
class UICurrencyInsufficientComponent : public UICurrencyBaseComponent {
public:
    DESCRIBED;
    bool showsBalance = false;  // "30/100" instead of "100"
    engine::Color enoughColor, insufficientColor;

    virtual void CheckForInsufficient(int64_t balance);
    bool IsInsufficient() const { return _balance < Value(); }

protected:
    void Show(int64_t value) override;
    int64_t Balance() const { return _balance; }

private:
    int64_t _balance = 0;
    bool _isChecked = false;
};

}  // namespace Zelk
