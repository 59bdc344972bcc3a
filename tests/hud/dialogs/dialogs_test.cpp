/*
 * Checks the talks of characters over the game: who stands where, what a tap does, and that
 * whoever asked for a dialog gets an answer. Dialogs come up in three ways here: by a ShowDialog
 * action, by a story that the game tells at a certain place, or by setting up the view directly.
 * The helpers wait for words on the screen, since phrases are written out over time. A tap
 * therefore means one thing during a phrase and another after it.
 */
#include "config/IConfig.h"
#include "engine/app/Application.h"
#include "engine/motion/Skeleton.h"
#include "hud/HudFixture.h"
#include "hud/dialogs/DialogModalViewPresenter.h"
#include "hud/dialogs/LevelNarrativeController.h"
#include "level/LevelHand.h"
#include "logic/actions/SimpleActionController.h"
#include "player/PlayerProfileLocal.h"
#include "ui/popups/InteractableDialog.h"

namespace Zelk {

// Knows a header for the event "fair" alone; for others it gives none.
class OneHeader : public base::Service, public IDialogHeaders {
    std::optional<DialogHeader> GetDialogHeader(const std::string& eventUid) override {
        if (eventUid != "fair") return std::nullopt;
        return DialogHeader{engine::Asset<engine::Sprite>("league_golden"), "GOLDEN_LEAGUE_LOC", ""};
    }
};

class DialogsTest : public HudFixture {
protected:
    // Compares only the beginning, so a test can name a phrase by its first words.
    bool Says(const std::string& words) {
        return WaitUntil([&] { return TextOf("Body/Words").starts_with(words); }, 8);
    }
    // The GoOn mark shows once a phrase is written out, which makes it the sign that the next tap
    // will move on.
    bool IsAllSaid() { return IsShown("Body/GoOn"); }
    void TapAnywhere() { Touch({540, 1200}, 0.02); }
    // Lets the phrase finish first, or the tap would only write it out. The pause is needed too,
    // because a tap right after the end of a phrase is not taken.
    void GoOn() {
        ASSERT_TRUE(WaitUntil([&] { return IsAllSaid(); }, 5));
        Wait(0.3);
        TapAnywhere();
    }
    bool Closes() {
        return WaitUntil([&] { return !IsModalOpen(ModalsType::DialogModal); }, 3);
    }
    // The result is done when the dialog has ended, not when it opens, so a test may keep it and
    // check that it is still pending.
    base::Async<> Act(const std::string& uid, bool atOnce = false) {
        ActionParams params;
        params["dialogUid"] = uid;
        params["immediate"] = atOnce ? "true" : "";
        return Service<SimpleActionController>()->ExecuteAction("ShowDialog", params);
    }
};

TEST_F(DialogsTest, PipWelcomesANewPlayerOnceAndThenTheBoardTakesMoves) {
    // Set before the start, because the welcome comes up during it.
    unasked->stories = true;
    StartNew();
    ASSERT_TRUE(Says("Oh! A traveller!"));
    // The board stays locked while Pip talks, and is free again soon after the last phrase.
    EXPECT_TRUE(LevelHand::Game()->IsInputLocked());
    GoOn();

    // The first tap writes the phrase out, and one that follows at once is not taken for the next.
    ASSERT_TRUE(Says("I'm Pip."));
    Wait(0.25);
    EXPECT_FALSE(IsAllSaid());
    TapAnywhere();
    EXPECT_TRUE(IsAllSaid());
    TapAnywhere();
    // Long enough for the next phrase to appear, had the second tap counted.
    Wait(0.5);
    EXPECT_THAT(TextOf("Body/Words"), testing::StartsWith("I'm Pip."));
    GoOn();
    ASSERT_TRUE(Says("Match three"));
    GoOn();
    ASSERT_TRUE(Closes());
    EXPECT_TRUE(WaitUntil([] { return !LevelHand::Game()->IsInputLocked(); }, 3));
    // Asked again, the story has nothing to tell and is done at once, without opening a dialog.
    EXPECT_TRUE(Service<LevelNarrativeController>()->Tell("level1", NarrativeDialogsPlaces::LevelStartMatch3).IsDone());
}

TEST_F(DialogsTest, AWinIsTalkedOverAtHomeAndTheFlowGoesOnAfterASkip) {
    StartFrom(8);
    Play("level 8; board; done; play 1");
    // Switched on only once the level is played, so the story that comes is the one about the win.
    unasked->stories = true;
    ASSERT_TRUE(Tap("Go/Next"));
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::DialogModal); }, 15));
    ASSERT_TRUE(Says("In forty years"));
    ASSERT_TRUE(Tap("Safe/Skip"));
    // A skip must end the wait of the flow as well as the dialog.
    EXPECT_TRUE(WaitUntil([&] { return !IFlowActionsScreenController::Current(Game())->IsFlowInProgress(); }, 5));
}

