/*
 * Watches the items that are locked by a Match3Level row and reports those that a won level opens.
 * CollectLocked fills the list at Init and again after each rebuild of the lock index.
 * OnLevelFinished takes the opened entries out of the list and then sends their events, so a later
 * win does not report the same entry again.
 */
#include "config/IConfig.h"
#include "config/tables/Map.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "logic/locks/ILockManager.h"
#include "player/LevelFinishedEvent.h"

namespace Zelk {

// Sends LockItemUnlockedEvent for what a win has opened.
class Match3LockListener : public base::Service {
public:
    void Init(IContext& context) {
        _config = context.Resolve<IConfig>();
        _locks = context.Resolve<ILockManager>();
        _messages = context.Resolve<MessageDispatcher>();
        _messages->AddListener(this, &Match3LockListener::OnLevelFinished);
        // Listens to the lock manager and not to the config, because this event fires after the
        // index is rebuilt; IsLocked then answers from the new rows.
        _locks->OnConfigUpdated.Add(this, &Match3LockListener::CollectLocked);
        CollectLocked();
    }

private:
    struct Waiting {
        std::string levelUid;
        LockItemUnlockedEvent item;
    };

    void CollectLocked() {
        _waiting.clear();
        for (const auto& [rowUid, row] : _config->Get<LockItemConfig>()) {
            if (row->ConditionType != "Match3Level") continue;
            const auto type = base::Parse<LockItemType>(row->ItemType).value_or(LockItemType::None);
            const std::string item(ILockManager::CleanUid(rowUid));
            const std::string& level = ILockManager::GetFirstArg(*row);
            if (type == LockItemType::None) {
                base::LogError("Please check category of {}", rowUid);
            } else if (_locks->IsLocked(item, type)) {
                _waiting.push_back({level, {item, type}});
            }
        }
    }

    void OnLevelFinished(const LevelFinishedEvent& level) {
        if (!level.isWin()) return;
        // An entry leaves only if its own level was won and the item is now open. A win that the
        // conditions cannot see yet leaves it waiting.
        const auto staysLocked = [&](const Waiting& lock) {
            return lock.levelUid != level.levelUid || _locks->IsLocked(lock.item.Uid, lock.item.LockItemType);
        };
        const auto firstOpened = std::stable_partition(_waiting.begin(), _waiting.end(), staysLocked);
        // Copied and erased before anything is sent: a listener that causes a config update would
        // make CollectLocked clear _waiting in the middle of the loop.
        const std::vector<Waiting> opened(firstOpened, _waiting.end());
        _waiting.erase(firstOpened, _waiting.end());
        for (const Waiting& lock : opened) _messages->TriggerEvent(lock.item);
    }

    base::Ref<IConfig> _config;
    base::Ref<ILockManager> _locks;
    base::Ref<MessageDispatcher> _messages;
    std::vector<Waiting> _waiting;
};

SERVICE(Match3LockListener).After("ILockManager");

// Conditions may ask any service, so this comes last. It runs again for a player who replaces this one.
static void ListenForUnlocks(IContext& context) { context.Resolve<Match3LockListener>()->Init(context); }
GAME_HOOK(PlayerServicesMade, Journey, ListenForUnlocks);

}  // namespace Zelk
