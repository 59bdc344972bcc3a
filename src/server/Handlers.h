#pragma once

#include "base/Registry.h"
#include "protocol/backend/Envelope.h"
#include "protocol/json/JsonConvertExtensions.h"
#include "server/Call.h"

// The lines by which a feature adds to the server. They stand inside namespace Zelk::server; README.md has an example.

// Answers a script or an operation of the backend, for a player who has a session:
//     BCStealResponseData Steal(Call& call, const BCStealData& body);       or void, if the result is BCNothing
//     SERVER_CALL(Backend::Steal, Steal);
// To refuse, throw BackendError(400, reason, "why"); for what an honest game may run into, see OrdinaryRefusals.h.
#define SERVER_CALL(endpoint, Function) REGISTER(CallHandler, (endpoint).Path(), CallHandler::Of<endpoint, Function>())

// Answers anything else: SERVER_ROUTE("POST /rpc", AnswerBatch). A path that ends in "/" takes all that begin with it.
// A second function may refuse a request whose body has not come yet; if it has no objection, it returns {}.
#define SERVER_ROUTE(methodAndPath, ...) REGISTER(Route, methodAndPath, {__VA_ARGS__})

// Runs once for each file, by name and then by number. Players' files have been through all that has landed, so it is
// never changed, nor is its name: to change a table, add "teams 2", and then the line that a test asks for. An earlier
// release may get the file back and fills whole rows, so a new column is better off in a table of its own.
#define SERVER_TABLES(name, sql) REGISTER(Tables, name, {Sql::ForTables(sql)})

// A guest who signs in for the first time gets a new account, and what is theirs goes along. So each column that names
// a player says, below the tables, what becomes of the guest's rows; a test finds those that say nothing.
//     GOES_ALONG(races, profile_id);
//     IS_COPIED(operator_gifts, profile_id, "id, name, amount");   the guest's save goes by them, wherever it lives on
//     STAYS_BEHIND(sessions, profile_id);
// What was paid for, PAID_FOR(orders, profile_id), comes into any account, also an older one.
#define GOES_ALONG(table, column) \
    REGISTER(PlayersRows, #table "." #column, {SQL_TO_MOVE_ROWS_(table, column), PlayersRows::NewAccount})
#define PAID_FOR(table, column) \
    REGISTER(PlayersRows, #table "." #column, {SQL_TO_MOVE_ROWS_(table, column), PlayersRows::AnyAccount})
#define IS_COPIED(table, column, others)                                                                          \
    REGISTER(PlayersRows, #table "." #column,                                                                     \
             {"INSERT OR IGNORE INTO " #table " (" #column ", " others ") SELECT ?1, " others " FROM " #table     \
              " WHERE " #column " = ?2 AND (" others ") NOT IN (SELECT " others " FROM " #table " WHERE " #column \
              " = ?1) ORDER BY rowid",                                                                            \
              PlayersRows::AccountOfSave})
#define STAYS_BEHIND(table, column) REGISTER(PlayersRows, #table "." #column, {"", PlayersRows::NoAccount})
#define SQL_TO_MOVE_ROWS_(table, column) "UPDATE OR IGNORE " #table " SET " #column " = ?1 WHERE " #column " = ?2"

// The clock of a machine is wrong at times, such as after a second system has set it. As soon as it is right again,
// what was written meanwhile is put right. So each column that holds a moment says, below the tables, what becomes of
// the rows whose moment lies ahead, or in older files before the first release; a test finds those that say nothing.
//     COUNTS_AS_NOW(team_members, joined_at);     somebody has done this
//     IS_TAKEN_BACK(weekly_ends_seen, week_end);  only the time has decided it, and may do so again
//     MAY_LIE_AHEAD(gift_links, ends_at);
//     IS_PUT_RIGHT(inbox, created_at, "…");       anything else, in SQL: ?1 is the first release, and ?2 is now
// They count milliseconds, unless a unit follows: COUNTS_AS_NOW(steal_watches, watched_until, std::chrono::seconds(1)).
#define COUNTS_AS_NOW(table, column, ...) \
    IS_PUT_RIGHT(table, column, "UPDATE " #table " SET " #column " = ?2" SQL_OF_WRONG_MOMENTS_(column), __VA_ARGS__)
#define IS_TAKEN_BACK(table, column, ...) \
    IS_PUT_RIGHT(table, column, "DELETE FROM " #table SQL_OF_WRONG_MOMENTS_(column), __VA_ARGS__)
#define MAY_LIE_AHEAD(table, column) IS_PUT_RIGHT(table, column, "")
#define IS_PUT_RIGHT(table, column, ...) REGISTER(StoredMoment, #table "." #column, {__VA_ARGS__})
#define SQL_OF_WRONG_MOMENTS_(column) " WHERE " #column " NOT BETWEEN ?1 AND ?2"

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

struct PlayersRows {
    Sql bring;  // from the guest ?2 to the account ?1
    // A new account gets the last three, an older one the last two if it is behind the guest, and else the last.
    enum { NoAccount, NewAccount, AccountOfSave, AnyAccount } into;
};

struct StoredMoment {
    Sql putRight;
    std::chrono::milliseconds unit{1};
};

struct SignInAddition {
    void (*add)(Call& call, BCAuthData& reply);
};

enum class PlayerMoment {
    SignedIn,
    GuestSucceeded,  // the sender's account is new and has got that guest's rows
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
