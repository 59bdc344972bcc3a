/*
 * Runs the tester of the config tables on the shipped tables and then on tables published with
 * mistakes, both directly and through its panel. The Try method starts a test, waits for its end
 * and notes which tables reported progress. Mistakes are logged and make the result false, so each
 * one is announced before the run that finds it.
 */
#include "debug/validator/ConfigTester.h"
#include "player/Journey.h"
#include "support/ExpectedErrors.h"
#include "support/game/Playing.h"

namespace Zelk {

class Validator : public Playing {
protected:
    bool Try(ConfigTester::TestType type) {
        const auto testing =
            ConfigTester::Test(launcher->Game().WidestContext(), type, [&](float share, const std::string& table) {
                // The share stays below 1: the end is told by IsDone and not by the progress.
                EXPECT_TRUE(share >= 0 && share < 1 && !table.empty());
                tables.insert(table);
            });
        EXPECT_TRUE(WaitUntil([&] { return testing.IsDone(); }, 600));
        return testing.Get();
    }
    std::set<std::string> tables;  // of which progress was heard
};

TEST_F(Validator, PassesTheRulesOfTheShippedTablesAndFindsASlip) {
    StartFrom(2);
    EXPECT_TRUE(Try(ConfigTester::TestType::Synchronous));
    EXPECT_TRUE(tables.contains("LocationConfig"));
    // One run has to find three mistakes in two entries, so the first of them must not end it.
    Play(R"(server publish OfferConfig {"five":{"Category":"moves","Thumbnail":"coin","Order":-1},
        "six":{"Category":"moves","Thumbnail":"coin","Price":{"Currencies":{"gems":5}}}})");
    support::ExpectError("Order for five is below 0. Order can't be negative in OfferConfig");
    support::ExpectError("Price is not set for OfferConfig five");
    support::ExpectError("six.Price.Currencies");
    EXPECT_FALSE(Try(ConfigTester::TestType::Synchronous));
}

TEST_F(Validator, ThePanelLoadsAllThatTheTablesNameAndMissesWhatIsNotThere) {
    Journey::GoOnFrom(2);
    Launch(BuildFlags{.ZelkDebug = true});
    ASSERT_TRUE(Tap("Dev") && Arrive());
    Screens().ShowScreen(ScreenType::DebugScreen);
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Panels/Debug"); }, 5) && Arrive() && Tap("tests"));
    // The former result may still be on show after the tap. The two runs expect different words,
    // so the second can't be satisfied by the first one's text.
    const auto endsWith = [&](const std::string& result) {
        return Tap("Tables") && WaitUntil([&] { return TextOf("Value") == "Test success:" + result; }, 600);
    };
    EXPECT_TRUE(endsWith("True"));
    Play(R"(server publish OfferConfig {"five":{"Thumbnail":"no_such_picture"}})");
    support::ExpectError("Asset no_such_picture is not found for config OfferConfig entry five and field Thumbnail");
    EXPECT_TRUE(endsWith("False"));
}

TEST_F(Validator, AnswersWithoutAServer) {
    StartFrom(2);
    // Only after the start, which needs the server.
    Play("offline");
    support::ExpectError("The tables could not be tried");
    EXPECT_FALSE(Try(ConfigTester::TestType::Videos));
}

}  // namespace Zelk
