/*
 * Drives the backend client against the real server code, in this process or as a separate program
 * over HTTP, and checks sign-in, sessions, errors, team calls, receipts, pushes and lost
 * connections. A test starts a call on the manager and then steps frames until it has ended, as
 * nothing moves between frames. TamperedTransport records each request and can answer chosen paths
 * itself; SlowTransport plays a slow or broken line. Clock, Frame and Network are global, so the
 * fixture sets the clock at its start and resets all three at its end.
 */
#include "backend/transport/HttpTransport.h"
#include "backend/transport/LocalTransport.h"
#include "base/Frame.h"
#include "protocol/backend/Chat.h"
#include "protocol/backend/Files.h"
#include "protocol/backend/OrdinaryRefusals.h"
#include "protocol/backend/Receipts.h"
#include "server/pushes/Pushes.h"
#include "support/ExpectedErrors.h"
#include "support/server/BackendClient.h"
#include "support/server/ServerProgram.h"

#include <gmock/gmock.h>

namespace Zelk {
namespace {

// The real server, except for the calls to which a test gives the reply.
class TamperedTransport : public LocalTransport {
public:
    using LocalTransport::LocalTransport;

    std::map<std::string, std::string> replies;  // by path
    // Holds all requests in the order they were sent, those with a prepared reply included.
    std::vector<HttpRequest> sent;

protected:
    base::Async<HttpReply> Exchange(HttpRequest request) override {
        sent.push_back(request);
        if (!replies.contains(request.path)) return LocalTransport::Exchange(std::move(request));
        base::Promise<HttpReply> reply;
        // The HTTP status is 200 even for a prepared refusal, which stands in the body.
        reply.Resolve(HttpReply{200, replies[request.path]});
        return reply.Future();
    }
};

// Its replies take half a minute, and those to "/stuck" end in the middle.
class SlowTransport : public Transport {
protected:
    base::Async<HttpReply> Exchange(HttpRequest request) override { return Arrive(*this, request.path == "/stuck"); }

private:
    static base::Async<HttpReply> Arrive(base::Object&, bool isStuck) {
        // Progress is reported each second for half a minute. For "/stuck" the last report comes
        // at second 14, followed by silence.
        for (int second = 0; second < 30; second++) {
            if (!isStuck || second < 15) co_await base::Progress(float(second) / 30);
            co_await base::RealSeconds(1);
        }
        co_return HttpReply{200, "a city"};
    }
};

class BackendClientTest : public testing::Test {
protected:
    BackendClientTest() { base::Clock::Simulate(start); }
    void SetUp() override { client.emplace(transport, folder, "anna"); }
    // The client goes before the transport it uses, and both before the globals are reset. The
    // folder is removed last, when nobody writes to it any more.
    ~BackendClientTest() override {
        client.reset();
        transport.reset();
        Network::Reset();
        base::Frame::Reset();
        base::Clock::Reset();
        std::filesystem::remove_all(folder);
    }

    BrainCloudManager& Manager() { return *client->manager; }

    void Pass(double seconds) {
        // Twenty frames of 0.05 make a second, so Pass(0.5) is ten frames.
        for (int frame = 0; frame < seconds * 20; frame++) base::Frame::Step(0.05);
    }
    template <class T>
    T Finish(base::Async<T> call) {
        // Gives up after 1000 frames, which is 50 seconds of game time. A call must have ended by
        // then, by its own time limit if need be.
        for (int frame = 0; frame < 1000 && !call.IsDone(); frame++) base::Frame::Step(0.05);
        return call.Take();
    }
    template <class T>
    std::optional<int> ReasonOf(base::Async<T> call) {
        // Gives nothing for a call that succeeded. Other exceptions than a BackendError pass
        // through and fail the test.
        try {
            Finish(call);
            return std::nullopt;
        } catch (const BackendError& error) {
            return error.ReasonCode;
        }
    }
    void SignIn() {
        Finish(Manager().RequestAuthentication("{}", 0));
        // The time of the server is learned after the reply to the sign-in, so some frames are
        // needed before the client is fully set up.
        Pass(0.5);
    }

