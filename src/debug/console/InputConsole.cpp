/*
 * Runs console lines through the handlers that CONSOLE_COMMAND registers. The first word picks the
 * handler, and the rest goes to it unsplit as one argument.
 */
#include "debug/console/InputConsole.h"

#include "base/Log.h"

#include <algorithm>

namespace Zelk {

namespace {

const ConsoleHandler* FindConsoleHandler(std::string word) {
    // Only the typed word is lowered, so names and aliases have to be registered in lower case.
    for (char& letter : word) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    for (const auto& registered : base::Registry<ConsoleHandler>::All()) {
        const ConsoleHandler& handler = registered.entry;
        if (handler.CommandName == word || std::ranges::count(handler.Aliases, word) > 0) return &handler;
    }
    return nullptr;
}

std::string ListConsoleCommands(const std::string&) {
    std::string lines = "--help\n-help\nhelp\n--?\n-?\n? : print list of commands";
    for (const auto& registered : base::Registry<ConsoleHandler>::All()) {
        const ConsoleHandler& handler = registered.entry;
        // A command with an empty help text stays out of the list, as "help" itself does; its
        // words open the list instead.
        if (!handler.Help.empty()) lines += "\n" + handler.CommandName + " " + handler.Help;
    }
    return lines;
}

}  // namespace

CONSOLE_COMMAND("help", "", ListConsoleCommands, {"--?", "-?", "?", "--help", "-help"});

std::vector<std::string> ExecuteConsoleLine(std::string inputText) {
    // For a line of blanks the search gives npos, and npos + 1 is 0, so everything is erased.
    inputText.erase(inputText.find_last_not_of(' ') + 1);
    if (inputText.empty()) return {};
    const size_t blank = inputText.find(' ');
    const ConsoleHandler* handler = FindConsoleHandler(inputText.substr(0, blank));
    if (!handler) {
        base::LogError("Unknown command: {}", inputText);
        return {};
    }
    // "actgo Door first" hands over "Door first".
    const std::string answer = handler->Handle(blank == inputText.npos ? "" : inputText.substr(blank + 1));
    if (answer.empty()) return {inputText};
    return {inputText, answer};
}

}  // namespace Zelk
