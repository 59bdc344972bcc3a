#pragma once

#include <string>
#include <vector>

namespace Zelk {

// In which order the levels of the world are played.
class ILevelsOrderingManager {
public:
    virtual ~ILevelsOrderingManager() = default;
    virtual const std::vector<std::string>& GetOrderedLevelUidsByLocation(const std::string& locationUid) = 0;
    // Empty if there is none; with checkForLocation, if there is none in the same location.
    virtual std::string GetNextLevelUid(const std::string& levelUid, bool checkForLocation) = 0;
    virtual std::string GetPreviousLevelUid(const std::string& levelUid, bool checkForLocation) = 0;
    virtual std::string GetLevelName(std::string_view levelUid) const { return std::string(levelUid); }
};

}  // namespace Zelk
