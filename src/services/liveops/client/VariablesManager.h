#pragma once

#include "services/liveops/LeanplumLiveOpsSetupSettings.h"
#include "services/liveops/client/LiveOpsCache.h"

namespace Zelk {

// Keeps the groups of remote variables: first as the user's cache has them, then as the service sends them. A group's
// observer is told when its content has really changed.
class VariablesManager : public base::Object {
public:
    VariablesManager(ILiveOpsService& service, LiveOpsCache& cache);

    // Of two with the same name the first counts.
    void RegisterCustomVarGroup(CustomVarGroup group);
    // For the start and for another user. A group of which nothing is stored becomes empty.
    void ResetWithCachedValues();

private:
    struct Group {
        CustomVarGroup declaration;
        GroupData data;
    };

    void OnGroupChanged(const std::string& name);
    static void Replace(Group& group, GroupData data);

    ILiveOpsService& _service;
    LiveOpsCache& _cache;
    base::OrderedMap<std::string, Group> _groups;
};

}  // namespace Zelk
