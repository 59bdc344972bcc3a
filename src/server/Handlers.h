#pragma once

#include "base/Registry.h"
#include "protocol/backend/Envelope.h"
#include "protocol/json/JsonConvertExtensions.h"
#include "server/Call.h"

// The lines by which a feature adds to the server. They stand inside namespace Zelk::server; README.md has an example.

// Answers a script or an operation of the backend, for a player who has a session:
//     BCStealResponseData Steal(Call& call, const BCStealData& body);       or void, if the result is BCNothing
//     SERVER_CALL(Backend::Steal, Steal);
// To refuse, throw BackendError(400, reason, "why").
#define SERVER_CALL(endpoint, Function) REGISTER(CallHandler, (endpoint).Path(), CallHandler::Of<endpoint, Function>())

// Answers anything else: SERVER_ROUTE("POST /rpc", AnswerBatch). A path that ends in "/" takes all that begin with it.
// A second function may refuse a request whose body has not come yet; if it has no objection, it returns {}.
#define SERVER_ROUTE(methodAndPath, ...) REGISTER(Route, methodAndPath, {__VA_ARGS__})

// Runs once for each file, in the order of the names. To change a table that has been published, add "teams 2".
#define SERVER_TABLES(name, sql) REGISTER(Tables, name, {sql})

// Fills more of the reply to a sign-in: void AddTeam(Call& call, BCAuthData& reply).
#define SIGN_IN_ADDITION(Function) REGISTER(SignInAddition, #Function, {Function})

// Runs at a moment in the life of a player: void LeaveTeam(Call& call, const std::string& profileId).
#define SERVER_HOOK(Moment, Function) REGISTER(PlayerHook, #Moment " " #Function, {PlayerMoment::Moment, Function})

// For `tools/server NAME …` and the step `server NAME …` of a play script. The command gets as many words as
// `arguments` has, those in [brackets] perhaps not; the last one takes the rest of the line.
#define OPERATOR_COMMAND(name, arguments, help, Function) REGISTER(OperatorCommand, name, {arguments, help, Function})

namespace Zelk {
struct BCAuthData;
}

namespace Zelk::server {

struct Route {
    HttpReply (*answer)(Call& call);
    HttpReply (*refuse)(Call& call) = nullptr;
};

// Thrown by a route to undo what it has done and answer with this.
struct Refusal {
    HttpReply reply;
};

struct CallHandler {
    const EndpointInfo* endpoint;
    std::string (*answer)(Call& call);  // the result as JSON
    std::string (*sample)();            // a body with all its keys, for the fuzzer to start from

    template <const auto& endpoint, auto Function>
    static CallHandler Of() {
        return {&endpoint, [](Call& call) { return Answer<Function>(call, endpoint); },
                [] { return Sample(endpoint); }};
    }

private:
    template <class Body, class Result>
    static std::string Sample(const Endpoint<Body, Result>&) {
        return JsonConvertExtensions::SerializeObject(Body());
    }
    template <auto Function, class Body, class Result>
    static std::string Answer(Call& call, const Endpoint<Body, Result>&) {
        const Body body =
            call.request.body.empty() ? Body() : JsonConvertExtensions::DeserializeObject<Body>(call.request.body);
        if constexpr (std::is_same_v<Result, BCNothing>) {
            Function(call, body);
            return "{}";
        } else {
            return JsonConvertExtensions::SerializeObject<Result>(Function(call, body));
        }
    }
};

struct Tables {
    Sql sql;
};

struct SignInAddition {
    void (*add)(Call& call, BCAuthData& reply);
};

enum class PlayerMoment {
    SignedIn,
    GuestSignedIn,   // the sender is who that guest was, whichever of their saves survives
    GuestSucceeded,  // the sender's account is new and goes on with the save of that guest: copy what belongs to it
    GuestLeft,       // the sender had an account already, so that guest's places among others become free
    SaveStored,
    Polling,  // about once a second while the player listens for pushes: the time for made-up players to answer
    CameOnline,
    WentOffline,
    ProgressReset,
    Deleting,  // before the account goes; rows that refer to it with ON DELETE CASCADE need no hook
};

struct PlayerHook {
    PlayerMoment moment;
    void (*run)(Call& call, const std::string& profileId);
};

void RunHooks(PlayerMoment moment, Call& call, const std::string& profileId);

using Words = std::vector<std::string>;

struct OperatorCommand {
    std::string_view arguments, help;
    std::string (*run)(Call& call, const Words& arguments);
};

// Throws BadData if the word is none.
int WholeNumber(const std::string& word);

}  // namespace Zelk::server
