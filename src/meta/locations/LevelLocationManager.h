#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"

namespace Zelk {

class ILevelsOrderingManager;
class ILocalizationManager;
class ILocationManager;
class ILockManager;
struct LocationConfig;

// The cities of the globe in their order, for the panels that list them.
class LevelLocationManager : public base::Service, public IContextInitializable {
public:
    using Row = std::shared_ptr<const LocationConfig>;
    void InitializeByContext(IContext& context) override;

    std::vector<Row> GetAccessibleLocations() const;  // without those that are coming soon
    // The city and about two more around it, as far as they may be examined.
    std::vector<Row> GetNeighbourLocations(const std::string& locationUid) const;
    Row GetPrevLocation(const std::string& locationUid) const;                    // null for the first
    std::string GetFinishPrevLocationText(const std::string& locationUid) const;  // empty for the first
    bool IsAllowedForExamination(const std::string& locationUid) const;
    int GetLevelsNumber(const std::string& locationUid) const;
    int GetPassedLevelsNumber(const std::string& locationUid) const;

private:
    std::vector<Row> OrderedLocations() const;

    base::Ref<IConfig> _config;
    base::Ref<ILocationManager> _locationManager;
    base::Ref<ILockManager> _lockManager;
    base::Ref<ILocalizationManager> _localization;
    base::Ref<ILevelsOrderingManager> _ordering;
};

// The city that stands after all others, for those that are still to come.
namespace DummyLocationGenerator {
inline constexpr const char *DummyLocationUid = "dummy_location", *DummyLocationName = "DUMMY_LOCATION_NAME",
                            *DummyLocationDesc = "DUMMY_LOCATION_DESC";
LevelLocationManager::Row GenerateDummy();
bool IsDummy(const LocationConfig& location);
}  // namespace DummyLocationGenerator

}  // namespace Zelk
