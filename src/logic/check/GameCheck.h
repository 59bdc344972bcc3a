#pragma once

#include "base/Registry.h"
#include "config/IConfig.h"

// What the content compiler cannot judge, since only the whole game knows it. `mossgate --check` and a test run these.
//
// For a kind of name, which rules in any ContentRules.cpp may then ask for as Named{.ofGame = "screen"}:
//
//     NAME_CHECK("screen", [](const std::string& name) { if (…) throw base::BadData("there is no such screen"); });
//
// For anything else, such as rows against views:
//
//     static void CheckSceneViews(const IConfig& tables, std::vector<std::string>& mistakes) { … }
//     GAME_CHECK(CheckSceneViews);
#define NAME_CHECK(kind, ...) REGISTER(::Zelk::NameCheck, kind, {__VA_ARGS__})
#define GAME_CHECK(Function) REGISTER(::Zelk::GameCheck, #Function, {Function})

namespace Zelk {

struct Finding;

// All that the rules find in the tables. Names OfGame have been judged: only sound ones are left as such.
std::vector<Finding> JudgeTables(const IConfig& tables);

struct NameCheck {
    void (*check)(const std::string& name);
};

struct GameCheck {
    void (*check)(const IConfig& tables, std::vector<std::string>& mistakes);

    // One line for each mistake. Checks that read views need the Assets open.
    static std::vector<std::string> Run(const IConfig& tables);
};

}  // namespace Zelk
