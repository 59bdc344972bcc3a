/*
 * Tests who is playing: guests, accounts, sign-in, deletion, and what belongs to each user, such
 * as keys, gifts, scores and contacts. The fixture builds a small context with only the services
 * needed and can build it anew over the same folder and device, which acts as a restart of the
 * app. Sign-ins follow a preset outcome and account, and the notifications they cause are
 * collected as short texts. Tests with several users sign in one after the other and look at the
 * shared data from each side.
 */
#include "core/context/IncrementalContext.h"
#include "core/device/GameFacts.h"
#include "services/identity/Password.h"
#include "services/identity/RaveCommunity.h"
#include "services/platform/PlatformFixture.h"

namespace Zelk {
namespace {

using testing::ElementsAre;
namespace Names = vantorCommon;

// The identity alone, so that no account manager restarts the game at its notifications.
class Identity : public OnTheDevice {
protected:
    void SetUp() override { Launch(); }

    // A second call replaces the context, while the folder and the device stay. Whatever is still
    // known afterwards must have been stored. References resolved earlier belong to the old
    // context, which is why rave is fetched again.
    void Launch() {
        context.emplace();
        const auto facts = std::make_shared<GameFacts>();
        facts->writableFolder = folder;
        context->AddServiceToRegister<GameFacts>(facts);
        context->AddServiceToRegister<MultiDevice>(device);
        context->AddServiceToRegister<NotificationCenter>(std::make_shared<NotificationCenter>());
        context->AddServiceToRegister<StandIns>(std::make_shared<StandIns>());
        context->AddServiceToRegister<VantorRave>(std::make_shared<VantorRave>());
        context->AddServiceToRegister<RaveSocial>(std::make_shared<RaveSocial>());
        context->RegisterContext();
        rave = context->Resolve<VantorRave>();
        for (const std::string name :
             {Names::Vantor_RAVE_SIGN_IN_SUCCEEDED, Names::Vantor_RAVE_SIGN_IN_CANCELLED,
              Names::Vantor_RAVE_SIGN_IN_FAILED_WITH_ERROR, Names::Vantor_RAVE_USER_DID_LOGIN,
              Names::Vantor_RAVE_USER_DID_LOGOUT, Names::Vantor_RAVE_ACCOUNT_DELETION_REQUEST_SUCCEEDED,
              Names::Vantor_RAVE_ACCOUNT_DELETION_REQUEST_FAILED}) {
            // The first twelve characters of the name are cut off and the argument is appended, so
            // a cancelled sign-in is heard as "SIGN_IN_CANCELLED". The name is captured by value,
            // since the loop variable is gone when the notification arrives.
            context->Resolve<NotificationCenter>()->AddObserver(
                [this, name](const std::string& argument) { heard.push_back(name.substr(12) + argument); }, name);
        }
    }

    // The preset must precede the request. What is returned are the notifications since the last
    // look, in their order.
    std::vector<std::string> SignIn(Outcome outcome, int account = 0) {
        StandIns::Preset(StandIn::SignIn, outcome, account);
        rave->presentSignIn();
        return Answers();
    }

