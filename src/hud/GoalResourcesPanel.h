#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Slider.h"
#include "hud/GoalResourceItem.h"

namespace Zelk {

// What is to be achieved in a level, and what flies there from the board.
class GoalResourcesPanel : public engine::Component {
public:
    DESCRIBED;

    void FillGoals(const GoalsSystem& goals);
    // Something was collected at that place of the world.
    void VisualizeGoalProgress(GoalType goal, engine::Vec2 from);
    // After a turn: what the board really holds.
    void Refresh(const GoalsSystem& goals);
    void SetAllGoalsFinished();
    void Reveal();

    const std::vector<base::Ref<GoalResourceItem>>& AllItems() const { return _allItems; }
    base::Event<GoalType> GoalFilled;

private:
    GoalResourceItem* ItemOf(GoalType goal) const;
    void OnArrived(GoalResourceItem& item);
    void HighlightLast();

    base::Ref<GoalResourceItem> _goalItemPrefab;
    base::Ref<engine::SceneObject> _listGoals;
    base::Ref<engine::SceneObject> _flights;  // over everything else
    base::Ref<engine::SceneObject> _flightTemplate;
    base::Ref<engine::SceneObject> _score;
    base::Ref<engine::Slider> _scoreBar;
    base::Ref<engine::Label> _scoreText;

    std::vector<base::Ref<GoalResourceItem>> _allItems;
    int _flightsOnTheirWay = 0;
};

}  // namespace Zelk
