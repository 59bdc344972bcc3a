#pragma once

#include "base/Object.h"
#include "base/OrderedMap.h"
#include "base/Registry.h"

#include <string>
#include <vector>

// A command of the console, beside the code that it works on:
//
//     CONSOLE_COMMAND("coins", "[amount] : give coins", GiveCoins);
#define CONSOLE_COMMAND(word, ...) REGISTER(::Zelk::ConsoleHandler, word, {word, __VA_ARGS__})

namespace Zelk {

struct OpenConsoleClicked {};  // shows the console, or hides it

struct ConsoleHandler {
    std::string CommandName;
    std::string Help;                                    // what follows the name in the list of commands
    std::string (*Handle)(const std::string& argument);  // the answer; may be empty
    std::vector<std::string> Aliases;                    // other words for it
};

// Runs what is typed into the console, and returns the lines to show: the input and its answer. An unknown command is
// logged, and has none.
std::vector<std::string> ExecuteConsoleLine(std::string inputText);

}  // namespace Zelk
