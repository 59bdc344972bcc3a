/*
 * Asks the modal system for windows on a simulated stage, lets time pass with Play, and then
 * checks which modal is on top, what waits and which views are active. MODAL ties the test
 * controllers to modal types, and a TestModal writes its show, post and hide steps into a shared
 * list, so the order across several windows can be compared at once. Requests pass through one of
 * two queues, immediate or delayed, and can be held back by a block or by a change of screens.
 * Further groups of tests cover the freeing of views and how a request made with Open ends.
 */
#include "Stage.h"
#include "support/ExpectedErrors.h"
#include "support/HeardEvents.h"
#include "ui/modals/EventBaseModalsController.h"
#include "ui/modals/ModalSequences.h"
#include "ui/modals/ModalsTags.h"
#include "ui/views/ViewsResources.h"

using namespace Zelk;
using base::ToText;
using testing::ElementsAre;

namespace {

// Shared by all TestModals, in the order things happen. Modals::SetUp empties it, so a test finds
// no entries of the one before.
std::vector<std::string> story;

// Equality decides whether two requests for one modal are the same wish. The base comparison goes
// first and cuts the expression short, so the cast is reached only when it agrees.
struct TestParams : ModalSetupParamsBase {
    explicit TestParams(int level) : level(level) {}
    bool Equals(const ModalSetupParamsBase& other) const override {
        return ModalSetupParamsBase::Equals(other) && static_cast<const TestParams&>(other).level == level;
    }
    int level;
};

// Records just PlaySound, as one string. A test can append its own words to that string and so
// check whether a handler ran before or after a sound.
struct Sounds : base::Object, ISoundsPlayer {
    std::string played;
    void PlaySound(const std::string& soundId, bool, bool) override { played += soundId + ", "; }
    void PlayRandomSound(const std::string&, bool) override {}
    void StopSound(const std::string&) override {}
    void StopAllSounds() override {}
};

struct TestModal : ModalsController {
    int priority = 0, level = 0;
    bool bypasses = false, breaks = false;
    int DisplayPriority() const override { return priority; }
    bool CanBypassTransition() const override { return bypasses; }
    // The cast is unchecked, so a TestModal that is shown with params must be given TestParams.
    void Setup(const ModalSetupParamsBase& params) override { level = static_cast<const TestParams&>(params).level; }
    void OnShow() override {
        ModalsController::OnShow();
        story.push_back("show " + ToText(Type()));
        // Thrown after the base call and the story entry, so a breaking modal fails halfway
        // through its opening, not before it.
        if (breaks) throw base::BadCall("no");
    }
    void OnPostShow() override { story.push_back("post " + ToText(Type())); }
    void OnPostHide() override { story.push_back("hide " + ToText(Type())); }
};
MODAL(LevelStart, TestModal);
MODAL(RoundStart, TestModal);
MODAL(Menu, TestModal);
MODAL(GameEvent, TestModal);
MODAL(Store, TestModal);

// The uid set here comes back in the logged line "game_event_close fair".
struct FairModal : EventBaseModalsController<> {
    FairModal() { SetEventUid("fair"); }
};
MODAL(DiscoEventInfo, FairModal);

}  // namespace

class Modals : public Stage {
protected:
    // The story is emptied last, so nothing that happens on the way to the city screen counts for
    // the test.
    void SetUp() override {
        Stage::SetUp();
        Go(ScreenType::WorldCityScreen);
        story.clear();
    }
    // Asking again for a type gives the same controller. Tests rely on it: they set a field such
    // as breaks or bypasses through one call and show the modal through the next.
    TestModal& Modal(ModalsType type) { return modals->CreateModalView<TestModal>(type); }
    ModalsType Top() { return modals->CurrentActiveModal() ? modals->CurrentActiveModal()->Type() : ModalsType::None; }
};

