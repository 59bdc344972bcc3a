/*
 * Draws the panel that moves a player through match-3 levels and changes the numbers that go with
 * them. Going to a level first passes the ones before it through DebugStages, then starts it on
 * the main road or enters the city of an event. Completing levels uses the same helper for the
 * road and the active side maps. Trophies and the streak are changed directly through their
 * manager and the player's data.
 */
#include "config/tables/Levels.h"
#include "config/tables/Match3.h"
#include "debug/panels/DebugPanelController.h"
#include "debug/progress/DebugStages.h"
#include "events/sidemap/SideMapGameEvent.h"
#include "level/debug/LevelCheats.h"
#include "meta/city/PopupCity.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/LevelSelectionHelper.h"
#include "player/Player.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"

namespace Zelk {

namespace {

// The map of the city that an event has brought, where this level is the next.
void GoToLevelOfCity(IContext& context, const std::string& levelUid) {
    // The level must have a row in the progression table, as the result is used without a check.
    const std::string cityUid = context.Resolve<IConfig>()->Get<ProgressionLevelConfig>(levelUid)->LocationUid;
    // Stops one short of the level asked for: with index 8, PassLocation gets 7.
    DebugStages(context).PassLocation(cityUid, LevelSelectionHelper::GetLevelIndex(levelUid) - 1, Stage::Better);
    const auto open = context.Resolve<PopupCity>()->OpenLocation();
    // Enter takes no city and goes to the one that is open, so it must not be reached when none is
    // open or when it is another.
    if (!open || open->Uid() != cityUid) throw base::BadData("no event has brought the city of " + levelUid);
    context.Resolve<PopupCity>()->Enter();
}

void GoToLevel(IContext& context, const std::string& name) {
    const auto road = context.Resolve<ILocationManager>()->MainProgression();
    const LevelCheats::Target level = LevelCheats::FindLevel(context, *road, name);
    // A negative position marks a level that is not on the main road.
    if (level.position < 0) return GoToLevelOfCity(context, level.levelUid);
    // The position serves as the number of levels to pass: for position 11, eleven are passed
    // before the start.
    DebugStages(context).PassRoad(level.position, Stage::Better);
    LevelCheats::StartLevel(context, level);
}

void ShowMatch3Panel(DebugPanelController& panel) {
    IContext& context = panel.Services();
    DebugRow go = panel.Row("Go to level");
    const TypedText level = go.Field("12");
    go.Button("Play", [&context, level] { GoToLevel(context, *level); });

    // The callback below relies on these two being 0 and 1, with the side maps from 2 on.
    std::vector<std::string> places{"Everything", "Main Progress"};
    for (const SideMapGameEvent* map : DebugStages(context).ActiveSideMaps()) places.push_back(map->Uid());
    const int place = panel.Row("Complete levels of").Choice(places);
    DebugRow complete = panel.Row("How many");
    const TypedText count = complete.Field("10");
    complete.Button("Complete", [&context, count, place, uid = places[size_t(place)]] {
        DebugStages stages(context);
        // Text that is no number counts as 0, and so does a negative one such as -3.
        const int levels = std::max(count.Number().value_or(0), 0);
        // Places 0 and 1 both pass the road. Place 0 goes on to each active side map, while from 2
        // on only the map with the chosen uid is passed.
        if (place < 2) stages.PassRoad(levels, Stage::Complete);
        // The active maps are asked for again on the press, and the callback holds a uid and no
        // pointer, so a map that has ended since the drawing is simply not found.
        for (SideMapGameEvent* map : stages.ActiveSideMaps()) {
            if (place == 0 || map->Uid() == uid) stages.PassEvent(*map, levels, Stage::Complete);
        }
    });

    const auto weekly = panel.Service<WeeklyLeaderboardManager>();
    DebugRow week = panel.Row("Weekly trophies");
    // Given as a function, so that the score can be read again after trophies are added.
    week.Value([weekly] { return fmt::to_string(weekly->WeeklyTrophiesScore()); });
    const TypedText trophies = week.Field("5");
    week.Button("Add", [&context, weekly, trophies] {
        if (const auto number = trophies.Number()) weekly->AddTrophies(*number);
        context.Resolve<IPlayerManager>()->ForceSave();
    });

    const auto players = panel.Service<IPlayerManager>();
    panel.Row("Butler's streak")
        .Field(fmt::to_string(players->Player()->PlayerDO().Stats->ButlerStreak), [players](const std::string& typed) {
            // Text that is no number leaves the streak as it was. The new value goes into the
            // player's data, without a save here.
            if (const auto streak = base::ToNumber(typed)) {
                players->Player()->PlayerDO().Stats->ButlerStreak = *streak;
            }
        });
}

}  // namespace

DEBUG_PANEL("match-3", ShowMatch3Panel);

}  // namespace Zelk
