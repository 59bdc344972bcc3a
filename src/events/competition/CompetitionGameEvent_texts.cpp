// What a competition tells its windows, its dialogs and analytics.
#include "core/log/BDebug.h"
#include "core/text/ILocalizationManager.h"
#include "events/competition/CompetitionGameEvent.h"

namespace Zelk {

// Returns a text id and the argument for it, which stays empty except for the last hint. The
// checks go from special to general, so their order matters: casual events look only at the zones,
// and the fire league, which has no higher one, is settled before any promotion hint.
std::pair<std::string, std::string> CompetitionGameEvent::GetHintTextId(bool submitJustEnded) const {
    if (_specialType == SpecialCompetitionEventType::Casual) {
        if (MeInPromotionZone()) return {"KEEP_IN_PROM_ZONE_LOC", ""};
        return {MeInDemotionZone() ? "GET_OUT_FROM_DEM_ZONE_LOC" : "GET_TO_PROM_ZONE_SHORT_LOC", ""};
    }
    const int submitted = _leaderboard->GetSubmittedScore();
    // With 20 points submitted, a run of 21 can be submitted or continued, while a run of 20 still
    // has to beat the record.
    const char* howToRise = CurrentScore() > submitted ? "SUBMIT_OR_KEEP_GOING_LOC" : "BEAT_TO_ADD_LOC";
    if (CachedLeague() == League::Fire) return {MeInRestartZone() ? "IMPROVE_RECORD_LOC" : howToRise, ""};
    // Nothing submitted yet, so the player is pointed to the promotion zone before his place in
    // the list is looked at.
    if (submitted == 0) return {"GET_TO_PROM_ZONE_LOC", ""};
    if (!MeInPromotionZone()) return {howToRise, ""};
    if (submitJustEnded) return {"PROM_ZONE_HINT_LOC", ""};
    // The submitted score goes along as the text's argument, such as "20".
    return {"NEW_STREAK_TEXT_LOC", std::to_string(submitted)};
}

// While the event is active the reward can only be the one for qualifying. After that the title
// depends on the result: praise takes a submitted score above 0 and a place outside the demotion
// zone, so a player who submitted nothing gets the other title even if he is in no such zone.
GameEventRewardLocParams CompetitionGameEvent::GetCurrentRewardLocalizationParams() const {
    constexpr const char* qualified = "GAMEEVENT_QUALIFICATION_REWARD_HEADER";
    if (IsActive()) return {qualified, qualified, {NameText()}};
    // The reward window shows only the header, so the title stands there too.
    const bool hasDoneWell = !MeInDemotionZone() && _leaderboard->GetSubmittedScore() > 0;
    const char* title = hasDoneWell ? "LOC_CGE_REWARD_V_TITLE" : "LOC_CGE_REWARD_D_TITLE";
    return {title, title, {NameText()}};
}

// The start narrative is given only to an active event that has just started, and no longer once
// the player is qualified and has collected the reward for it.
GameEventNarrativeIds CompetitionGameEvent::CurrentNarrativeIds() const {
    const bool isTold = IsQualified() && IsQualificationRewardCollected();
    if (!IsActive() || isTold || !State->JustStarted) return {};
    return {_compEventConfig->StartNarrativeId, ""};
}

std::string CompetitionGameEvent::GetCurrentRewardFollowingNarrativeId() const {
    // Before the end reward is collected there is no closing narrative, so success or failure is
    // not told ahead of the reward.
    if (Status() != GameEventStatus::EndRewardCollected) return {};
    return IsWon() ? EventConfig().SuccessFinalNarrativeId : EventConfig().FailureFinalNarrativeId;
}

std::pair<std::string, std::string> CompetitionGameEvent::GetDialogueHeader() const {
    return {EventConfig().DisplayName, "AWAZING_AWARDS_LOC"};
}

std::optional<League> CompetitionGameEvent::GetDialogueLeague() const {
    return State ? std::optional(CachedLeague()) : std::nullopt;
}

std::string CompetitionGameEvent::TextWithName(const std::string& textId) const {
    const std::string name = NameText();
    return Context().Resolve<ILocalizationManager>()->getLocalizedTextWithArgs(textId, {name});
}

std::string CompetitionGameEvent::GetStartNotificationTitle() const {
    return TextWithName("DAILY_EVENT_NEXT_START_MESSAGE");
}

std::string CompetitionGameEvent::GetStartNotificationMessage() const {
    return TextWithName("COMPETITION_NOTIF_TITLE_LOC");
}

std::string CompetitionGameEvent::GetEndNotificationMessage() const {
    // Only a run that still waits to be submitted gets the special text with its score; otherwise
    // the general message of the base class will do.
    if (!HasRunToSubmit()) return GameEventBase::GetEndNotificationMessage();
    return Context().Resolve<ILocalizationManager>()->getLocalizedTextWithArgs("COMPETITION_RUN_END_NOTIFICATION",
                                                                               {ShortNameText(), CurrentScore()});
}

GameEventCurrencyFlowData CompetitionGameEvent::GetCurrencyFlowAnalyticsData() const {
    std::string item;
    if (Status() == GameEventStatus::EndRewardCollected) {
        // The league's value is the index, so the names must stay in the order of League.
        constexpr std::array leagues{"silver", "golden", "fire"};
        // A golden league player in place 3 gives "golden_top_03", and place 12 gives
        // "golden_top_12". Two digits keep the names in order when sorted as text. Without a
        // winning place it is the consolation prize.
        item = _leaderboard->IsOwnInAnyWinningPlace()
                   ? fmt::format("{}_top_{:02}", leagues[size_t(CachedLeague())], _leaderboard->GetOwnSubmittedPlace())
                   : "consolation_prize";
    } else if (IsActive() && IsQualificationRewardCollected()) {
        item = "qualification_won";
    } else {
        // No reward fits this state. The error is logged, but the data still goes out with an
        // empty item.
        BDebug::LogError(LogCat::General, "Empty item for CompetitionGameEvent");
    }
    return {"game_events", Uid(), item};
}

// Fills the report and says whether it may be used. On false some fields may already be set, so
// the caller has to go by the result and not by the contents.
bool CompetitionGameEvent::DescribeForLiveOps(LiveOpsEvent& report) const {
    report.eventId = _leaderboard->GetLeaderboardId();
    if (report.eventId.empty() || !_leaderboard->IsPlayerDataLoaded()) return false;
    report.bots = _leaderboard->GetBotCountForThisRace();
    report.humans = _leaderboard->GetTotalPlayerCount() - report.bots;
    report.score = CurrentScore();
    report.rank = _leaderboard->GetOwnPlace();
    // Humans are what remains after the bots: 50 players with 12 bots make 38. If the bots reach
    // the total, the counts contradict each other, since the player himself is in the group, and
    // the report is refused.
    if (report.humans < 1) {
        BDebug::LogError(LogCat::Events, "Human / Bots count is wrong in competition event {} with leaderboard id {}",
                         Uid(), report.eventId);
    }
    return report.humans >= 1;
}

}  // namespace Zelk
