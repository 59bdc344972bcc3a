#pragma once

#include "core/context/IContext.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/motion/GoPool.h"
#include "level/hud/GoalResourceItem.h"
#include "level/hud/ScoreGoalTextController.h"

namespace Zelk {

// A goal is seen to be reached, or one step of those that are told step by step. In the frame after that.
struct GoalUiItemFilled {
    GoalType goal;
};

// What is to be achieved in a level, and what flies there from the board.
class GoalResourcesPanel : public engine::Component, public IContextInitializable {
public:
    DESCRIBED;

    void InitializeByContext(IContext& context) override { _messages = context.Resolve<MessageDispatcher>(); }
    void FillGoals(const GoalState& all, const GoalState& left, const TileResourceSelector& skin = {});
    void Clear();
    // They come one after the other.
    void OnLevelRevealStart();

    // Something was collected at that place of the world. Without a picture of its own, that of the goal flies.
    void VisualizeGoalProgressIfNeeded(GoalType goal, engine::Vec2 from, const std::string& picture = {});
    // One more of a goal has come onto the board, also of one that the level did not have.
    void AddGoals(GoalType goal);
    // Some goals grow again.
    void OnTileCreated(const Tile& tile);
    void OnTileModCreated(TileState state);
    void OnScoreChanged(int delta);
    // After a turn: what the board really holds, also what has grown again or has come up anew.
    void Refresh(const GoalState& left);
    void SetAllGoalsFinished();

    // Something still flies to them.
    bool AwaitsAny() const;
    const std::vector<base::Ref<GoalResourceItem>>& AllItems() const { return _allItems; }
    GoalResourceItem* ItemOf(GoalType goal) const;
    const ScoreGoalTextController& Score() const { return *_scoreGoalText; }

protected:
    void OnCreate() override;

private:
    GoalResourceItem& AddItem(const GoalViewData& goal);
    void Arrange();
    void OnArrived(GoalResourceItem& item);
    void OnCountsChanged();
    void Tell(GoalType goal) const { _messages->TriggerEventNextFrame(GoalUiItemFilled{goal}); }

    base::Ref<GoalResourceItem> _goalItemPrefab, _wideItemPrefab;  // with its number below it, and beside it
    base::Ref<GoalResourceItem> _chosenPrefab;
    base::Ref<engine::SceneObject> _rows, _listGoals, _listGoals2;
    base::Ref<engine::SceneObject> _flights;  // over everything else
    base::Ref<engine::SceneObject> _flightTemplate;
    base::Ref<ScoreGoalTextController> _scoreGoalText;
    engine::Vec2 _room{520, 176};  // for the rows
    float _goalRevealDelay = 0.12f, _goalRevealTime = 0.45f;

    base::Ref<MessageDispatcher> _messages;
    std::unique_ptr<engine::GoPool> _flightPool;
    std::vector<base::Ref<GoalResourceItem>> _allItems;
    TileResourceSelector _skin;
    GoalType _filled = GoalType::None;  // those that have been told
    int _targetScore = 0, _flightsSent = 0;
    int _pinatasToCome = 0;  // counted already, though they are still inside giant ones
    bool _allGoalsFinished = false;
};

}  // namespace Zelk
