#pragma once

#include "protocol/http/Http.h"

#include <deque>
#include <unordered_map>

namespace Zelk::server {

// What the latest requests were answered, for those that arrive twice: a network may repeat one whose answer it has
// lost. Only in memory, since some answers hold secrets, and no repeat comes as late as the server's next start.
class Answers {
public:
    // A repeat has the same name. Empty for a request that bears no id, which is answered anew each time.
    static std::string NameOf(const HttpRequest& request);

    const HttpReply* Find(const std::string& name) const;
    void Keep(const std::string& name, const HttpReply& reply);

private:
    static constexpr size_t mostBytes = 16 << 20;

    std::unordered_map<std::string, HttpReply> _replies;
    std::deque<std::string> _names;  // the oldest first
    size_t _bytes = 0;
};

}  // namespace Zelk::server
