// The game server's two addresses: batches of binary commands, and forms.
#include "base/Record.h"
#include "core/formats/QueryString.h"
#include "protocol/forms/FormPost.h"
#include "protocol/rpc/Commands.h"
#include "server/accounts/Accounts.h"
#include "server/rpc/Demands.h"
#include "server/rpc/RpcHandlers.h"

#include <nlohmann/json.hpp>

namespace Zelk::server {

namespace {

constexpr size_t mostRequests = 100;  // of a form

// False for somebody who has not signed in yet, as at a first start.
bool Recognise(Call& call, std::string_view userId) {
    const auto person = Accounts::FindByUserId(call, userId);
    call.SetSender(person ? person->profileId : "");
    return person.has_value();
}

// One request of a batch. Returns why it was refused, and then nothing of it stays.
std::optional<std::string> Attempt(Call& call, const std::function<void()>& answer) {
    std::optional<std::string> refusal;
    call.db.Run("SAVEPOINT request");
    try {
        answer();
    } catch (const BackendError& error) {
        refusal = error.what();
    } catch (const base::BadData& error) {
        refusal = error.what();
    } catch (const base::Json::exception&) {
        refusal = "a parameter is missing or of the wrong kind";
    }
    // ROLLBACK TO undoes the request's changes but leaves the savepoint open, so RELEASE has to
    // follow in both cases. Without it the next request's savepoint would lie inside this one.
    if (refusal) call.db.Run("ROLLBACK TO request");
    call.db.Run("RELEASE request");
    return refusal;
}

RPC::Response AnswerCommand(Call& call, const std::string& name, RPC::CommandBase& command) {
    const auto refusal = Attempt(call, [&] {
        const RPC::CommandInfo* known = RPC::FindCommand(command);
        // A known record that comes under another command's name is refused too, so the name and
        // the handler that runs belong together.
        if (!known || known->name != name) throw base::BadData("there is no such command");
        if (const auto* handler = base::Registry<RpcHandler>::Find(known->record->Name()))
            handler->answer(call, command);
    });
    if (refusal) return {.Status = RPC::ResultType::Failure, .Message = *refusal, .ServerTime = call.Seconds()};
    return {.Status = RPC::ResultType::Success, .ServerTime = call.Seconds()};
}

HttpReply AnswerBatch(Call& call) {
    RPC::CommandBatch batch = RPC::ReadBatch(call.request.body);
    if (!batch.Payload) throw base::BadData("the batch does not say who sends it");
    const bool isKnown = Recognise(call, batch.Payload->Uid.View());
    // The batch that was read is also the reply, so the sender's payload must go before it is
    // encoded. Recognise comes first because it reads the user id from there.
    batch.Payload.reset();
    RPC::Response outcome{.Status = RPC::ResultType::Success, .ServerTime = call.Seconds()};
    // A game that asks for its tables is about to log in anyway.
    const bool mustSync =
        isKnown && Demands::Take(call, Demands::ForceSync) && !batch.Commands.contains("LoadConfigsCommand");
    // Take stands before the look at the commands, so a batch with LoadConfigsCommand uses up the
    // demand too, though it is answered as usual.
    if (mustSync) {
        outcome.Status = RPC::ResultType::RpcException;
        outcome.ErrorCode = RPC::ServerError::ServerErrorForceSync;
    }
    for (auto& [name, command] : batch.Commands) {
        if (!command) throw base::BadData("a command has no record");
        // Under a forced sync no handler runs: three commands get three copies of the same
        // exception status.
        command->ResponseStatus = mustSync ? outcome : AnswerCommand(call, name, *command);
    }
    batch.ResponseStatus = outcome;
    return {200, base::Encode(batch)};
}

base::Json AnswerRequest(Call& call, const std::string& name, const base::Json& parameters) {
    base::Json result = base::Json::object();
    const auto* handler = base::Registry<FormHandler>::Find(name);
    if (!handler) return result;
    const auto refusal = Attempt(call, [&] { result = handler->answer(call, parameters); });
    return refusal ? base::Json{{"error", *refusal}} : result;
}

base::Json ReadForm(Call& call) {
    QueryArguments form = FromQueryString(call.request.body);
    // The checksum covers the text as it was sent, so it is compared before parsing; the same JSON
    // written anew could differ in its blanks.
    if (FormPost::Checksum(call.Settings(), form["data"]) != form["cksum"])
        throw base::BadData("the checksum is wrong");
    base::Json data = base::ParseJson(form["data"]);
    const auto hasObject = [&](const char* name) { return data.contains(name) && data[name].is_object(); };
    // The order matters: indexing the payload by a name throws if it is, say, a number, so it must
    // be known to be an object first. A missing uid reads as null and is refused.
    if (!hasObject("rpc") || !hasObject("payload") || !data["payload"]["uid"].is_string())
        throw base::BadData("the form has no requests or no sender");
    if (data["rpc"].size() > mostRequests) throw base::BadData("the form has too many requests");
    return data;
}

HttpReply AnswerForm(Call& call) {
    const base::Json form = ReadForm(call);
    const bool isKnown = Recognise(call, form["payload"]["uid"].get<std::string>());
    const char* demand = nullptr;
    // A form takes one demand at most. If both stand, this form ends the session, and the sync
    // waits for a later request.
    if (isKnown && Demands::Take(call, Demands::EndSession)) {
        demand = FormPost::ERROR_SESSIONENDED;
    } else if (isKnown && Demands::Take(call, Demands::ForceSync)) {
        demand = FormPost::ERROR_FORCESYNC;
    }
    base::Json results = base::Json::object();
    for (const auto& [name, parameters] : form["rpc"].items()) {
        results[name] = demand ? base::Json{{"error", demand}} : AnswerRequest(call, name, parameters);
    }
    // The results become a text first, because the checksum must cover the very text that the
    // outer object carries as a string. Broken UTF-8 would make dump throw, so bad bytes are
    // replaced.
    const std::string data = results.dump(-1, ' ', false, base::Json::error_handler_t::replace);
    return {200, base::Json{{"data", data}, {"cksum", FormPost::Checksum(call.Settings(), data)}}.dump()};
}

}  // namespace

SERVER_ROUTE(std::string("PUT ") + RPC::BatchPath, AnswerBatch);
SERVER_ROUTE(std::string("POST ") + FormPost::Path, AnswerForm);

std::vector<std::string> TextsOf(const base::Json& parameters, const char* name) {
    constexpr size_t mostTexts = 1000, longestText = 128;
    // A missing name or another kind of value throws a Json exception, which Attempt turns into a
    // refusal. Lengths are in bytes: 1000 texts of 128 bytes pass, a 1001st text or a 129th byte
    // does not.
    const auto texts = parameters.at(name).get<std::vector<std::string>>();
    const bool anyTooLong = std::ranges::any_of(texts, [](const auto& text) { return text.size() > longestText; });
    if (texts.size() > mostTexts || anyTooLong) throw base::BadData(fmt::format("'{}' is too long", name));
    return texts;
}

}  // namespace Zelk::server
