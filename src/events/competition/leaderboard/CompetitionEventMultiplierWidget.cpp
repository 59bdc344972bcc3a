/*
 * Shows the win streak of one competition as a row of multipliers with a marker on the current
 * step. Refresh picks the event, fills the segments from its config and then places the marker, at
 * once or by way of an animation from the previous step. The Uid of the event shown is kept, so
 * that its expiry can hide the widget later without another Refresh.
 */
#include "events/competition/leaderboard/CompetitionEventMultiplierWidget.h"

#include "events/competition/CompetitionArt.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/LeagueExtensions.h"
#include "events/core/GameEventManager.h"
#include "events/core/views/GameEventIcon.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(CompetitionEventMultiplierWidget, BASE(ContextedUiBehaviour), FIELD(_segmentValues), FIELD(_marker),
         FIELD(_markerValue), FIELD(_leagueIcon), FIELD(_playAnimation), FIELD(_delayBeforeAnimation),
         FIELD(_hideForSpecificGameEvents));

void CompetitionEventMultiplierWidget::InitWithContextInternal(IContext& context) {
    _services = &context;
    if (const auto events = context.Find<GameEventManager>())
        events->OnGameEventExpired.Add(this, &CompetitionEventMultiplierWidget::OnGameEventExpired);
}

void CompetitionEventMultiplierWidget::OnGameEventExpired(GameEventBase& event) {
    // Other events expire too, so the Uid is compared. A widget that was asked to show ended
    // events stays.
    if (event.Uid() == _eventUid && !_displayOnGameEventEnded) Owner().SetActive(false);
}

const CompetitionGameEvent* CompetitionEventMultiplierWidget::ChooseEvent() const {
    const ScreenType screen = _services->Resolve<IScreensManager>()->TargetScreen();
    const auto* event = _services->Resolve<GameEventManager>()->GetHighestPriorityEvent([&](const GameEventBase& one) {
        // Ended events take part only if the caller of Refresh asked for them.
        const bool isOn = one.IsActive() || (_displayOnGameEventEnded && one.Status() == GameEventStatus::Ended);
        return isOn && one.GameplayType() == GameEventGameplayType::Competition && one.Streak().IsActive() &&
               one.CanShowInScreen(screen);
    });
    // Refresh writes one segment for each multiplier and the marker is placed by the same index,
    // so with a different number of segments the widget hides instead.
    if (!event || event->EventConfig().ScoreMultiplier.size() != _segmentValues.size()) return nullptr;
    // Tested after the choice: if the foremost event is on the list, the widget hides and does not
    // turn to the next event.
    if (IsGameEventAmong(_hideForSpecificGameEvents, event->Uid())) return nullptr;
    return dynamic_cast<const CompetitionGameEvent*>(event);
}

bool CompetitionEventMultiplierWidget::Refresh(bool displayOnGameEventEnded) {
    LazyInit();
    // Set before ChooseEvent, which reads it, and kept for the expiry handler.
    _displayOnGameEventEnded = displayOnGameEventEnded;
    const CompetitionGameEvent* event = ChooseEvent();
    Owner().SetActive(event);
    if (!event) return false;

    _eventUid = event->Uid();
    if (_leagueIcon)
        _leagueIcon->sprite =
            CompetitionArt(*_services, _eventUid).Sprite(ToMultiplierSpriteName(event->CachedLeague()));
    std::vector<int> multipliers;
    for (const auto& [wins, multiplier] : event->EventConfig().ScoreMultiplier) {
        // The size before the push is the index of this step: the first multiplier finds an empty
        // list and goes to segment 0.
        _segmentValues[multipliers.size()]->text = fmt::format("{}x", multiplier);
        multipliers.push_back(multiplier);
    }
    // Turns a multiplier into its step: with 1, 2 and 5 in the config, 5 gives step 2.
    const auto stepOf = [&](int multiplier) {
        return size_t(std::ranges::find(multipliers, multiplier) - multipliers.begin());
    };
    const size_t current = stepOf(event->Streak().Multiplier(false));
    MoveMarker(_playAnimation ? stepOf(event->Streak().PreviousMultiplier()) : current, current);
    return true;
}

void CompetitionEventMultiplierWidget::MoveMarker(size_t from, size_t to) {
    const auto placeOf = [this](size_t step) { return _segmentValues[step]->Owner().Rect()->AnchoredPosition(); };
    _step.Kill(true);
    // The marker takes over the anchored position of a segment unchanged, which works only while
    // both have the same parent and matching anchors.
    _marker->SetAnchoredPosition(placeOf(from));
    _markerValue->text = _segmentValues[from]->text;
    if (from == to) return;
    engine::SceneObject& marker = _marker->Owner();
    _step = engine::Sequence()
                .Wait(_delayBeforeAnimation)
                .Append(engine::Tween::MoveAnchored(marker, placeOf(to), 0.35f).SetEase(engine::Ease::OutBack))
                .Call(this, [this, to] { _markerValue->text = _segmentValues[to]->text; })
                .Append(engine::Tween::PunchScale(marker, {0.3f, 0.3f, 0}, 0.4f, 4));
}

}  // namespace Zelk
