/*
 * Checks that an event is offered only when its picture pack is present, and that it stays offered
 * after an offline restart.
 */
#include "assets/bundles/Downloads.h"
#include "events/core/GameEventManager.h"

namespace Zelk {

TEST_F(Downloads, AnEventAppearsOnceItsPicturesHaveBeenFetched) {
    const std::string pack = "downloadable/events/oceanleague/all";
    Play("date 2026-05-07T12:00");
    StartFrom(52);
    const auto isOffered = [&] { return Service<GameEventManager>()->GetOfferedEvent("oceanleague") != nullptr; };
    ASSERT_TRUE(Service<GameEventManager>()->FindGameEventByUid("oceanleague")->IsLaunched());
    // The pack may be there already, so only agreement is required.
    EXPECT_EQ(isOffered(), Bundles::IsPresent(pack));
    ASSERT_TRUE(Arrives(pack));
    EXPECT_TRUE(WaitUntil(isOffered, 5));
    Play("offline; restart; wait 3");
    EXPECT_TRUE(isOffered());
}

}  // namespace Zelk
