/*
 * Puts a board that can be played into a scene of its own, with simulated time and the real
 * settings. A test lays out a level with Show, starts a turn with Play, lets time pass with Frame,
 * Wait or PlayToEnd, and asks Difference whether the view agrees with the rules. The level of the
 * player component counts as the truth, and the shown grid and the tile views are measured against
 * it. Logged errors only gather in a string, so a test has to look at it.
 */
#pragma once

#include "base/Clock.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "match3/rules/BoardText.h"
#include "match3/rules/RandomLevel.h"
#include "match3/view/GridController.h"
#include "match3/view/SwapMachine.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace Zelk {

// The paths are relative, so the tests must run from the folder that holds content. Colour names
// and settings are global and outlast the fixture.
inline void UseTheGamesSettings() {
    const base::Json palette = base::ReadJson("content/art/palette.json");
    for (const auto& [name, text] : palette.items())
        if (const auto color = engine::Color::Parse(text.get<std::string>())) engine::Color::AddName(name, *color);
    const auto settings = std::make_shared<M3Settings>();
    base::FromJson(base::ReadJson("content/settings/M3Settings.json"), *settings);
    M3Settings::Use(settings);
}

// Three of a kind wait to be made at the lower left, and at the right.
inline const char* TwoMoves = R"(
    r^ g^ b^ y^ r^ g^ b^
    g  b  y  r  g  b  y
    b  y  r  g  b  y  r
    y  r  g  b  y  r  r
    r  g  b  y  r  g  b
    g  g  y  r  g  b  r
    b  y  g  g  b  y  b)";

// A board as the game shows it, only that nobody looks.
struct BoardFixture : testing::Test {
    BoardFixture() {
        base::Clock::Simulate({});
        UseTheGamesSettings();
        base::SetLogToConsole(false);
        // The listener holds this, so the destructor has to remove it before the members go.
        _listener = base::ListenToLog([this](const base::LogLine& line) {
            // Without the game's content nothing bursts or sounds, and all goes on.
            if (line.level == base::LogLevel::Error && !line.text.starts_with("there is no "))
                errors += std::string(line.text) + "\n";
        });
        engine::SceneObject& canvas = engine::SceneObject::Create("Canvas").AddComponent<engine::Canvas>().Owner();
        engine::SceneObject& object = engine::SceneObject::Create("Board", &canvas);
        object.AddComponent<engine::RectTransform>().SetSize({1000, 1000});
        board = &object.AddComponent<GridController>();
        player = &object.AddComponent<Match3SimulationPlayer>();
        swaps = &object.AddComponent<SwapMachine>();
    }
    ~BoardFixture() override {
        base::StopListening(_listener);
        base::SetLogToConsole(true);
    }

    void Frame() { scene.Step(1.0 / 60); }
    void Wait(float seconds) {
        // Rounds up to whole frames: 0.02 seconds take two. Zero or less takes none.
        for (; seconds > 0; seconds -= 1 / 60.0f) Frame();
    }
    int IdAt(Coords cell) const { return player->Level().grid.GetCell(cell)->Tile.Id; }
    // The cell must exist and its tile must have a view, for both pointers are followed unchecked.
    TileView& ViewAt(Coords cell) const { return *board->Tiles().GetTileViewById(IdAt(cell)); }
    void Show(const char* text, GoalType goal = GoalType::Score, int count = 1000000, int moves = 100) {
        LevelState level;
        level.grid = ReadBoard(text);
        Show(level, goal, count, moves);
    }
    // Takes the level by value and overwrites its generator, moves and goals, so whatever the
    // caller set there is lost. The fixed seed makes the same board and inputs give the same
    // turns.
    void Show(LevelState level, GoalType goal = GoalType::Score, int count = 1000000, int moves = 100) {
        level.random.Reset(1);
        level.remainingMoves = moves;
        GoalState goals;
        goals.AddNewGoal(goal, count);
        level.goals.RefreshForLevel(goals);
        SimulationInputParams params;
        params.Settings = std::make_shared<SimulationSettings>();
        for (const TileKinds kind : {TileKinds::Green, TileKinds::Red, TileKinds::Blue, TileKinds::Yellow})
            params.UsedKinds.Add(kind);
        player->RunInitializeBoardProcess(level, params);
        Frame();
    }
    // The rules work out the whole turn first, then the record begins to play. This returns at
    // once, and the turn is seen only as frames pass.
    void Play(const PlayerInput& input) { player->Play(player->SimulateSync(input)); }
    // Begins so many turns on each of so many random levels. The caller sees each of them to its end.
    void PlayRandom(uint32_t levels, int turns, bool isPlain, const std::function<void()>& watch) {
        // A fatal failure inside watch only leaves watch, so both loops have to ask for it
        // themselves.
        for (uint32_t seed = 1; seed <= levels && !HasFatalFailure(); seed++) {
            SCOPED_TRACE("seed " + std::to_string(seed));
            RandomLevel level(seed, isPlain);
            RandomSystem random;
            random.Reset(seed);
            player->RunInitializeBoardProcess(level.state, level.params);
            for (int turn = 0; turn < turns && !HasFatalFailure(); turn++) {
                // Turns are played on the level of the player, not on this one. Without the copy
                // AnyInput would choose a move for the board before the last turn.
                level.state.grid = player->Level().grid;
                Play(level.AnyInput(random));
                watch();
            }
        }
    }
    // Seconds until all of a turn has been seen.
    float PlayToEnd() {
        float seconds = 0;
        // Gives up after 1000 seconds, so a turn that never ends shows as a result of about 1000
        // instead of a hang.
        for (; player->IsPlaying() && seconds < 1000; seconds += 1 / 60.0f) Frame();
        return seconds;
    }

    // What a player would call wrong; nothing for a board that shows what the rules say.
    std::string Difference() {
        const Grid& grid = player->Level().grid;
        if (const std::string text = player->ShownGrid().FirstDifference(grid); !text.empty()) return text;
        int tiles = 0;
        for (const Cell& cell : grid.Cells()) {
            if (!cell.HasTile()) continue;
            tiles++;
            const TileView* view = board->Tiles().GetTileViewById(cell.Tile.Id);
            if (!view) return "no view of the tile at " + cell.Coords().ToString();
            if (!view->ShownTile().IsSameAs(cell.Tile)) return "another tile shows at " + cell.Coords().ToString();
            // Compared exactly, so a tile still on its way counts as wrong. Ask only when the turn
            // has come to rest.
            if (view->Motion.Position() != TileMotionController::ToPoint(cell.Coords()))
                return "it stands elsewhere than " + cell.Coords().ToString();
        }
        // The loop looks views up by the ids of living tiles and cannot meet a leftover one; only
        // the count gives it away.
        if (static_cast<int>(board->Tiles().GetAllTileViews().size()) != tiles) return "tiles show that are gone";
        return {};
    }

    // Declared first and so destroyed last. The listener is gone by then, so nothing logged during
    // the teardown reaches the dead string.
    engine::Scene scene;
    // These three belong to the object in the scene; the fixture only borrows them and must not
    // delete them.
    GridController* board;
    Match3SimulationPlayer* player;
    SwapMachine* swaps;
    std::string errors;

private:
    int _listener;
};

}  // namespace Zelk
