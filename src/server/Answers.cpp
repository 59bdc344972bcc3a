/*
 * Remembers replies under a hash of the request, so that a repeat can get the same one. NameOf
 * makes the name that Find and Keep take. The map finds a reply and the queue knows its age, so
 * Keep must change both together, along with the count of bytes.
 */
#include "server/Answers.h"

#include "base/Hash.h"
#include "protocol/backend/Endpoint.h"

#include <fmt/format.h>

namespace Zelk::server {

static size_t CostOf(const HttpReply& reply) { return reply.body.size() + 200; }

std::string Answers::NameOf(const HttpRequest& request) {
    const std::string id = request.Header(RequestIdHeader);
    if (id.empty()) return {};
    // The id alone does not decide: the same id with another session or body gives another name,
    // and so no stored reply.
    return base::Hash(fmt::format("{}\n{}\n{} {}\n{}", id, request.Header(BrainCloudConstants::SessionHeader),
                                  request.method, request.path, request.body));
}

const HttpReply* Answers::Find(const std::string& name) const {
    const auto reply = _replies.find(name);
    return reply == _replies.end() ? nullptr : &reply->second;
}

void Answers::Keep(const std::string& name, const HttpReply& reply) {
    if (name.empty() || !_replies.emplace(name, reply).second) return;
    _names.push_back(name);
    _bytes += CostOf(reply);
    // A reply larger than the limit pushes out the older ones and then itself, which leaves 0
    // bytes and ends the loop.
    while (_bytes > mostBytes) {
        const auto oldest = _replies.find(_names.front());
        _bytes -= CostOf(oldest->second);
        _replies.erase(oldest);
        _names.pop_front();
    }
}

}  // namespace Zelk::server
