/*
 * Opens an event window on each of several days and by several routes, closes it with "back", and
 * then asks what the game still holds unsaved. The table gives the date, the steps that open the
 * window and the player's level. An empty answer means that the window's traces are already in the
 * save.
 */
#include "events/core/EventsFixture.h"
#include "support/game/Unsaved.h"

namespace Zelk {
namespace {

using SeenWindows = EventsFixture;

// Whoever has read a window does not read it again because the game was killed right afterwards.
TEST_F(SeenWindows, AreNotedInTheSave) {
    const struct {
        const char *day, *opening;
        int level = 61;
    } cases[] = {
        {"2026-05-11T12:00", "event dailycollect"},
        {"2026-05-10T07:20", "event oceanleague"},
        {"2026-05-11T12:00", "push competition/Body"},
        {"2026-05-06T07:20", "push side_map/Body"},
        {"2026-05-08T07:20", "push mayor/Body"},
        {"2026-05-07T07:20", "push popup_city/Body", 71},
        {"2026-05-05T20:00", "push balloonroyale_hud/Body"},
        {"2026-05-05T20:00", "royale join; push balloonroyale_hud/Body"},
        {"2026-05-05T20:00", "royale join; royale lose; push balloonroyale_hud/Body"},
        {"2026-05-05T12:00", "push worldrace_hud/Body"},
        {"2026-05-04T20:00", "team join Mossy Boots; wait 3; push roadtrip_hud/Body"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(fmt::format("{} {}", one.day, one.opening));
        Play(fmt::format("date {}", one.day));
        StartFrom(one.level);
        Play(fmt::format("wait 2; {}; wait 3", one.opening));
        // Without this check a case whose opening showed nothing would pass, since nothing would
        // be left unsaved either.
        EXPECT_TRUE(Service<IModalsManager>()->IsShowingAModal(true));
        Play("back; wait 1");
        EXPECT_EQ(Unsaved(launcher->Game().WidestContext()), "");
    }
}

}  // namespace
}  // namespace Zelk