TEST_F(DialogsTest, ATapBringsInASpeakerWhoReplacesAnother) {
    ComeHome();
    const auto told = Act("post");
    GoOn();
    // A moment into the second phrase the old speaker still stands there.
    Step(3);
    EXPECT_TRUE(IsShown("Right/Gatekeeper"));
    Wait(0.25);
    // This one tap finishes both the change of speakers and the writing: the Parrot is there at
    // once and the phrase is complete.
    TapAnywhere();
    EXPECT_FALSE(IsShown("Right/Gatekeeper"));
    EXPECT_TRUE(IsShown("Right/Parrot"));
    EXPECT_TRUE(IsAllSaid());
    GoOn();
    ASSERT_TRUE(Says("Then there's no reason"));
    EXPECT_TRUE(IsShown("Right/Parrot") && IsShown("Left/Pip"));
    // The last phrase is on the screen, but the request stays open until it is tapped away.
    EXPECT_FALSE(told.IsDone());
    GoOn();
    EXPECT_TRUE(WaitUntil([&] { return told.Succeeded(); }, 3));
}

TEST_F(DialogsTest, EveryRequestEnds) {
    ComeHome();
    // An empty uid and an unknown one are done at once, so nobody waits for a dialog that cannot
    // come.
    EXPECT_TRUE(Act("").IsDone() && Act("nonsense").IsDone());
    // Four requests while only one dialog can show, with "coast" asked for twice. Going back ends
    // "gate" and lets "coast" follow; hiding all modals then has to settle the rest, even those
    // whose turn never came.
    const std::vector asked{Act("gate", true), Act("coast"), Act("coast"), Act("paris")};
    ASSERT_TRUE(Says("In forty years"));
    engine::Application::BackPressed.Guarded();
    ASSERT_TRUE(Says("For the seaside"));
    EXPECT_FALSE(IsShown("Right/Gatekeeper"));
    Service<IModalsManager>()->HideAllModals();
    Wait(0.5);
    for (const auto& one : asked) EXPECT_TRUE(one.Succeeded());
}

TEST_F(DialogsTest, AnEventHasItsHeaderAndAHostInTheLeaguesColours) {
    ComeHome();
    FillWith<IDialogHeaders, OneHeader>();
    Act("gate");
    ASSERT_TRUE(Says("In forty years"));
    // Registering headers is not enough: a dialog that names no event shows none.
    EXPECT_FALSE(IsShown("Safe/Header"));

    DialogModalSetupParams params("gate");
    params.DialogType = DialogType::GameEvent;
    params.EventUid = "fair";
    params.League = League::Fire;
    // The first phrase names a character that does not exist and is passed over with an error, so
    // the words seen first are those of the second.
    std::vector<PBConfig::Phrase> phrases(2);
    phrases[0].CharacterPrefab = "character/Nobody";
    phrases[1].CharacterPrefab = "character/PipChampion";
    phrases[1].Text = "STORY_WELCOME_1";
    phrases[1].AnimationName = "Wave";
    phrases[1].Position = 4;
    support::ExpectError("Couldn't load character prefab: character/Nobody");
    auto& view = *scene.FindComponent<DialogModalViewPresenter>();
    // Reuses the view that "gate" has opened, with phrases that stand in no table.
    view.SetupDialog(params, phrases);
    ASSERT_TRUE(Says("Oh! A traveller!"));
    EXPECT_EQ(TextOf("Header/Ribbon/Title"), "Golden League");
    EXPECT_FALSE(IsShown("Body/Tag"));
    // The title comes from OneHeader and the skin from the League in the parameters, which is why
    // they name different leagues.
    EXPECT_EQ(view.GetComponentInChildren<engine::Skeleton>()->skin, "Fire");
    GoOn();
    EXPECT_TRUE(Closes());
}

