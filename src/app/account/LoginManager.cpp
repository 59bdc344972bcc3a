/*
 * Decides on which screen the start ends and shows it. FirstScreen judges by the player's record,
 * the config and Unasked alone, without changing them. Login then packs the caller's command and,
 * if needed, the loading of the first level into one sequence, which runs as part of the change to
 * that screen. TryGetNextScene is a separate question about the scenes that can be opened.
 */
#include "app/account/LoginManager.h"

#include "config/SceneRules.h"
#include "config/tables/Events.h"
#include "config/tables/Map.h"
#include "config/tables/Social.h"
#include "core/commands/CommandsSequence.h"
#include "core/commands/CustomActionCommand.h"
#include "core/commands/StepCommand.h"
#include "core/device/Unasked.h"
#include "core/time/TimeText.h"
#include "level/ILevelLoader.h"
#include "level/LoadLevelAsyncCommand.h"
#include "player/IPlayerKeeper.h"
#include "player/InventoryIds.h"
#include "player/Journey.h"
#include "player/Player.h"
#include "ui/screens/IScreensBuilder.h"

namespace Zelk {

namespace {

// Compares the tasks in the config with those in the record: with a and b in the config, a alone
// is not enough, while a, b and an old c are. A scene without a progress entry is not completed;
// one with an entry but no tasks in the config is.
bool IsCurrentSceneCompleted(const PBGame::PBPlayer& record, const IConfig& config) {
    const std::string_view scene = record.CurrentEpisodeScene.View();
    const auto* progress = record.EpisodeScenesProgress.Find(scene);
    if (!progress) return false;
    return std::ranges::all_of(SceneRules::TasksOf(scene, config.Get<SceneTaskConfig>()), [&](const auto& task) {
        return std::ranges::count(progress->CompletedTasks, task->Uid) > 0;
    });
}

bool IsPlayingEndOfContent(const PBGame::PBPlayer& record, const IConfig& config) {
    constexpr int activeStatus = 1;
    // The offset from the config shifts the clock, so events can be tried out as if at another
    // time.
    const int64_t now = ServerSeconds() + config.GetDefault<GameEventMetaConfig>()->DebugLocalTimeOffsetInSeconds;
    for (const auto& [uid, event] : config.Get<GameEventConfig>()) {
        const auto* found = record.GameEventStates.Find(uid);
        if (event->GameplayType != int(GameEventGameplayType::EndOfContent) || !found || !*found) continue;
        const PBGame::PBGameEventState& state = **found;
        const bool isIntroduced = state.CompetitiveState && state.CompetitiveState->IntroductionAlreadyShown;
        // The last second still counts: an event that ends at 1000 is running at 1000 and over at
        // 1001.
        if (state.Status == activeStatus && isIntroduced && state.EventEndUnixUtcTime >= double(now)) return true;
    }
    return false;
}

base::Async<> LoadFirstLevel(IContext& playerContext) {
    const auto load = std::make_shared<LoadLevelAsyncCommand>("level1", false);
    while (StepCommand(*load, playerContext)) co_await base::NextFrame();
    // The loop above ends on failure as well as on success, so the status has to be looked at
    // here. Throwing makes the step fail instead of opening a level that is not loaded.
    if (load->CurrentStatus() != CommandStatus::Success) throw base::Unavailable(load->StatusMessage());
}

}  // namespace

ScreenType LoginManager::FirstScreen(const Player& player, const IConfig& config, const Unasked& unasked) {
    const PBGame::PBPlayer& record = player.PlayerDO();
    // This comes before the question of the first level, so a player whose current scene is
    // completed is never sent into a level.
    if (IsCurrentSceneCompleted(record, config)) {
        return IsPlayingEndOfContent(record, config) ? ScreenType::SideMapScreen : ScreenType::EpisodeScreen;
    }
    const bool hasWon = !record.LevelStates.empty() && record.LevelStates.front()->Stage > 0;
    const bool startsInLevel = unasked.startsInLevel && !hasWon && !Journey::IsPlanned();
    return startsInLevel ? ScreenType::LevelScreen : ScreenType::EpisodeScreen;
}

std::optional<std::string> LoginManager::TryGetNextScene(const Player& player, const IConfig& config) {
    const PBGame::PBPlayer& record = player.PlayerDO();
    // The tasks of all scenes go into one list, so IsReadyToOpen sees what was done in any of
    // them.
    SceneRules::Uids completed;
    for (const auto& [scene, progress] : record.EpisodeScenesProgress) {
        completed.insert(completed.end(), progress.CompletedTasks.begin(), progress.CompletedTasks.end());
    }
    const auto& scenes = config.Get<ScenesConfig>();
    for (const auto& [uid, scene] : scenes) {
        if (SceneRules::IsReadyToOpen(uid, record.OpenedEpisodeScenes, scenes, completed)) return uid;
    }
    return std::nullopt;
}

void LoginManager::Login(IContext& game, IContext& playerContext, std::shared_ptr<CommandBase> login) {
    const auto player = game.Resolve<IPlayerKeeper>()->LocalPlayer();
    // The screen is chosen before `login` has run, from the record as it is now.
    const ScreenType screen = FirstScreen(*player, *game.Resolve<IConfig>(), Unasked::Of(game));
    const auto commands = std::make_shared<CommandsSequence>();
    // `login` has to be first: loading the level uses the player's services, which it puts into
    // `playerContext`. That context is held by reference and has to outlive the change of screens.
    commands->AddCommand(std::move(login));
    if (screen == ScreenType::LevelScreen) {
        const auto load = [context = base::Ref(&playerContext)] { return LoadFirstLevel(*context); };
        commands->AddCommand(std::make_shared<CustomActionCommand>("LoadLevelAsyncCommand", load));
    }
    game.Resolve<IScreensBuilder>()->Show({.type = screen,
                                           .transitionCommands = commands,
                                           .fallbackScreen = ScreenType::EpisodeScreen,
                                           .source = "LoginGoTo"});
}

}  // namespace Zelk
