/*
 * Picks the competition whose icon stands on a given screen and hands the HUD a snapshot of it.
 * Launches, expirations and new server data all end in CompetitionChanged, which carries no data,
 * so a listener has to call GetCompetition again for its screen. The answer is read from the
 * events on every call and is not kept here. InitializeByContext has to run before the other
 * methods, since they use the context and the manager without a check.
 */
#include "core/context/Services.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/LeagueExtensions.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "hud/competition/IHudCompetition.h"

namespace Zelk {

// Tells the icon beside the scene which competition it stands for.
class CompetitionForHud : public base::Service, public IContextInitializable, public IHudCompetition {
public:
    void InitializeByContext(IContext& context) override;
    std::optional<HudCompetition> GetCompetition(ScreenType screen) override;
    void ShowCompetition(const std::string& eventUid) override {
        _context->Resolve<GameEventFlows>()->ShowEvent(eventUid, ShowMode::Delayed);
    }

private:
    void OnChanged(GameEventBase&) { CompetitionChanged.Guarded(); }
    void ListenToCompetitions();

    base::Ref<IContext> _context;
    base::Ref<GameEventManager> _events;
};
// The manager has to come first, as InitializeByContext subscribes to its events at once.
SERVICE(CompetitionForHud, IHudCompetition).After("GameEventManager");

void CompetitionForHud::InitializeByContext(IContext& context) {
    _context = &context;
    _events = context.Resolve<GameEventManager>();
    _events->OnGameEventLaunched.Add(this, &CompetitionForHud::OnChanged);
    _events->OnGameEventExpired.Add(this, &CompetitionForHud::OnChanged);
    _events->Rebuilt.Add(this, &CompetitionForHud::ListenToCompetitions);
}

// A subscription sits on the event object itself, and a rebuild brings new objects, so they are
// subscribed to afresh. The closing signal is needed because the event behind the icon may now be
// another object.
void CompetitionForHud::ListenToCompetitions() {
    for (const auto& event : _events->GetEvents()) {
        if (auto* competition = dynamic_cast<CompetitionGameEvent*>(event.get()))
            competition->OnRemoteDataUpdated.Add(this, &CompetitionForHud::OnChanged);
    }
    CompetitionChanged.Guarded();
}

std::optional<HudCompetition> CompetitionForHud::GetCompetition(ScreenType screen) {
    // The filter lets only competitions through, so a null here means that no event fits the
    // screen.
    auto* event = dynamic_cast<CompetitionGameEvent*>(_events->GetHighestPriorityEvent([screen](const auto& candidate) {
        return candidate.GameplayType() == GameEventGameplayType::Competition && candidate.ShouldShowHudIcon() &&
               candidate.CanShowInScreen(screen);
    }));
    if (!event) return std::nullopt;

    const CompetitionEventLeaderboard& leaderboard = event->EventLeaderboard();
    const auto ownIcon = _events->Resources().FindSprite(event->Uid(), ToHudIconName(event->CachedLeague()));
    // The notifier points into the event, so the snapshot must not outlive it; secondsLeft looks
    // the event up by uid instead. Without an own row the place stays empty, because GetOwnPlace
    // would give the player count plus one, which is 1 for an empty list.
    return HudCompetition{.uid = event->Uid(),
                          .league = event->CachedLeague(),
                          .leagueIcon = ownIcon ? ownIcon : _events->Resources().FindSprite(event->Uid(), "hud_icon"),
                          .secondsLeft = SecondsLeftOf(*_context, event->Uid()),
                          .notifier = &event->GetNotifier(),
                          .isRunInDanger = event->IsRunInDanger(),
                          .hasEnded = event->IsEnded(),
                          .isReadyToQualify = event->IsReadyToQualify(),
                          .isQualifiedToJoin = event->IsQualified(),
                          .introductionAlreadyShown = event->IntroductionAlreadyShown(),
                          .place =
                              leaderboard.DoesOwnItemExist() ? std::optional(leaderboard.GetOwnPlace()) : std::nullopt,
                          .lastRankShown = event->GetLastRankShownInCurrentLeague(),
                          .previousMultiplier = event->Streak().PreviousMultiplier(),
                          .multiplier = event->Streak().Multiplier(false),
                          .isLastScoreAppend = event->IsLastScoreAppend};
}

}  // namespace Zelk
