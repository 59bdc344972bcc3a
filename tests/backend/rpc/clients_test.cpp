// The game server's two clients, against the real server and against one that answers wrongly.
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/forms/RPCFactory.h"
#include "backend/identity/AppleSignInManager.h"
#include "backend/identity/FacebookQueryBuilder.h"
#include "backend/rpc/GameServerCalls.h"
#include "backend/rpc/RpcCommandsTester.h"
#include "backend/rpc/ServerDemands.h"
#include "backend/transport/LocalTransport.h"
#include "base/Record.h"
#include "core/formats/QueryString.h"
#include "player/profile/Profile.h"
#include "protocol/forms/FormPost.h"
#include "protocol/rpc/Commands.h"
#include "protocol/rpc/Social.h"
#include "support/game/Playing.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

using RPC::ResultType;
using testing::ElementsAre;

// Answers as the test says.
class ScriptedTransport : public base::Service, public ITransport {
public:
    // Records the request before waiting a frame, so requests already counts it while its answer
    // is pending. answer is called after that frame: it must be set by then, and whatever it
    // captures must still be alive.
    base::Async<HttpReply> Send(HttpRequest request, double) override {
        requests.push_back(request);
        co_await base::NextFrame();
        co_return answer(request);
    }
    std::function<HttpReply(const HttpRequest&)> answer;
    std::vector<HttpRequest> requests;
};

// Tests that call only Start reach the real server through the game's own services. After
// StartWithScriptedServer those services stay as they are, and the test goes through commands and
// forms instead, whose requests end in transport.
class RpcClientsTest : public Playing {
protected:
    // Ends the game in the destructor's body, which runs before the members below are destroyed.
    ~RpcClientsTest() override { launcher.reset(); }

    template <class T>
    T Await(base::Async<T> work) {
        // Work that takes too long is reported as a failed expectation, which does not end the
        // test, so Get is called in either case.
        EXPECT_TRUE(WaitUntil([&] { return work.IsDone(); }, 12));
        return work.Get();
    }
    // For requests that the server answers with JSON, because Result is dereferenced without a
    // look at Success. Tests that expect failures await the RPCResponse themselves.
    base::Json Post(RPCRequest request) { return *Await(Service<RPCService>()->Send(std::move(request))).Result; }

    // Clients of the test's own, in front of the game's.
    void StartWithScriptedServer() {
        // The game has to run first, since the last step needs its context.
        Start();
        own.AddServiceToRegister<ITransport>(transport);
        own.AddServiceToRegister<RpcComm>(std::make_shared<RpcComm>());
        own.AddServiceToRegister<RpcCommandManager>(commands);
        own.AddServiceToRegister<RPCService>(forms);
        own.RegisterContext(&launcher->Game().GameContext());
    }
    // The data stays a string inside the outer JSON, so the checksum covers exactly the characters
    // that are sent and not an object that is written out anew.
    static HttpReply Signed(const std::string& data) {
        return {200,
                base::Json{{"data", data}, {"cksum", FormPost::Checksum(*engine::Asset<GameSettings>("Game"), data)}}
                    .dump()};
    }

    std::shared_ptr<ScriptedTransport> transport = std::make_shared<ScriptedTransport>();
    std::shared_ptr<RpcCommandManager> commands = std::make_shared<RpcCommandManager>();
    std::shared_ptr<RPCService> forms = std::make_shared<RPCService>();
    // Declared last and so destroyed first, while the fixture still holds the services that were
    // added to it.
    RigwellContext own;
};

TEST_F(RpcClientsTest, EveryCommandGoesThereAndBack) {
    Start();
    std::vector<base::Async<RpcCommandManager::Record>> sent;
    for (const RPC::CommandInfo& command : RPC::AllCommands()) {
        // Every command is added before the first answer is awaited, so none depends on an earlier
        // one having come back.
        sent.push_back(Service<RpcCommandManager>()->Add(base::Create<RPC::CommandBase>(*command.record)));
    }
    std::vector<std::string_view> refused;
    for (const auto& one : sent) {
        const auto answer = Await(one);
        // Collecting names instead of counting makes a failure say which command was refused. The
        // names come in the order of AllCommands, and ElementsAre compares that order too.
        if (!answer->IsStatus(ResultType::Success)) refused.push_back(RPC::FindCommand(*answer)->name);
    }
    EXPECT_THAT(refused, ElementsAre("LoadAppleDataCommand", "ParticipateInLotteryCommand"))
        << "nothing is stored, and no event named";

    RPC::ParticipateInLottery entry;
    RPC::GetLotteryParticipation question;
    entry.EventId = question.EventId = "spring";
    // The same question is asked before and after the entry, so the second answer can be put down
    // to the entry.
    EXPECT_FALSE(Await(Service<RpcCommandManager>()->Send(question)).HasParticipated);
    Await(Service<RpcCommandManager>()->Send(entry));
    EXPECT_TRUE(Await(Service<RpcCommandManager>()->Send(question)).HasParticipated);
}

