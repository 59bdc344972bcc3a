#pragma once

#include "core/CommandBase.h"

namespace Zelk {

// Makes a level the player's current one while the curtain is closed.
class LoadLevelAsyncCommand : public CommandBase {
public:
    explicit LoadLevelAsyncCommand(std::string levelUid) : _levelUid(std::move(levelUid)) {}
    int LeafCommandsCount() const override { return 0; }

protected:
    void CommandExecutionStart(IContext& context) override { FinishWith(Load(&context)); }

private:
    base::Async<> Load(IContext* context);
    std::string _levelUid;
};

}  // namespace Zelk
