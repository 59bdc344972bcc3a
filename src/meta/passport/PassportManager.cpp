/*
 * Opens the passport and answers what its pages and button ask about stamps, ranks and cities.
 * Stamps join two sources: the config table says how many completions a star takes, and
 * PassportInfo, made afresh from the current player for each question, says how many there are.
 * Counts become stars in CompletedCountToStarIndex, on which the news and gift checks rest. Ranks
 * come from the objectives of one quest. What was shown in this run of the game and the city to
 * come back to are kept in memory only.
 */
#include "meta/passport/PassportManager.h"

#include "base/Days.h"
#include "config/tables/City.h"
#include "config/tables/Map.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/popups/PopupLog.h"
#include "meta/passport/PassportHud.h"
#include "meta/passport/booklet/PassportModalController.h"
#include "meta/quests/QuestManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalSequences.h"
#include "ui/modals/ModalsTags.h"

#include <algorithm>

namespace Zelk {

SERVICE(PassportManager);

// --- Opening it ---

base::Async<> PassportManager::ShowPassportModal(PassportTab tab, std::string tag, ShowMode mode) {
    if (tag.empty()) tag = ModalsTags::Passport;
    // Shared with the callback, which keeps its own hold on the visit for when the modal is set
    // up.
    const auto visit = std::make_shared<PassportVisit>();
    visit->tab = tab;
    // Must come before Open, as it concerns the next modal with that tag.
    _context->Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::Passport);
    auto closed = _context->Resolve<IModalsBuilder>()->Open<PassportModalController>(
        [visit](auto& passport) { passport.SetupVisit(visit); },
        {.mode = mode, .tag = tag, .params = About(base::ToText(tab))});
    co_await closed;
}

base::Async<> PassportManager::RevealGameEventStamp(std::string gameEventUid) {
    auto* button = _context->Resolve<GenericHudManager>()->GetComponentInChildren<PassportHud>(true);
    // Waits for the flight and for the passport that opens after it. Without a button on the HUD
    // it is done at once.
    if (button) co_await button->RevealGameEvent(gameEventUid);
}

// --- Stamps ---

PassportInfo PassportManager::Info() const {
    return PassportInfo(_context->Resolve<IPlayerManager>()->Player()->PlayerDO().PassportGameEventRecords);
}

std::vector<PassportManager::EventSettings> PassportManager::GameEventsSettings() const {
    const auto rows = _context->Resolve<IConfig>()->Get<PassportConfig>();
    // Only the table's first row is used, and its list is copied.
    return rows.empty() ? std::vector<EventSettings>() : rows.begin()->second->GameEventsSettings;
}

PassportManager::EventSettings PassportManager::GetGameEventSettings(const std::string& gameEventUid) const {
    const auto all = GameEventsSettings();
    const auto found = std::ranges::find(all, gameEventUid, &EventSettings::GameEventUid);
    // Callers know an unknown event by the empty GameEventUid of what they get, as
    // PassportHud::RevealGameEvent does.
    return found == all.end() ? EventSettings() : *found;
}

// The server's time, unless the player's own calendar is a day off from that: then the device's.
static int MomentOfStamp() {
    const auto dayOfMonth = [](base::Day day) { return int(unsigned(std::chrono::year_month_day(day).day())); };
    const base::Moment server = base::Clock::ServerNow(), device = base::Clock::Now();
    const bool isADayOff = std::abs(dayOfMonth(base::UtcDay(server)) - dayOfMonth(base::LocalDay(device))) == 1;
    return int(std::chrono::floor<std::chrono::seconds>(isADayOff ? device : server).time_since_epoch().count());
}

void PassportManager::IncrementGameEvent(const std::string& gameEventUid) {
    // Asks Info() anew at each call, so that the second call sees the completion added in between.
    const auto stars = [&] {
        return CompletedCountToStarIndex(Info().GetGameEventCompletedCount(gameEventUid), gameEventUid);
    };
    const int before = stars();
    Info().IncrementGameEventCompletedCount(gameEventUid, MomentOfStamp());
    _context->Resolve<IPlayerManager>()->Save();
    // Comes after the save, and only when a star was gained: with goals of 1, 3 and 6, going from
    // 2 completions to 3 sends it, from 3 to 4 does not. In a family, completing the same member
    // again leaves the count as it was, so nothing is sent.
    if (stars() > before) _context->Resolve<MessageDispatcher>()->TriggerEvent(PassportGameEventStateUpdatedEvent{});
}

// Milestones add up, each being what its star takes on top of the one before: star1 = 1, star2 = 2
// and star3 = 3 give goals of 1, 3 and 6. If one is missing on the way, the goal is 0, which
// CompletedCountToStarIndex takes as out of reach.
int PassportManager::GoalToAchieve(const std::string& gameEventUid, int starCount) const {
    const auto milestones = GetGameEventSettings(gameEventUid).MilestoneCompletion;
    int goal = 0;
    for (int star = 1; star <= starCount; star++) {
        const int* more = milestones.Find(fmt::format("star{}", star));
        if (!more) return 0;
        goal += *more;
    }
    return goal;
}

int PassportManager::CompletedCountToStarIndex(int count, const std::string& gameEventUid) const {
    // Goes from the top down, so the first goal that is met gives the most stars: with goals of 1,
    // 3 and 6, a count of 4 fails at 6, passes at 3 and gives 2.
    for (int stars = MaxStars; stars > 0; stars--) {
        const int goal = GoalToAchieve(gameEventUid, stars);
        // Without the test for 0, an event that has no milestones would get all its stars at a
        // count of 0.
        if (goal > 0 && count >= goal) return stars;
    }
    return 0;
}

