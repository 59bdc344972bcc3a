/*
 * Judges the config tables by what only the game's code knows, such as whether an expression
 * compiles and whether an action is registered. GameCheck::Run hands one list of mistakes to each
 * registered check in turn; CheckTables is one of them and copies its faults from JudgeTables.
 * That runs TablesCheck first, then passes each name left to the game to the NameCheck of its
 * kind, and turns a refused name into a fault.
 */
#include "logic/check/GameCheck.h"

#include "config/ConfigTable.h"
#include "config/rules/TablesCheck.h"
#include "logic/actions/SimpleAction.h"
#include "logic/bindings/LuaManager.h"
#include "logic/expressions/ExpressionCompiler.h"

namespace Zelk {

namespace {

// Compiling calls nothing, so no service needs to exist.
Operand CompileForCheck(std::string_view expression) {
    static const InfixExpressionEvaluator evaluator = LuaManager::MakeEvaluator();
    return CompileExpression(expression, evaluator.Functions());
}

void CheckStatements(const std::string& statements) {
    // For "a; ;b" the pieces are "a", a blank one that is skipped, and "b". Without a closing ";"
    // `end` becomes the size, so the next start lies past it and the loop ends.
    for (size_t start = 0, end = 0; start < statements.size(); start = end + 1) {
        end = std::min(statements.find(';', start), statements.size());
        if (statements.find_first_not_of(" \t\r\n", start) < end)
            CompileForCheck(statements.substr(start, end - start));
    }
}

void CheckActionName(const std::string& name) {
    if (!base::Registry<SimpleAction>::Find(name)) throw base::BadData("there is no such action");
}

// Empty if the game knows the name.
std::string WhatIsWrongWith(const Finding& named) {
    const NameCheck* judge = base::Registry<NameCheck>::Find(named.namedAs);
    // Thrown outside the try, so a kind without a NAME_CHECK stops the run instead of being listed
    // as a mistake in the tables.
    if (!judge) throw base::BadCall("there is no NAME_CHECK for " + named.namedAs);
    try {
        judge->check(named.text);
        return "";
    } catch (const base::BadData& error) {
        const std::string_view table = FindConfigTable(GetKey(*named.row))->Row().described().Name();
        // Drops the uid and the one sign after it; a place no longer than that gives an empty
        // field.
        const std::string field = named.place.substr(std::min(named.place.size(), named.uid.size() + 1));
        return fmt::format("For {} {} {} {} Condition:{} \n error {}", table, named.uid, field, named.text, named.text,
                           error.what());
    }
}

void CheckTables(const IConfig& tables, std::vector<std::string>& mistakes) {
    for (const Finding& finding : JudgeTables(tables))
        if (finding.kind == Finding::Kind::Fault) mistakes.push_back(finding.text);
}

}  // namespace

NAME_CHECK("condition", [](const std::string& text) { CompileForCheck(text); });
// A formula must also give a number, so a text result is refused here. A condition may have a
// result of any kind.
NAME_CHECK("formula", [](const std::string& text) { operations::ToNumber(CompileForCheck(text)); });
NAME_CHECK("statements", CheckStatements);
NAME_CHECK("action", CheckActionName);
GAME_CHECK(CheckTables);

std::vector<Finding> JudgeTables(const IConfig& tables) {
    std::vector<Finding> findings = TablesCheck::Run(tables);
    for (Finding& finding : findings) {
        // The content compiler tells the line instead.
        if (finding.kind == Finding::Kind::Fault && finding.text.find(finding.uid) == std::string::npos)
            finding.text = finding.place + ": " + finding.text;
        if (finding.kind != Finding::Kind::OfGame) continue;
        const std::string wrong = WhatIsWrongWith(finding);
        if (wrong.empty()) continue;
        finding.text = wrong;
        finding.kind = Finding::Kind::Fault;
    }
    return findings;
}

std::vector<std::string> GameCheck::Run(const IConfig& tables) {
    std::vector<std::string> mistakes;
    for (const auto& registered : base::Registry<GameCheck>::All()) registered.entry.check(tables, mistakes);
    return mistakes;
}

}  // namespace Zelk
