/*
 * Turns moments of a first session into numbered events for a single analytics sink. The level
 * functions go through SendLevelStep, which makes an item name from a uid such as "level3";
 * SendStep then looks up its number in a table built on first use and drops an item that is not
 * there. So the table, not the caller, decides which level has which step. Dialogues bypass the
 * table.
 */
#include "core/analytics/events/VantorFunnelEvent.h"

#include "base/OrderedMap.h"
#include "core/analytics/Analytics.h"

#include <fmt/core.h>

namespace Zelk::VantorFunnelEvent {

namespace {

constexpr const char* ordinals[] = {"First", "Second",  "Third",  "Fourth", "Fifth",
                                    "Sixth", "Seventh", "Eighth", "Ninth",  "Tenth"};

// What a tutorial's steps are called, in the order in which they come, and how many of them each level has.
constexpr const char* tutorialSteps[] = {"TutorialOne", "PlayerFirstMove", "TutorialTwo", "PlayerSecondMove",
                                         "PlayerThirdMove"};
// One entry for each ordinal, at most the five names above: 2 stands for TutorialOne and
// PlayerFirstMove, 0 for no tutorial steps.
constexpr int tutorialLengths[] = {2, 2, 0, 2, 0, 5, 0, 2, 4, 0};

std::string ItemOf(int level, std::string_view step) { return fmt::format("Vantor{}Level{}", ordinals[level], step); }

// The steps are numbered in hundreds, in the order in which a player meets them. Skipping stands between two.
base::OrderedMap<std::string, int> NumberTheSteps() {
    base::OrderedMap<std::string, int> numbers;
    int last = 0;
    // Each item takes the next hundred: the splash screen 100, the loading screen 200, the first
    // level 300 to 800, the airport steps 900 to 1200, so the second level's StartScreen is 1300.
    // A step inserted here shifts the numbers of all later ones.
    const auto add = [&](const std::string& item) { numbers[item] = last += 100; };
    add("VantorSplashScreen");
    add("VantorLoadingScreenAfterSplash");
    for (int level = 0; level < std::ssize(ordinals); level++) {
        if (level > 0) {
            for (const char* step : {"StartScreen", "StartScreenPlayTap"}) add(ItemOf(level, step));
        }
        for (int i = 0; i < tutorialLengths[level]; i++) add(ItemOf(level, tutorialSteps[i]));
        for (const char* step : {"Win", "BonusTime"}) add(ItemOf(level, step));
        // This leaves `last` alone: in the first level BonusTime is 600, the skip 650 and
        // WinScreen still 700.
        numbers[ItemOf(level, "BonusTimeSkip")] = last + 50;
        for (const char* step : {"WinScreen", "WinNextButtonTap"}) add(ItemOf(level, step));
        if (level == 0) {
            for (const char* step : {"One", "OneTap", "Two", "TwoTap"})
                add(std::string("VantorTutorialAirport") + step);
        }
    }
    return numbers;
}

void Send(const char* family, std::string_view item, int number) {
    Analytics::LogEventIntoSpecificService(
        AnalyticsSink::Publisher,
        {"vantorFunnel", {{"category", "nux"}, {"family", family}, {"item", item}, {"number", number}}});
}

void SendStep(const std::string& item, const char* family = "nux1") {
    static const auto numbers = NumberTheSteps();
    if (const auto step = numbers.find(item); step != numbers.end()) Send(family, item, step->second);
}

void SendLevelStep(std::string_view levelUid, std::string_view step, const char* family = "nux1") {
    for (int level = 0; level < std::ssize(ordinals); level++) {
        // Uids count from 1 and ordinals from 0, so "level1" is First. A uid beyond "level10"
        // matches nothing and logs nothing.
        if (levelUid == fmt::format("level{}", level + 1)) SendStep(ItemOf(level, step), family);
    }
}

}  // namespace

void SplashScreen() { SendStep("VantorSplashScreen"); }
void ScreenAfterSplashScreen() { SendStep("VantorLoadingScreenAfterSplash"); }
// Any uid is logged as its own item, with -1 where the others have their number.
void DialogueNarrative(std::string_view dialogUid) { Send("nux1", dialogUid, -1); }

// The publisher's reports expect the step that is called "Tap" when the tutorial shows, not when it is tapped.
void MetaGameIntroTutorial(int step, bool tap) {
    // Without this check, every other step would be reported as Two.
    if (step != 1 && step != 2) return;
    SendStep(fmt::format("VantorTutorialAirport{}{}", step == 1 ? "One" : "Two", tap ? "" : "Tap"));
}

// The tenth level has no steps of its own, and reports those of the sixth.
void Match3Tutorial(std::string_view levelUid, int subStep, bool isPlayerMove) {
    // Two sub-steps with two halves each give the indexes 0 to 3: subStep 1 with a player's move
    // is 3, PlayerSecondMove. Other values would pick a wrong name or leave the array.
    if (subStep != 0 && subStep != 1) return;
    SendLevelStep(levelUid == "level10" ? "level6" : levelUid, tutorialSteps[subStep * 2 + isPlayerMove], "tutorial");
}

// Only the sixth level has all five tutorial steps, so for the others this logs nothing.
void UsedColorBombFromSuperBoost(std::string_view levelUid) { SendLevelStep(levelUid, "PlayerThirdMove", "tutorial"); }
void StartLevelScreen(std::string_view levelUid) { SendLevelStep(levelUid, "StartScreen"); }
void StartLevelPlayButton(std::string_view levelUid) { SendLevelStep(levelUid, "StartScreenPlayTap"); }
void LevelWin(std::string_view levelUid) { SendLevelStep(levelUid, "Win"); }
void BonusTime(std::string_view levelUid) { SendLevelStep(levelUid, "BonusTime"); }
void BonusTimeSkip(std::string_view levelUid) { SendLevelStep(levelUid, "BonusTimeSkip"); }
void LevelWinScreen(std::string_view levelUid) { SendLevelStep(levelUid, "WinScreen"); }
void LevelWinNextButtonTap(std::string_view levelUid) { SendLevelStep(levelUid, "WinNextButtonTap"); }
void WonderRevealSetup(std::string_view levelUid) { SendLevelStep(levelUid, "WonderRevealSetup"); }
void WonderRevealReward(std::string_view levelUid) { SendLevelStep(levelUid, "WonderRevealReward"); }
void WonderRevealRewardTap(std::string_view levelUid) { SendLevelStep(levelUid, "WonderRevealRewardTap"); }
void PassportOpen(std::string_view levelUid) { SendLevelStep(levelUid, "PassportOpen"); }
void PassportClose(std::string_view levelUid) { SendLevelStep(levelUid, "PassportClose"); }

}  // namespace Zelk::VantorFunnelEvent
