#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Zelk {

// The little that widgets and curtains know of the player. There from the login on.
class IPlayerFacts {
public:
    virtual ~IPlayerFacts() = default;

    virtual int64_t Balance(const std::string& currencyUid) const = 0;
    // So much of that as a prize: "250", "x3", "1 h".
    virtual std::string RewardText(const std::string& currencyUid, int64_t amount) const = 0;

    virtual std::string CurrentLocationUid() const = 0;
    virtual std::string CurrentEpisodeScene() const = 0;
    virtual std::vector<std::string> OpenedEpisodeScenes() const = 0;  // the oldest first
    virtual bool HasVisitedNewScene() const = 0;                       // the one opened last
};

}  // namespace Zelk