PassportEventMasteryState PassportManager::CompletedCountToMasteryLevel(int count, int maxVisitedIndex,
                                                                        const std::string& gameEventUid) const {
    const int stars = CompletedCountToStarIndex(count, gameEventUid);
    // maxVisitedIndex is a number of stars too: 2 stars with 1 visited is news, with 2 visited it
    // is not. A locked stamp is never news.
    return {stars, stars > 0 && stars != maxVisitedIndex};
}

bool PassportManager::HasNewStar(const std::string& gameEventUid) const {
    const PassportInfo info = Info();
    // The count may be that of the whole family, but the star last visited comes from this event's
    // own record.
    return CompletedCountToMasteryLevel(info.GetGameEventCompletedCount(gameEventUid),
                                        info.GetLastVisitedStarIndex(gameEventUid), gameEventUid)
        .IsJustUnlocked;
}

bool PassportManager::HasWaitingGift(const std::string& gameEventUid) const {
    const PassportInfo info = Info();
    const int count = info.GetGameEventCompletedCount(gameEventUid);
    // Collecting sets the flag on the record of this one uid, so the other members of a family
    // keep their own.
    return CompletedCountToStarIndex(count, gameEventUid) == MaxStars &&
           !info.IsFullProgressRewardCollected(gameEventUid);
}

int PassportManager::CountStampsWithNews() const {
    return int(std::ranges::count_if(GameEventsSettings(), [this](const EventSettings& settings) {
        // A stamp with both a new star and a gift counts once.
        return HasNewStar(settings.GameEventUid) || HasWaitingGift(settings.GameEventUid);
    }));
}

// --- Ranks ---

std::optional<Quest> PassportManager::RanksQuest() const {
    const auto quests = _context->Resolve<QuestManager>();
    return quests->HasQuest(RanksQuestUid) ? quests->GetQuest(RanksQuestUid) : std::nullopt;
}

PassportManager::RankProgress PassportManager::GetRankQuestProgress() const {
    const auto quest = RanksQuest();
    if (!quest) return {};
    // Brings the quest up to date before its objectives and states are read below.
    quest->ForceUpdate();
    const auto& ranks = quest->GetObjectives();
    // Has to be ruled out first, as back(), front() and NextRankOf need at least one rank. The
    // progress is then the unlocked cities out of all.
    if (ranks.empty()) {
        BDebug::LogError(LogCat::Quest, "None of the ranks quest objectives are valid");
        return {0, _context->Resolve<ILocationManager>()->GetUnlockedLocationsCount(false), TotalCityNumber()};
    }
    const Quest::Objective& last = ranks.back();
    // Current equals max here, so a finished quest shows as full.
    if (quest->IsFinished(true)) return {last.StartProgress, last.ProgressiveObjective, last.ProgressiveObjective};
    if (quest->GetState() == QuestState::WaitingForCondition) {
        base::LogError("Rank quest is not started, that should not be the case");
        return {0, 1, 3};
    }
    const Quest::Objective& current = NextRankOf(*quest);
    // The addresses can be compared because both refer to the same list in the quest. The first
    // rank has none before it, so it uses its own start. So does a last rank that is already
    // reached, which NextRankOf gives when there is no other left.
    const bool followsAnother = &current != &ranks.front() && !IsRankReached(*quest, current);
    const Quest::Objective& previous = followsAnother ? *std::prev(&current) : current;
    return {previous.StartProgress, quest->GetObjectiveProgressNumber(current), current.ProgressiveObjective};
}

bool PassportManager::IsRankReached(const Quest& ranks, const Quest::Objective& rank) {
    const ObjectiveState state = ranks.GetObjectiveState(rank.Uid);
    return state == ObjectiveState::Done || state == ObjectiveState::Claimed;
}

const Quest::Objective& PassportManager::NextRankOf(const Quest& ranks) {
    for (const Quest::Objective& rank : ranks.GetObjectives()) {
        if (!IsRankReached(ranks, rank)) return rank;
    }
    // The result refers into the quest passed in, so that quest must outlive it.
    return ranks.GetObjectives().back();
}

// --- Cities ---

bool PassportManager::IsLocationAlreadyShown(const std::string& locationUid) const {
    const auto& claimed = _context->Resolve<IPlayerManager>()->Player()->PlayerDO().ClaimedLocations;
    // Either will do: shown in this run of the game, or claimed in the save.
    return LocationsAlreadyShown.contains(locationUid) || std::ranges::count(claimed, locationUid) > 0;
}

bool PassportManager::ShouldAutoOpenLocationToClaim(Location& location) const {
    // The pop-up puts the city into LocationsAlreadyShown before it opens the passport, which
    // turns this false for the rest of the run.
    return !IsLocationAlreadyShown(location.Uid()) && location.GetStageProgress(int(Stage::Best)) >= 1;
}

int PassportManager::TotalCityNumber() const {
    return int(std::ranges::count_if(_context->Resolve<IConfig>()->Get<LocationConfig>(), [](const auto& entry) {
        return !entry.second->IsComingSoon && !entry.second->IsOutGlobeLocation;
    }));
}

bool PassportManager::ShouldShowBackAfterPOI(ScreenType currentScreen) const {
    return currentScreen == ScreenType::EpisodeScreen && !_cityToReopen.empty();
}

void PassportManager::ShowBackAfterPOI() {
    if (_cityToReopen.empty()) return base::LogError("ShowBackAfterPOI is not valid with empty _cityToReopen");
    // Empties _cityToReopen as it reads it, so the way back is offered once for each
    // SetCityToReopen.
    ShowCityTab(std::exchange(_cityToReopen, {}));
}

}  // namespace Zelk
