// The sheet that asks for a name and a password.
#include "app/account/AccountFixture.h"
#include "base/File.h"
#include "base/Hash.h"
#include "services/identity/Password.h"
#include "services/identity/VantorRave.h"

namespace Zelk {
namespace {

class SignInSheet : public AccountTest {
protected:
    // As somebody at a keyboard does.
    std::string Filled(const std::string& name, const std::string& password) {
        // SelectAll comes before each text so that a second attempt replaces the first. Enter in
        // the name leads on to the password, and Enter there sends both off.
        return "push Card/Name; key SelectAll; type " + name + "; key Enter; key SelectAll; type " + password +
               "; key Enter; wait 2";
    }
    std::string Objection() { return TextOf("Card/Objection"); }
};

TEST_F(SignInSheet, TakesAFreeNameAndOpensAKnownOneOnlyWithItsPassword) {
    Start();
    Pass(5);
    const std::string guest = Account().UserId();
    // Ann has three letters, one too few; below, "moss" has four of the eight characters that a
    // password needs.
    Play("account signin; until Card/Name; " + Filled("Ann", "moss and fern"));
    EXPECT_EQ(Objection(), "A name has 4 to 22 letters");
    Play(Filled("Anna B", "moss"));
    EXPECT_EQ(Objection(), "A password has at least 8 characters.");
    Play(Filled("Anna B", "moss and fern"));
    EXPECT_THAT(Objection(), testing::StartsWith("This name is free."));
    // A new account needs the same password twice in a row. The entries are fern, fem, fern, fern:
    // each that differs from the one before only starts the count again, so the third still leaves
    // him a guest and the fourth signs him in.
    Play("type moss and fem; key Enter; wait 2");
    EXPECT_THAT(Objection(), testing::StartsWith("This name is free.")) << "he has mistyped it";
    Play("type moss and fern; key Enter; wait 2");
    EXPECT_EQ(Account().UserId(), guest);
    ASSERT_TRUE(Restarts("type moss and fern; key Enter"));
    EXPECT_EQ(std::pair(Progress(), Account().Profile().Name()), std::pair(5, std::string("Anna B")));

    UseDevice("of a stranger");
    Start();
    Pass(1);
    // Capitals don't make another name, so a stranger can't get "ANNA b" beside "Anna B". Further
    // down, extra spaces don't either.
    Play("account signin; until Card/Name; " + Filled("ANNA b", "a stranger's"));
    EXPECT_THAT(Objection(), testing::StartsWith("This name is taken"));
    Play("back; wait 1; back; wait 1");
    EXPECT_EQ(std::pair(Progress(), Account().IsAnyPlatformLoggedIn()), std::pair(1, false));

    UseDevice("second");
    Start();
    ASSERT_TRUE(Restarts("account signin; until Card/Name; " + Filled("  anna  B", "moss and fern")));
    EXPECT_EQ(Progress(), 5);
    ASSERT_TRUE(Restarts("account signout"));
    EXPECT_EQ(base::ReadFile(device / "platform/identity.json")->find(UserIdOf("Anna B", "moss and fern")),
              std::string::npos)
        << "it would open the account";
}

// The first releases had accounts that everybody shared.
TEST_F(SignInSheet, AnAccountWithoutAPasswordIsLeftForOneOfThePlayersOwn) {
    Start();
    Pass(5);
    launcher.reset();
    const std::string id = base::Hash("fern@example.com");
    // Written by hand while the game is closed, as a signed-in account with no password. The two
    // preferences below get the same id, so that the save is taken for his.
    base::WriteFile(device / "platform/identity.json",
                    R"({"current": {"isGuest": false, "raveId": ")" + id +
                        R"(", "displayName": "Fern Rambler"}, "changedAccounts": []})");
    for (const char* key : {"user/userid", "SaveUser"}) Preferences(device / "preferences.json").SetString(key, id);
    Start();
    EXPECT_TRUE(Account().IsAnyPlatformLoggedIn());
    EXPECT_EQ(std::pair(Account().UserId(), Progress()), std::pair(id, 5));
    Pass(6);
    // Signing out of such an account opens the sheet instead of ending in a guest. The six levels
    // go over to the new id.
    Play("account signout; until Card/Name; " + Filled("Fern", "moss and fern"));
    ASSERT_TRUE(Restarts("type moss and fern; key Enter"));
    EXPECT_EQ(std::pair(Account().UserId(), Progress()), std::pair(UserIdOf("Fern", "moss and fern"), 6));
}

}  // namespace
}  // namespace Zelk
