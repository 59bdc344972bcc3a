#include "core/device/Guid.h"

#include <fmt/core.h>

#include <random>

namespace Zelk {

std::string NewGuid() {
    std::random_device random;
    std::string guid;
    for (int i = 0; i < 4; i++) guid += fmt::format("{:08x}", random());
    guid[12] = '4';  // the version and the variant of a random one
    guid[16] = "89ab"[random() % 4];
    for (int place : {8, 13, 18, 23}) guid.insert(place, "-");
    return guid;
}

}  // namespace Zelk
