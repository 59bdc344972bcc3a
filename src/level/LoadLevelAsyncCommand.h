#pragma once

#include "core/commands/CommandBase.h"
#include "level/Level.h"

namespace Zelk {

// Makes a level the player's current one while the curtain is closed.
class LoadLevelAsyncCommand : public CommandBase {
public:
    // As the player stands once the curtain is closed: he may come from another device then. If he has won it there,
    // the next one takes its place.
    LoadLevelAsyncCommand(std::string levelUid, bool isReplay) : _levelUid(std::move(levelUid)), _isReplay(isReplay) {}
    // With a state that is not the player's.
    explicit LoadLevelAsyncCommand(LevelRemoteData levelData) : _levelData(std::move(levelData)) {}
    int LeafCommandsCount() const override { return 0; }

protected:
    void CommandExecutionStart(IContext& context) override { FinishWith(Load(&context)); }

private:
    base::Async<> Load(IContext* context);
    std::string _levelUid;
    bool _isReplay = false;
    LevelRemoteData _levelData;
};

// A level beside the road is played in its first stage, whatever the player has done in it before.
class LoadSideMapLevelAsyncCommand : public LoadLevelAsyncCommand {
public:
    explicit LoadSideMapLevelAsyncCommand(std::shared_ptr<const ProgressionLevelConfig> config)
        : LoadLevelAsyncCommand(LevelRemoteData::Fresh(std::move(config))) {}
};

}  // namespace Zelk
