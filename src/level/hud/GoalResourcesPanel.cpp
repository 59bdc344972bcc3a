/*
 * Shows what a level asks for and keeps it in step with the board. FillGoals builds the items;
 * collected pieces then fly from a pool to their item and are counted down when they land, while
 * new tiles raise a count through AddGoals. Refresh sets the numbers to the board's state, and
 * SetAllGoalsFinished closes them. OnCountsChanged then decides what is complete, tells it through
 * the message dispatcher and sets the highlight. `_filled` remembers what was told,
 * `_pinatasToCome` what is counted ahead.
 */
#include "level/hud/GoalResourcesPanel.h"

#include "engine/motion/Trail.h"
#include "engine/scene/Template.h"
#include "match3/view/M3Settings.h"
#include "ui/audio/AudioProxy.h"

#include <algorithm>

namespace Zelk {

using engine::SceneObject;
using engine::Tween;
using engine::Vec2;

DESCRIBE(GoalResourcesPanel, BASE(engine::Component), FIELD(_goalItemPrefab), FIELD(_wideItemPrefab), FIELD(_rows),
         FIELD(_listGoals), FIELD(_listGoals2), FIELD(_flights), FIELD(_flightTemplate), FIELD(_scoreGoalText),
         FIELD(_room), FIELD(_goalRevealDelay), FIELD(_goalRevealTime));

static constexpr size_t inFirstRow = 2;

void GoalResourcesPanel::OnCreate() {
    _flightPool = std::make_unique<engine::GoPool>(*_flightTemplate, _flights.Get());
}

// --- The items ---

void GoalResourcesPanel::Clear() {
    // Flights and the wait for the score are tweens owned by this panel. They go first, since a
    // later arrival would use items that are destroyed below.
    Tween::KillAll(*this);
    if (_flightPool) _flightPool->ForceReleaseAll();
    _listGoals->DestroyChildren();
    _listGoals2->DestroyChildren();
    _allItems.clear();
    _filled = GoalType::None;
    _allGoalsFinished = false;
}

void GoalResourcesPanel::FillGoals(const GoalState& all, const GoalState& left, const TileResourceSelector& skin) {
    Clear();
    _skin = skin;
    _pinatasToCome = GoalViewHelper::PinatasToCome(left);
    _targetScore = all.GetGoalValue(GoalType::Score);
    _scoreGoalText->Init(_targetScore);
    const auto goals = GoalViewHelper::GetGoalsViewData(all, left, skin);
    _chosenPrefab = goals.size() == 3 || goals.size() == 4 ? _goalItemPrefab : _wideItemPrefab;
    for (const auto& goal : goals) AddItem(goal);
    Arrange();
    OnCountsChanged();
}

GoalResourceItem& GoalResourcesPanel::AddItem(const GoalViewData& goal) {
    auto& item = engine::Clone(*_chosenPrefab, (_allItems.size() < inFirstRow ? _listGoals : _listGoals2).Get());
    item.Init(goal);
    _allItems.emplace_back(&item);
    return item;
}

// As large as the room allows: the second row stands beside the first where that makes them larger. The score has the
// lower edge, or all of the room if there is nothing else.
void GoalResourcesPanel::Arrange() {
    const float first = float(std::min(_allItems.size(), inFirstRow)), second = float(_allItems.size()) - first;
    const Vec2 item = _chosenPrefab->Owner().Rect()->SizeDelta();
    const auto scaleFor = [&](float columns, float rows) {
        return std::min({1.0f, _room.x / (item.x * std::max(columns, 1.0f)), _room.y / (item.y * rows)});
    };
    // For 4 items of 120 by 100 in a room of 520 by 176, one line needs 480 by 100 and gets scale
    // 1; two rows need 240 by 200 and get 0.88. The larger wins.
    const float beside = scaleFor(first + second, 1), below = scaleFor(std::max(first, second), 2);
    const float scale = std::max(beside, below);
    _rows->SetLocalScale({scale, scale, 1});
    _listGoals->SetActive(first > 0);
    _listGoals2->SetActive(second > 0);
    // Each list moves by half the width of the other, so that both together stay centred: with 2
    // and 1 items of width 100, the first goes to -50 and the second to 100.
    _listGoals->Rect()->SetAnchoredPosition(beside >= below ? Vec2{-item.x * second / 2, 0} : Vec2{0, item.y / 2});
    _listGoals2->Rect()->SetAnchoredPosition(beside >= below ? Vec2{item.x * first / 2, 0} : Vec2{0, -item.y / 2});
    _scoreGoalText->Owner().Rect()->SetAnchoredPosition({0, _allItems.empty() ? 0 : -_room.y * 0.72f});
}

GoalResourceItem* GoalResourcesPanel::ItemOf(GoalType goal) const {
    const auto found = std::ranges::find(_allItems, goal, [](const auto& item) { return item->GoalType(); });
    return found == _allItems.end() ? nullptr : found->Get();
}

void GoalResourcesPanel::OnLevelRevealStart() {
    float delay = 0.2f;
    for (const auto& item : _allItems) {
        item->Owner().SetLocalScale({0, 0, 1});
        Tween::Scale(item->Owner(), 1, _goalRevealTime)
            .SetEase(engine::Ease::OutBack)
            .SetDelay(delay += _goalRevealDelay)
            .OnComplete(item.Get(), &GoalResourceItem::PlayHit);
    }
}

// --- Progress ---

// Each goal flies in the style that the board's settings give it; some are counted where they burst.
void GoalResourcesPanel::VisualizeGoalProgressIfNeeded(GoalType goal, Vec2 from, const std::string& picture) {
    GoalResourceItem* item = ItemOf(goal);
    // With none left, all are counted or in the air already, and one more flight would raise the
    // written number.
    if (!item || item->Left() < 1) return;
    item->OnFlightStarted();
    if (!M3Settings::Get().IsGoalFlyingAllowed(goal)) return OnArrived(*item);

    const GoalIconFlySettingsAsset& style = M3Settings::Get().GetSettinsForGoal(goal);
    SceneObject& flight = _flightPool->Spawn();
    flight.GetComponentInChildren<engine::Image>()->sprite =
        picture.empty() ? item->Sprite() : engine::Asset<engine::Sprite>(picture);
    flight.GetComponentInChildren<engine::Trail>()->width = style.TrailWidth;
    flight.SetPosition({from});
    flight.SetLocalScale({1, 1, 1});
    // The style gets its places in cells, here the width of the flying object, and `along`
    // multiplies them back. The end is fixed now: a later Arrange does not turn a flight that is
    // under way.
    const float cell = flight.Rect()->Size().x;
    const Vec2 start = flight.LocalPosition().Xy() / cell;
    const Vec2 end = _flights->ToLocal().Point(item->Icon().Rect()->WorldCentre()).Xy() / cell;
    const auto along = [object = base::Ref(&flight), &style, start, end, cell](float share) {
        const float size = style.ScaleCurve.AtShare(share);
        object->SetLocalPosition({style.PlaceAt(share * style.TotalDuration(), start, end, {}) * cell});
        object->SetLocalScale({size, size, 1});
    };
    const auto arrive = [this, item = base::Ref(item), object = base::Ref(&flight)] {
        _flightPool->Release(*object);
        OnArrived(*item);
    };
    AudioProxy::PlaySound(style.StartSoundUid);
    // The remainder spreads pieces sent together over six starts: 0 to 5 extra steps of delay,
    // then 0 again.
    Tween::Value(this, 0.0f, 1.0f, style.TotalDuration(), along)
        .SetEase(engine::Ease::Linear)
        .SetDelay(style.StartDelay + style.AdditionalPerTileDelay * float(_flightsSent++ % 6))
        .OnComplete(base::Delegate<>(this, arrive));
}

void GoalResourcesPanel::OnArrived(GoalResourceItem& item) {
    item.OnArrived();
    AudioProxy::PlaySound(M3Settings::Get().GetSettinsForGoal(item.GoalType()).EndSoundUid);
    // DropItems are told one by one, and so is any goal after the end. The last is left to
    // OnCountsChanged, which tells it on completion.
    if (item.Count() > 0 && (item.GoalType() == GoalType::DropItems || _allGoalsFinished)) Tell(item.GoalType());
    OnCountsChanged();
}

bool GoalResourcesPanel::AwaitsAny() const {
    return std::ranges::any_of(_allItems, [](const auto& item) { return item->Count() > item->Left(); });
}

void GoalResourcesPanel::AddGoals(GoalType goal) {
    if (_allGoalsFinished || goal == GoalType::GiantPinata) return;
    // Small ones out of a giant are in the count already. With one giant 4 are expected, so four
    // calls only use that up and the fifth raises the number.
    if (goal == GoalType::Pinata && _pinatasToCome > 0) return void(_pinatasToCome--);
    if (GoalResourceItem* item = ItemOf(goal)) {
        item->SetLeft(item->Left() + 1);
        item->PlayHit();
    } else {
        Tween::Play(AddItem({goal, _skin.GetGoalSprite(goal), 1, 1}).Owner(), "pop");
        Arrange();
    }
    OnCountsChanged();
}

void GoalResourcesPanel::OnTileCreated(const Tile& tile) {
    for (const auto& item : _allItems) {
        const GoalType goal = item->GoalType();
        // A goal in this loop has its item, so AddGoals adds none and `_allItems` does not grow
        // while it is walked.
        if (CanReplenish(goal) && GoalState::IsTileGridBasedGoalRelatedItem(tile, goal)) AddGoals(goal);
    }
}

void GoalResourcesPanel::OnTileModCreated(TileState state) {
    for (const auto& item : _allItems) {
        const GoalType goal = item->GoalType();
        if (CanReplenish(goal) && item->Left() > 0 && GoalState::IsModStateRelatedToGoal(state, goal)) AddGoals(goal);
    }
}

void GoalResourcesPanel::OnScoreChanged(int delta) {
    if (!_scoreGoalText->IncrementScore(delta)) return;
    Tween::Wait(ScoreGoalTextController::Duration).SetOwner(this).OnComplete(base::Delegate<>(this, [this] {
        Tell(GoalType::Score);
        OnCountsChanged();
    }));
}

void GoalResourcesPanel::Refresh(const GoalState& left) {
    if (_allGoalsFinished) return;
    // With `left` as both arguments this lists only goals that are still open. An item added here
    // starts at 1 and gets its true count below.
    for (const auto& goal : GoalViewHelper::GetGoalsViewData(left, left, _skin)) {
        if (!ItemOf(goal.Type)) AddGoals(goal.Type);
    }
    _pinatasToCome = GoalViewHelper::PinatasToCome(left);
    for (const auto& item : _allItems) item->SetLeft(GoalViewHelper::ShownCount(left, item->GoalType()));
    // What is reached, less what the text already has: a target of 1000 with 300 left and 650 in
    // the text gives 50.
    OnScoreChanged(_targetScore - left.GetGoalValue(GoalType::Score) - _scoreGoalText->CurrentScore());
    OnCountsChanged();
}

// Each that is still missing is told; those in the air will be when they land.
void GoalResourcesPanel::SetAllGoalsFinished() {
    if (std::exchange(_allGoalsFinished, true)) return;
    for (const auto& item : _allItems) {
        const int left = item->Left();
        item->SetLeft(0);
        // If nothing is flying, the last one is told by OnCountsChanged: 3 left give 2 here and 1
        // there. With one in the air all 3 are told here, and that one when it lands.
        for (int i = item->Count() < 1 ? 1 : 0; i < left; i++) Tell(item->GoalType());
    }
    OnScoreChanged(_targetScore);
    OnCountsChanged();
}

// Tells what is newly reached, and lights the one that is still open among several.
void GoalResourcesPanel::OnCountsChanged() {
    int open = _scoreGoalText->IsCompleted() ? 0 : 1;
    for (const auto& item : _allItems) {
        const GoalType goal = item->GoalType();
        const GoalResourceItem* source = ItemOf(GoalViewHelper::LinkedGoal(goal));
        // Set before IsCompleted is asked, which depends on it. A giant piñata has no item, so
        // small ones do not wait for it here: their count includes it.
        item->SetAwaitsMore(source && source->Count() > 0);
        if (!item->IsCompleted()) {
            open++;
            // A goal that has grown again is told a second time when it is complete.
            _filled &= ~goal;
        } else if (!HasAny(_filled, goal)) {
            _filled |= goal;
            AudioProxy::PlaySound("ScoreTargetReached");
            Tell(goal);
        }
    }
    // A level with a single goal lights nothing; with two items and a score, the last of the three
    // is lit.
    const bool isLast = open == 1 && _allItems.size() + (_targetScore > 0) > 1;
    for (const auto& item : _allItems) item->Highlight(isLast && !item->IsCompleted());
    _scoreGoalText->Highlight(isLast && !_scoreGoalText->IsCompleted());
}

}  // namespace Zelk