TEST_F(Modals, OpensStacksAndClosesByButtonAndKey) {
    Sounds sounds;
    AudioProxy::SetInstances(nullptr, nullptr, &sounds);
    auto& start = Modal(ModalsType::LevelStart);
    start.ShowModal();
    Play(0.5);
    EXPECT_THAT(story, ElementsAre("show LevelStart", "post LevelStart"));
    EXPECT_TRUE(engine::Touches::UiCompatibility());
    Modal(ModalsType::Menu).ShowModal();
    Play(0.5);
    EXPECT_EQ(Top(), ModalsType::Menu);
    EXPECT_TRUE(start.IsVisible());

    engine::Application::BackPressed();
    engine::Application::BackPressed();  // while that one leaves, the one below stays
    Play(0.5);
    EXPECT_EQ(Top(), ModalsType::LevelStart);
    EXPECT_TRUE(Modal(ModalsType::Menu).ClosedIntentionally());

    sounds.played.clear();
    // The handler writes into the same string as the sounds, which proves the order: OnClose is
    // heard first, then the tap sound of the button.
    start.OnClose.Add(&start, [&] { sounds.played += "closed, "; });
    auto* close = View("Modals/StartLevelModal/Panel/Close")->GetComponent<engine::Button>();
    close->Click();
    EXPECT_EQ(sounds.played, "closed, GenericButtonTap, ");
    EXPECT_TRUE(start.IsVisible());  // it takes its leave
    Play(0.5);
    EXPECT_FALSE(start.IsVisible());
    EXPECT_FALSE(engine::Touches::UiCompatibility());
    EXPECT_FALSE(modals->IsShowingAModal(true));
    EXPECT_THAT(errors, ElementsAre());
}

TEST_F(Modals, AnEventsWindowReportsHowItWasLeftOnlyIfItCameUnasked) {
    support::HeardEvents heard;
    auto& fair = modals->CreateModalView<FairModal>(ModalsType::DiscoEventInfo);
    // Set once, before two equal rounds of showing and closing. Exactly one line is heard in the
    // end, so the first close uses up the wait and the second goes unreported.
    TapOnAutoPopups::AwaitLogs({"game_event_close", "game_event_clicks"});
    for (int times = 0; times < 2; times++) {
        fair.ShowModal();
        Play(0.5);
        engine::Application::BackPressed();
        Play(0.5);
    }
    EXPECT_THAT(heard.Lines("dau_interactions"), ElementsAre(testing::HasSubstr("game_event_close fair")));
}

TEST_F(Modals, DelayedOnesTakeTurnsByTagAndPriority) {
    auto& event = Modal(ModalsType::GameEvent);
    auto& level = Modal(ModalsType::LevelStart);
    auto& store = Modal(ModalsType::Store);
    // Lower numbers are served first: the event with -100 comes before the store with 0. The level
    // with 1700 would be last, but its tag was prioritized, so it leads.
    event.priority = -100;
    level.priority = 1700;
    modals->PrioritizeNextModalWithTag(ModalsTags::Level);
    event.ShowModal(ShowMode::Delayed, ModalsTags::GameEvent);
    level.ShowModal(ShowMode::Delayed, ModalsTags::Level);
    store.ShowModal(ShowMode::Delayed, ModalsTags::Iap);
    // The queue is logged by tag and in the order of asking. The order of serving differs, as the
    // loop below shows.
    EXPECT_EQ(modals->LogQueue(), "_modalsQueue = [GameEvent,Level,Iap], _immediateModalsQueue = []");
    std::vector<ModalsType> seen;
    for (int i = 0; i < 3; i++) {
        Play(0.5);
        seen.push_back(Top());
        // The next delayed modal gets its turn when the one on display leaves, so each round hides
        // what it found.
        if (auto* top = modals->CurrentActiveModal()) top->Hide();
    }
    EXPECT_THAT(seen, ElementsAre(ModalsType::LevelStart, ModalsType::GameEvent, ModalsType::Store));
}

TEST_F(Modals, TheSameModalWaitsOnceForEachThingItIsAskedFor) {
    auto& start = Modal(ModalsType::LevelStart);
    // The pushes (1, a) and (1, b) have equal params, so the later replaces the earlier and its
    // tag b remains. (2, c) differs and waits beside it, which gives [b,c].
    auto push = [&](int level, const char* tag) {
        start.ShowModal(ShowMode::Delayed, tag, std::make_shared<TestParams>(level));
    };
    push(1, "a");
    push(1, "b");
    push(2, "c");
    EXPECT_EQ(modals->LogQueue(), "_modalsQueue = [b,c], _immediateModalsQueue = []");
    Play(0.5);
    EXPECT_EQ(start.level, 2);  // of equal ones the newest comes first
    start.Hide();
    Play(0.5);
    EXPECT_EQ(start.level, 1);
    EXPECT_TRUE(start.IsVisible());
}

