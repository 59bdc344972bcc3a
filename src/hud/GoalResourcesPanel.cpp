/*
 * Builds a row of goal items and keeps their counts in step with the goal system. FillGoals clones
 * one item for each goal view and ends in Refresh, which writes the counts and the score bar.
 * VisualizeGoalProgress sends a picture along a curve to the matching item, and its landing runs
 * OnArrived, which can move the highlight and raise GoalFilled. The later calls work on the items
 * in _allItems, so FillGoals has to come first.
 */
#include "hud/GoalResourcesPanel.h"

#include "core/TextUtility.h"
#include "engine/motion/Tween.h"
#include "ui/audio/AudioProxy.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk {

using engine::SceneObject;
using engine::Tween;
using engine::Vec2;
using engine::Vec3;

DESCRIBE(GoalResourcesPanel, BASE(engine::Component), FIELD(_goalItemPrefab), FIELD(_listGoals), FIELD(_flights),
         FIELD(_flightTemplate), FIELD(_score), FIELD(_scoreBar), FIELD(_scoreText));

void GoalResourcesPanel::FillGoals(const GoalsSystem& goals) {
    _listGoals->DestroyChildren();
    _flights->DestroyChildren();
    _allItems.clear();
    for (const auto& goal : GoalViewHelper::GetGoalsViewData(goals.OriginalGoals(), goals.GoalProgressLeft())) {
        _allItems.emplace_back(&engine::Clone(*_goalItemPrefab, _listGoals.Get()));
        _allItems.back()->Init(goal);
    }
    // Five goals have the room of four.
    const float scale = std::min(1.0f, 4.0f / float(std::max<size_t>(1, _allItems.size())));
    // Five items give 4 / 5 = 0.8 and eight give 0.5, while up to four stay at full size. The
    // inner max keeps an empty list from dividing by zero.
    _listGoals->SetLocalScale({scale, scale, 1});
    Refresh(goals);
}

GoalResourceItem* GoalResourcesPanel::ItemOf(GoalType goal) const {
    for (const auto& item : _allItems) {
        if (item->GoalType() == goal) return item.Get();
    }
    return nullptr;
}

// Up and out of the board first, then ever faster to its place.
void GoalResourcesPanel::VisualizeGoalProgress(GoalType goal, Vec2 from) {
    GoalResourceItem* item = ItemOf(goal);
    // A goal without an item in the row, or with nothing left to count, starts no flight.
    if (!item || item->Left() < 1) return;
    item->OnFlightStarted();

    SceneObject& flight = _flightTemplate->Clone(_flights.Get());
    flight.GetComponentInChildren<engine::Image>()->sprite = item->Sprite();
    flight.SetPosition({from});
    const Vec3 start = flight.LocalPosition();
    // The start is local to _flights, so the icon's world centre is brought into the same space
    // before the two are compared and blended.
    const Vec3 end = _flights->ToLocal().Point(item->Icon().Rect()->WorldCentre());
    const float side = start.x < end.x ? -1.0f : 1.0f;
    const Vec3 bend = start + Vec3{side * 90, -40, 0};
    // Launches are spread over a cycle of six: 0, 0.03 and so on up to 0.15 seconds, then 0 again.
    // The counter goes up with each launch and is not lowered on landing.
    const float delay = 0.03f * float(_flightsOnTheirWay++ % 6);
    // A quadratic curve: halfway, start and end weigh 0.25 each and the bend 0.5. The size shrinks
    // from 1.15 to 0.75 on the way. The reference is tested at each step because FillGoals can
    // destroy the flight meanwhile.
    const auto along = [object = base::Ref(&flight), start, bend, end](float share) {
        if (!object) return;
        const float rest = 1 - share;
        object->SetLocalPosition(start * (rest * rest) + bend * (2 * rest * share) + end * (share * share));
        const float size = 1.15f - 0.4f * share;
        object->SetLocalScale({size, size, 1});
    };
    Tween::Value(&flight, 0.0f, 1.0f, 0.55f, along)
        .SetEase(engine::Ease::InQuad)
        .SetDelay(delay)
        .OnComplete(base::Delegate<>(this, [this, item = base::Ref(item), object = base::Ref(&flight)] {
            if (object) object->Destroy();
            if (item) OnArrived(*item);
        }));
}

void GoalResourcesPanel::OnArrived(GoalResourceItem& item) {
    item.OnArrived();
    AudioProxy::PlaySound("TileKindLanding");
    if (!item.IsCompleted()) return;
    AudioProxy::PlaySound("ScoreTargetReached");
    // The highlight moves before the event is raised, so listeners find the row up to date.
    HighlightLast();
    GoalFilled(item.GoalType());
}

void GoalResourcesPanel::Refresh(const GoalsSystem& goals) {
    for (const auto& item : _allItems) item->SetLeft(goals.GetLeftGoalCount(item->GoalType()));
    const int target = goals.OriginalGoals().GetGoalValue(GoalType::Score);
    _score->SetActive(target > 0);
    // Without a score goal the bar is hidden, and leaving here also avoids a division by zero.
    // With a target of 20 and 5 left, the bar stands at 0.75 and the text reads 15/20.
    if (target < 1) return;
    const int reached = std::max(0, target - goals.GetLeftGoalCount(GoalType::Score));
    _scoreBar->SetValue(float(reached) / float(target));
    _scoreText->text = fmt::format("{}/{}", reached, target);
}

// The one that is still open among several.
void GoalResourcesPanel::HighlightLast() {
    const auto open =
        std::count_if(_allItems.begin(), _allItems.end(), [](auto& item) { return !item->IsCompleted(); });
    // Runs over every item, so that an old highlight is also taken away. A single goal is not
    // highlighted, as there is nothing to set it apart from.
    for (const auto& item : _allItems) item->Highlight(open == 1 && _allItems.size() > 1 && !item->IsCompleted());
}

void GoalResourcesPanel::SetAllGoalsFinished() {
    for (const auto& item : _allItems) {
        item->SetLeft(0);
        item->Highlight(false);
    }
}

void GoalResourcesPanel::Reveal() {
    float delay = 0.15f;
    for (const auto& item : _allItems) {
        // Items start at zero size and grow one after the other: the first after 0.15 seconds, the
        // third after 0.35.
        item->Owner().SetLocalScale({0, 0, 1});
        Tween::Scale(item->Owner(), 1, 0.45f).SetEase(engine::Ease::OutBack).SetDelay(delay);
        delay += 0.1f;
    }
}

}  // namespace Zelk
