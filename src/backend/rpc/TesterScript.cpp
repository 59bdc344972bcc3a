/*
 * Turns the text of a script into user ids and two sequences of commands, one line at a time.
 * Parse remembers which sequence was named last and adds the commands that follow to it, so a
 * command before the first sequence is an error. Malformed text ends the parse with BadData, while
 * an unknown command is only logged and left out.
 */
#include "backend/rpc/RpcCommandsTester.h"
#include "base/Json.h"
#include "base/Numbers.h"
#include "protocol/rpc/Commands.h"

#include <nlohmann/json.hpp>
#include <strings.h>

#include <sstream>

namespace Zelk {

namespace {

std::pair<std::string, std::string> SplitAtColon(const std::string& text) {
    const size_t colon = text.find(':');
    if (colon == text.npos) throw base::BadData("Colon expected but not found in " + text);
    return {text.substr(0, colon), text.substr(colon + 1)};
}

template <class Number>
Number ReadNumber(const std::string& text) {
    if (const auto number = base::ToNumber<Number>(text)) return *number;
    throw base::BadData(text + " is no number");
}

TesterScript::Argument ReadArgument(const std::string& text) {
    // This test must come first: empty text has no character that is not a digit, and would go on
    // to be read as an int. After it "12" becomes an int, "1.5" a float and "true" a bool.
    if (text.empty()) return text;
    if (text.find_first_not_of("0123456789") == text.npos) return ReadNumber<int>(text);
    if (text.find('.') != text.npos) return ReadNumber<float>(text);
    if (text == "true" || text == "false") return text == "true";
    return text;
}

std::vector<TesterScript::Argument> ReadArguments(const std::string& list) {
    if (list == "[]") return {};
    if (!list.starts_with('[') || !list.ends_with(']')) {
        throw base::BadData("Command params list should start with [ and end with ]");
    }
    std::vector<TesterScript::Argument> arguments;
    // The added comma makes an empty last piece count: "[a:1,]" yields "a:1" and "", and the
    // second throws for want of a colon.
    std::istringstream pieces(list.substr(1, list.size() - 2) + ",");
    for (std::string piece; std::getline(pieces, piece, ',');)
        arguments.push_back(ReadArgument(SplitAtColon(piece).second));
    return arguments;
}

TesterScript::Sequence ReadSequence(const std::string& parameters) {
    TesterScript::Sequence sequence;
    if (parameters.empty()) return sequence;
    const base::Json json = base::ParseJson(parameters);
    for (const auto& [key, value] : json.items()) {
        // Keys match in upper or lower case, unknown ones are ignored, and a setting that is not
        // named keeps its default.
        if (!strcasecmp(key.c_str(), "PauseBetweenCommands")) base::FromJson(value, sequence.PauseBetweenCommands);
        if (!strcasecmp(key.c_str(), "PauseBetweenLoopSteps")) base::FromJson(value, sequence.PauseBetweenLoopSteps);
        if (!strcasecmp(key.c_str(), "NumberOfSteps")) base::FromJson(value, sequence.NumberOfSteps);
    }
    return sequence;
}

}  // namespace

TesterScript TesterScript::Parse(const std::string& text) {
    TesterScript script;
    Sequence* current = nullptr;
    bool hasUsers = false;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        if (line.ends_with('\r')) line.pop_back();
        if (line.starts_with("user_ids")) {
            hasUsers = true;
            script.UserIds.clear();
            base::FromJson(base::ParseJson(SplitAtColon(line).second), script.UserIds);
        } else if (line.starts_with("initial_sequence") || line.starts_with("loop_sequence")) {
            // Naming a sequence again replaces it, along with the commands it had so far.
            current = line.starts_with("loop") ? &script.LoopSequence : &script.InitialSequence;
            *current = ReadSequence(SplitAtColon(line).second);
        } else if (!current) {
            throw base::BadData("There should be at least one sequence of commands");
        } else if (const auto [name, arguments] = SplitAtColon(line); RPC::FindCommand(name)) {
            // The arguments are read only once the command is known, so those of an unknown one
            // cannot throw.
            current->commands.push_back({name, ReadArguments(arguments)});
        } else {
            base::LogError("Command {} not found", name);
        }
    }
    // This waits for the last line because the ids may stand anywhere in the script.
    if (script.UserIds.empty()) {
        throw base::BadData(fmt::format("Script is not valid: user ids list is {}", hasUsers ? "empty" : "null"));
    }
    return script;
}

int64_t TesterScript::TotalSteps() const {
    // With 2 initial commands, 3 looped ones, 4 steps and 5 users the total is (2 + 3 * 4) * 5 =
    // 70. A negative number of steps counts as 0.
    const int64_t looped = std::ssize(LoopSequence.commands) * std::max(0, LoopSequence.NumberOfSteps);
    return (std::ssize(InitialSequence.commands) + looped) * std::ssize(UserIds);
}

}  // namespace Zelk
