#pragma once

#include "base/Async.h"
#include "base/Days.h"
#include "base/Event.h"
#include "config/tables/Shop.h"
#include "core/context/IContext.h"
#include "match3/rules/levels/LevelFile.h"

namespace Zelk {

namespace PBGame {
struct LevelState;
struct PBFurryPalsPersistentData;
}  // namespace PBGame

// A pal as it stands at one moment.
struct FurryPal {
    std::shared_ptr<const FurryPalsConfig> Config;
    bool IsOpened = false;  // it has arrived
    bool IsDirty = false;   // and the player has not been shown yet

    const std::string& Uid() const { return Config->Uid; }
    AnimalSkin GetAnimalSkin() const;  // a cat, and logged, if its uid names none
    std::string GetPrefabName() const;
    std::string GetSpriteName() const;
};

// From the win of a certain level on, a new animal arrives each day of the device's calendar. They also hide in the
// levels that AnimalsOnMapConfig names.
class FurryPalsManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    std::vector<FurryPal> Pals() const;  // by their Index
    std::optional<FurryPal> GetSimplifiedAnimaForLevel(const std::string& levelUid) const;
    std::string GetNextAnimalLevelUid(const FurryPal& pal) const;  // where it can be met; empty if nowhere
    std::string GetLastDeliveredPals() const;                      // the uids of the dirty ones: "cat,dog"

    // --- The days ---
    bool TimerNotStarted() const;
    base::Day StartDayTime() const;
    int TodaysDayNumber() const;  // 1 on the day of the start
    // Until noon of its day, when the player is reminded; below 0 once that is over.
    int SecondsUntilReminder(const FurryPal& pal) const;

    // For a player who is past the level and has no timer: it counts from the day of the installation.
    void Preprocess();
    void ProcessFurryPals();  // lets those arrive whose day has come; each map calls it
    void ProcessOnNewDay();
    void MarkClean();  // the player has seen them
    base::Event<> Greeted;

    // --- The windows ---
    bool ReadyForManualCheck() const;
    bool ShouldAutoShow();          // true once in a run of the game at most
    base::Async<> ShowFurryPals();  // the newest pal, if one is new, then the calendar; done when that has closed
    // Only the newest, for a player who has not asked; the calendar is behind the icon. Afterwards it is not new any
    // more.
    base::Async<> IntroduceNewcomer();

private:
    base::Async<> GreetNewcomer();
    PBGame::PBFurryPalsPersistentData& Record() const;
    std::shared_ptr<const FurryPalsMetaConfig> Settings() const;  // null: there are no pals
    int DebugDayInSeconds() const;                                // 0: days of the calendar
    void LevelPassedHandler(std::shared_ptr<PBGame::LevelState> state, bool);

    base::Ref<IContext> _context;
    bool _shownInSession = false;
    int _processedOn = 0;  // their day
};

}  // namespace Zelk