TEST_F(Modals, WaitWhileSomethingHoldsThemBack) {
    Play(0.5);
    // The hold stays in scope to the end of the test, so it is the limit of 2 seconds that frees
    // the modals: after 1 second they still wait, after 2.5 they are open.
    const base::Hold noModals = blocker->Block(BlockingReason::LevelFX, 2);
    for (auto type : {ModalsType::LevelStart, ModalsType::Menu, ModalsType::Store}) Modal(type).ShowModal();
    Play(1);
    // The flag says whether waiting modals count too: nothing is open yet, but three are queued.
    EXPECT_FALSE(modals->IsShowingAModal(false));
    EXPECT_TRUE(modals->IsShowingAModal(true));
    Modal(ModalsType::Menu).Hide();  // no longer wanted
    Play(1.5);                       // and a forgotten block ends by itself
    // Menu gets its hide call although it was never shown. The others open newest first, so
    // LevelStart, asked for first, opens last and lies on top.
    EXPECT_THAT(story, ElementsAre("hide Menu", "show Store", "post Store", "show LevelStart", "post LevelStart"));

    // A change of screens takes all of them along, and holds back all but a few.
    screens->ShowScreen(ScreenType::EpisodeScreen);
    EXPECT_EQ(Top(), ModalsType::None);
    Play(0.25);
    Modal(ModalsType::Menu).ShowModal();
    // Menu was asked for earlier but has to wait for the arrival; this flag lets GameEvent open in
    // the middle of the transition.
    Modal(ModalsType::GameEvent).bypasses = true;
    Modal(ModalsType::GameEvent).ShowModal();
    Play(0.05);
    EXPECT_TRUE(screens->IsTransitionInProgress());
    EXPECT_EQ(Top(), ModalsType::GameEvent);
    Arrive();
    Play(0.5);
    EXPECT_EQ(Top(), ModalsType::Menu);
    EXPECT_FALSE(Modal(ModalsType::LevelStart).IsVisible());
}

TEST_F(Modals, OneViewShowsOneModalAtATime) {
    Modal(ModalsType::LevelStart).ShowModal();
    Play(0.5);
    // Both types use the view StartLevelModal, so the second cannot be stacked on the first:
    // LevelStart has to leave, and the view must end up active for RoundStart.
    Modal(ModalsType::RoundStart).ShowModal();
    Play(1);
    EXPECT_EQ(Top(), ModalsType::RoundStart);
    EXPECT_FALSE(modals->IsShowingModal(ModalsType::LevelStart, true));
    EXPECT_TRUE(View("Modals/StartLevelModal")->Active());
}

TEST_F(Modals, HiddenWhileItLoadsItNeverOpens) {
    Modal(ModalsType::Menu).ShowModal();
    // Hidden before a single frame has passed. The hide call still comes, without a show before
    // it, and the locker must not stay behind to swallow touches.
    Modal(ModalsType::Menu).Hide();
    Play(0.5);
    EXPECT_THAT(story, ElementsAre("hide Menu"));
    EXPECT_FALSE(View("Modals/Locker")->Active());

    Modal(ModalsType::Store).ShowModal();
    // The same race with a change of screens in place of Hide: the modal that was about to open
    // must be forgotten, not opened on the new screen.
    Go(ScreenType::EpisodeScreen);
    Play(0.5);
    EXPECT_FALSE(modals->IsShowingAModal(true));
}

TEST_F(Modals, OneThatBreaksIsNotInTheWay) {
    support::ExpectError("the modal MenuModal: no");
    // OnShow will throw. The modal must then count as closed and give back the touch mode, or the
    // game beneath would stay out of reach.
    Modal(ModalsType::Menu).breaks = true;
    Modal(ModalsType::Menu).ShowModal();
    Play(0.5);
    EXPECT_EQ(Top(), ModalsType::None);
    EXPECT_FALSE(Modal(ModalsType::Menu).IsVisible());
    EXPECT_FALSE(engine::Touches::UiCompatibility());
}

