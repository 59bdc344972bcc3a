#pragma once

#include "base/Async.h"
#include "base/Random.h"
#include "protocol/http/Http.h"

namespace Zelk {

// The one way to the game's servers, whether they run in this process or in another.
//
//     HttpRequest request{.path = "/rpc", .body = bytes};
//     HttpReply reply = co_await transport->Send(request);
class ITransport {
public:
    static constexpr double usualTimeout = 10;

    virtual ~ITransport() = default;

    // Never ends in the frame in which it began, and always once nothing has come for `timeout` real seconds. Nothing
    // is thrown: without an answer the status is 0. Its progress is that of the reply's body, and Stop() gives it up.
    virtual base::Async<HttpReply> Send(HttpRequest request, double timeout = usualTimeout) = 0;

    // Of the server, for people to read. Empty if it runs in this process.
    virtual std::string Address() const { return {}; }
};

// What tests, play scripts and developers do to the line between the game and its servers.
struct Network {
    // The share of requests, from 0 to 1, that meet each fault.
    struct Faults {
        float dropsRequest, dropsReply;  // the caller waits until its time is out
        float repeats;                   // the server gets it twice
        float cuts;                      // the reply lacks its end
        float delays;                    // by up to three seconds, so that later ones overtake it
    };

    static inline bool IsOnline = true;       // false is the same as pulling the cable
    static inline bool AsksToSignIn = false;  // a hotel's network, whose page answers in place of every server
    static inline double Latency = 0;         // seconds that each request takes
    static inline std::string Unanswered;     // requests with this in their path or body are carried out, and no more
    static inline Faults Faulty{};
    static inline base::Random Dice{1};  // decides which requests meet them

    static void Reset();
};

}  // namespace Zelk
