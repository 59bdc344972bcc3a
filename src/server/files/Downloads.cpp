#include "base/File.h"
#include "protocol/backend/Files.h"
#include "server/Handlers.h"
#include "server/files/KeptBundles.h"

#include <algorithm>

namespace Zelk::server {

namespace {

// What follows the route's own part, without a query.
std::string RestOfPath(const Call& call, std::string_view route) {
    return call.request.path.substr(route.size(), call.request.path.find('?') - route.size());
}

// Only a name that cannot lead out of the folder is looked for.
HttpReply FileBelow(const std::filesystem::path& folder, const std::string& name) {
    const bool isPlain = !name.starts_with('/') && name.find("..") == std::string::npos &&
                         std::ranges::all_of(name, [](unsigned char c) {
                             return isalnum(c) || c == '_' || c == '-' || c == '.' || c == '/';
                         });
    std::error_code error;
    if (isPlain && std::filesystem::is_regular_file(folder / name, error)) {
        if (auto bytes = base::ReadFile(folder / name)) return {200, std::move(*bytes)};
    }
    return {404, "there is no such file"};
}

// Not 200, which is also what the page of a network answers that wants one to sign in first.
HttpReply AnswerProbe(Call&) { return {ServerPaths::ProbeStatus}; }

// A bundle's hash tells which one is meant, so every version and platform gets the same.
HttpReply AnswerBundle(Call& call) {
    std::string name = RestOfPath(call, ServerPaths::Bundles);
    for (int folders = 0; folders < 2; folders++) {
        if (name.find('/') == std::string::npos) return {404, "a bundle's address names version and platform"};
        name.erase(0, name.find('/') + 1);
    }
    HttpReply reply = FileBelow(call.Options().dataFolder / "remote", name);
    // A friend's game may be of an earlier build.
    return reply.Succeeded() ? std::move(reply) : FileBelow(KeptBundles::FolderOf(call.Options()), name);
}

HttpReply AnswerPicture(Call& call) {
    return FileBelow(call.Options().dataFolder / "pictures", RestOfPath(call, ServerPaths::Pictures));
}

}  // namespace

SERVER_ROUTE(std::string("HEAD ") + ServerPaths::Probe, AnswerProbe);
SERVER_ROUTE(std::string("GET ") + ServerPaths::Bundles, AnswerBundle);
SERVER_ROUTE(std::string("GET ") + ServerPaths::Pictures, AnswerPicture);

}  // namespace Zelk::server
