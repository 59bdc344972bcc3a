#pragma once

#include "core/IContext.h"
#include "core/MessageDispatcher.h"
#include "level/LevelMessages.h"
#include "player/IPlayerManager.h"

namespace Zelk {

// Saves the player when something has happened that nobody wants to lose, so that the features need not think of it.
// A new message takes one line here.
class PlayerSaveGameMonitor : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override {
        _playerManager = context.Resolve<IPlayerManager>();
        _dispatcher = context.Resolve<MessageDispatcher>();
        SaveOn<RemainingMovesChanged>();
        SaveOn<LevelPlayStateChanged>();
    }
    void ReleaseByContext(IContext&) override { _dispatcher->Unsubscribe(this); }

private:
    template <class Message>
    void SaveOn() {
        _dispatcher->AddListener(this, &PlayerSaveGameMonitor::Save<Message>);
    }
    template <class Message>
    void Save(const Message&) {
        _playerManager->Save();
    }

    base::Ref<IPlayerManager> _playerManager;
    base::Ref<MessageDispatcher> _dispatcher;
};

}  // namespace Zelk
