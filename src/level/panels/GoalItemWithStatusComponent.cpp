#include "level/panels/GoalItemWithStatusComponent.h"

namespace Zelk {

DESCRIBE(GoalItemWithStatusComponent, BASE(engine::Component), FIELD(_amount));

void GoalItemWithStatusComponent::Setup(ILocalizationManager& localization, const GoalViewData& goal) {
    GetComponent<GoalResourceItem>()->Init(goal);
    // A goal that has grown on the board may have more left than it began with.
    const int total = std::max(goal.TotalCount, goal.LeftCount);
    const bool isToCome = goal.AwaitsMore && goal.LeftCount < 1;
    _amount->text = isToCome ? GoalResourceItem::moreToCome
                             : localization.getLocalizedTextWithArgs("GOALS_REMAIN_TEXT", {goal.LeftCount, total});
}

}  // namespace Zelk
