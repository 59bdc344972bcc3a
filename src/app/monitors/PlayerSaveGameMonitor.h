#pragma once

#include "core/context/IContext.h"
#include "core/messages/MessageDispatcher.h"
#include "core/messages/SaveMessages.h"
#include "level/LevelMessages.h"
#include "logic/objectives/ObjectiveMessages.h"
#include "meta/sights/POIEntity.h"
#include "player/IPlayerManager.h"

namespace Zelk {

// Saves the player when something has happened that nobody wants to lose, so that the features need not think of it.
// A new message takes one line here.
class PlayerSaveGameMonitor : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override {
        _playerManager = context.Resolve<IPlayerManager>();
        _dispatcher = context.Resolve<MessageDispatcher>();
        SaveOn<UnlockedNewSetOfLevels>();
        SaveOn<LevelPlayStateChanged>();
        SaveOn<QuestCompletedEvent>();
        SaveOn<PoiEntityUnlockedEvent>();
        SaveOn<TutorialForceSaveEvent, &IPlayerManager::ForceSave>();
        SaveOn<GameEventRewardCollected, &IPlayerManager::ForceSave>();
        SaveOn<LeaderboardMadeDirty, &IPlayerManager::ForceSave>();
        SaveOn<LeagueChangeDone, &IPlayerManager::ForceSave>();
    }
    void ReleaseByContext(IContext&) override { _dispatcher->Unsubscribe(this); }

private:
    template <class Message, auto save = &IPlayerManager::Save>
    void SaveOn() {
        _dispatcher->AddListener(this, &PlayerSaveGameMonitor::Save<Message, save>);
    }
    template <class Message, auto save>
    void Save(const Message&) {
        (*_playerManager.*save)();
    }

    base::Ref<IPlayerManager> _playerManager;
    base::Ref<MessageDispatcher> _dispatcher;
};

}  // namespace Zelk
