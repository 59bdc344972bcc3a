// A batch of the game server's commands, which game and server both take from outside.
#include "Fuzz.h"
#include "base/Record.h"
#include "protocol/rpc/Commands.h"

using namespace Zelk;

std::vector<std::string> fuzz::Seeds() {
    std::vector<std::string> seeds;
    for (const RPC::CommandInfo& command : RPC::AllCommands()) {
        RPC::CommandBatch batch;
        batch.Commands[std::string(command.name)] = base::Create<RPC::CommandBase>(*command.record);
        batch.Payload.emplace().Uid = "somebody";
        batch.ResponseStatus = RPC::Response{.Status = RPC::ResultType::Success, .Message = ""};
        seeds.push_back(base::Encode(batch));
    }
    return seeds;
}

void fuzz::Feed(std::string_view bytes) { RPC::ReadBatch(bytes); }