TEST_F(Modals, LowMemoryTakesOnlyViewsThatNobodyNeeds) {
    for (auto type : {ModalsType::LevelStart, ModalsType::Menu, ModalsType::Store}) Modal(type).ShowModal();
    Play(0.5);
    Modal(ModalsType::Menu).Hide();
    Modal(ModalsType::Store).Hide();
    Play(0.5);
    // Closed but queued again, so its view is needed. LevelStart is open and RoundStart shares
    // that view, which leaves Menu as the only one to free.
    Modal(ModalsType::Store).ShowModal(ShowMode::Delayed);
    Modal(ModalsType::RoundStart);  // has the same view as the open one
    EXPECT_THAT(modals->OnLowMemory(), ElementsAre(ModalsType::Menu));
    EXPECT_FALSE(View("Modals/MenuModal"));
    EXPECT_TRUE(View("Modals/StartLevelModal")->Active());
    // Freeing a view does not use up its controller: the next request loads the view again.
    Modal(ModalsType::Menu).ShowModal();
    Play(0.5);
    EXPECT_TRUE(Modal(ModalsType::Menu).IsVisible());
}

TEST_F(Modals, LowMemorySparesThoseOnTheirWayInOrOut) {
    Modal(ModalsType::Menu).ShowModal();
    Play(0.5);
    Modal(ModalsType::Menu).Hide();
    Modal(ModalsType::Store).ShowModal(ShowMode::Delayed);
    // Eight frames, about 0.13 seconds, in which Menu is leaving and Store is waiting or coming.
    // Freeing either view in any of them would break a running animation or opening.
    for (int frame = 0; frame < 8; frame++) {
        EXPECT_THAT(modals->OnLowMemory(), ElementsAre()) << frame;
        Play(1 / 60.0);
    }
    Play(0.5);
    EXPECT_EQ(Top(), ModalsType::Store);
    EXPECT_THAT(modals->RemoveRareModals(), ElementsAre());  // the menu is none
    EXPECT_THAT(modals->OnLowMemory(), ElementsAre(ModalsType::Menu));
}

TEST_F(Modals, TheQueueGoesOnWhateverIsHiddenWhileItIsServed) {
    for (int frames = 0; frames < 16; frames++) {
        const base::Hold noModals = blocker->Block(BlockingReason::LevelFX, 0.01);
        for (auto type : {ModalsType::LevelStart, ModalsType::Menu, ModalsType::Store}) Modal(type).ShowModal();
        // Integer division: the 16 rounds try 0 to 7 frames, each length twice, and the odd round
        // also hides LevelStart. Round 7, for example, plays 3 frames and then hides it. The block
        // is shorter than a frame, so the hiding falls at different points of the opening.
        Play(frames / 2 / 60.0);
        if (frames % 2) {
            Modal(ModalsType::LevelStart).Hide();
            Play(0.5);
            // They open newest first, Store, Menu, LevelStart, so with LevelStart gone Menu is the
            // topmost.
            EXPECT_EQ(Top(), ModalsType::Menu) << frames;
        }
        modals->HideAllModals();
        Play(0.5);
        EXPECT_FALSE(modals->IsShowingAModal(true) || View("Modals/Locker")->Active()) << frames;
        EXPECT_FALSE(engine::Touches::UiCompatibility()) << frames;
    }
}

// Supplies its own JSON for the Social view, marked as destroyable and sliding instead of using
// the stock one. The mark is what lets RemoveRareModals take it.
class OwnModals : public Stage {
protected:
    void SetUp() override {
        Open({{"modals/SocialModal",
               R"({"rect": {}, "ModalsViewPresenter": {"_destroyable": true}, "ModalsSlideDownAnimation": {}})"}});
    }
};

TEST_F(OwnModals, MaySlideAndBeRare) {
    auto& modal = modals->CreateModalView(ModalsType::Social);
    modal.ShowModal();
    Play(1);
    EXPECT_FLOAT_EQ(View("Modals/SocialModal")->LocalPosition().y, 300);
    modal.Hide();
    // A tenth of a second is too short for the slide, so the modal still counts as visible; it can
    // be removed once it has gone.
    Play(0.1);
    EXPECT_TRUE(modal.IsVisible());
    Play(0.5);
    EXPECT_THAT(modals->RemoveRareModals(), ElementsAre(ModalsType::Social));
}

