// The way into a round. Its level has a state of its own each time: nothing of it is the player's progress.
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "events/sidemap/SideMapGameEvent.h"
#include "level/LevelStarter.h"
#include "level/LoadLevelAsyncCommand.h"
#include "level/modals/StartLevelController.h"
#include "player/Player.h"
#include "ui/screens/IScreensBuilder.h"

namespace Zelk {

class SideMapLevelStarter : public LevelStarter {
public:
    void InitializeByContext(IContext& context) override {
        LevelStarter::InitializeByContext(context);
        // StartLevel reads this pointer, so InitializeByContext must have run first.
        _context = &context;
    }

    void StartLevel(const std::string& levelUid) override {
        const SideMapGameEvent* event = CurrentSideMap(*_context);
        if (!event) return BDebug::LogWarning(LogCat::General, "Game event for side map level {} not found", levelUid);
        const auto row = FindLevel(levelUid);
        // An unknown level ends the start without a screen and without touching the boosters.
        if (!row) return;
        // The level is loaded as part of the transition to the event's level screen. The event's
        // home screen is named as the fallback.
        _context->Resolve<IScreensBuilder>()->Show(
            {.type = event->LevelScreen(),
             .transitionCommands = std::make_shared<LoadSideMapLevelAsyncCommand>(row),
             .fallbackScreen = event->HomeScreen(),
             .source = "SideMapStartLevel"});
        const auto boosters = _context->Resolve<IBoosterManager>();
        const Inventory& things = _context->Resolve<IPlayerManager>()->Player()->Inventory();
        // GameStarted is raised just when the manager reports that the level began with boosters,
        // judged with the equipped auto boosters. Otherwise the flag keeps its value.
        if (boosters->StartedLevelWithBoosters(things.EquippedAutoBoosters())) boosters->GameStarted = true;
    }

private:
    base::Ref<IContext> _context;
};
SERVICE(SideMapLevelStarter);

class SideMapStartLevelController : public StartLevelController {
    LevelRemoteData StartData(const std::string& levelUid) const override {
        auto row = _services->Resolve<IConfig>()->Get<ProgressionLevelConfig>(levelUid);
        // StartData has to return a value, so a missing row becomes an exception here, whereas
        // SideMapLevelStarter can simply return.
        if (!row) throw base::NotFound("there is no level " + levelUid);
        // Fresh data is built from the config row alone; no saved progress is read.
        return LevelRemoteData::Fresh(std::move(row));
    }

    std::string Title() const override { return NameOfCurrentRound(*_services); }

    void StartLevel(const std::string& levelUid) override {
        // Goes through the side map's own starter, which picks the screen from the current event.
        _services->Resolve<SideMapLevelStarter>()->StartLevel(levelUid);
    }
};
MODAL(RoundStart, SideMapStartLevelController);

}  // namespace Zelk