TEST_F(RpcClientsTest, EachCommandEndsOnceWhateverTheReply) {
    support::ExpectError("RpcComm error");
    support::ExpectError("Command [ResumeCommand] exception");
    StartWithScriptedServer();
    // Bound by reference, because the events are counted only after all the cases have run.
    const auto& syncs = Hear<ForceSyncEvent>();
    using Reply = RPC::CommandBatch;
    // Returns a reference into the reply, so that a case can reset or overwrite the status in
    // place.
    const auto status = [](Reply& reply) -> auto& { return reply.Commands.at("ResumeCommand")->ResponseStatus; };
    const RPC::Response mustSync{.Status = ResultType::RpcException,
                                 .ErrorCode = RPC::ServerError::ServerErrorForceSync};
    // The defaults describe a reply that arrives with HTTP 200 but cannot be used, which must end
    // the command as NoInternet. A case names an outcome or an HTTP status only where it differs
    // from that.
    const struct {
        const char* what;
        std::function<void(Reply&)> change;
        ResultType outcome = ResultType::NoInternet;
        int http = 200;
    } cases[] = {
        {"all is well", [](Reply&) {}, ResultType::Success},
        {"a refused request", [](Reply&) {}, ResultType::NoInternet, 403},
        {"a broken server", [](Reply&) {}, ResultType::NoInternet, 503},
        {"left out", [](Reply& reply) { reply.Commands.clear(); }},
        {"no record", [](Reply& reply) { reply.Commands["ResumeCommand"] = nullptr; }},
        {"no status", [&](Reply& reply) { status(reply).reset(); }},
        {"an unknown status", [&](Reply& reply) { status(reply)->Status = ResultType(9); }},
        {"another record",
         [&](Reply& reply) {
             // The new record takes over the successful status, so its type is the only thing
             // wrong with it.
             auto other = std::make_shared<RPC::Logout>();
             other->ResponseStatus = status(reply);
             reply.Commands["ResumeCommand"] = other;
         }},
        {"an envelope without status", [](Reply& reply) { reply.ResponseStatus.reset(); }},
        {"a failed batch", [](Reply& reply) { reply.ResponseStatus->Status = ResultType::Failure; },
         ResultType::Failure},
        {"a sync for the batch", [&](Reply& reply) { reply.ResponseStatus = status(reply) = mustSync; }},
        {"a sync for the command", [&](Reply& reply) { status(reply) = mustSync; }},
    };
    for (const auto& one : cases) {
        transport->answer = [&](const HttpRequest& request) {
            // The good reply is the sent batch itself, marked as successful both in the envelope
            // and in the command. The case then changes it, so whatever goes wrong is due to that
            // one change.
            Reply reply = RPC::ReadBatch(request.body);
            reply.ResponseStatus = status(reply) = RPC::Response{.Status = ResultType::Success};
            one.change(reply);
            return HttpReply{one.http, base::Encode(reply)};
        };
        EXPECT_TRUE(Await(commands->Send(RPC::Resume())).IsStatus(one.outcome)) << one.what;
    }
    EXPECT_EQ(transport->requests.size(), std::size(cases)) << "none is sent again";
    // The batch case carries the sync in the envelope and in the command, yet must raise one
    // event. With the one from the command case that makes 1 + 1 = 2.
    EXPECT_EQ(syncs.size(), 2u);
}

TEST_F(RpcClientsTest, ABatchHasOneCommandOfEachName) {
    StartWithScriptedServer();
    // An empty reply is enough, since only the requests are looked at.
    transport->answer = [](const HttpRequest&) { return HttpReply(); };
    commands->Send(RPC::Resume());
    const auto second = commands->Send(RPC::Resume());
    commands->Send(RPC::LeavingApp());
    // The second Resume travels in the later batch, so once it is answered both requests have been
    // recorded.
    Await(second);
    ASSERT_EQ(transport->requests.size(), 2u);
    EXPECT_EQ(transport->requests[0].method + transport->requests[0].path, "PUT/rpc/v2");
    // These two are the first Resume and LeavingApp. The second Resume cannot join a batch that
    // already holds its name, while LeavingApp still can, although it was sent last.
    EXPECT_EQ(RPC::ReadBatch(transport->requests[0].body).Commands.size(), 2u);
}

