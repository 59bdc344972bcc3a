#pragma once

#include "protocol/rpc/CommandBase.h"

#include <span>

namespace Zelk::RPC {

inline constexpr const char* BatchPath = "/rpc/v2";

// One command that a game can send.
struct CommandInfo {
    std::string_view name;  // on the wire; it does not follow from the record's
    const base::Class* record;
    // The fields that the arguments of a test script fill, by their places. An empty name passes one over.
    std::vector<std::string_view> arguments;
};

std::span<const CommandInfo> AllCommands();
const CommandInfo* FindCommand(std::string_view name);      // null if there is none
const CommandInfo* FindCommand(const CommandBase& record);  // null for a record that no command carries

}  // namespace Zelk::RPC