TEST_F(Modals, EveryNameOpens) {
    EXPECT_EQ(ViewsResources::GetPrefabName(ModalsType::RoundStart), base::Text("StartLevelModal"));
    EXPECT_EQ(ViewsResources::GetPrefabName(ScreenType::IAPStore), base::Text(""));
    EXPECT_EQ(ViewsResources::GetPrefabName(ScreenType::Map), base::Text());
    EXPECT_EQ(int(ScreenType::Levels), 860256);
    base::OrderedSet<std::string> names;
    for (auto type : base::ValuesOf<ModalsType>()) {
        auto* modal = modals->TryCreateModalView(type);
        // Types for which no controller can be made are skipped, so the count of names below
        // guards against a loop that skips too much.
        if (!modal) continue;
        modal->ShowModal();
        Play(0.1);
        ASSERT_TRUE(modal->IsVisible()) << ToText(type);
        // A set, so types that share a view count once.
        names.insert(modal->GetView()->Name());
        modal->Hide();
        Play(0.3);
    }
    EXPECT_GE(names.size(), 100u);
    EXPECT_THAT(errors, ElementsAre());
}

TEST_F(Modals, EachRequestHasItsOwnSetUpAndEndsOnce) {
    const auto open = [&](ModalsType type, int level, ShowMode mode = ShowMode::Immediate) {
        // The level is copied into the set-up, because that runs when the modal opens, long after
        // this lambda has returned.
        return modals->Open<TestModal>([level](TestModal& modal) { modal.level = level; },
                                       {.mode = mode, .type = type});
    };
    auto& store = Modal(ModalsType::Store);
    for (const ShowMode mode : {ShowMode::Immediate, ShowMode::Delayed}) {
        // Requests with a set-up of their own are not merged: they are served one by one in the
        // order of asking, 1, 2, 3. The plain one after them brings no set-up and joins what is
        // already there.
        const base::Async<ModalEnd> requests[] = {open(ModalsType::Store, 1, mode), open(ModalsType::Store, 2, mode),
                                                  open(ModalsType::Store, 3, mode)};
        auto plain = modals->Open(ModalsType::Store, mode);
        for (int level : {1, 2, 3}) {
            Play(1);
            ASSERT_EQ(Top(), ModalsType::Store);
            EXPECT_EQ(store.level, level);
            EXPECT_FALSE(requests[level - 1].IsDone());
            store.Hide();
            // Must not end the request that comes next; the following round checks that it is
            // still pending.
            store.Hide();  // a second tap
            Play(0.05);
            EXPECT_EQ(requests[level - 1].Get(), ModalEnd::Closed);
        }
        EXPECT_EQ(plain.Get(), ModalEnd::Merged);
        Play(1);
    }

    // One is on display and one still queued when the screen changes, and their ends tell them
    // apart. The set-up of the dropped one never runs, so its level stays 0.
    auto shown = open(ModalsType::Store, 4), waiting = open(ModalsType::Menu, 5, ShowMode::Delayed);
    Play(1);
    Go(ScreenType::LevelScreen);
    EXPECT_EQ(shown.Get(), ModalEnd::SweptAway);
    EXPECT_EQ(waiting.Get(), ModalEnd::Dropped);
    EXPECT_EQ(Modal(ModalsType::Menu).level, 0);
}

TEST_F(Modals, WhatIsOnDisplayOrComesDoesNotOpenTwice) {
    int setUps = 0;
    const auto ask = [&](const char* subject, ShowMode mode) {
        // Counts the set-ups that really run. The params tell requests apart by subject, so "fair"
        // merges with "fair" but not with "regatta".
        return modals->Open<FairModal>([&](FairModal&) { setUps++; }, {.mode = mode, .params = About(subject)});
    };
    for (const ShowMode mode : {ShowMode::Immediate, ShowMode::Delayed}) {
        const auto first = ask("fair", mode), soon = ask("fair", mode), other = ask("regatta", mode);
        Play(1);
        // The first "fair" is on display by now, while "soon" came when it was still waiting. Both
        // cases must merge.
        const auto late = ask("fair", mode);
        Play(0.1);
        EXPECT_EQ(soon.Get(), ModalEnd::Merged);
        EXPECT_EQ(late.Get(), ModalEnd::Merged);
        for (const auto& shown : {first, other}) {
            EXPECT_FALSE(shown.IsDone());
            modals->CurrentActiveModal()->Hide();
            Play(1);
            EXPECT_EQ(shown.Get(), ModalEnd::Closed);
        }
        EXPECT_EQ(Top(), ModalsType::None);
        // Four requests, two set-ups: first and other. The exchange also resets the count for the
        // next mode.
        EXPECT_EQ(std::exchange(setUps, 0), 2);
    }
}
