/*
 * Opens the screen of a level, together with a command that loads the level during the transition.
 * The normal start needs both a config row and a state of the player's for the level; the starts
 * by stage and for debugging need only the row and bring fresh data through ShowFresh. All of them
 * meet in Show, which picks the screen. InitializeByContext must have run before.
 */
#include "level/LevelStarter.h"

#include "config/tables/Levels.h"
#include "config/tables/Match3.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "level/LoadLevelAsyncCommand.h"
#include "player/Location.h"
#include "player/Player.h"

namespace Zelk {

SERVICE(LevelStarter);
SERVICE(DebugLevelStarter);

void LevelStarter::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _locationManager = context.Resolve<ILocationManager>();
    _screensManager = context.Resolve<IScreensManager>();
    _screensBuilder = context.Resolve<IScreensBuilder>();
    _loader = context.Resolve<ILevelLoader>();
    _playerManager = context.Resolve<IPlayerManager>();
    _boosterManager = context.Resolve<IBoosterManager>();
}

std::shared_ptr<const ProgressionLevelConfig> LevelStarter::FindLevel(const std::string& levelUid) const {
    auto row = _config->Get<ProgressionLevelConfig>(levelUid);
    if (!row) BDebug::LogError(LogCat::General, "Level config {} not found", levelUid);
    return row;
}

ScreenType LevelStarter::GetTargetLevelScreen(const std::string& levelUid) const {
    const auto view = _config->Get<LevelViewConfig>(levelUid);
    // A level without a view row, or whose view names no helping hands, gets the plain screen.
    const bool hasHelpingHands = view && _config->Get<HelpingHandsConfig>(view->PoiEntityUid);
    // Asks for the screen being headed for, so the answer is right during a transition too.
    if (HasAny(ScreenType::PopupCity, _screensManager->TargetScreen())) {
        return hasHelpingHands ? ScreenType::PopupCityHelpingHands : ScreenType::PopupCityLevelScreen;
    }
    return hasHelpingHands ? ScreenType::HelpingHands : ScreenType::LevelScreen;
}

void LevelStarter::Show(const std::string& levelUid, std::shared_ptr<LoadLevelAsyncCommand> load, ScreenType fallback,
                        std::string source) {
    _screensBuilder->Show({.type = GetTargetLevelScreen(levelUid),
                           .transitionCommands = std::move(load),
                           .fallbackScreen = fallback,
                           .source = std::move(source)});
}

void LevelStarter::ShowFresh(LevelRemoteData data, std::string source) {
    // Copied before the data is moved into the command, since the config goes with it.
    const std::string levelUid = data.Config->Uid;
    Show(levelUid, std::make_shared<LoadLevelAsyncCommand>(std::move(data)), ScreenType::None, std::move(source));
}

void LevelStarter::StartLevel(const std::string& levelUid) {
    if (!FindLevel(levelUid)) return;
    if (!_playerManager->CurrentLocation()->GetLevelState(levelUid)) {
        return BDebug::LogError(LogCat::General, "Level state {} not found", levelUid);
    }
    // Set only after both checks, so a level that cannot start is not remembered.
    _locationManager->LastStartedLevelUidThisSession = levelUid;
    const bool isReplay = _loader->StartDataOf(levelUid).IsReplay;
    Show(levelUid, std::make_shared<LoadLevelAsyncCommand>(levelUid, isReplay), ScreenType::EpisodeScreen,
         "StartLevel");
    // Raises the flag if the manager accepts the equipped boosters; it is not lowered here
    // otherwise.
    if (_boosterManager->StartedLevelWithBoosters(_playerManager->Player()->Inventory().EquippedAutoBoosters())) {
        _boosterManager->GameStarted = true;
    }
}

void LevelStarter::StartLevelWithStage(const std::string& levelUid, int stage) {
    // Leaves the last started level and the booster flag untouched.
    if (auto row = FindLevel(levelUid)) ShowFresh(LevelRemoteData::Fresh(std::move(row), stage), "StartLevelWithStage");
}

void DebugLevelStarter::StartLevel(const std::string& levelUid) {
    if (auto row = FindLevel(levelUid)) ShowFresh(LevelRemoteData::Fresh(std::move(row)), "StartLevel");
}

}  // namespace Zelk
