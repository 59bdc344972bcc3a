/*
 * Checks that running events can be reached through their icons on the home screen, even when some
 * are folded behind the More button. Running collects from the event managers which icons ought to
 * exist, Shown reads from the scene which ones are visible, and the tests compare the two. They
 * also check that a waiting prize or newly won points bring a folded icon forward.
 */
#include "config/tables/Hud.h"
#include "engine/ui/Canvas.h"
#include "events/core/EventsFixture.h"
#include "events/race/RaceEventManager.h"
#include "events/royale/RoyaleEventManager.h"
#include "events/team/TeamEventManager.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/GenericHudDrivenHudComponent.h"
#include "hud/elements/HudMoreButton.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"

#include <set>

namespace Zelk {

// A player at home, with all that stands beside the scene.
class EventIcons : public EventsFixture {
protected:
    // Set in the constructor, so it holds before a test starts the game.
    EventIcons() { unasked->foldsIcons = true; }

    std::set<std::string> Shown() {
        std::set<std::string> names;
        for (auto* icon : Icons()) {
            if (icon->IsShown()) names.insert(icon->Name());
        }
        return names;
    }
    // Walks through the whole scene on each call, as icons come and go with the events. The More
    // button is an icon by type too and is left out, or it would spoil the counts.
    std::vector<GenericHudDrivenHudComponent*> Icons() {
        std::vector<GenericHudDrivenHudComponent*> icons;
        scene.Visit([&](engine::SceneObject& object) {
            auto* icon = object.GetComponent<GenericHudDrivenHudComponent>();
            if (icon && !dynamic_cast<HudMoreButton*>(icon)) icons.push_back(icon);
        });
        return icons;
    }
    // The icons of those that run now, and the badge of each.
    std::map<std::string, BaseNotifier*> Running() {
        std::map<std::string, BaseNotifier*> icons;
        const auto badgeOf = [this](const auto& event) {
            return &Service<GameNotificationManager>()->EventLeaf(event->Uid());
        };
        // The keys have to match the names of the icons in the scene: races, teams and royales add
        // _hud to their uid.
        for (const auto& race : Service<RaceEventManager>()->GetEvents(&RaceEvent::ShouldShowIcon))
            icons[race->Uid() + "_hud"] = badgeOf(race);
        for (const auto& team : Service<TeamEventManager>()->GetEvents(&TeamEvent::ShouldShowIcon)) {
            // A team event may still want its icon after its time is up, but then it does not
            // count as running.
            if (team->GetTimeLeft() > 0) icons[team->Uid() + "_hud"] = badgeOf(team);
        }
        for (const auto& royale : Service<RoyaleEventManager>()->GetEvents(&RoyaleEvent::ShouldShowIcon))
            icons[royale->Uid() + "_hud"] = badgeOf(royale);
        for (const auto& event : Events().GetEvents(&GameEventBase::IsActive)) {
            auto* badge = dynamic_cast<BaseNotifier*>(&event->GetNotifier());
            // Competitions share one icon name whatever their uid. For the other events the HUD
            // table tells which icon serves their gameplay type, and rows with type 0 belong to
            // none.
            if (event->GameplayType() == GameEventGameplayType::Competition) icons["competition"] = badge;
            for (const auto& [uid, row] : Service<IConfig>()->Get<HudAssetReferenceConfig>()) {
                if (row->GameplayType > 0 && row->GameplayType == int(event->GameplayType())) icons[uid] = badge;
            }
        }
        return icons;
    }
};

TEST_F(EventIcons, EachRunningEventCanBeReachedAtEveryHourOnEveryLevel) {
    // The date is set back for each level, so each one goes through the same week.
    for (const int level : {23, 39, 52, 76, 80}) {
        Play("date 2026-05-04T00:10");
        StartFrom(level);
        // 21 visits at steps of a third of a day cover a week. The first failure ends the loop, so
        // that one fault is not reported many times over.
        for (int visit = 0; visit < 21 && !HasFailure(); visit++) {
            SCOPED_TRACE(fmt::format("level {}, {} hours after Monday began", level, visit * 8));
            Wait(4);  // what has begun or ended meanwhile is seen after two seconds
            const auto folded = Shown();
            // The number on the button must be the number of icons that it brings out: with 5
            // visible before and 8 after the tap, it has to read +3.
            if (IsShown("More/Body")) {
                const std::string count = TextOf("More/Body/Count");
                ASSERT_TRUE(Tap("More/Body"));
                Wait(0.5);
                EXPECT_EQ(count, fmt::format("+{}", Shown().size() - folded.size()));
            }
            for (const auto& [icon, badge] : Running())
                EXPECT_TRUE(WaitUntil([&, &icon = icon] { return Shown().contains(icon); }, 2)) << icon;
            std::vector<engine::Rect> places;
            for (auto* icon : Icons()) {
                if (!icon->IsShown()) continue;
                const engine::Rect place = engine::Canvas::ScreenRect(*icon->Owner().Rect());
                // Each icon is compared with those placed before it, so each pair is looked at
                // once. Touching edges are allowed: a common area of 40 by 1 passes, one of 40 by
                // 3 does not.
                for (const engine::Rect& other : places) {
                    const engine::Vec2 common = place.Intersection(other).Size();
                    EXPECT_LT(std::min(common.x, common.y), 2) << icon->Name() << " covers another";
                }
                places.push_back(place);
            }
            // Folds the icons again, so the next visit starts with the same state as the first.
            if (IsShown("More/Body")) Play("tap More/Body");
            Play("days 0.333");
        }
    }
}

TEST_F(EventIcons, APrizeThatWaitsStandsInFront) {
    for (const char* day : {"2026-05-06T12:00", "2026-05-10T12:00"}) {
        Play(std::string("date ") + day);
        StartFrom(76);
        Wait(2);
        // More is not tapped here, so the badge alone has to bring the icon out, with Open in
        // place of the time.
        for (const auto& [icon, badge] : Running()) {
            SCOPED_TRACE(icon);
            badge->SetNotifier(1, 1);
            Wait(0.6);
            EXPECT_TRUE(IsShown(icon + "/Body"));
            EXPECT_EQ(TextOf(icon + "/Body/Time/Text"), "Open");
            // Taken back before the next icon has its turn; otherwise the earlier ones would go on
            // competing for the front.
            badge->ResetNotifier();
        }
    }
}

TEST_F(EventIcons, PointsBringTheirIconForward) {
    Play("date 2026-05-06T12:00");
    StartFrom(76);
    Play("wait 2; race worldrace join; wait 1; back; wait 2");
    // The race has been joined, but its icon is folded away. Without this check its appearance
    // below would prove nothing.
    ASSERT_FALSE(Shown().contains("worldrace_hud"));
    // Only the flight of the points is wanted, so the transaction is a visual one. The tag ties it
    // to the call below that sets it going.
    Service<IWalletManager>()->MakeOnlyVisualTransaction(
        Transaction()
            .Earn(Service<RaceEventManager>()->GetRaceEvent("worldrace")->StageCurrency(), 2)
            .AddTag(TransactionTag::LevelReward));
    Service<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::LevelReward);
    EXPECT_TRUE(WaitUntil([&] { return Shown().contains("worldrace_hud"); }, 1));
    // The icon comes out just for the points and has to fold away again within ten seconds.
    EXPECT_TRUE(WaitUntil([&] { return !Shown().contains("worldrace_hud"); }, 10));
}

}  // namespace Zelk
