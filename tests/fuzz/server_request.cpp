// A request of a player who has a session, as "METHOD PATH\nBODY", to the server's one entry. A form stands there
// without its checksum, which anybody can work out.
#include "Fuzz.h"

#include "../support/server/Requests.h"
#include "base/Hash.h"
#include "server/rpc/RpcHandlers.h"

using namespace Zelk;
using namespace Zelk::server;

static const std::string formStart = std::string("POST ") + FormPost::Path + "\n";

// All that the forms' handlers ask for, sent by the first player to herself.
static std::string EveryParameter() {
    const std::string self = base::Hash("player 1").substr(0, 16);
    return R"({"event_type":"GiftRequest","data":{")" + self + R"(":{"title":"a","data":"{}"}},"time_to_live":60,)" +
           R"("delete":true,"friend_id":")" + self +
           R"(","message_uids":["a"],"content_uids":["a"],"new_likes":["a"],)" +
           R"("new_dislikes":["b"],"token":"a","client_configs":{"a":"b"}})";
}

std::vector<std::string> fuzz::Seeds() {
    const auto textOf = [](const HttpRequest& request) {
        return request.method + " " + request.path + "\n" + request.body;
    };
    std::vector<std::string> seeds{
        textOf(RequestFor("", Backend::Authenticate, CredentialsOf("bert", 3, R"({"name":"Bert","new_trophies":3})"))),
        textOf(RequestFor("", Backend::SaveGame, 4, "four")), "GET /bundles/v1/Linux/a_1.bundle\n"};
    for (const auto& route : base::Registry<Route>::All()) seeds.push_back(route.key + "\n");
    for (const auto& call : base::Registry<CallHandler>::All())
        seeds.push_back("POST " + call.key + "\n" + call.entry.sample());
    for (const auto& form : base::Registry<FormHandler>::All())
        seeds.push_back(formStart + R"({"rpc":{")" + form.key + "\":" + EveryParameter() +
                        R"(},"payload":{"uid":"anna"}})");
    return seeds;
}

void fuzz::Feed(std::string_view bytes) {
    static Server server({{}, "build/data", EnvType::Dev});
    static base::Moment now = std::chrono::sys_days(std::chrono::year(2026) / 5 / 1);
    now += std::chrono::seconds(7);
    // Anew each time, since a request may end the session or delete the account.
    BCAuthInput credentials = CredentialsOf("anna");
    credentials.extraJson.reset();
    const HttpReply signedIn = server.Handle(RequestFor("", Backend::Authenticate, credentials), now);

    const size_t blank = bytes.find(' '), lineEnd = bytes.find('\n');
    if (lineEnd == bytes.npos || blank > lineEnd) return;
    HttpRequest request{
        std::string(bytes.substr(0, blank)),
        std::string(bytes.substr(blank + 1, lineEnd - blank - 1)),
        std::string(bytes.substr(lineEnd + 1)),
        {{BrainCloudConstants::SessionHeader, ResultOf(Backend::Authenticate, signedIn.body).sessionId}}};
    if (bytes.starts_with(formStart)) request.body = FormWith(request.body).body;
    Expect(server.Handle(request, now).status < 500, "what a peer sends may be refused, but no handler fails at it");
}
