/*
 * Plays through the pages of sights, from the journal to globe, city and feed, and checks the
 * likes, gifts, films and badges met there. The fixture looks up its services and components at
 * every call, so its helpers still work after a restart. Likes are read in two ways, from the
 * device's own storage or, once that entry is deleted, from the server's answer. Several tests go
 * offline, restart or leave halfway, then check that no choice is lost and input is free again.
 * The gift for shares also runs through the shared PaidOnce suite.
 */
#include "backend/transport/ITransport.h"
#include "config/IConfig.h"
#include "config/tables/Map.h"
#include "core/device/Preferences.h"
#include "engine/film/FilmPlayer.h"
#include "logic/locks/ILockManager.h"
#include "meta/sights/POIGifts.h"
#include "meta/sights/POILikesManager.h"
#include "meta/sights/POIManager.h"
#include "meta/sights/entity/POIEntityScreen.h"
#include "meta/sights/film/POIFullScreenPlayer.h"
#include "meta/sights/parts/MapPOIConditionPopup.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "support/game/PaidOnce.h"
#include "ui/images/AsyncImage.h"

namespace Zelk {

class Sights : public Playing {
protected:
    POIScreensSystem& Tabs() { return *scene.FindComponent<POIScreensSystem>(); }
    POILikesManager& Likes() { return *Service<POILikesManager>(); }
    POIGifts::State LikesGift() { return Service<POIGifts>()->StateOf(POIGiftKind::Likes); }
    LikeInfo LikesOf(const std::string& uid) { return Likes().ReadLikeInfoFromLocalStorage(uid); }
    void OpenFeedOf(const std::string& uid) {
        Service<POIManager>()->GetEntity(uid)->Visit();
        Play("sights " + uid + "; until Safe/Close");
        // A failed assertion ends only this helper. The failure is recorded, but the calling test
        // goes on.
        ASSERT_TRUE(Arrive());
    }
    // As a device that knows nothing would learn it.
    LikeInfo LikesOnServer(const std::string& uid) {
        Play("restart; until Journal");
        // With the stored entry gone, what is read at the end can only have come with the reply.
        Service<Preferences>()->DeleteKey("like_count_" + uid);
        auto asking = Likes().GetAllLikeInfo({uid});
        WaitUntil([&] { return asking.IsDone(); });
        return LikesOf(uid);
    }
};

TEST_F(Sights, TheJournalLeadsDownToAFeedAndBackUp) {
    StartFrom(56);
    Play("push Journal; push Ways/Sights; push Explore; until paris_eiffel");
    EXPECT_EQ(Tabs().LocationUid(), "paris");
    // The name stays empty until the sight has been opened; on the way back it reads Eiffel.
    EXPECT_EQ(TextOf("paris_eiffel/Name"), "");
    EXPECT_TRUE(IsShown("paris_sacrecoeur/Lock"));

    Play("push paris_eiffel");
    // One step after the push the way to the feed is still under way and holds input blocked. By
    // the time the heart can be seen it must be released.
    Step();
    EXPECT_TRUE(Tabs().IsInputBlocked());
    Play("until paris_eiffel_day/Foot/Heart; expect paris_eiffel_day/Head/Title Eiffel");
    EXPECT_FALSE(Tabs().IsInputBlocked());
    EXPECT_TRUE(Service<IPlayerManager>()->Player()->HasUnlockedPOI("paris_eiffel"));

    const engine::RectTransform& next = *Tabs().Owner().Find("Safe/Feed/List/Posts/paris_eiffel_fact")->Rect();
    // Positions grow upwards. Unfolding the description makes the post above taller, so the next
    // one has to sink by more than 100.
    const float before = next.AnchoredPosition().y;
    Play("push paris_eiffel_day/Foot/Description; wait 0.5");
    EXPECT_LT(next.AnchoredPosition().y, before - 100);

    // Each step back climbs one level, from feed to city to globe, and the waits give the change
    // of pages time to end.
    Play("back; wait 0.6; expect paris_eiffel/Name Eiffel; back; wait 0.6");
    EXPECT_EQ(Tabs().GetCurrentTabType(), POIScreenType::Globe);
    Play("back; until Journal");
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::EpisodeScreen);
}

