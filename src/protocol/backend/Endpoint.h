#pragma once

#include "base/Describe.h"

namespace Zelk {

// The body of a call that needs none, and the result of one that gives none.
struct BCNothing {
    DESCRIBED;
};

// One thing that the backend can be asked.
struct EndpointInfo {
    enum Kind {
        Operation,    // of the service itself: it has succeeded if the envelope's status is 200
        Script,       // cloud code: "success" must be true as well, and the "status" of its "response" 200 or 0
        PlainScript,  // the same, but a "status" in its response is the result's own business
    };
    // Whether the client refuses it at once while nobody is signed in. The server always wants a session.
    enum Check { Unchecked, Checked };

    const char* name;
    Kind kind;
    Check check;
    // Where the result stands in the envelope's "data", as keys with dots between them.
    std::string_view place = kind == Operation ? "" : "response";

    std::string Path() const;
};

// Both sides name it by the same constant, so they cannot disagree about its records.
template <class Body, class Result = BCNothing>
struct Endpoint : EndpointInfo {
    constexpr Endpoint(const char* name, Kind kind, Check check) : EndpointInfo{name, kind, check} {}
    constexpr Endpoint(const char* name, Kind kind, Check check, std::string_view place)
        : EndpointInfo{name, kind, check, place} {}
};

namespace BrainCloudConstants {

inline constexpr const char* DispatcherPath = "/dispatcherv2/";
inline constexpr const char* RunScript = "RunScript";
inline constexpr const char* SessionHeader = "x-session-id";
inline constexpr const char* BrainCloudTeamType = "Team";

}  // namespace BrainCloudConstants

}  // namespace Zelk
