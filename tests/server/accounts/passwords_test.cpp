/*
 * Asks the server about names and looks at how much its answers give away. Most tests sign an
 * account in through the fixture, then send credentials and compare the refusal code, where an
 * absent code means success. Tries add up per name before the dot, and the tests move now forward
 * to let the count run out.
 */
#include "protocol/forms/FormPost.h"
#include "support/server/Serving.h"

namespace Zelk::server {
namespace {

// Before the dot stands what anybody can make of the name.
class Passwords : public Serving {
protected:
    // What the sign-in sheet asks; nothing if there is such an account.
    std::optional<int> Ask(const std::string& userId, const BCAuthData& device = {}) {
        // With forceCreate off, a name nobody has comes back as WrongPassword instead of becoming
        // an account, so asking changes nothing.
        BCAuthInput input = CredentialsOf(userId);
        input.forceCreate = false;
        return RefusalOf(device, Backend::Authenticate, input);
    }

    const int isFree = int(BrainCloudError::WrongPassword), isTaken = int(BrainCloudError::NameIsTaken),
              isTooOften = int(BrainCloudError::TooManyTries);
};

TEST_F(Passwords, OfOthersOpenNothingAndAreRefusedForAWhileAfterManyTries) {
    EXPECT_EQ(Ask("anna.hers"), isFree);
    const BCAuthData anna = SignIn("anna.hers");
    EXPECT_EQ(Ask("anna.hers"), std::nullopt);
    EXPECT_EQ(Ask("bert.his"), isFree);
    // All ten guesses get the ordinary answer although anna.hers was asked twice before, so those
    // askings used up none of the ten.
    for (int time = 0; time < 10; time++) EXPECT_EQ(Ask("anna.guess"), isTaken);
    EXPECT_EQ(Ask("anna.guess"), isTooOften);
    EXPECT_EQ(Ask("anna.hers"), isTooOften) << "or a guess would be told from the others";
    // Passing the device that SignIn returned gets her in even while the name is closed to others.
    EXPECT_EQ(Ask("anna.hers", anna), std::nullopt) << "her own device";
    EXPECT_EQ(Ask("bert.his"), isFree);

    now += std::chrono::minutes(16);
    EXPECT_EQ(Ask("anna.guess"), isTaken);
    EXPECT_EQ(Ask("anna.hers"), std::nullopt);
}

TEST_F(Passwords, ATryCountsWhateverElseIsWrongWithTheSignIn) {
    SignIn("anna.hers");
    const std::function<void(BCAuthInput&)> faults[] = {
        [](BCAuthInput& input) { input.extraJson->Profile.text = R"("[")"; },
        [](BCAuthInput& input) { input.extraJson->Profile.text = "[1]"; },
        [](BCAuthInput& input) { input.authenticationToken = "wrong"; },
        [](BCAuthInput& input) {
            input.authenticationToken = "wrong";
            input.extraJson->Profile.text = R"("[")";
        },
        [](BCAuthInput& input) { input.forceCreate = false; },
    };
    for (const auto& spoil : faults) {
        // Lets the tries of the previous fault lapse. Without it a later round would start out
        // refused and prove nothing about its own fault.
        now += std::chrono::minutes(16);
        const auto answerTo = [&](const std::string& userId) {
            BCAuthInput input = CredentialsOf(userId);
            spoil(input);
            return RefusalOf({}, Backend::Authenticate, input);
        };
        // The guesses differ after the dot but share anna, so they count together. Their answers
        // go unchecked, as they depend on the fault.
        for (int guess = 0; guess < 10; guess++) answerTo(fmt::format("anna.guess{}", guess));
        EXPECT_EQ(answerTo("anna.guess"), isTooOften);
        EXPECT_EQ(answerTo("anna.hers"), isTooOften);
    }
}

TEST_F(Passwords, WhoeverHasHadTheNameAtAnotherServerKeepsIt) {
    const BCAuthData anna = SignIn("anna.hers"), other = SignIn("anna.elsewhere");
    EXPECT_NE(anna.profileId, other.profileId);
    EXPECT_EQ(Ask("anna.hers"), std::nullopt);
    EXPECT_EQ(Ask("anna.elsewhere"), std::nullopt);
}

TEST_F(Passwords, NoUserIdIsLongerThanAGameSends) {
    // 32 + 1 + 64 makes 97 characters, which pass; 200 + 1 + 64 makes 265, refused with code 0.
    EXPECT_EQ(Ask(std::string(32, 'n') + "." + std::string(64, 's')), isFree);
    EXPECT_EQ(Ask(std::string(200, 'n') + "." + std::string(64, 's')), 0);
}

TEST_F(Passwords, CannotBeTriedAtTheGameServer) {
    const BCAuthData anna = SignIn("anna.hers");
    HttpRequest form =
        FormWith(R"({"rpc": {"social.getInbox": {"event_type": "INBOX"}}, "payload": {"uid": "anna.hers"}})");
    EXPECT_THAT(server->Handle(form, now).body, testing::HasSubstr("error"));
    form.headers[BrainCloudConstants::SessionHeader] = anna.sessionId;
    EXPECT_THAT(server->Handle(form, now).body, testing::HasSubstr(R"(\"social.getInbox\":[])"));

    const auto reportFilmOf = [&](const std::string& userId) {
        const std::string report = FormPost::WatchedVideoReport(SettingsOfGames(), userId);
        return server->Handle({.path = FormPost::WatchedVideoPath, .body = report}, now).status;
    };
    // The two statuses are compared with each other, so whatever the server answers, it can't tell
    // a taken name from a guess.
    EXPECT_EQ(reportFilmOf("anna.guess"), reportFilmOf("anna.hers"));
}

}  // namespace
}  // namespace Zelk::server