TEST_F(Sights, TheJournalWearsNewOnesFromWhenItLeadsToThemUntilTheyAreVisited) {
    StartFrom(34);
    const auto win = [this](const std::string& level) {
        Play("level " + level + "; board; done; play 1; wait 1; screen EpisodeScreen; until Journal; wait 1");
    };
    const auto badge = [this] {
        // A hidden badge counts as empty, whatever its text still holds.
        return IsShown("Journal/Holder/Badge/Dot") ? TextOf("Journal/Holder/Badge/Dot/Text") : "";
    };
    // The badge may already show something else, so this first reading is what it is compared with
    // before and after the new sight.
    const std::string scenes = badge();
    win("34");
    EXPECT_EQ(badge(), scenes) << "there is no way to them";
    win("35");
    EXPECT_EQ(badge(), "1");
    // Sends the unlocking by hand, for a sight in the city of an event. The journal does not lead
    // there, so the number must stay at 1.
    Service<MessageDispatcher>()->TriggerEvent(LockItemUnlockedEvent{"amsterdam_windmill", LockItemType::POI});
    EXPECT_EQ(badge(), "1") << "an event's city is not where it leads";
    Play("restart; until Journal; wait 1");
    EXPECT_EQ(badge(), "1");
    // Seeing the city's page is enough to clear the new sight; its feed is not opened. The restart
    // shows that this was saved.
    Play("push Journal; push Ways/Sights; push Explore; until paris_eiffel; restart; until Journal; wait 1");
    EXPECT_EQ(badge(), scenes);
}

TEST_F(Sights, ARequestRevealsOnlyWhatIsOpenAndNeverLeavesInputBlocked) {
    StartFrom(56);
    // The sight is locked, so the request only shows it with its lock. Nothing is revealed that
    // could hold input, and unlocking it by force throws.
    Play("sights paris_sacrecoeur; until paris_sacrecoeur/Lock; wait 1");
    EXPECT_FALSE(Tabs().IsInputBlocked());
    EXPECT_THROW(Service<POIManager>()->GetEntity("paris_sacrecoeur")->Unlock(), base::BadCall);

    // This one is open, so the request starts to reveal it and blocks input. Going back in the
    // middle must free input at once, and the feed must still be reachable afterwards.
    Play("push Safe/Close; until Journal; sights paris_notredame; until paris_notredame");
    EXPECT_TRUE(Tabs().IsInputBlocked());
    Play("back; wait 0.1");
    EXPECT_FALSE(Tabs().IsInputBlocked());
    Play("push Explore; until paris_notredame_day/Foot/Heart");
}

TEST_F(Sights, NoFeedIsEmpty) {
    StartFrom(26);
    // Goes through the config table itself, so a sight added without posts fails here under its
    // uid.
    for (const auto& [uid, row] : Service<IConfig>()->Get<POIEntityConfig>())
        EXPECT_FALSE(Service<POIManager>()->GetEntity(uid)->AllContentUids().empty()) << uid;
}

TEST_F(Sights, AWonderOfAnEventsCityHasAPageOfItsOwn) {
    StartFrom(56);
    Play("city 5; wait 3");
    ASSERT_TRUE(Arrive());
    // Going back from the feed must end on the page with Explore, and closing that must return to
    // the event's city, where the request was made.
    Play("sights amsterdam_windmill; until amsterdam_windmill_day/Foot/Heart 15; back; wait 0.3; back; until Explore; "
         "push "
         "Safe/Close; wait 2");
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::PopupCityScreen);
}

TEST_F(Sights, OfflineAFeedHasOnePostWithItsPictureAndTheHeartArrivesLater) {
    StartFrom(36);
    Play("wait 1; offline");
    // The game notices the lost connection some time after the step, so the test waits for it
    // before opening a feed.
    ASSERT_TRUE(WaitUntil([] { return !Connectivity::Reachable; }));
    OpenFeedOf("paris_eiffel");
    EXPECT_TRUE(IsShown("Feed/Offline"));
    EXPECT_FALSE(Tabs().Owner().Find("Safe/Feed/List/Posts/paris_eiffel_fact"));
    // The picture is loaded after its post appears, so its sprite is waited for instead of being
    // checked at once.
    EXPECT_TRUE(WaitUntil([&] {
        return bool(Tabs()
                        .Owner()
                        .Find("Safe/Feed/List/Posts/paris_eiffel_day/Holder")
                        ->GetComponentInChildren<AsyncImage>()
                        ->Image()
                        .sprite);
    }));

    // Offline the number of likes is unknown and shown as dashes. Two pushes on the picture in
    // quick succession like it, and the player's own like makes it 1.
    Play("expect Heart/Count --; push ImageZereruvorevView; wait 0.3; push ImageZereruvorevView; expect Heart/Count 1; "
         "online");
    ASSERT_TRUE(WaitUntil([] { return Connectivity::Reachable; }));
    // The like made offline is sent some time after the connection returns, so asking the server
    // at once would be too early.
    Wait(2);
    EXPECT_TRUE(LikesOnServer("paris_eiffel_day").Liked);
}

