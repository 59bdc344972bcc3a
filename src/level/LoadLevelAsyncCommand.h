#pragma once

#include "core/commands/CommandBase.h"
#include "level/Level.h"

namespace Zelk {

// Makes a level the player's current one while the curtain is closed.
class LoadLevelAsyncCommand : public CommandBase {
public:
    explicit LoadLevelAsyncCommand(LevelRemoteData levelData) : _levelData(std::move(levelData)) {}
    int LeafCommandsCount() const override { return 0; }

protected:
    void CommandExecutionStart(IContext& context) override { FinishWith(Load(&context)); }

private:
    base::Async<> Load(IContext* context);
    LevelRemoteData _levelData;
};

// A level beside the road is played in its first stage, whatever the player has done in it before.
class LoadSideMapLevelAsyncCommand : public LoadLevelAsyncCommand {
public:
    explicit LoadSideMapLevelAsyncCommand(std::shared_ptr<const ProgressionLevelConfig> config)
        : LoadLevelAsyncCommand(LevelRemoteData::Fresh(std::move(config))) {}
};

}  // namespace Zelk
