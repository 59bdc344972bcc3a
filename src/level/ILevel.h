#pragma once

#include <string>

namespace Zelk {

// The level that is being played, for those who need not know what it is made of. See Level.
class ILevel {
public:
    virtual ~ILevel() = default;
    virtual std::string LevelUid() const = 0;
};

}  // namespace Zelk