    const base::Moment start = std::chrono::sys_days(std::chrono::year(2026) / 5 / 1);
    // The process id keeps test programs that run side by side out of each other's folder.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("client-{}", getpid());
    std::shared_ptr<TamperedTransport> transport =
        std::make_shared<TamperedTransport>(server::ServerOptions{{}, "build/data", EnvType::Dev});
    std::optional<support::BackendClient> client;
};

TEST_F(BackendClientTest, OneSignInRunsAtATimeAndTheServersTimeFollows) {
    auto early = Manager().Send(Backend::SaveGame, 1, "one");
    // Refused on the spot, with no frame passed and nothing sent.
    EXPECT_TRUE(early.IsDone());
    EXPECT_EQ(ReasonOf(early), BackendError::NotAuthenticated);

    auto first = Manager().RequestAuthentication("{}", 0);
    EXPECT_FALSE(first.IsDone());
    // The second sign-in fails while the first is under way, and the count below shows that it
    // never reached the transport.
    EXPECT_TRUE(ReasonOf(Manager().RequestAuthentication("{}", 0)));
    ASSERT_EQ(transport->sent.size(), 1u);
    EXPECT_THAT(transport->sent[0].body,
                testing::HasSubstr("2B-C1-EC-B4-10-E1-42-BC-E8-3B-CE-6F-21-2B-41-E1-78-15-36-DC"));
    const BCAuthData reply = Finish(first);
    EXPECT_EQ(Manager().ProfileId(), reply.profileId);
    Pass(0.5);
    EXPECT_TRUE(Manager().IsAuthenticated() && base::Clock::KnowsServerTime());

    // The device's clock jumps by three days, and after a few frames the server's time must have
    // followed.
    base::Clock::Simulate(start + std::chrono::days(3));
    Pass(0.5);
    EXPECT_GE(base::Clock::ServerNow(), start + std::chrono::days(3));
}

TEST_F(BackendClientTest, AnUnreadableSignInHasFailed) {
    support::ExpectError("Auth failed. error=");
    support::AllowError("Json deserialization exception");
    // One reply is no JSON at all, the other is valid but lacks the data of a sign-in. Both must
    // end as the same error and leave the client signed out.
    for (const char* reply : {"<html>", R"({"status":200,"data":{}})"}) {
        transport->replies[Backend::Authenticate.Path()] = reply;
        EXPECT_EQ(ReasonOf(Manager().RequestAuthentication("{}", 0)), int(BrainCloudError::Unknown));
        EXPECT_FALSE(Manager().IsAuthenticated());
    }
}

TEST_F(BackendClientTest, AnEndedSessionCostsNoCallAndTheNextChangeOfScreensSignsIn) {
    int renewals = 0;
    client->messages->AddListener<SessionRenewEvent>(client->messages.get(), [&](const auto&) { renewals++; });
    SignIn();
    // The session is still alive here, so this change of screens has nothing to renew.
    Manager().OnScreenChangeStarted();
    Finish(Manager().Send(Backend::InvalidateSession));
    // The save succeeds although its session has ended. The manager remembers the expiry for the
    // next change of screens and counts as authenticated until then.
    EXPECT_FALSE(ReasonOf(Manager().Send(Backend::SaveGame, 1, "one")));
    EXPECT_TRUE(Manager().SessionExpired() && Manager().IsAuthenticated());
    Manager().OnScreenChangeStarted();
    Manager().OnScreenChangeStarted();

    // The refusal of the old session comes after the new one has begun.
    const auto expire = [&] { transport->Server().Operate({"expire", "last"}, start); };
    expire();
    // The latency holds for the one call sent before it is set back. The sign-in thus overtakes
    // it, and the late refusal must not fail the call.
    Network::Latency = 2;
    auto late = Manager().Send(Backend::ReadServerTime);
    Network::Latency = 0;
    SignIn();
    EXPECT_FALSE(ReasonOf(late));
    Manager().OnScreenChangeStarted();
    EXPECT_EQ(renewals, 2);

    expire();
    // Renews the session without a change of screens, after which a save works again.
    Manager().Reconnect();
    Pass(0.5);
    EXPECT_FALSE(ReasonOf(Manager().Send(Backend::SaveGame, 1, "one")));

    // Whoever has been deleted is not made anew by that.
    Finish(Manager().Send(Backend::DeleteAccount));
    // With the account gone, the expiry reaches the caller instead of being mended in silence.
    EXPECT_EQ(ReasonOf(Manager().Send(Backend::SaveGame, 1, "one")), int(BrainCloudError::SessionExpired));
    Manager().OnScreenChangeStarted();
    EXPECT_EQ(renewals, 3);
}

TEST_F(BackendClientTest, OnlyFailuresThatAreNewsAreLogged) {
    SignIn();
    // No error is announced to the support code before the unknown script below: being offline and
    // the ordinary refusals of a full or overtaken request reach the caller but not the log.
    Network::IsOnline = false;
    EXPECT_EQ(ReasonOf(Manager().Send(Backend::SaveGame, 1, "one")), int(BrainCloudError::TimeOut));
    Network::IsOnline = true;
    Manager().ProcessError({400, -1});
    for (const int reason : {int(BrainCloudError::GroupIsFull), Overtaken, PeriodRefused}) {
        transport->replies[Backend::JoinGroup.Path()] = Envelope::OfServiceFailure({403, reason, "others were faster"});
        EXPECT_EQ(ReasonOf(Manager().Send(Backend::JoinGroup, "t")), reason);
    }

    static constexpr Endpoint<BCNothing> unknown{"Dance", EndpointInfo::Script, EndpointInfo::Unchecked};
    support::ExpectError("BC Manager failed 404 code=40363");
    EXPECT_TRUE(ReasonOf(Manager().Send(unknown)));
    support::ExpectError("BC Manager failed 900 code=90001 error=the server has not answered in time");
    // Longer than the client waits, so its own time limit ends the call. A timeout does not sign
    // the player out, as the last line shows.
    Network::Latency = 60;
    EXPECT_TRUE(ReasonOf(Manager().Send(Backend::ReadServerTime)));
    EXPECT_TRUE(Manager().IsAuthenticated());
}

TEST_F(BackendClientTest, AReplyThatStillArrivesIsNotGivenUp) {
    const auto line = std::make_shared<SlowTransport>();
    // The limit of 10 is for silence, not for the whole transfer. The first reply takes 30 seconds
    // but reports each second; the stuck one falls silent after second 14 and is given up before
    // its end.
    EXPECT_EQ(Finish(line->Send({.method = "GET", .path = "/map"}, 10)).status, 200);
    EXPECT_TRUE(Finish(line->Send({.method = "GET", .path = "/stuck"}, 10)).timedOut);
}

TEST_F(BackendClientTest, TeamCallsSendWhatTheServiceExpects) {
    int leaves = 0;
    Manager().OnLeavingGroup.Add(&Manager(), [&](const std::string&) { leaves++; });
    // Without a sign-in this reason comes first. The empty team id gets its own, 40692, once the
    // player is signed in.
    EXPECT_EQ(ReasonOf(Manager().LeaveGroup("t")), BackendError::NotAuthenticated);
    EXPECT_EQ(ReasonOf(Manager().FetchTeamInfo("")), BackendError::NotAuthenticated);
    SignIn();
    EXPECT_EQ(ReasonOf(Manager().FetchTeamInfo("")), 40692);

    const char* team = R"({"status":200,"data":{"name":"Foxes"}})";
    // Replaces all prepared replies at once, so calls to other paths go to the real server.
    transport->replies = {{Backend::CreateGroup.Path(), team},
                          {Backend::UpdateGroupMember.Path(), team},
                          {Backend::LeaveGroup.Path(), team},
                          {Backend::SendHelp.Path(), Envelope::OfScriptFailure({400, 2})}};
    EXPECT_EQ(Finish(Manager().CreateGroup("Foxes", false, {})).name, "Foxes");
    EXPECT_THAT(transport->sent.back().body, testing::HasSubstr(R"("isOpenGroup":false)"));
    Finish(Manager().ToggleAdminPrivileges("t", "bert", true));
    // The flag true gives the role MEMBER: it tells what the member is now, and the call turns it
    // round.
    EXPECT_EQ(transport->sent.back().body, R"({"groupId":"t","profileId":"bert","role":"MEMBER"})");
    Finish(Manager().LeaveGroup("t"));
    // One event, from the leave that succeeded. The refused one before the sign-in was not
    // announced.
    EXPECT_EQ(leaves, 1);

    // A refused help call is a result and not an exception. Code 2 from the script names the
    // missing member, while a refusal by the service becomes a bad request.
    EXPECT_EQ(Finish(Manager().SendHelp({})), BCSendHelpError::MemberDoesntExists);
    transport->replies[Backend::SendHelp.Path()] = Envelope::OfServiceFailure({403, 40303});
    EXPECT_EQ(Finish(Manager().SendHelp({})), BCSendHelpError::BadRequest);
}

TEST_F(BackendClientTest, AReceiptIsUnpackedAndRepeatedOrdersAreMarked) {
    // The payload is JSON inside a JSON string, so it takes two rounds of parsing to reach the
    // token.
    const std::string receipt = R"({"Payload":"{\"token\":\"abc\"}"})";
    // A reference into the map, so that assigning to it below changes the prepared reply.
    std::string& reply = transport->replies[Backend::VerifyPurchase.Path()];
    reply = R"({"status":200,"data":{"transactionSummary":{"transactionDetails":[{"transactionResultCode":100},{}]}}})";
    // Copied, because the reply itself is a temporary that ends with this statement.
    const auto details =
        *Finish(Manager().ValidateIap("coins", "order1", receipt)).transactionSummary->transactionDetails;
    // Result code 100 marks an order as repeated; a detail without a code is a new one.
    EXPECT_TRUE(details[0].Duplicated && !details[1].Duplicated);
    EXPECT_THAT(transport->sent.back().body,
                testing::HasSubstr(
                    R"({"productId":"coins","orderId":"order1","token":"abc","includeSubscriptionCheck":false})"));

