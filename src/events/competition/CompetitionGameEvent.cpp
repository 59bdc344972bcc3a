// Qualifying, the score and the rewards. Periods and texts have files of their own.
#include "events/competition/CompetitionGameEvent.h"

#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "core/messages/SaveMessages.h"
#include "events/core/GameEventKind.h"
#include "events/core/GameEventManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

namespace Zelk {

GAME_EVENT_KIND(Competition, CompetitionGameEvent);

CompetitionGameEvent* FindCompetition(const IContext& context, const std::string& eventUid) {
    const auto events = context.Find<GameEventManager>();
    return events ? events->FindGameEventByUid<CompetitionGameEvent>(eventUid) : nullptr;
}

std::function<double()> SecondsLeftOf(const IContext& context, std::string eventUid) {
    // The closure keeps the uid and not the event, which a rebuild may replace, and looks it up on
    // each call. It also gives 0 for an event whose status runs no timer.
    return [events = context.Resolve<GameEventManager>(), eventUid = std::move(eventUid)] {
        const GameEventBase* event = events ? events->FindGameEventByUid(eventUid) : nullptr;
        return event && ShouldRunTimer(event->Status()) ? event->GetTimeLeft() : 0.0;
    };
}

CompetitionGameEvent::CompetitionGameEvent(std::shared_ptr<const GameEventConfig> eventConfig,
                                           GameEventManager& manager)
    : GameEventBase(std::move(eventConfig), manager),
      _compEventConfig(Config().Get<CompetitionGameEventConfig>(Uid())) {
    if (!_compEventConfig) throw base::BadData("Competition game event not found for " + Uid());
    if (!_compEventConfig->CompetitionLeaderboardConfig)
        throw base::BadData("Competition game event leaderboard config not found for " + Uid());
    _specialType = base::Parse<SpecialCompetitionEventType>(_compEventConfig->SpecialType)
                       .value_or(SpecialCompetitionEventType::None);
    _competitionRewards = CompetitionRewardsContainer(*_compEventConfig);
    _leaderboard->BelongTo(*this, *_compEventConfig);
    // The manager fetches only for events that run; one that has ended offline must not wait for a change of screens.
    Connectivity::Changed.Add(this, [this](bool reachable) {
        if (reachable && LacksFinalStandings()) TryFetchDataSilently(true);
    });
}

// Takes over from the object that stood for this event before a rebuild. The periods are the
// server's and pass over in any case; the score parts and the leaderboard pass only if both
// objects share one state.
void CompetitionGameEvent::MigrateData(GameEventBase& other) {
    GameEventBase::MigrateData(other);
    auto* former = dynamic_cast<CompetitionGameEvent*>(&other);
    if (!former) return;
    _periods = former->_periods;
    _lastPeriod = former->_lastPeriod;
    if (State != former->State) return;  // the rest was another player's
    IsLastScoreAppend = former->IsLastScoreAppend;
    _penalizableScorePart = former->_penalizableScorePart;
    _isQualificationAlreadyShown = former->_isQualificationAlreadyShown;
    // The leaderboard object is shared, not copied, so requests under way end in the list that is
    // in use. It belongs to the former event until BelongTo, which must come before UpdateScore
    // ranks the new owner's score.
    _leaderboard = former->_leaderboard;
    _leaderboard->BelongTo(*this, *_compEventConfig);
    _leaderboard->UpdateScore();
}

// WeeklyLeaderboard falls on the same side as None: its run is at stake and is not submitted by
// itself.
bool CompetitionGameEvent::ShouldAutoSubmit() const {
    return _specialType == SpecialCompetitionEventType::Casual || _specialType == SpecialCompetitionEventType::SideMap;
}

// Without a state, or before anything was written to the competitive record, readers get a shared
// empty one, so asking never creates it.
const PBGame::PBCompetitiveGameEventState& CompetitionGameEvent::Saved() const {
    static const PBGame::PBCompetitiveGameEventState nothing;
    return State && State->CompetitiveState ? *State->CompetitiveState : nothing;
}

PBGame::PBCompetitiveGameEventState& CompetitionGameEvent::CState() {
    if (!State) throw base::BadCall("Event " + Uid() + " is not launched yet to access its state");
    return State->CompetitiveState ? *State->CompetitiveState : State->CompetitiveState.emplace();
}

// --- Qualifying ---

int CompetitionGameEvent::QualificationProgress() const {
    return _specialType == SpecialCompetitionEventType::Casual ? Saved().QualificationLevelWins : CurrentScore();
}

int CompetitionGameEvent::QualificationLastGain() const {
    const int gain = LastAddedScoreDelta();
    return _specialType == SpecialCompetitionEventType::Casual ? std::min(gain, 1) : gain;
}

// One who has qualified stays ready, although a submission or a loss takes the score back to 0.
bool CompetitionGameEvent::IsReadyToQualify() const {
    // A SideMap event gets no such grace: its score must stand at the target even after
    // qualifying. A target below 1 makes nobody ready.
    const bool staysReady = IsQualified() && _specialType != SpecialCompetitionEventType::SideMap;
    return QualificationTarget() >= 1 && (staysReady || QualificationProgress() >= QualificationTarget());
}

void CompetitionGameEvent::MarkIntroDone() {
    if (State) CState().IntroductionAlreadyShown = true;
}

void CompetitionGameEvent::MarkInfoShown() {
    if (State) CState().InfoAlreadyShown = true;
}

static float ShareOfTarget(int amount, int target) {
    return target < 1 ? 0 : std::clamp(float(amount) / float(target), 0.f, 1.f);
}

float CompetitionGameEvent::ProgressRatio() const {
    return ShareOfTarget(QualificationProgress(), QualificationTarget());
}

float CompetitionGameEvent::ProgressRatioLastDelta() const {
    // Only the part of the gain below the target moves the bar. With a target of 10, progress 12
    // and a last gain of 5, the excess is 2 and the result 0.3, the step from 7 to 10. If the
    // excess is larger than the gain, the difference is negative and is clamped to 0.
    const int excess = std::max(0, QualificationProgress() - QualificationTarget());
    return ShareOfTarget(QualificationLastGain() - excess, QualificationTarget());
}

bool CompetitionGameEvent::ShouldQualificationAnnouncementBeAutoShown() const {
    return HasQualificationToTell() && !_isQualificationAlreadyShown;
}

// --- Score ---

void CompetitionGameEvent::SetScore(int score) {
    State->CurrentScore = score;
    Manager().ProcessSoon();  // it may have qualified him at home, as a gift does
    // Ranking comes before the signal, so that listeners read the new place. Without a loaded list
    // there is no place to tell of.
    _leaderboard->UpdateScore();
    if (_leaderboard->IsPlayerDataLoaded()) OnRemoteDataUpdated.Guarded(*this);
}

void CompetitionGameEvent::AddScore(int delta, bool append) {
    IsLastScoreAppend = append;
    if (!TakesScore()) return;
    // Taken before SetScore, which ranks the player anew; afterwards there would be nothing to
    // compare the gain with.
    const LeaderboardAutoShowState before = _leaderboard->GetAutoShowState();
    SetScore(State->CurrentScore + delta);
    // Appended points belong to a level already counted, so they add no win. A level of 5 points
    // and an appended 3 make one win and a last delta of 8.
    if (!append) CState().QualificationLevelWins++;
    State->LastAddedScoreDelta = delta + (append ? State->LastAddedScoreDelta : 0);
    if (IntroductionAlreadyShown()) {
        State->WaittingToBeNotified |= _leaderboard->CheckForAutoShowCondition(before);
    } else {
        State->WaitingForShowcase |= QualificationProgress() >= QualificationTarget();
    }
    MarkRemoteDataStale();
}

void CompetitionGameEvent::CachePenalizablePart() {
    if (ShouldAutoSubmit() || !State) return;
    // What is on its way to the server stays in the score. With 12 points, of which 5 are being
    // submitted, 7 are set aside and 5 remain. A second call right after adds 0.
    _penalizableScorePart += State->CurrentScore - _leaderboard->SubmittedRun();
    SetScore(_leaderboard->SubmittedRun());
}

void CompetitionGameEvent::RestorePenalizablePart() {
    // Emptied first, so a second call adds nothing. The part is added to the score and does not
    // replace it, which keeps points won in the meantime. Without a state it is dropped.
    const int parked = std::exchange(_penalizableScorePart, 0);
    if (parked != 0 && State) SetScore(State->CurrentScore + parked);
}

void CompetitionGameEvent::ResetScore() {
    constexpr int mostNotices = 3;
    static int notices = 0;  // in this run of the game, for all competitions together
    // Until the introduction is done a reset changes nothing, so progress towards qualifying is
    // kept.
    if (!IntroductionAlreadyShown() || ShouldAutoSubmit()) return;
    // The notice comes only if there is something to lose, and at most three times. The score goes
    // back either way.
    if (State->CurrentScore > _leaderboard->SubmittedRun() && notices < mostNotices) {
        notices++;
        State->WaittingToBeNotified = true;
    }
    State->LastAddedScoreDelta = 0;
    SetScore(_leaderboard->SubmittedRun());
    MarkRemoteDataStale();
}

int CompetitionGameEvent::GenerateScore(Stage stage) const {
    const float* multiplier = Manager().GetMetaConfig().StageScoreMultipliers.Find(base::ToText(stage));
    // The multiplier only decides whether the stage counts: 0.5 and 3 both give 1, while 0 or no
    // entry gives 0.
    return multiplier && *multiplier > 0 ? 1 : 0;
}

void CompetitionGameEvent::DebugSetScore(int score) {
    if (!State) return;
    State->LastAddedScoreDelta = 0;
    SetScore(score);
    if (score < QualificationTarget()) {
        // Replaces the whole record, so qualification, the introduction and the submitted score
        // are forgotten and the player starts over.
        State->CompetitiveState.emplace();
        SetLastScoreShownInCurrentLeague(-1);
    }
    State->WaittingToBeNotified = true;
}

CompetitionEventAvailableAction CompetitionGameEvent::GetCurrentAction() const {
    return CurrentScore() > Saved().CurrentSubmittedScore ? CompetitionEventAvailableAction::Submit
                                                          : CompetitionEventAvailableAction::None;
}

bool CompetitionGameEvent::HasRunToSubmit() const {
    return IsActive() && IsQualified() && !ShouldAutoSubmit() &&
           GetCurrentAction() == CompetitionEventAvailableAction::Submit;
}

bool CompetitionGameEvent::IsRunInDanger() const {
    return HasRunToSubmit() && GetTimeLeft() < Manager().GetMetaConfig().TimeBeforeEventEndNotification;
}

// --- What the player has seen ---

const EventLeaderboardItems* CompetitionGameEvent::CachedOpponents() const {
    return State ? _leaderboard->CachedLeaderboardItems() : _leaderboard->LastLeaderboardItems();
}

int CompetitionGameEvent::GetLastScoreShownInCurrentLeague() const {
    // Despite its name the map holds scores, by league number; places are in
    // LastRankShownInTheLeague.
    const int* score = Saved().LastPositionShownInTheLeague.Find(int(CachedLeague()));
    return score ? *score : -1;
}

void CompetitionGameEvent::SetLastScoreShownInCurrentLeague(int score) {
    if (!State) return;
    CState().LastPositionShownInTheLeague[int(CachedLeague())] = score;
    PlayerManager().Save();
}

int CompetitionGameEvent::GetLastRankShownInCurrentLeague() const {
    const int* rank = Saved().LastRankShownInTheLeague.Find(int(CachedLeague()));
    return rank ? *rank : -1;
}

void CompetitionGameEvent::SetLastRankShownInCurrentLeague(int rank) {
    if (State) CState().LastRankShownInTheLeague[int(CachedLeague())] = rank;
}

int CompetitionGameEvent::GetLastScoreSeenFor(const std::string& userUid) const {
    const int* score = State ? State->LastShownScore.Find(userUid) : nullptr;
    return score ? *score : 0;
}

void CompetitionGameEvent::SetLastScoreSeenFor(const std::string& userUid, int score) {
    if (State) State->LastShownScore[userUid] = score;
}

// --- Its reward ---

bool CompetitionGameEvent::IsWon() const {
    const bool isOver = IsEnded() || Status() == GameEventStatus::EndRewardCollected;
    return isOver && _leaderboard->HasFinalStandings() && _leaderboard->IsOwnInAnyWinningPlace();
}

bool CompetitionGameEvent::HoldsUpNext() const { return IsEnded() && !LacksFinalStandings() && HasNextBegun(); }

bool CompetitionGameEvent::WaitingToShowResult() const { return IsEnded() && IsQualified() && !LacksFinalStandings(); }

RewardDict CompetitionGameEvent::ClaimReward() {
    if (HasQualificationToTell()) {
        // Marked before the reward is handed out, so that a second call finds nothing to tell and
        // goes on to the check for the end.
        CState().QualificationRewardCollected = true;
        TriggerLiveOpsEvent("start");
        return Prizes().GetQualificationReward();
    }
    if (!IsEnded()) {
        BDebug::LogError(LogCat::General, "Can not claim game event {} reward in status {}", Uid(),
                         base::ToText(Status()));
        return {};
    }
    RewardDict reward;
    if (IsQualified()) {
        if (LacksFinalStandings()) return {};  // it stays Ended, and asks again
        // Read while the league is still the one that was played; MoveBetweenLeagues may change
        // it.
        reward = _leaderboard->GetOwnEndReward();
        Manager().OnAccomplishClaim(*this);
        MoveBetweenLeagues();
    }
    SetStatus(GameEventStatus::EndRewardCollected);
    return reward;
}

void CompetitionGameEvent::MoveBetweenLeagues() {
    GameEventStateProxy leagues = StateProxy();
    // GetOwnPlace would not do here: with an empty list it gives 1, while the submitted place is
    // NoPlace.
    if (_leaderboard->GetOwnSubmittedPlace() == 1) PlayerManager().Player()->PlayerDO().Stats->LeaguesWon++;
    // The best and the last played league are noted before the move, while CachedLeague still
    // gives the one that was played.
    leagues.SetBestLeague(Uid(), CachedLeague());
    CState().LastPlayedLeague = int(CachedLeague());
    // The first zone that fits decides. Winners in Fire go back to the start league, and the zone
    // checks keep Fire from being promoted and Silver from being demoted. A player who stays where
    // he is causes no message.
    if (MeInRestartZone()) {
        leagues.GoToStartLeague(Uid());
    } else if (MeInPromotionZone()) {
        leagues.PromoteCurrentLeague(Uid());
    } else if (MeInDemotionZone()) {
        leagues.DemoteCurrentLeauge(Uid());
    } else {
        return;
    }
    Context().Resolve<MessageDispatcher>()->TriggerEvent(LeagueChangeDone{});
}

// Closes an ended event without paying anything or moving the player between leagues. The league
// he played in is noted all the same, before the status changes.
void CompetitionGameEvent::MarkRewardCollectedIfNeeded() {
    if (!IsEnded()) return;
    CState().LastPlayedLeague = int(CachedLeague());
    SetStatus(GameEventStatus::EndRewardCollected);
}

void CompetitionGameEvent::ShowWhatWaitsOnBadge() {
    // The first case that applies decides alone. A qualification with an empty reward sets no
    // badge, and the later cases are not tried.
    if (HasQualificationToTell()) {
        const RewardDict& reward = Prizes().GetQualificationReward();
        if (!reward.empty()) Notifier.SetNotifier(1, int(reward.size()));
    } else if (ShouldShowIntroduction() || IsRunInDanger()) {
        Notifier.SetNotifier(1);
    } else if (IsEnded() && !IsReadyToRelease()) {
        const RewardDict reward = _leaderboard->GetOwnEndReward();
        if (!reward.empty()) Notifier.SetNotifier(1, int(reward.size()));
    }
}

}  // namespace Zelk
