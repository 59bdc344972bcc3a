#pragma once

#include "config/Config.h"
#include "services/platform/NotificationCenter.h"
#include "services/platform/StandIns.h"
#include "support/game/Playing.h"

namespace Zelk {

// The whole game, and a list for what its handlers hear.
class OnTheDevice : public Playing {
protected:
    // What has come within a few frames, and since the last call.
    std::vector<std::string> Answers() {
        Step(10);
        return std::exchange(heard, {});
    }

    void Override(const std::string& table, const std::string& rows) {
        auto& config = dynamic_cast<Config&>(*Service<IConfig>());
        config.SetOverrides(ConfigOverrides::Source::LiveOps, {{table, rows}});
        config.TriggerOnConfigUpdated();
    }

    void Restart() {
        Play("restart");
        Step(2);
        ASSERT_TRUE(Arrive());
    }

    // Its value, once it has one.
    template <class T>
    T Await(base::Async<T> work) {
        EXPECT_TRUE(WaitUntil([&] { return work.IsDone(); }, 20));
        return work.Take();
    }

    std::vector<std::string> heard;
    std::map<std::string, std::string> lastArgument;
};

}  // namespace Zelk
