#pragma once

#include "base/OrderedMap.h"

#include <string>

namespace Zelk {

// The sender's own name for a request that may change something. The server knows a repeat by it, and answers as
// before.
inline constexpr const char* RequestIdHeader = "x-request-id";

struct HttpRequest {
    std::string method = "POST";
    std::string path;  // with its query: "/files/3fa9?size=2"
    std::string body;
    base::OrderedMap<std::string, std::string> headers;  // their names in lower case
    std::string subject;                                 // never sent: what it is about, for its span

    // Empty if there is none.
    std::string Header(std::string_view name) const {
        const std::string* value = headers.Find(name);
        return value ? *value : std::string();
    }
};

struct HttpReply {
    int status = 0;  // 0: nothing has answered
    std::string body;
    bool timedOut = false;  // the reason why nothing has, as against no connection

    bool Succeeded() const { return status >= 200 && status < 300; }
};

// The server refuses a longer body without looking at it. The longest are saves: 5 KB after a year at the end of the
// content, and a tenth of a KB more for each purchase.
inline constexpr size_t longestRequest = 512 << 10;

}  // namespace Zelk