TEST_F(Sights, AHeartThatTheServerHasNotHeardOfOutlivesTheGame) {
    StartFrom(36);
    Play("wait 1; offline");
    Likes().Like("a");
    // The game is closed before the connection returns, so only what was saved on the device can
    // bring the like to the server.
    Play("restart; until Journal; online; wait 4");
    EXPECT_TRUE(LikesOnServer("a").Liked);
}

TEST_F(Sights, NoReplyUndoesWhatThePlayerChoseMeanwhile) {
    StartFrom(36);
    // The question goes out before the like is made, so the reply knows nothing of it and must not
    // overwrite it.
    auto asking = Likes().GetAllLikeInfo({"a", "b"});
    Likes().Like("a");
    ASSERT_TRUE(WaitUntil([&] { return asking.IsDone(); }));
    const LikeInfo a = LikesOf("a");
    EXPECT_TRUE(a.Liked);
    // The like alone would give 1, so a higher count shows that the server's number was taken in
    // too.
    EXPECT_GT(a.Count, 1);

    Likes().Like("b");
    // One like is sent and then taken back by a second call while the request is under way, and
    // another is added after it. The server must end up with the last choice for both.
    auto storing = Likes().StoreLikeState();
    Likes().Like("b");
    Likes().Like("c");
    Wait(3);
    // The like is already part of this count, so asking again must not add it a second time.
    EXPECT_EQ(LikesOnServer("a").Count, a.Count);
    EXPECT_FALSE(LikesOnServer("b").Liked);
    EXPECT_TRUE(LikesOnServer("c").Liked);
}