TEST_F(RpcClientsTest, EachFormRequestIsAnsweredAndABadChecksumStopsNothing) {
    support::ExpectError("Missmaching checksum");
    StartWithScriptedServer();
    // success tells whether the reply could be used, and status what it reported. The unsigned
    // text NoInternet is thus a success with the status NoInternet, and an error inside a signed
    // answer still gives Success. The two replies around {} differ only in their checksum and end
    // alike, so the checksum does not decide the result.
    const struct {
        HttpReply reply;
        bool success;
        ResultType status = ResultType::NoInternet;
    } cases[] = {
        {{}, false},
        {{200, "<html>"}, false},
        {{200, R"({"data": "{}", "cksum": "00"})"}, false},
        {Signed("{}"), false},
        {{200, R"({"data": "NoInternet"})"}, true},
        {Signed(R"({"checkVideoWatched": {"error": "anything else"}})"), true, ResultType::Success},
    };
    for (const auto& one : cases) {
        transport->answer = [&](const HttpRequest&) { return one.reply; };
        const RPCResponse response = Await(forms->Send(RPCFactory::ValidateAdWatched("film")));
        EXPECT_EQ(std::pair(response.Success, response.Status), std::pair(one.success, one.status)) << one.reply.body;
    }

    // Forgets the requests of the cases above, so that only the posts of ExecuteRequests are
    // compared.
    transport->requests.clear();
    // The second profile takes the place of this one before anything is sent. Whoever waits for
    // the first is still answered, with a failure, instead of waiting forever.
    const auto replaced = forms->AddRequest(RPCFactory::UpdateProfile("old"));
    forms->AddRequest(RPCFactory::UpdateProfile("new"));
    forms->AddRequest(RPCFactory::GetUserScore());
    // Equal score requests do not replace each other. A post holds one call of each name, so this
    // one goes into a second post.
    forms->AddRequest(RPCFactory::GetUserScore());
    Await(forms->ExecuteRequests());
    EXPECT_FALSE(Await(replaced).Success);
    std::vector<std::string> posts;
    for (const auto& post : transport->requests)
        posts.push_back(base::ParseJson(FromQueryString(post.body)["data"])["rpc"].dump());
    EXPECT_THAT(posts, ElementsAre(R"({"user.updateProfile":{"profile":"new"},"leaderboard.getUserScore":null})",
                                   R"({"leaderboard.getUserScore":null})"));
}

TEST_F(RpcClientsTest, TheServerKeepsLikesMailAndWatchedFilms) {
    Start();
    // Read beforehand and compared as a difference, so the test does not depend on the count a
    // building starts with.
    const int likes = Post(RPCFactory::GetAllLikeInfo({"tower"}))["data"]["like_count"]["tower"];
    // The first list holds the likes and the second the likes taken back. The tower stands in the
    // list twice but counts once, and the bridge does not appear among the liked ones.
    Post(RPCFactory::StoreLikeState({"tower", "tower", "bridge"}, {"bridge"}));
    base::Json info = Post(RPCFactory::GetAllLikeInfo({"tower", "bridge"}))["data"];
    EXPECT_EQ(info["like_count"]["tower"], likes + 1);
    EXPECT_EQ(info["like_info"].dump(), R"(["tower"])");

    const std::string me = Service<BrainCloudManager>()->ProfileId();
    // The 5 is how long this mail lasts, which is why the inbox is empty after Wait(6). Mail to a
    // second receiver in the same call does not keep mine from arriving.
    Post(RPCFactory::SendEvents("GiftRequest", {{me, {{"title", "Please"}}}, {"nobody", base::Json::object()}}, 5,
                                "INBOX"));
    Post(RPCFactory::AddFriendRequest(me));
    // The longer event type picks out one kind of mail. The gift request lies in the same inbox
    // but is not among the results, while plain INBOX finds it further down.
    base::Json mail = Post(RPCFactory::GetInbox("INBOX.FriendshipRequestedEvent", false));
    ASSERT_EQ(mail.size(), 1u);
    EXPECT_EQ(mail[0]["from_name"], Service<Profile>()->Name());
    Post(RPCFactory::RemoveEvents({mail[0]["uid"]}));
    EXPECT_EQ(Post(RPCFactory::GetInbox("INBOX", false))[0]["title"], "Please");
    Wait(6);
    EXPECT_TRUE(Post(RPCFactory::GetInbox("INBOX", false)).empty());
    // The content for the second receiver is a number instead of an object, and the call must
    // still be answered with an object.
    EXPECT_TRUE(
        Post(RPCFactory::SendEvents("Invite", {{me, base::Json::object()}, {"other", 5}}, 60, "INBOX")).is_object());

    Await(Service<IAdRewardServer>()->ReportWatchedVideo(Service<MultiDevice>()->GetUserId()));
    // The one report names no film, so the first film that asks takes it. Asking again for that
    // film stays true, even after another film has been turned down.
    for (const auto& [film, isConfirmed] : {std::pair("one", true), {"one", true}, {"another", false}, {"one", true}})
        EXPECT_EQ(Post(RPCFactory::ValidateAdWatched(film))["watched"], isConfirmed) << film;
}