    // It lives outside the context, so its user id carries over from one Launch to the next.
    std::shared_ptr<MultiDevice> device =
        std::make_shared<MultiDevice>(std::make_shared<Preferences>(folder / "preferences.json"));
    std::optional<IncrementalContext> context;
    base::Ref<VantorRave> rave;
};

TEST_F(Identity, WhoeverPlaysOnTheDeviceGoesOnPlaying) {
    const std::string guest = rave->currentRaveId();
    EXPECT_THAT(guest, testing::MatchesRegex("[0-9a-z]+"));
    Launch();
    EXPECT_EQ(rave->currentRaveId(), guest);

    // The stored identity goes with this folder, but the preferences of the device lie beside it
    // and survive. The same guest can be made again from them.
    std::filesystem::remove_all(folder / "platform");
    Launch();
    EXPECT_EQ(rave->currentRaveId(), guest) << "the first guest is named after the device";

    device->SetUserId("typed-by-a-developer");
    Launch();
    EXPECT_EQ(rave->currentRaveId(), "typed-by-a-developer");
    EXPECT_TRUE(rave->isCurrentGuest());
}

// The id that they make opens an account, so it must never be another one.
TEST_F(Identity, ANameAndItsPasswordAlwaysMakeTheSameUser) {
    const std::string id = UserIdOf("Zoë  Quill", "naïve 苔");
    // The id is written out in full, so that a change in the way it is made shows up here.
    // Comparing two fresh ids would not notice it.
    EXPECT_EQ(id, "82e60e488de55a8e8df13bd597ae5650.c81d34acb1a820a317002ac743397b61a1b89bbd82939ce088d5cbb3166771a2");
    // Capitals, accents and extra spaces do not count in the name: "Zoë  Quill" and " zoe quill"
    // are one user.
    EXPECT_EQ(UserIdOf(" zoe quill", "naïve 苔"), id);
    // In the password an accent does count. Only that part of the id changes, and the part for the
    // name stays equal.
    const std::string other = UserIdOf("Zoë Quill", "naive 苔");
    EXPECT_NE(other, id);
    EXPECT_EQ(NameInUserId(other), NameInUserId(id));
    EXPECT_NE(NameInUserId(UserIdOf("Zoë Quilt", "naïve 苔")), NameInUserId(id));
}

TEST_F(Identity, EachSignInHasOneOutcome) {
    const std::string guest = rave->currentRaveId();
    const auto failure = ElementsAre(testing::StartsWith("SIGN_IN_FAILED_WITH_ERROR{\"error\":"));
    EXPECT_THAT(SignIn(Outcome::Decline), ElementsAre("SIGN_IN_CANCELLED"));
    EXPECT_THAT(SignIn(Outcome::Fail), failure);
    // The outcome is Accept, but there is no account with the number 99, so this too ends as a
    // failure.
    EXPECT_THAT(SignIn(Outcome::Accept, 99), failure);
    Connectivity::Reachable = false;
    EXPECT_THAT(SignIn(Outcome::Accept), failure);
    // None of the four attempts may have touched the guest.
    EXPECT_EQ(rave->currentRaveId(), guest);

    Connectivity::Reachable = true;
    EXPECT_THAT(SignIn(Outcome::Accept, 1), ElementsAre("SIGN_IN_SUCCEEDED", "USER_DID_LOGIN"));
    Launch();
    EXPECT_EQ(rave->currentRaveDisplayName(), "Otto Compass");
    EXPECT_EQ(rave->lastRaveId(), guest);
    // Taking back returns to the guest from before the sign-in and also removes the account from
    // the list. A logout, as below, creates a new guest instead.
    rave->TakeBackSignIn();
    EXPECT_EQ(rave->currentRaveId(), guest);
    EXPECT_TRUE(rave->Accounts().empty());

    rave->logoutCurrentUser();
    EXPECT_FALSE(rave->isAuthenticated());
    EXPECT_NE(rave->currentRaveId(), guest);
    EXPECT_THAT(Answers(), ElementsAre("USER_DID_LOGOUT", "USER_DID_LOGIN"));
}

TEST_F(Identity, DeletionForgetsTheAccountOnlyWhenItSucceeds) {
    SignIn(Outcome::Accept);
    // The name holds signs that could clash with separators, markup or quotes. It must come back
    // unchanged after a restart.
    rave->changeRaveDisplayName("A|B<RaveUser>\"");
    Connectivity::Reachable = false;
    rave->requestAccountDeletion();
    EXPECT_THAT(Answers(), ElementsAre(R"(ACCOUNT_DELETION_REQUEST_FAILED{"result":2})"));
    // The failed deletion is checked after a restart, so the account must still be stored and not
    // merely be in memory.
    Launch();
    EXPECT_EQ(rave->currentRaveDisplayName(), "A|B<RaveUser>\"");

    Connectivity::Reachable = true;
    rave->requestAccountDeletion();
    EXPECT_THAT(Answers(), ElementsAre("ACCOUNT_DELETION_REQUEST_SUCCEEDED"));
    EXPECT_TRUE(rave->isCurrentGuest());
    EXPECT_TRUE(rave->Accounts().empty());
}

TEST_F(Identity, KeysGiftsAndScoresBelongToTheirUsers) {
    const auto social = context->Resolve<RaveSocial>();
    RaveCommunity community(*context);
    SignIn(Outcome::Accept, 1);
    const std::string otto = rave->currentRaveId();
    SignIn(Outcome::Accept, 0);
    const std::string fern = rave->currentRaveId();
    Await(social->SelectKey("second"));
    // The chosen key comes first, followed by the user's own id.
    EXPECT_THAT(Await(social->FetchAvailable()), ElementsAre("second", fern));
    Await(social->DeactivateKey(fern));
    EXPECT_THAT(Await(social->FetchCurrentState()).rejectedKeys, ElementsAre(fern));
    // Fern leaves a gift, a score and an achievement behind. Below, Otto must find the gift, but
    // not the achievement among his own.
    Await(community.SendGift("life", otto, true));
    Await(community.SubmitScoreByKey("stars", 5));
    Await(community.UnlockAchievement("first"));
    const std::string token = Await(social->FetchAccessToken());

    SignIn(Outcome::Accept, 1);
    EXPECT_NE(Await(social->FetchAccessToken()), token);
    // The choice of "second" was Fern's. For Otto his own id is still the selected key.
    EXPECT_EQ(social->LastSelectedKey(), otto);
    EXPECT_TRUE(community.Mine().achievements.empty());
    Await(community.SubmitScoreByKey("stars", 3));
    EXPECT_EQ(community.GetScoresByKey("stars", true).size(), 1u);
    Await(community.AddContact(fern));
    // Until Fern is a contact, Otto sees his score alone. Afterwards there are two, and his 3
    // comes second behind her 5.
    EXPECT_EQ(community.GetScoresByKey("stars", true).at(1).userRaveId, otto);
    // Accepting removes the request from Otto's gifts and sends one back, which Fern finds further
    // down.
    Await(community.AnswerGift(community.Mine().gifts.at(0).giftId, true));
    EXPECT_TRUE(community.Mine().gifts.empty());

    SignIn(Outcome::Accept, 0);
    EXPECT_EQ(community.Mine().gifts.at(0).senderRaveId, otto);
    EXPECT_THROW(Await(social->ShowLoginScene()), base::Unavailable);
    Connectivity::Reachable = false;
    EXPECT_THROW(Await(social->FetchAccessToken()), base::Unavailable);
}

TEST_F(Identity, AGuestsSavedGameGoesWithTheAccountIfTheMergePolicySaysSo) {
    const auto social = context->Resolve<RaveSocial>();
    // The policy is asked with the account that signs in and agrees for one name only. The first
    // sign-in therefore leaves no unresolved key.
    social->SetMergePolicy([](const RaveUser& account) { return account.displayName == "Otto Compass"; });
    SignIn(Outcome::Accept, 0);
    EXPECT_TRUE(Await(social->FetchCurrentState()).unresolvedKeys.empty());
    // The logout makes a new guest, so that the next sign-in again starts from a guest whose saved
    // game could be taken along.
    rave->logoutCurrentUser();
    const std::string guest = rave->currentRaveId();
    SignIn(Outcome::Accept, 1);
    EXPECT_THAT(Await(social->FetchCurrentState()).unresolvedKeys, ElementsAre(guest));
}

TEST_F(Identity, FriendsComeFromASourceAndAreNoStrangersAfterThat) {
    RaveCommunity community(*context);
    SignIn(Outcome::Accept, 2);
    const std::string yuki = rave->currentRaveId();
    // This user must be connected while signed in, as only then can the others find it through the
    // same source.
    Await(context->Resolve<RaveSocial>()->ConnectTo("Facebook"));
    // Both accounts sign in so that they exist as users. The last one, 0, is the one who asks for
    // friends.
    for (const int account : {1, 0}) SignIn(Outcome::Accept, account);
    Await(community.AttemptGetFriends("Facebook"));
    EXPECT_THAT(community.Mine().contacts, ElementsAre(yuki));
    // With true the contacts are left out: five are wanted, but without Yuki and the user itself
    // only Otto remains. With false and a limit of 1, one of the two is returned.
    EXPECT_THAT(Await(community.FetchRandomUsersForApplication(true, 5)),
                ElementsAre(testing::Field(&RaveUser::displayName, "Otto Compass")));
    EXPECT_EQ(Await(community.FetchRandomUsersForApplication(false, 1)).size(), 1u);
}

}  // namespace
}  // namespace Zelk
