#pragma once

#include "base/Hold.h"
#include "base/Object.h"
#include "base/OrderedMap.h"

#include <string>

namespace Zelk {

// Holds modals back while something plays that they would spoil:
//
//     const base::Hold noModals = _blocker->Block(BlockingReason::LevelFX, 40);
class IGenericModalsBlocker {
public:
    virtual ~IGenericModalsBlocker() = default;
    virtual bool IsBlocked() const = 0;
    virtual bool IsBlockedBy(const std::string& source) const = 0;
    // The block ends by itself after that many seconds of game time, however long it is held.
    virtual base::Hold Block(const std::string& source, double fallbackTime) = 0;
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
    base::Hold Block(const std::string& source, double fallbackTime) override;

private:
    struct Blocking {
        std::string source;
        double end;  // in game time
    };
    base::OrderedMap<int, Blocking> _blocks;
    int _count = 0;
};

}  // namespace Zelk
