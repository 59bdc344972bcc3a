#pragma once

#include "backend/rpc/RpcCommandManager.h"

#include <filesystem>
#include <variant>

namespace Zelk {

// Traffic for the game server, as a file NAME.rpcs has it; tools/rpc/sample.rpcs shows the form.
struct TesterScript {
    using Argument = std::variant<std::string, int, float, bool>;
    struct Command {
        std::string name;
        std::vector<Argument> arguments;
    };
    struct Sequence {
        float PauseBetweenCommands = 0, PauseBetweenLoopSteps = 0;  // seconds
        int NumberOfSteps = 0;
        std::vector<Command> commands;
    };

    // Throws BadData. A command that the game does not know is logged and left out.
    static TesterScript Parse(const std::string& text);
    int64_t TotalSteps() const;

    std::vector<std::string> UserIds;
    Sequence InitialSequence, LoopSequence;
};

// Plays such scripts through the game's own queue: each user sends the first sequence once, then the loop again and
// again, and never waits for a reply. In a play script: "rpcs tools/rpc/sample.rpcs".
class RpcCommandsTester : public base::Object {
public:
    explicit RpcCommandsTester(IContext& context) : _context(&context) {}

    // The scripts of that folder, by what stands before the first point of their names.
    void Load(const std::filesystem::path& folder);
    bool HasScript(const std::string& name) const { return _scripts.contains(name); }
    std::vector<std::string> AllScriptNames() const;

    // Its progress is the share of all users' commands that are sent. Fails where the script is wrong.
    base::Async<> RunScript(std::string name);

private:
    base::Async<> Work(std::shared_ptr<const TesterScript> script, std::string userId);
    RpcCommandManager::Record MakeRecord(const TesterScript::Command& command, const std::string& userId) const;

    base::Ref<IContext> _context;
    base::OrderedMap<std::string, std::filesystem::path> _scripts;
};

}  // namespace Zelk