TEST_F(RpcClientsTest, TheServerRefusesForgedFormsAndStrangers) {
    Start();
    const auto transportOfGame = Service<ITransport>();
    // The uid belongs to nobody who has signed in.
    const std::string data = R"({"rpc": {"social.getInbox": {"event_type": "INBOX"}}, "payload": {"uid": "stranger"}})";
    const auto post = [&](const std::string& checksum) {
        return Await(transportOfGame->Send(
            {.path = FormPost::Path, .body = ToQueryString({{"data", data}, {"cksum", checksum}})}));
    };
    EXPECT_EQ(post("00").status, 400);
    // With the right checksum the same data gets past the first check and is refused for its
    // missing session, so the two refusals are independent.
    EXPECT_THAT(post(FormPost::Checksum(*engine::Asset<GameSettings>("Game"), data)).body,
                testing::HasSubstr("no session"));
    EXPECT_EQ(Await(transportOfGame->Send({.method = "PUT", .path = RPC::BatchPath, .body = "junk"})).status, 400);
}

TEST_F(RpcClientsTest, ThePlatformsSignInComesBackFromTheServerWithoutItsToken) {
    Start();
    // The second manager has not seen the first one's login, so it has to find its way from what
    // was stored.
    AppleSignInManager first(launcher->Game().GameContext()), later(launcher->Game().GameContext());
    const std::string id = first.Login();
    EXPECT_THAT(Service<Preferences>()->GetString("APPLE_DATA_" + id),
                testing::Not(testing::HasSubstr(*first.GetPlatformToken())));
    // Gives the data time to reach the server, because the local copy is deleted next and the last
    // part of the test needs it back.
    Wait(0.5);
    Service<Preferences>()->DeleteKey("APPLE_DATA_" + id);

    Network::IsOnline = false;
    EXPECT_TRUE(Await(later.TryAutoLogin()));
    EXPECT_FALSE(Service<Preferences>()->HasKey("APPLE_DATA_" + id)) << "what stands in offline is not kept";
    Network::IsOnline = true;
    EXPECT_TRUE(Await(later.TryAutoLogin()) && later.TryLoadProfileInfo());
    EXPECT_EQ(Service<Profile>()->Data().AppleId, id);
    EXPECT_EQ(Service<Profile>()->Data().AppleGivenName, "Robin");
}

TEST_F(RpcClientsTest, TheSampleScriptRunsToItsEnd) {
    Start();
    int answered = 0, refused = 0;
    Service<RpcCommandManager>()->AfterCommandReceived.Add([&](const RPC::CommandBase& command) {
        // Counts every answer before looking at its result, so the refused ones are part of
        // answered too: 6 of 33.
        answered++;
        refused += command.IsFailure();
    });
    Play("rpcs tools/rpc/sample.rpcs; wait 0.2");
    EXPECT_EQ(answered, 3 * (2 + 3 * 3));
    EXPECT_EQ(refused, 2 * 3) << "two of the users have no account, so they enter no lottery";
}

TEST(TesterScript, ReadsArgumentsAndRefusesWhatIsMalformed) {
    const std::string head = "user_ids:[\"a\", \"b\"]\nloop_sequence:{\"numberofsteps\": 3}\n";
    // Only plain digits, decimals and a lower-case true change their type: 007 becomes the integer
    // 7 and 1.5 a float, whereas -1, the empty value and True stay text.
    const auto script = TesterScript::Parse(head + "SendHelpCommand:[a:007,b:-1,c:1.5,d:,e:true,f:True]");
    using Argument = TesterScript::Argument;
    EXPECT_EQ(script.LoopSequence.commands.at(0).arguments, (std::vector<Argument>{7, "-1", 1.5f, "", true, "True"}));
    // Two users times three steps.
    EXPECT_EQ(script.TotalSteps(), 6);
    // The number with eleven digits does not fit into 32 bits and is refused, whereas -1 above is
    // kept as text. The last two lack parts of the head.
    for (const std::string& wrong :
         {head + "ResumeCommand: []", head + "ResumeCommand:[a:1,]", head + "\n",
          head + "ResumeCommand:[a:99999999999]", std::string("ResumeCommand:[]"), std::string("user_ids:[]")}) {
        EXPECT_THROW(TesterScript::Parse(wrong), base::BadData) << wrong;
    }
}

TEST(FacebookQueryBuilder, JoinsFieldsAndEscapesTheToken) {
    EXPECT_EQ(FacebookQueryBuilder().My().Fields().Id().Name().EndBuilding(), "me?fields=id,name");
    // An unescaped & would end the token and begin another parameter.
    EXPECT_EQ(FacebookQueryBuilder().Friends().Fields().Id().AccessToken("a&b").EndBuilding(),
              "me/friends?fields=id&access_token=a%26b");
}

}  // namespace

}  // namespace Zelk
