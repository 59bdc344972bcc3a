#pragma once

#include "services/liveops/client/LiveOpsCache.h"
#include "services/liveops/client/PlayerAttributesManager.h"

#include <map>

namespace Zelk {

// In which variant of each A/B test the user is. The service sees each as an attribute with the name of the test.
class AbTestAssignmentManager {
public:
    using Assignments = std::map<std::string, std::string>;

    AbTestAssignmentManager(LiveOpsCache& cache, PlayerAttributesManager& attributes)
        : _cache(cache), _attributes(attributes) {}

    void UpdateAssignments(const base::Json& variants);
    // For the start and for another user. There are none if none are stored.
    void ResetWithCachedAssignments();

    const Assignments& All() const { return _assignments; }
    base::Event<> OnAssignmentsChanged;

private:
    LiveOpsCache& _cache;
    PlayerAttributesManager& _attributes;
    Assignments _assignments;
};

}  // namespace Zelk