TEST_F(Sights, EachPostCountsOnceTowardsTheGiftAndNoneWhileItRests) {
    StartFrom(36);
    OpenFeedOf("paris_eiffel");
    // Three calls for the same post leave it liked and count once; with the other three that makes
    // 4 of 5. Shares have a count of their own.
    for (const char* uid : {"a", "a", "a", "b", "c", "d"}) Likes().Like(uid);
    Play("wait 2; expect Likes/Status 4/5; push paris_eiffel_day/Foot/Share; wait 1; expect Shares/Status 1/5");
    // The heart of the open post is the fifth like, which makes the gift ready to be taken.
    Play("push paris_eiffel_day/Foot/Heart; wait 1; push Gifts/Likes; wait 0.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::CurrenciesRewardModal));
    // The gift rests for a day, 86400 seconds, with 5 allowed for the time the steps take. A like
    // made meanwhile does not count towards the next one.
    EXPECT_NEAR(double(LikesGift().secondsOfRest), 86400, 5);
    Likes().Like("e");
    EXPECT_EQ(LikesGift().count, 0);
}

TEST_F(Sights, AFilmFillsTheScreenPlaysAndGoesBackIntoItsPost) {
    StartFrom(36);
    Play("gallery coast_barra; until Safe/Gallery");
    ASSERT_TRUE(Arrive());
    // The film's tile has to be scrolled to before it can be pushed.
    scene.FindComponent<POIEntityScreen>()->ScrollTo("coast_barra_film");
    Play("wait 3; push Tiles/coast_barra_film; wait 4; push VideoZereruvorevView");
    engine::FilmPlayer& film = *scene.FindComponent<engine::FilmPlayer>();
    ASSERT_TRUE(WaitUntil([&] { return film.Time() > 0.5; }));
    EXPECT_NEAR(film.Owner().Rect()->Size().x, 1080, 1);

    Play("push Controls/Pause");
    EXPECT_FALSE(film.IsPlaying());
    // Jumps close to the end of about 8 seconds so that the film soon stops by itself. The same
    // button pauses and resumes, so the next push starts it again.
    film.Seek(7.5);
    Play("push Controls/Pause");
    EXPECT_TRUE(WaitUntil([&] { return !film.IsPlaying(); }));
    EXPECT_NEAR(film.Time(), 8, 0.1);

    Play("back; wait 0.6");
    EXPECT_FALSE(film.IsOpen());
    // The film's object is moved to fill the screen, so on closing it must hang under its post
    // again.
    EXPECT_THAT(film.Owner().Path(), testing::HasSubstr("coast_barra_film/Holder"));
    EXPECT_EQ(Tabs().GetCurrentTabType(), POIScreenType::Zereruvorev);

    // On its side it covers all but the way out.
    for (const char* wayOut : {"back", "push Safe/Stop"}) {
        Play("push VideoZereruvorevView; wait 1; push Controls/Bar/Turn; wait 1");
        // Turned, the film's own width runs along the long side of the screen, 1920 instead of
        // 1080.
        EXPECT_NEAR(film.Owner().Rect()->Size().x, 1920, 1);
        Play(std::string(wayOut) + "; wait 1");
        EXPECT_FALSE(film.IsOpen()) << wayOut;
    }

    // Leaving in the middle of one.
    Play("push VideoZereruvorevView; wait 0.6");
    // Goes back through the tabs and not through the film's own controls, while the film is still
    // opening. Neither a busy player nor the dark cover may remain.
    Tabs().GoBack();
    Wait(0.6);
    EXPECT_FALSE(Tabs().FullScreenPlayer().IsBusy());
    EXPECT_FALSE(IsShown("Cinema/Dark"));
}

TEST_F(Sights, TheDebugScreenLeadsToAGallery) {
    // The debug flag has to be there at launch, so the game is started by hand and not with
    // StartFrom.
    Launch(BuildFlags{.ZelkDebug = true});
    ASSERT_TRUE(Tap("Prod") && Arrive());
    Screens().ShowScreen(ScreenType::DebugScreen);
    Play("push sights; push Gallery; until Safe/Gallery");
    EXPECT_EQ(Tabs().GetCurrentTabType(), POIScreenType::Entity);
    EXPECT_TRUE(Tabs().Owner().Find("Backdrop")->GetComponent<engine::Image>()->sprite);
}

TEST_F(Sights, APictureThatArrivesAfterItsPostHasGoneIsNotKept) {
    StartFrom(36);
    const auto cache = Service<ImageContentCacheSystem>();
    const auto posts = Service<POIManager>()->GetEntity("paris_eiffel")->AllContentInstances();
    // The search result is used without a check, so the sight chosen here must have an image among
    // its posts.
    const std::string address = std::ranges::find(posts, POIContentKind::Image, &POIContent::Kind)->ImageUrl;
    const auto late = cache->TryGetCachedSprite(address, POIScreensSystem::PictureTag);
    // Clears the tag while the picture is still on its way. Once it has arrived, a request under
    // another tag must have to wait again; an answer at once would mean that the sprite had been
    // kept.
    cache->CleanRamCacheForTag(POIScreensSystem::PictureTag);
    ASSERT_TRUE(WaitUntil([&] { return late.IsDone(); }));
    EXPECT_FALSE(cache->TryGetCachedSprite(address, "another").IsDone());
}

TEST_F(Sights, TheOfferOfAWonderSlidesInAndOut) {
    StartFrom(5);
    auto& offer = *engine::Asset<engine::Template>("sights/ConditionPopup")
                       ->Instantiate()
                       .GetComponent<MapPOIConditionPopupViewPresenter>();
    offer.InitView(*Service<POIManager>()->GetEntity("paris_arc"));
    // Sliding takes less than 0.4 seconds, so after each wait the offer rests at its place: 300
    // when shown and 2000 when hidden.
    Wait(0.4);
    EXPECT_FLOAT_EQ(offer.Owner().LocalPosition().y, 300);
    EXPECT_EQ(TextOf("ConditionPopup/Name"), "Arc de Triomphe");
    offer.Hide();
    Wait(0.4);
    EXPECT_FLOAT_EQ(offer.Owner().LocalPosition().y, 2000);
}

static bool HasCollectedSharesGift(IContext& context) {
    return context.Resolve<IPlayerManager>()->Player()->POIRewardsInfo().Data().SharesRewardsReceivedCount > 0;
}

// Five shares fill the gift, and they may all be of the same post when the feed is closed and
// opened in between. The setup ends at the journal with the gift still untouched, so the steps
// hold nothing but the way to it and the collecting.
INSTANTIATE_TEST_SUITE_P(Sights, PaidOnce,
                         testing::Values(RewardFlow{
                             .name = "GiftForShares",
                             .setUp = "from 10; wait 1; sights airport_bigben; "
                                      "push airport_bigben_day/Foot/Share; back; push Grid/airport_bigben; "
                                      "push airport_bigben_day/Foot/Share; back; push Grid/airport_bigben; "
                                      "push airport_bigben_day/Foot/Share; back; push Grid/airport_bigben; "
                                      "push airport_bigben_day/Foot/Share; back; push Grid/airport_bigben; "
                                      "push airport_bigben_day/Foot/Share; push Safe/Close; until Journal",
                             .steps = "sights airport_bigben; until Safe/Close; wait 2; push Gifts/Shares; wait 2",
                             .isCollected = HasCollectedSharesGift}),
                         PaidOnce::NameOf);

}  // namespace Zelk
