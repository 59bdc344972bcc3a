#pragma once

#include "base/Object.h"
#include "base/OrderedMap.h"

#include <string>

namespace Zelk {

// Holds modals back while something plays that they would spoil:
//
//     _blocker->StartBlocking(BlockingReason::LevelFX, 40);  …  _blocker->StopBlocking(BlockingReason::LevelFX);
class IGenericModalsBlocker {
public:
    virtual ~IGenericModalsBlocker() = default;
    virtual bool IsBlocked() const = 0;
    virtual bool IsBlockedBy(const std::string& source) const = 0;
    // A forgotten block ends by itself after that many seconds of game time.
    virtual void StartBlocking(const std::string& source, double fallbackTime) = 0;
    virtual void StopBlocking(const std::string& source) = 0;
};

namespace BlockingReason {
inline constexpr const char *Transaction = "Transaction", *LevelFX = "LevelFX",
                            *WonderConstructionStart = "WonderConstructionStart",
                            *PassportAchievement = "PassportAchievement";
}

class GenericModalsBlocker : public base::Service, public IGenericModalsBlocker {
public:
    bool IsBlocked() const override;
    bool IsBlockedBy(const std::string& source) const override;
    void StartBlocking(const std::string& source, double fallbackTime) override;
    void StopBlocking(const std::string& source) override { _ends.erase(source); }

private:
    base::OrderedMap<std::string, double> _ends;  // in game time
};

}  // namespace Zelk
