#pragma once

#include "core/commands/CommandBase.h"
#include "engine/scene/Template.h"

namespace Zelk {

// Whoever may hold a newer state of the player, from the server.
class IPlayerUpdater {
public:
    virtual ~IPlayerUpdater() = default;
    virtual base::Async<> TryUpdatePlayer() = 0;  // done at once if there is none
    // Whether there is one, as soon as that is known to a player who comes back to this device; a moment at most.
    virtual base::Async<bool> HasNewerPlayer() = 0;
};

// The player is replaced only behind a curtain. Fails with what goes wrong there.
class UpdatePlayerCommand : public CommandBase {
protected:
    void CommandExecutionStart(IContext& context) override;
};

// Loads a view while other commands run, and keeps it loaded as long as it lives.
class PreloadPrefabCommand : public CommandBase {
public:
    explicit PreloadPrefabCommand(std::string name);

protected:
    void CommandExecutionStart(IContext&) override { FinishWith(Load()); }

private:
    base::Async<> Load();

    std::string _name;
    engine::Asset<engine::Template> _loaded;
};

}  // namespace Zelk
