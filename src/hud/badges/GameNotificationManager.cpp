/*
 * Builds the badge tree from the registered nodes and hands out references to its leaves and sums.
 * Features change leaves, and the sums follow through their subscriptions. The nodes are held by
 * pointer and never removed here, so a reference stays good while the maps grow.
 */
#include "hud/badges/GameNotificationManager.h"

#include "core/context/Services.h"
#include "core/log/BDebug.h"

namespace Zelk {

SERVICE(GameNotificationManager);

GameNotificationManager::GameNotificationManager() {
    // Two passes are needed: all sums must exist before linking, or Node would take a sum not yet
    // made for a missing leaf.
    const auto& nodes = base::Registry<BadgeNode>::All();
    for (const auto& node : nodes) {
        for (const std::string& sum : node.entry.countsIn) {
            if (!_sums.contains(sum)) _sums[sum] = std::make_unique<BaseNotifierAggregator>();
        }
    }
    for (const auto& node : nodes) {
        if (!_sums.contains(node.key)) _leaves[node.key] = std::make_unique<BaseNotifier>();
        for (const std::string& sum : node.entry.countsIn) _sums[sum]->AddDependency(Node(node.key));
    }
}

INotifierStatus& GameNotificationManager::Node(const std::string& name) {
    if (const auto* sum = _sums.Find(name)) return **sum;
    return Leaf(name);
}

BaseNotifier& GameNotificationManager::Leaf(const std::string& name) {
    // A sum is not among the leaves, so Leaf("Store") logs too and returns a separate counter that
    // the sum ignores. The new leaf is kept, so a name is logged only once.
    auto& leaf = _leaves[name];
    if (!leaf) {
        BDebug::LogError(LogCat::Notification, "Couldn't find named notifier: {} ", name);
        leaf = std::make_unique<BaseNotifier>();
    }
    return *leaf;
}

BaseNotifier& GameNotificationManager::EventLeaf(const std::string& eventUid) {
    auto& leaf = _eventLeaves[eventUid];
    if (!leaf) leaf = std::make_unique<BaseNotifier>();
    return *leaf;
}

BaseNotifier& GameNotificationManager::GetNamedNotifier(const std::string& name) {
    return name == "Settings" ? Leaf(NotifierType::SettingsNotifier) : Leaf(name);
}

INotifierStatus* GameNotificationManager::GetNotifierByStoreCategory(std::string_view categoryUid) {
    if (categoryUid == "featured") return &GetNotifierByType(NotifierType::FeaturedStore);
    if (categoryUid == "regular") return &GetNotifierByType(NotifierType::CoinsStore);
    return nullptr;
}

void GameNotificationManager::Reset() {
    // Leaves are set to zero, not erased, because widgets and sums still refer to them.
    for (const auto* leaves : {&_leaves, &_eventLeaves}) {
        for (const auto& [name, leaf] : *leaves) leaf->ResetNotifier();
    }
}

}  // namespace Zelk