    support::ExpectError("[Iap validation]");
    reply = R"({"status":200,"data":{"transactionSummary":{}}})";
    EXPECT_EQ(ReasonOf(Manager().ValidateIap("coins", "order1", receipt)), int(BrainCloudError::Unknown));
    // A receipt that cannot be parsed ends with the same reason as a reply without details.
    EXPECT_EQ(ReasonOf(Manager().ValidateIap("coins", "order1", "torn")), int(BrainCloudError::Unknown));
}

TEST_F(BackendClientTest, OverAFaultyLineEveryCallEndsAndNothingIsLostOrHeardTwice) {
    SignIn();
    Finish(Manager().EnableRTT());
    std::string heard;
    Manager().RTTChatCallbackReceived.Add(&Manager(), [&](const BCRTTChatResponse& push) { heard += push.data.msgId; });
    support::AllowError("BC Manager failed");
    support::AllowError("Json deserialization exception");
    Network::Faulty = {.dropsRequest = 0.05f, .dropsReply = 0.05f, .repeats = 0.2f, .cuts = 0.2f, .delays = 0.3f};

    std::vector<base::Async<BCSaveGameDataResponse>> saves;
    std::string pushed;
    for (int level = 0; level < 60; level++) {
        saves.push_back(Manager().Send(Backend::SaveGame, level, std::to_string(level)));
        transport->Server().Do(base::Clock::Now(), [&](server::Call& call) {
            // Pushes go out only while the player is online on the server, so pushed lists exactly
            // what has to be heard.
            if (!server::Pushes::IsOnline(call, Manager().ProfileId())) return;
            server::Pushes::Send(call, Manager().ProfileId(), "chat", "INCOMING",
                                 BCMessageData{.msgId = fmt::format("{} ", level)});
            pushed += fmt::format("{} ", level);
        });
        Pass(0.5);
    }
    Network::Faulty = {};
    // The line is whole again, but calls whose reply was lost end by their time limit, so the test
    // waits a second longer than that.
    Pass(ITransport::usualTimeout + 1);

    int acknowledged = -1, failed = 0;
    for (int level = 0; level < 60; level++) {
        ASSERT_TRUE(saves[level].IsDone());
        failed += bool(saves[level].Error());
        // Ends as the highest level whose save was confirmed.
        if (saves[level].Succeeded()) acknowledged = level;
    }
    // Too few failures would mean that the faults did not bite, too many that the repeats do not
    // help.
    EXPECT_THAT(failed, testing::AllOf(testing::Gt(5), testing::Lt(40)));
    // The stored level may be higher than the confirmed one, as a save can reach the server and
    // lose just its reply. It must not be lower.
    EXPECT_GE(std::stoi(Finish(Manager().RequestAuthentication("{}", 0)).GameData.value()), acknowledged);
    // Equal strings mean that each message came once and in order, despite the repeats and delays.
    EXPECT_EQ(heard, pushed);
    // Counts characters, not messages. With at most three for each, such as "42 ", more than 30
    // stand for at least eleven messages.
    EXPECT_GT(pushed.size(), 30u);
}

TEST_F(BackendClientTest, WhatWasSentAsTheGameEndedStillArrives) {
    // A database file of its own, so that the second client finds what the first has left.
    const server::ServerOptions options{folder / "server.db", "build/data"};
    client.emplace(std::make_shared<LocalTransport>(options), folder, "anna");
    SignIn();
    // Nobody waits for this call, and the client is destroyed before a frame has passed.
    Manager().Tell(Backend::SaveGame, 4, "four");
    client.reset();
    // Drops what still waits for a frame, as the end of the process would.
    base::Frame::DropWaits();
    client.emplace(std::make_shared<LocalTransport>(options), folder, "anna");
    EXPECT_EQ(Finish(Manager().RequestAuthentication("{}", 0)).GameData, "four");
}

TEST_F(BackendClientTest, TheProgramAnswersOverHttpAndCanBeRestarted) {
    std::optional<support::ServerProgram> program(folder / "server.db");
    const auto http = std::make_shared<HttpTransport>(program->Address());
    client.emplace(http, folder, "anna");
    SignIn();
    EXPECT_EQ(Finish(http->Send({"HEAD", ServerPaths::Probe})).status, ServerPaths::ProbeStatus);
    // Zero bytes show that the upload is not cut off at the first one, as a C string would be.
    const std::string bytes(100'000, '\0');
    const std::string address = Finish(Manager().UploadFileFromMemory("chat", "a.png", bytes)).fileDetails.downloadUrl;

    const std::string port = program->Port();
    program->Kill();
    // Status 0 stands for no answer at all, unlike a refusal by the server.
    EXPECT_EQ(Finish(http->Send({"HEAD", ServerPaths::Probe})).status, 0);
    // The same port and database: the transport keeps its address, and the data of the killed
    // program must be there again.
    program.emplace(folder / "server.db", port);
    EXPECT_FALSE(ReasonOf(Manager().Send(Backend::SaveGame, 1, "one")));
    // The last part of the download address is the file's name, which is fetched here through the
    // same transport to compare the bytes.
    EXPECT_TRUE(Finish(http->Send({"GET", "/pictures/uploads" + address.substr(address.rfind('/'))})).body == bytes);
    EXPECT_EQ(Finish(http->Send({"GET", "/nothing"})).status, 404);
}

}  // namespace
}  // namespace Zelk
