/*
 * Keeps the counts of a level's goals and does arithmetic on them. GoalState leaves storage to
 * GoalCounts, a short list searched from the front, where an absent goal reads as 0. An entry at 0
 * still exists, though: AddNewGoal and Reduce ask whether the entry is there, while
 * NonZeroTypesCount asks for more than 0.
 */
#include "match3/rules/GoalState.h"

#include "base/Log.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace Zelk {

int GoalCounts::Find(GoalType goal) const {
    for (int i = 0; i < _entries.Count(); ++i)
        if (_entries[i].Key == goal) return i;
    return -1;
}

int GoalCounts::Get(GoalType goal) const {
    const int place = Find(goal);
    return place < 0 ? 0 : _entries[place].Value;
}

void GoalCounts::Set(GoalType goal, int value) {
    // An existing entry is overwritten without further checks. A new one needs exactly one bit,
    // which shuts out None and groups, and a free place; otherwise it is logged and not stored.
    if (const int place = Find(goal); place >= 0)
        _entries[place].Value = value;
    else if (std::has_single_bit(static_cast<uint64_t>(goal)) && !_entries.IsFull())
        _entries.Add({goal, value});
    else
        base::LogError("Goal is not singular: {}", base::ToText(goal));
}

void GoalCounts::Remove(GoalType goal) {
    if (const int place = Find(goal); place >= 0) _entries.RemoveAt(place);
}

void GoalCounts::RemoveNonPositiveValues() {
    // Backwards, so that a removal does not move entries still to be looked at.
    for (int i = _entries.Count() - 1; i >= 0; --i)
        if (_entries[i].Value <= 0) _entries.RemoveAt(i);
}

int GoalState::NonZeroTypesCount() const {
    return static_cast<int>(std::count_if(begin(), end(), [](const AssistPair& goal) { return goal.Value > 0; }));
}

GoalType GoalState::GetHighestValueGoal(const GoalState& originalGoals) const {
    GoalType highest = GoalType::None;
    float best = 0;
    for (const auto& [goal, count] : _counts) {
        const float ratio = static_cast<float>(count) / static_cast<float>(originalGoals.GetGoalValue(goal));
        // 3 left of 4 (0.75) beats 5 of 10 (0.5). The negated test also skips 0 / 0, which is not
        // a number; with no ratio above 0 the answer stays None.
        if (!(ratio > best)) continue;
        best = ratio;
        highest = goal;
    }
    return highest;
}

int GoalState::GetRevealStepsCount() const {
    const bool isAllSpawned =
        DoesGoalExist(GoalType::Petal) && DoesGoalExist(GoalType::Backgrounds) && DoesGoalExist(GoalType::Pinata);
    // DropItems 3, Bush 4 and Red 10 make 3 + 2 + 1 = 6 steps; Bush would take 1 if Petal,
    // Backgrounds and Pinata all had entries.
    int steps = 0;
    for (const auto& [goal, count] : _counts) {
        const bool isSpawning = goal == GoalType::Bush || goal == GoalType::FlowerPot || goal == GoalType::GiantPinata;
        if (goal == GoalType::DropItems)
            steps += count;
        else if (count > 0)
            steps += isSpawning && !isAllSpawned ? 2 : 1;
    }
    return steps;
}

std::string GoalState::ToString() const {
    std::string text;
    for (const auto& [goal, count] : _counts)
        text += (text.empty() ? "" : ", ") + ToShortString(goal) + "=" + std::to_string(count);
    return text;
}

void GoalState::AddNewGoal(GoalType goal, int value) {
    if (!DoesGoalExist(goal)) _counts.Set(goal, value);
}

void GoalState::SetGoalValue(GoalType goal, int value) {
    if (IsGridBased(goal)) base::LogError("Can not set grid based goals directly");
    if (value < 1)
        _counts.Remove(goal);
    else
        _counts.Set(goal, value);
}

int GoalState::Reduce(GoalType goal, int reduceOn) {
    if (!DoesGoalExist(goal)) return 0;
    const int before = GetGoalValue(goal);
    // Taking 5 from 3 removes the entry and returns 3; taking -2 from 3 leaves 5 and returns -2.
    const int after = std::max(before - reduceOn, 0);
    if (after == 0)
        _counts.Remove(goal);
    else
        _counts.Set(goal, after);
    return before - after;
}

void GoalState::RemoveGoalsExceptScore() {
    // Read before the clearing, which takes the score too.
    const int score = GetGoalValue(GoalType::Score);
    _counts.Clear();
    if (score > 0) _counts.Set(GoalType::Score, score);
}

void GoalState::Multiply(float value) {
    if (value < 0) {
        base::LogError("Negative multiplier {} is not allowed for goals", value);
        return;
    }
    if (value < 0.01f) {
        RemoveAllGoals();
        return;
    }
    const GoalCounts before = _counts;
    for (const auto& [goal, count] : before) {
        const float product = static_cast<float>(count) * value;
        // Times 0.5, a count of 5 gives 2.5 and so 2, 3 gives 1.5 and so 2, and 1 is held at 1.
        _counts.Set(goal, product < 1 ? 1 : static_cast<int>(std::nearbyint(static_cast<double>(product))));
    }
}

GoalState operator+(GoalState first, const GoalState& second) {
    for (const auto& [goal, count] : second) first._counts.Add(goal, count);
    return first;
}

GoalState operator-(const GoalState& first, const GoalState& second) {
    GoalState rest;
    // Goals that only the second has are ignored, and 5 - 5 leaves no entry.
    for (const auto& [goal, count] : first)
        if (const int left = count - second.GetGoalValue(goal); left > 0) rest._counts.Set(goal, left);
    return rest;
}

}  // namespace Zelk
