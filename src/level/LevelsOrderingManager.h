#pragma once

#include "base/OrderedMap.h"
#include "config/IConfig.h"
#include "config/tables/Match3.h"
#include "core/context/IContext.h"
#include "player/ILevelsOrderingManager.h"

#include <functional>

namespace Zelk {

struct LocationConfig;

// The grammar of level uids, and their order. "paris12" is the twelfth level of paris, "level7" the seventh of the main
// road, which has no location of its own.
class LevelsOrderingManager : public base::Service, public ILevelsOrderingManager, public IContextInitializable {
public:
    static constexpr const char* MainLevelPrefix = "level";
    using Row = std::shared_ptr<const ProgressionLevelConfig>;

    void InitializeByContext(IContext& context) override { Follow(context.Resolve<IConfig>()); }
    void Follow(base::Ref<IConfig> config);  // for tools, which have no context

    // False, and logged, for what is no level uid. The location of the main road is empty.
    static bool TryParseLevelUid(std::string_view levelUid, std::string& location, int& number);

    const std::vector<std::string>& GetOrderedLevelUidsByLocation(const std::string& locationUid) override;
    std::string GetNextLevelUid(const std::string& levelUid, bool checkForLocation) override;
    std::string GetPreviousLevelUid(const std::string& levelUid, bool checkForLocation) override;
    std::string GetLastLevelOfLocation(const std::string& locationUid);
    // So many of those that follow it, as far as the world goes.
    std::vector<std::string> GetLevelUidsAfterLevel(const std::string& levelUid, int count);
    const std::vector<std::string>& Locations() const { return _locations; }  // by their order in the world

    bool HasLevel(std::string_view levelUid) const { return _levelConfigs.Get(levelUid) != nullptr; }
    static std::string GetLevelLocation(std::string_view levelUid);
    std::string GetLevelName(std::string_view levelUid) const override;
    float GetLevelSortOrder(std::string_view levelUid) const;  // the largest of all for an unknown one
    // How far apart they are; an empty uid stands for the very beginning.
    int GetLevelsDifference(std::string_view first, std::string_view second) const;
    // Below 0 if the first one comes earlier. Unknown levels come before all others.
    int CompareLevels(std::string_view first, std::string_view second) const;
    bool IsLevelAFurtherThanLevelB(std::string_view a, std::string_view b, bool orEqual) const {
        return CompareLevels(a, b) >= (orEqual ? 0 : 1);
    }
    // From the level itself back to the first of its location; null if the test holds for all.
    Row GetFirstWhereFalse(const std::string& levelUid, const std::function<bool(const ProgressionLevelConfig&)>& test);

private:
    void SetConfig();
    Row Find(std::string_view levelUid) const;  // null, and logged, if there is none
    std::string Neighbour(const std::string& locationUid, int step, int firstPlace) const;

    base::Ref<IConfig> _config;
    ConfigDict<ProgressionLevelConfig> _levelConfigs;
    ConfigDict<LocationConfig> _locationConfigs;
    std::vector<std::string> _locations;
    base::OrderedMap<std::string, std::vector<std::string>> _orderedLevelUidsByLocation;
};

}  // namespace Zelk
