/*
 * Keeps the player's variant for each A/B test, in memory and in the cache. UpdateAssignments
 * takes the service's list, also sets each pair as an attribute and stores changes;
 * ResetWithCachedAssignments brings back the stored ones. Both end by raising
 * OnAssignmentsChanged, even if nothing is new.
 */
#include "services/liveops/client/AbTestAssignmentManager.h"

#include "core/log/BDebug.h"
#include "services/liveops/client/DashboardText.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

constexpr const char* assignmentsDocument = "Assignments";

}  // namespace

void AbTestAssignmentManager::UpdateAssignments(const base::Json& variants) {
    // Starts from empty, so a test that is no longer listed disappears; the old map serves the
    // comparison below.
    const Assignments before = std::exchange(_assignments, {});
    for (const base::Json& variant : variants) {
        if (!variant.contains("abTestName") || !variant.contains("name")) {
            BDebug::Log(
                LogCat::Analytics,
                "Leanplum is not sending the proper Variants() data. Expected: abTestName and name, but received: {}",
                variant.dump());
            continue;
        }
        const std::string test = DashboardText::Of(variant["abTestName"]), name = DashboardText::Of(variant["name"]);
        if (test.empty() || name.empty()) continue;
        // If a test is listed twice, the later name wins.
        _assignments[test] = name;
        _attributes.SetAttribute(test, name);
    }
    // An unchanged list is not written again.
    if (_assignments != before) {
        const base::Json document(_assignments);
        BDebug::Log(LogCat::Analytics, "New Assignments: {}", document.dump());
        _cache.Set(assignmentsDocument, document);
    }
    OnAssignmentsChanged.Guarded();
}

void AbTestAssignmentManager::ResetWithCachedAssignments() {
    _assignments.clear();
    // Without a stored object the assignments stay empty. Attributes are not set here.
    if (const base::Json document = _cache.Get(assignmentsDocument); document.is_object()) {
        for (const auto& item : document.items()) {
            const std::string name = DashboardText::Of(item.value());
            if (!item.key().empty() && !name.empty()) _assignments[item.key()] = name;
        }
    }
    OnAssignmentsChanged.Guarded();
}

}  // namespace Zelk
