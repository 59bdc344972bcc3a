#pragma once

#include "base/Json.h"
#include "protocol/rpc/Core.h"
#include "server/Handlers.h"

// How a feature answers in the game server's two protocols. Their requests carry the user id, which opens the account
// as its password does, so call.Sender() works as for any call. A handler that throws has changed nothing, and the rest
// of its batch is still answered.

// Fills the reply's fields: void Enter(Call& call, RPC::ParticipateInLottery& command).
// A command without a handler succeeds with empty fields.
#define RPC_COMMAND(Record, Function) \
    REGISTER(RpcHandler, std::string(::base::ClassOf<Record>().Name()), RpcHandler::Of<Record, Function>())

// base::Json GetInbox(Call& call, const base::Json& parameters). A request without a handler gets an empty object.
#define FORM_REQUEST(name, Function) REGISTER(FormHandler, name, {Function})

// Fills more of the reply to a game that comes back to the front: void AddTrivia(Call& call, RPC::Resume& reply).
#define RESUME_ADDITION(Function) REGISTER(ResumeAddition, #Function, {Function})

namespace Zelk::server {

struct RpcHandler {
    void (*answer)(Call& call, RPC::CommandBase& command);

    template <class Record, auto Function>
    static RpcHandler Of() {
        return {[](Call& call, RPC::CommandBase& command) { Function(call, static_cast<Record&>(command)); }};
    }
};

struct FormHandler {
    base::Json (*answer)(Call& call, const base::Json& parameters);
};

struct ResumeAddition {
    void (*add)(Call& call, RPC::Resume& reply);
};

// The list of that name among a form request's parameters. Throws BadData unless it is a list of short texts.
std::vector<std::string> TextsOf(const base::Json& parameters, const char* name);

}  // namespace Zelk::server
