/*
 * Loads scripts of server commands from a folder and plays them through the game's
 * RpcCommandManager. RunScript parses one and starts a worker for each user id; the workers run
 * side by side and share the parsed script. Each worker builds its records from the script's
 * arguments by reflection, sends them one at a time under its user's id, and pauses in between.
 * Replies are not looked at, so only errors in the script or its preparation make a run fail.
 */
#include "backend/rpc/RpcCommandsTester.h"

#include "base/File.h"
#include "base/Json.h"
#include "base/Record.h"
#include "core/log/BDebug.h"
#include "player/IPlayerKeeper.h"
#include "player/Player.h"
#include "protocol/rpc/Commands.h"
#include "protocol/rpc/Core.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

constexpr const char* DefaultUid = "default_uid";
constexpr const char* DefaultSave = "default_save";

void Fill(const base::Member& field, void* record, const TesterScript::Argument& argument) {
    // An enum given as a number is written straight into the field as an int; an enum given as
    // text goes through the JSON reader like everything else.
    if (field.type->kind == base::Kind::Enum && std::holds_alternative<int>(argument)) {
        *static_cast<int*>(field.At(record)) = std::get<int>(argument);
        return;
    }
    base::JsonReader reader;
    reader.Read(std::visit([](const auto& value) { return base::Json(value); }, argument), *field.type,
                field.At(record));
    if (!reader.Errors().empty()) throw base::BadData(fmt::format("{}: {}", field.name, reader.Errors().front()));
}

}  // namespace

void RpcCommandsTester::Load(const std::filesystem::path& folder) {
    _scripts.clear();
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (file.path().extension() != ".rpcs") continue;
        const std::string fileName = file.path().filename(), name = fileName.substr(0, fileName.find('.'));
        // "sample.rpcs" and "sample.old.rpcs" both come down to "sample", so the second one found
        // is refused.
        if (HasScript(name)) throw base::BadData("two scripts are called " + name);
        _scripts[name] = file.path();
    }
}

std::vector<std::string> RpcCommandsTester::AllScriptNames() const {
    std::vector<std::string> names;
    for (const auto& [name, file] : _scripts) names.push_back(name);
    return names;
}

base::Async<> RpcCommandsTester::RunScript(std::string name) {
    const auto text = HasScript(name) ? base::ReadFile(_scripts.at(name)) : std::nullopt;
    if (!text) throw base::NotFound("Script " + name + " not found");
    // Shared ownership keeps the script alive for as long as any worker still reads it.
    const auto script = std::make_shared<const TesterScript>(TesterScript::Parse(*text));
    std::vector<base::Async<>> workers;
    for (const std::string& userId : script->UserIds) workers.push_back(Work(script, userId));
    auto all = base::All(workers);
    while (!all.IsDone()) {
        co_await base::Progress(all.GetProgress());
        co_await base::NextFrame();
    }
    // Already done by now; awaiting it passes on the failure of a worker.
    co_await all;
}

base::Async<> RpcCommandsTester::Work(std::shared_ptr<const TesterScript> script, std::string userId) {
    const auto queue = _context->Resolve<RpcCommandManager>();
    // An empty sender makes SendAll keep the user id of the game itself.
    const base::Text sender = userId.empty() || userId == DefaultUid ? base::Text() : base::Text(userId);
    // One user's part of the total: with 20 steps for 2 users it is 10, and after 3 commands this
    // worker reports 0.3.
    const float steps = float(script->TotalSteps()) / float(script->UserIds.size());
    int done = 0;
    // Round 0 is the initial sequence and the loop follows from round 1, hence the <=: 3 loop
    // steps make 4 rounds. A negative number leaves just the initial sequence.
    for (int round = 0; round <= std::max(0, script->LoopSequence.NumberOfSteps); round++) {
        const TesterScript::Sequence& sequence = round == 0 ? script->InitialSequence : script->LoopSequence;
        if (round > 0) co_await base::Seconds(sequence.PauseBetweenLoopSteps);
        for (const TesterScript::Command& command : sequence.commands) {
            const auto record = MakeRecord(command, userId);
            queue->SendAll();  // what the game itself has queued must not leave under another user's id
            // The queue has just been emptied, so the record is not stashed behind another of its
            // name and leaves with the SendAll below. Add also gives it the id that is logged
            // next.
            queue->Add(record);
            BDebug::Log(LogCat::Rpc, "Sending Command {} fingerprint {}", command.name, record->Id);
            queue->SendAll(sender);
            co_await base::Seconds(sequence.PauseBetweenCommands);
            co_await base::Progress(float(++done) / steps);
        }
    }
}

RpcCommandManager::Record RpcCommandsTester::MakeRecord(const TesterScript::Command& command,
                                                        const std::string& userId) const {
    // Relies on Parse having left out the commands that the game does not know.
    const RPC::CommandInfo& known = *RPC::FindCommand(command.name);
    RpcCommandManager::Record record = base::Create<RPC::CommandBase>(*known.record);
    auto* save = dynamic_cast<RPC::SaveGame*>(record.get());
    const bool isOptional = command.name == "ResumeCommand";
    if (command.arguments.size() < known.arguments.size() && !isOptional) {
        throw base::BadData(fmt::format("{} takes {} arguments", command.name, known.arguments.size()));
    }
    // Arguments beyond those the command takes are ignored.
    for (size_t place = 0; place < std::min(command.arguments.size(), known.arguments.size()); place++) {
        TesterScript::Argument argument = command.arguments[place];
        const auto* text = std::get_if<std::string>(&argument);
        // As the first argument of a save, the placeholder stands for the current player's encoded
        // data, which needs a player to be present.
        if (save && place == 0 && text && *text == DefaultSave) {
            const auto keeper = _context->Find<IPlayerKeeper>();
            if (!keeper) throw base::BadCall("Need to login to use SaveGameCommandV2");
            const std::string bytes = base::Encode(keeper->LocalPlayer()->PlayerDO());
            save->Data.emplace(bytes.begin(), bytes.end());
            continue;
        }
        // Lets one script line log in each user in turn: the worker for user "7" sends "7" here.
        if (text && *text == DefaultUid && command.name == "LoginCommand") argument = userId;
        // The cast to void* yields the address of the complete object, from which the field is
        // located; a pointer to the base class could differ from it. An argument without a
        // matching field is skipped.
        if (const auto* field = known.record->Find(known.arguments[place]))
            Fill(*field, dynamic_cast<void*>(record.get()), argument);
    }
    return record;
}

}  // namespace Zelk
