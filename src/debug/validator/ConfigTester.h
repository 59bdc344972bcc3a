#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "core/context/IContext.h"

namespace Zelk {

// Tries the tables as the game server has them now, beside the running game, which keeps its own. What is wrong goes to
// the log, and the answer is whether nothing was:
//
//     auto testing = ConfigTester::Test(context, ConfigTester::TestType::Asynchronous, {this, &Panel::ShowProgress});
//     const bool success = co_await testing;
//
// It always answers: a server that does not, or a check that breaks, is a finding as well. It also goes on when nobody
// waits any longer, so progress needs its target: a lambda is given as {this, [this](float share, auto& table) { … }}.
class ConfigTester {
public:
    enum class TestType {
        Asynchronous,  // loads every asset that the tables name, one after the other
        Synchronous,   // the rules of all tables and all their expressions, in one go
        Videos         // tries only whether the tables come
    };
    // How much of a table is done, from 0 to below 1, and its name.
    using Progress = base::Delegate<float, const std::string&>;

    static base::Async<bool> Test(IContext& game, TestType type, Progress progress = {});
};

}  // namespace Zelk
