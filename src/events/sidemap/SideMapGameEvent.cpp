/*
 * Runs an event that is played round by round on a map of its own. The saved round picks the
 * level: GetLevels chooses a list, and LevelIndexOf turns the round into a place in it. Scores go
 * into the state and on to the leaderboard; after the end, ClaimReward takes the prize from the
 * final standings and closes the event. The free functions look such events up through the manager
 * and cope with there being none.
 */
#include "events/sidemap/SideMapGameEvent.h"

#include "base/Random.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "core/text/ILocalizationManager.h"
#include "events/core/GameEventKind.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "hud/frame/IHudEvents.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

#include <algorithm>

namespace Zelk {

GAME_EVENT_KIND(SideMap, SideMapGameEvent);
GAME_EVENT_KIND(EndOfContent, EndOfContentGameEvent);

SideMapGameEvent* FindSideMap(const IContext& context, const std::string& eventUid) {
    // The cast turns a competition of another kind into null, so callers need a single test.
    return dynamic_cast<SideMapGameEvent*>(FindCompetition(context, eventUid));
}

SideMapGameEvent* CurrentSideMap(const IContext& context) {
    const auto events = context.Find<GameEventManager>();
    return events ? dynamic_cast<SideMapGameEvent*>(events->GetCurrentSideMapEvent()) : nullptr;
}

SideMapGameEvent* ForemostSideMap(const IContext& context, GameEventGameplayType type) {
    const auto events = context.Find<GameEventManager>();
    if (!events) return nullptr;
    return dynamic_cast<SideMapGameEvent*>(events->GetHighestPriorityEvent([type](const GameEventBase& event) {
        return event.GameplayType() == type && (event.IsActive() || event.Status() == GameEventStatus::Ended);
    }));
}

std::string NameOfCurrentRound(const IContext& context) {
    const SideMapGameEvent* event = CurrentSideMap(context);
    // CurrentRound counts the rounds won, so the one being played is one higher: 2 won give 3, and
    // no event gives 1.
    const int round = (event ? event->CurrentRound() : 0) + 1;
    return context.Resolve<ILocalizationManager>()->getLocalizedTextWithArgs("GAMEEVENT_ENDGAMEEVENT_ROUND", {round});
}

engine::Asset<PaletteSettings> PaletteOfCurrentEvent(const IContext& context) {
    const SideMapGameEvent* event = CurrentSideMap(context);
    const auto settings = event ? context.Resolve<GameEventManager>()->Resources().GetSettings(event->Uid()) : nullptr;
    return settings ? settings->Palette : nullptr;
}

SideMapGameEvent::SideMapGameEvent(std::shared_ptr<const GameEventConfig> eventConfig, GameEventManager& manager)
    : CompetitionGameEvent(std::move(eventConfig), manager) {
    if (SpecialType() != SpecialCompetitionEventType::SideMap)
        throw base::BadData("Side map event " + Uid() + " needs the SpecialType SideMap");
}

// A save from the server may be a round behind.
void SideMapGameEvent::MigrateData(GameEventBase& other) {
    CompetitionGameEvent::MigrateData(other);
    const auto* former = dynamic_cast<const SideMapGameEvent*>(&other);
    // A different start time means another running, whose rounds must not carry over. Within the
    // same one the higher round stays: 7 here and 6 in the save give 7.
    if (!former || !State || IsPopupCity(GameplayType()) || former->GetLastStartTime() != GetLastStartTime()) return;
    State->CurrentRound = std::max(State->CurrentRound, former->CurrentRound());
}

// A trail and the lounge share a screen: there only the one shows on whose map the player is.
bool SideMapGameEvent::CanShowInScreen(ScreenType screen) const {
    const auto belongsTo = [screen](const GameEventBase& event) {
        return HasAny(GameEventManager::ScreensOfKind(event.GameplayType()), screen);
    };
    const GameEventBase* host = Manager().GetCurrentSideMapEvent();
    // The event gives way only when another side map event is current and belongs to this screen
    // too.
    return belongsTo(*this) && (!host || host == this || !belongsTo(*host));
}

// --- Rounds ---

void SideMapGameEvent::CompleteRound() {
    if (!IsActive()) BDebug::LogWarning(LogCat::General, "Trying to add round to not active event {}", Uid());
    // Only a missing state stops the count; an inactive event gets the warning and still moves on.
    if (!State) return;
    State->CurrentRound++;
    State->CurrentRoundAttempt = 0;
}

// Without a list of its own name, the occurrences take the lists in turn.
std::vector<std::string> SideMapGameEvent::GetLevels() const {
    using namespace std::chrono;
    const auto settings = Manager().Resources().GetSettings(Uid());
    if (!settings || settings->LevelsConfigs.empty()) return {};
    const auto& lists = settings->LevelsConfigs;
    const auto named = std::ranges::find(lists, EventConfig().LevelsConfigName, &SideMapLevelsConfig::Name);
    // An empty name in the config can match a list without a name. Such a match is not taken, and
    // the date decides.
    if (named != lists.end() && !named->Name.empty()) return named->Levels;

    const sys_days start = floor<days>(GetLastStartTime());
    // 1 January is day 1. With a duration of 7 days, a start on 10 January gives 10 / 7 = 1 and
    // one on 17 January 17 / 7 = 2, so of three lists the second and then the third are used. The
    // max keeps a duration of 0 from dividing by zero.
    const auto dayOfYear = (start - sys_days(year_month_day(start).year() / January / 1)).count() + 1;
    return lists[size_t(dayOfYear / std::max(1, EventConfig().DurationInDays)) % lists.size()].Levels;
}

std::string SideMapGameEvent::CurrentLevel() const {
    const std::vector<std::string> levels = GetLevels();
    if (levels.empty()) return {};
    const auto& date = EventConfig().AbsoluteStartTime;
    // The month sits in the top five bits, clear of the year. The day plays no part, so lists of
    // equal length are replayed in the same order by events of the same month.
    const uint32_t seed = date ? uint32_t(date->Year) ^ (uint32_t(date->Month) << 27) : 0;
    return levels[size_t(LevelIndexOf(CurrentRound(), int(levels.size()), seed))];
}

// The replays walk the list in steps that are never 0, so no level comes twice in a row.
int SideMapGameEvent::LevelIndexOf(int round, int count, uint32_t seed) {
    constexpr int passesUntilRepeat = 5;
    if (round < count) return std::max(round, 0);
    base::Random random(seed);
    const auto drawStep = [&] { return count > 1 ? random.Range(1, count) : 1; };
    // Starting from the last index makes the first replay step away from the level just played:
    // with 4 levels and a step of 2, round 4 plays (3 + 2) % 4 = 1.
    int step = drawStep(), index = count - 1;
    for (int replay = 0; replay <= (round - count) % (passesUntilRepeat * count); replay++) {
        index = (index + step) % count;
        // With 4 levels a new step is drawn after replays 0, 4, 8 and so on. One draw more or less
        // would change the levels of rounds in running events.
        if (replay % count == 0) step = drawStep();
    }
    return index;
}

// --- Score and reward ---

void SideMapGameEvent::AddScore(int delta, bool append) {
    IsLastScoreAppend = append;
    if (!TakesScore()) return BDebug::LogWarning(LogCat::General, "Trying to add score to not active event {}", Uid());
    const int gain = std::max(delta, 0);
    // A negative delta counts as 0. After a gain of 3, appending 2 gives 5, while a fresh 2 gives
    // 2.
    State->LastAddedScoreDelta = gain + (append ? State->LastAddedScoreDelta : 0);
    MarkRemoteDataStale();
    // Without a gain the score to show stays as it was and nothing is submitted.
    if (gain == 0) return;
    LastAddedScoreToShow = gain + (append ? LastAddedScoreToShow : 0);
    SetScore(CurrentScore() + gain);
    EventLeaderboard().SubmitCurrentScore();
}

void SideMapGameEvent::DebugSetScore(int score) {
    if (!State) return;
    State->LastAddedScoreDelta = 0;
    SetStatus(GameEventStatus::Active);
    SetScore(score);
    if (score > 0) EventLeaderboard().SubmitCurrentScore();
    SetLastScoreShownInCurrentLeague(-1);
}

// An empty result does not tell that the claim is done: it also comes back in a wrong status or
// before the standings are final. The status EndRewardCollected tells it.
RewardDict SideMapGameEvent::ClaimReward() {
    if (!IsEnded()) {
        BDebug::LogError(LogCat::General, "Can not claim game event {} reward in status {}", Uid(),
                         base::ToText(Status()));
        return {};
    }
    RewardDict reward;
    if (HasTakenPart()) {
        if (!EventLeaderboard().HasFinalStandings()) return {};  // it stays Ended, and asks again
        reward = EventLeaderboard().GetOwnEndReward();
        OnPlaceClaimed();
        Manager().OnAccomplishClaim(*this);
    }
    // The status changes last, so OnPlaceClaimed and the manager still find the event Ended. From
    // here on a second claim is refused.
    SetStatus(GameEventStatus::EndRewardCollected);
    return reward;
}

void EndOfContentGameEvent::OnPlaceClaimed() {
    // ClaimReward calls this after the standings are final, and its change of status keeps one win
    // from being counted twice.
    if (EventLeaderboard().GetOwnSubmittedPlace() == 1) PlayerManager().Player()->PlayerDO().Stats->LeaguesWon++;
}

// --- Its way ---

void SideMapGameEvent::HandleLaunch() {
    CompetitionGameEvent::HandleLaunch();
    CState().QualifiedToJoin = true;
    TriggerLiveOpsEvent("start");
}

bool SideMapGameEvent::CanFetchData() const {
    // After the end a score that was never submitted has no place to fetch; before it, having
    // scored is enough.
    return CurrentScore() > 0 && (Saved().CurrentSubmittedScore > 0 || !IsEnded());
}

bool SideMapGameEvent::IsReadyToRelease() const {
    // Offline, an ended event whose introduction was shown is held back, since ClaimReward cannot
    // close it for a participant without the final standings.
    const bool waitsForConnection = IsEnded() && IntroductionAlreadyShown() && !Connectivity::Reachable;
    return !waitsForConnection && CompetitionGameEvent::IsReadyToRelease();
}

// Whoever is in a group sees his place, with or without a prize.
bool EndOfContentGameEvent::IsReadyToRelease() const {
    if (!IsEnded()) return SideMapGameEvent::IsReadyToRelease();
    // After the end one of these is enough to let it go. Otherwise it is kept, and the rule of the
    // base is not asked.
    return !IntroductionAlreadyShown() || !IsReadyToQualify() || EventLeaderboard().GetLeaderboardId().empty();
}

// --- How it shows itself ---

void SideMapGameEvent::DescribeForHud(HudMapEvent& shown) {
    const CompetitionEventLeaderboard& leaderboard = EventLeaderboard();
    shown.round = CurrentRound();
    // A rank of 0 stands for a player without a row of his own.
    shown.rank = leaderboard.DoesOwnItemExist() ? leaderboard.GetOwnSubmittedPlace() : 0;
    shown.isReadyToQualify = IsReadyToQualify();
    shown.introductionAlreadyShown = IntroductionAlreadyShown();
    shown.hasEndReward = IsEnded() && !leaderboard.GetOwnEndReward().empty();
}

std::pair<std::string, std::string> SideMapGameEvent::GetDialogueHeader() const {
    return {"DIALOG_HEADER_STORIES", EventConfig().DisplayName};
}

std::string SideMapGameEvent::GetStartNotificationTitle() const {
    return TextOf("GE_ENDGAMEEVENT_START_NOTIFICATION_TITLE");
}

std::string SideMapGameEvent::GetStartNotificationMessage() const {
    return TextOf("GE_ENDGAMEEVENT_START_NOTIFICATION_MESSAGE");
}

std::string SideMapGameEvent::CityNameAfter(std::string_view prefix) const {
    // A uid without the prefix is used whole.
    std::string city = Uid().substr(Uid().starts_with(prefix) ? prefix.size() : 0);
    // The cast is needed because toupper is undefined for negative values, which a plain char can
    // hold.
    for (char& letter : city) letter = char(std::toupper(static_cast<unsigned char>(letter)));
    return TextOf(city + "_NAME");
}

std::string SideMapGameEvent::TextWithCity(const std::string& textId, const std::string& city) const {
    return Context().Resolve<ILocalizationManager>()->getLocalizedTextWithArgs(textId, {city});
}

}  // namespace Zelk
