#pragma once

#include "core/text/ILocalizationManager.h"
#include "level/hud/GoalResourceItem.h"

namespace Zelk {

// A goal after a lost attempt: a check mark, or "12 of 30 to go". The view level/GoalWithStatus.
class GoalItemWithStatusComponent : public engine::Component {
public:
    DESCRIBED;
    void Setup(ILocalizationManager& localization, const GoalViewData& goal);

private:
    base::Ref<engine::Label> _amount;
};

}  // namespace Zelk
