#pragma once

#include "config/IConfig.h"
#include "hud/frame/IHudEvents.h"
#include "logic/locks/IBuilder.h"
#include "meta/city/wonders/Wonder.h"
#include "player/wallet/Rewards.h"

#include <set>

namespace Zelk {

namespace PBGame {
struct LevelState;
}
class ILocationManager;
class Location;

// The wonders of all cities. Each answer is worked out from the tables and the player's record of that moment.
// An empty location is the one in which the player is.
class WondersManager : public base::Service, public IContextInitializable, public IBuilder, public IHudCity {
public:
    void InitializeByContext(IContext& context) override;

    // Raised once the reward is paid; the map shows the restoration then, and tells when the wonder stands revealed.
    base::Event<const Wonder&> WonderRestorationStarted, WonderRestorationFinished;
    void OnWonderRestorationFinished(const Wonder& wonder);

    // The tutorial's placeholder, which is in no table and is never restored.
    Wonder FakeWonder{.Uid = "fake_wonder", .IsFake = true};

    // --- Which there are ---
    std::vector<Wonder> WondersOf(std::string locationUid = {});  // in order, fake ones too; none is no error
    std::vector<Wonder> GetWondersByLocationUid(const std::string& locationUid);
    std::optional<Wonder> GetWonderByUid(std::string_view uid);
    std::optional<Wonder> WonderByLevelUid(std::string_view levelUid);
    // The first that is not restored, or else the last.
    std::optional<Wonder> GetCurrentWonderOnLocation(const std::string& locationUid, bool ignoreFake);
    std::optional<Wonder> GetFirstNotRestoredWonderOnLocation(const std::string& locationUid = {});
    std::optional<Wonder> GetLastRestoredWonderOnLocation(const std::string& locationUid = {});
    bool IsAnyNotRestoredWondersOnLocation(const std::string& locationUid);
    // Its reward can be claimed then. A city without wonders has nothing to finish.
    bool IsCityFinished(const std::string& locationUid);
    bool IsWonderRestored(std::string_view uid) const;  // also if there is no such wonder
    // The levels that were passed there, less the prices of the wonders that stand.
    int GetStarsNumberOnLocation(Location& location);

    bool ShouldShowVail(std::string_view uid) { return RankAmongDue(uid) > 0; }
    bool ShouldShowGlow(std::string_view uid) { return RankAmongDue(uid) == WonderNumberToGlow; }

    // --- Restoring ---
    // Empty unless it was restored now. What it holds is paid and saved, and flies by the tag "WonderReward". One that
    // is not silent asks for the next level if the wonder's own is not passed yet.
    Granted TryToRestoreWonder(const std::string& uid, bool silent = false, bool claimReward = true);
    // Of those whose levels are passed. They are paid silently; the last one is left to the caller, who shows it.
    std::optional<Wonder> RestoreAllButLast(const std::string& locationUid);
    // Restores and pays, silently, each wonder that the map has had no chance to show.
    void ValidateWondersState();
    // The last of those on the city's map, once. Its reward is paid, and flies as if that had happened now.
    std::optional<std::pair<Wonder, Granted>> TakeUnseenWonder(const std::string& locationUid);
    void ResetWondersStateOnLocation(const std::string& locationUid);
    // The wonders that stand there pay no more for that running of an event, should a clock bring it back.
    void NoteAsPaid(const std::string& locationUid, int64_t periodStart);
    void ClearJustRevealed(const std::string& uid) { _justRevealed.erase(uid); }
    // Tells the server of the VIP coins of which it has not heard yet.
    void ValidateFailedWonders();

    bool HasBuilding(std::string_view buildingUid) const override;
    Wonders GetWonders() override;

private:
    static constexpr int WonderNumberToGlow = 1;

    void SetupConfigs();
    void OnConfigUpdated(const ConfigUpdate& update);
    Wonder Refreshed(Wonder wonder) const;
    int RankAmongDue(std::string_view uid);
    void OnLevelPassed(std::shared_ptr<PBGame::LevelState> level, bool);
    bool IsEarned(const Wonder& wonder) const;
    int64_t PeriodStartOf(const Wonder& wonder) const;
    bool WasPaidBefore(const Wonder& wonder) const;
    bool MarkRestored(const Wonder& wonder, bool owesVipCoins);
    base::Async<> ClaimVIPForWonders(std::vector<std::string> uids);

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<ILocationManager> _locations;
    std::vector<Wonder> _wonders;  // as the table has them, by SortOrder
    std::set<std::string> _justRevealed;
    base::Async<> _revalidation;
};

}  // namespace Zelk
