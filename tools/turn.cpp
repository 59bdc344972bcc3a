// Plays one turn in the shell and shows what happened:
//
//     turn BOARD [swap X Y X Y | tap X Y | ITEM X Y [X Y]] [seed N]
//
// BOARD is a file, or - for the standard input, in the form of BoardText.h. Without an input the board settles.
#include "base/Error.h"
#include "base/File.h"
#include "base/Log.h"
#include "match3/rules/BoardText.h"
#include "match3/rules/turn/GravitySystem.h"

#include <cstdio>
#include <iostream>
#include <iterator>

using namespace Zelk;

// A missing word gives -1, while a word that does not start with a number makes std::stoi throw,
// which ends in main's handler.
static int Number(const std::vector<std::string>& words, size_t place) {
    return place < words.size() ? std::stoi(words[place]) : -1;
}

// Expects the board and seed words to be gone already, so the command is at index 0. For "tap 3
// 4", first is (3, 4) and second is (-1, -1).
static PlayerInput ReadInput(const std::vector<std::string>& words) {
    if (words.empty()) return PlayerInputNone();
    const Coords first(Number(words, 1), Number(words, 2)), second(Number(words, 3), Number(words, 4));
    if (words[0] == "swap") return PlayerInputSwap(first, second);
    if (words[0] == "tap") return PlayerInputSingleTap(first);
    const auto item = base::Parse<BoosterItem>(words[0]);
    if (!item) throw base::BadData("No such input: " + words[0]);
    return {.Type = PlayerInputType::Item, .Item = *item, .First = first, .Second = second, .Percent = 0.5f};
}

// Only the steps at which the board changes.
static void ShowSteps(const GameSimulation& record, Grid board) {
    std::string shown = WriteBoard(board);
    for (int place = 0; place < record.Actions.Count(); ++place) {
        const int step = record.Actions.StepOf(place);
        record.Actions.Visit(place, [&](const auto& action) { std::cout << base::TypeName(typeid(action)).substr(6); });
        for (const Coords coords : record.AffectedCoords(place)) std::cout << " " << coords.ToString();
        std::cout << "\n";
        record.ApplyAction(place, board);
        // Actions of one step are applied together before the board is compared. With steps 0, 0,
        // 1 the comparison runs after the second and third actions, which relies on equal steps
        // being adjacent in the record.
        if (place + 1 < record.Actions.Count() && record.Actions.StepOf(place + 1) == step) continue;
        const std::string now = WriteBoard(board);
        std::cout << "\n-- step " << step << "\n" << (now == shown ? "" : now + "\n");
        shown = now;
    }
}

int main(int argc, char** argv) try {
    std::vector<std::string> words(argv + 1, argv + argc);
    if (words.empty()) throw base::BadData("turn BOARD [swap X Y X Y | tap X Y | ITEM X Y [X Y]] [seed N]");
    uint32_t seed = 1;
    // The seed pair counts only as the last two words, and the size check leaves a word for the
    // board. It must go before ReadInput: in "tap 3 4 seed 7" the word "seed" would otherwise be
    // read as a coordinate and throw.
    if (words.size() > 2 && words[words.size() - 2] == "seed") {
        seed = static_cast<uint32_t>(std::stoul(words.back()));
        words.resize(words.size() - 2);
    }
    // A failed read becomes empty text, so it ends in the same error as an empty file.
    const std::string text = words[0] == "-" ? std::string(std::istreambuf_iterator<char>(std::cin), {})
                                             : base::ReadFile(words[0]).value_or("");
    if (text.empty()) throw base::BadData("No board in " + words[0]);
    words.erase(words.begin());

    LevelState level;
    level.grid = ReadBoard(text);
    level.random.Reset(seed);
    GoalState goals;
    goals.AddNewGoal(GoalType::Score, 1000000);
    level.goals.RefreshForLevel(goals);
    SimulationInputParams params;
    params.Settings = std::make_shared<SimulationSettings>();
    for (const TileKinds kind : level.grid.GetTopTileKinds(false)) params.UsedKinds.Add(kind);

    // Copied before the simulation runs, because level.grid later serves as the new board and both
    // replays need the starting one.
    const Grid before = level.grid;
    GameSimulation record;
    GravitySystem().CreateSimulation(level, ReadInput(words), params, record);
    std::cout << WriteBoard(before) << "\n";
    ShowSteps(record, before);
    std::cout << "Result: " << base::ToText(record.Result) << "\n";
    // ShowSteps took its board by value, so before still holds the start. This second replay
    // applies the whole record at once and must arrive at level.grid; a difference is printed and
    // exits with 1, whereas exceptions exit with 2.
    Grid applied = before;
    record.Apply(applied);
    const std::string difference = applied.FirstDifference(level.grid);
    if (!difference.empty()) std::cout << "The record does not give the new board: " << difference << "\n";
    return difference.empty() ? 0 : 1;
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 2;
}