TEST_F(DialogsTest, AQuestionEndsWithWhatThePlayerDid) {
    ComeHome();
    // Each row pairs a way to end the question with its answer. Without a button, all modals are
    // hidden from outside, and the answer is None.
    const std::pair<const char*, DialogAnswer> cases[] = {{"Content/Accept", DialogAnswer::Accepted},
                                                          {"Panel/Close", DialogAnswer::Closed},
                                                          {"Content/Decline", DialogAnswer::Declined},
                                                          {nullptr, DialogAnswer::None}};
    for (const auto& [button, answer] : cases) {
        const auto asking = AskPlayer(Game(), {.text = "Sure?", .areTextsReady = true});
        ASSERT_TRUE(Reads("Content/Question", "Sure?"));
        // The cast drops the result of Tap, since both branches of the condition must have the
        // same type, here void.
        button ? void(Tap(button)) : Service<IModalsManager>()->HideAllModals();
        Wait(0.4);
        EXPECT_EQ(asking.Get(), answer);
    }
}

TEST_F(DialogsTest, FourStandOnTheStageAndTheFollowUpComesAfterTheLastWord) {
    ComeHome();
    // One number serves as order and position, and also as the position to hide. The doubled
    // braces come out of fmt as single ones, as JSON needs them.
    const auto phrase = [](int position, const char* character) {
        return fmt::format(R"({{"Order": {0}, "Position": {0}, "HideCharacterAtPosition": {0},
            "CharacterPrefab": "character/{1}", "Text": "STORY_WELCOME_1"}})",
                           position, character);
    };
    const auto config = Service<IConfig>();
    // The phrases are listed backwards, 3 to 0, and are still spoken by their Order: Pip,
    // Gatekeeper, PipChampion, Parrot. The second table ties this dialog to the end of level12 and
    // names "coast" as what follows.
    config->UpdateBrainCloudConfigOverrides(
        {{"NarrativeDialogConfig", fmt::format(R"({{"crowd": {{"Dialog": [{}, {}, {}, {}]}}}})", phrase(3, "Parrot"),
                                               phrase(2, "PipChampion"), phrase(1, "Gatekeeper"), phrase(0, "Pip"))},
         {"LevelNarrativeConfig", R"({"crowd": {"LevelUid": "level12", "Case": "VipEnd", "Dialog": "crowd",
            "TakeMeUid": "ShowDialog", "TakeMeParams": {"dialogUid": "coast"}}})"}});
    // Tells those who read the tables that there are new rows; it has to come after the patch and
    // before the story is asked for.
    config->TriggerOnConfigUpdated();
    unasked->stories = true;
    const auto told = Service<LevelNarrativeController>()->Tell("level12", NarrativeDialogsPlaces::VipEnd);
    for (const char* speaker : {"Left/Pip", "Right/Gatekeeper", "BackLeft/PipChampion", "BackRight/Parrot"}) {
        ASSERT_TRUE(WaitUntil([&] { return IsShown(speaker); }, 3)) << speaker;
        // Time for a speaker to leave, if one were going to; Pip has to stay through all four
        // phrases.
        Wait(1);
        EXPECT_TRUE(IsShown("Left/Pip"));
        GoOn();
    }
    EXPECT_TRUE(Says("For the seaside"));
    // The story counts as told although its follow-up is still talking.
    EXPECT_TRUE(told.Succeeded());
}

TEST_F(DialogsTest, TheHiddenSwitchFlipsThePreference) {
    ComeHome();
    Act("gate");
    ASSERT_TRUE(Says("In forty years"));
    EXPECT_FALSE(IsShown("Safe/Narrative"));
    // The switch is hidden from players, so the test has to show it by hand before it can be
    // tapped.
    scene.FindComponent<DialogModalViewPresenter>()->Owner().Find("Safe/Narrative")->SetActive(true);
    // The label names what a tap will do, not the present state: it offers to disable while
    // stories are enabled.
    EXPECT_EQ(TextOf("Narrative/Text"), "Disable Narrative");
    ASSERT_TRUE(Tap("Safe/Narrative"));
    EXPECT_EQ(TextOf("Narrative/Text"), "Enable Narrative");
    EXPECT_FALSE(Service<PlayerProfileLocal>()->IsNarrativeEnabled());

    Play("back; wait 1");
    // With the preference off this must open no dialog, which the absence of its Skip button
    // shows.
    Service<LevelNarrativeController>()->Tell("level8", NarrativeDialogsPlaces::LevelFinishedCityMap);
    Wait(1);
    EXPECT_FALSE(IsShown("Safe/Skip"));
}

}  // namespace Zelk
