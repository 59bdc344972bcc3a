#pragma once

#include "protocol/backend/Endpoint.h"
#include "protocol/json/RawJson.h"

namespace Zelk {

// What the server tells a player unasked. The game polls for these in place of a socket that stays open.
struct BCPush {
    DESCRIBED;
    int64_t id = 0;  // rises with each
    std::string service, operation;
    RawJson data;
};

struct BCPollInput {
    DESCRIBED;
    int64_t received = 0;  // the id of the last one that has arrived, so that a lost reply loses none
};

namespace Backend {

inline constexpr Endpoint<BCNothing, BCPollInput> EnableRTT{"EnableRTT", EndpointInfo::Operation,
                                                            EndpointInfo::Checked};
inline constexpr Endpoint<BCNothing> DisableRTT{"DisableRTT", EndpointInfo::Operation, EndpointInfo::Checked};
inline constexpr Endpoint<BCPollInput, std::vector<BCPush>> PollPushes{"PollPushes", EndpointInfo::Operation,
                                                                       EndpointInfo::Checked, "pushes"};

}  // namespace Backend

}  // namespace Zelk
