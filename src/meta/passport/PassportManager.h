#pragma once

#include "meta/passport/PassportInfo.h"
#include "meta/quests/Quest.h"
#include "ui/modals/IModalsManager.h"
#include "ui/views/ScreenType.h"

#include <set>

namespace Zelk {

class Location;
namespace PBConfig {
struct PassportGameEventConfig;
}

ENUM(PassportTab, Info, Achievements, Events);  // in the order of its pages

// The stars of an event's stamp.
struct PassportEventMasteryState {
    int Stars = 0;                // 0: it is locked
    bool IsJustUnlocked = false;  // the player has not watched the last of them arrive

    bool operator==(const PassportEventMasteryState&) const = default;
};

// An event's stamp has got another star, or the player has seen it, or he has taken its gift.
struct PassportGameEventStateUpdatedEvent {};

// Lets the passport's button fly up, and then opens that page.
struct PassportHudRevealGenericEvent {
    PassportTab Tab = PassportTab::Info;
};

// The way into the passport, and its rules: stamps and their stars, ranks, cities to claim.
class PassportManager : public base::Service, public IContextInitializable {
public:
    static constexpr const char *RanksQuestUid = "travel_badge", *LockPassportUid = "passport";
    static constexpr int MaxStars = 3;
    using EventSettings = PBConfig::PassportGameEventConfig;
    struct RankProgress {
        int start = 0, current = 0, max = 0;
    };

    void InitializeByContext(IContext& context) override { _context = &context; }

    // --- Opening it ---

    // Done when it has closed or was dropped.
    base::Async<> ShowPassportModal(PassportTab tab, std::string tag = {}, ShowMode mode = ShowMode::Delayed);
    // The player's passport has no page for a city: this opens the first.
    void ShowCityTab(const std::string& /*locationUid*/) { ShowPassportModal(PassportTab::Info); }
    // For an event whose prize was claimed: some stamps fly into the passport, which then opens. It always ends.
    base::Async<> RevealGameEventStamp(std::string gameEventUid);

    // --- Stamps ---

    PassportInfo Info() const;
    std::vector<EventSettings> GameEventsSettings() const;
    EventSettings GetGameEventSettings(const std::string& gameEventUid) const;  // empty for an unknown one
    void IncrementGameEvent(const std::string& gameEventUid);                   // counts a completion, and saves
    // The completions that so many stars take; 0 for an event without milestones, which has no stars.
    int GoalToAchieve(const std::string& gameEventUid, int starCount) const;
    int CompletedCountToStarIndex(int count, const std::string& gameEventUid) const;
    PassportEventMasteryState CompletedCountToMasteryLevel(int count, int maxVisitedIndex,
                                                           const std::string& gameEventUid) const;
    bool HasNewStar(const std::string& gameEventUid) const;      // that the player has not seen yet
    bool HasWaitingGift(const std::string& gameEventUid) const;  // for all stars
    int CountStampsWithNews() const;  // with a star that he has not seen, or a gift that waits

    // --- Ranks ---

    std::optional<Quest> RanksQuest() const;
    RankProgress GetRankQuestProgress() const;
    static bool IsRankReached(const Quest& ranks, const Quest::Objective& rank);  // claimed or not
    // The first that is not reached, or else the last. There must be one.
    static const Quest::Objective& NextRankOf(const Quest& ranks);

    // --- Cities ---

    std::set<std::string> LocationsAlreadyShown;  // since the game was started
    bool IsLocationAlreadyShown(const std::string& locationUid) const;
    bool ShouldAutoOpenLocationToClaim(Location& location) const;
    int TotalCityNumber() const;  // those on the globe that are not merely announced

    void SetCityToReopen(std::string locationUid) { _cityToReopen = std::move(locationUid); }
    bool ShouldShowBackAfterPOI(ScreenType currentScreen) const;
    void ShowBackAfterPOI();

private:
    base::Ref<IContext> _context;
    std::string _cityToReopen;
};

}  // namespace Zelk
