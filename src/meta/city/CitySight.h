#pragma once

#include "core/context/IContext.h"

#include <optional>
#include <string>

namespace Zelk {

// What the map asks of the sights. Without this service none has been visited, and there is no way to one.
class ICitySights {
public:
    virtual ~ICitySights() = default;
    virtual bool IsPOIScreenMetaEnabled() const = 0;
    virtual bool WasVisited(const std::string& entityUid) const = 0;
    virtual void ShowSight(const std::string& entityUid) = 0;
};

// A point of interest, as far as the map shows it.
struct CitySight {
    static std::optional<CitySight> Find(const IContext& context, const std::string& entityUid);

    std::string Uid;
    std::string Name;  // in the player's language
    std::string IconName;
    bool IsLocked = false, WasVisited = false;
};

}  // namespace Zelk
