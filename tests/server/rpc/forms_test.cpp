/*
 * Posts forms whose JSON nests 50,000 arrays deep and expects status 400, then signs in and
 * expects a normal request to be answered.
 */
#include "support/server/Serving.h"

namespace Zelk::server {
namespace {

TEST_F(Serving, AFormIsReadWithinBounds) {
    const std::string deep = std::string(50'000, '[') + std::string(50'000, ']');
    const std::string parameters = R"({"event_type": "INBOX", "delete": )" + deep + "}";
    // The deep value sits once at the top level and once inside the parameters of a named call.
    for (const std::string& data : {R"({"x": )" + deep + "}", R"({"rpc": {"social.getInbox": )" + parameters +
                                                                  R"(}, "payload": {"uid": "anna"}})"})
        EXPECT_EQ(server->Handle(FormWith(data), now).status, 400);
    SignIn("anna");
    const std::string honest = R"({"rpc": {"social.getInbox": {"event_type": "INBOX"}}, "payload": {"uid": "anna"}})";
    EXPECT_THAT(server->Handle(FormWith(honest), now).body, testing::HasSubstr(R"(\"social.getInbox\":[])"));
}

}  // namespace
}  // namespace Zelk::server
