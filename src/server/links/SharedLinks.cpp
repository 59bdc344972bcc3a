// The links that players have shared, each under its "uid", or under its short address where it has none.
#include "core/formats/QueryString.h"
#include "protocol/backend/Links.h"
#include "server/Handlers.h"

namespace Zelk::server {

SERVER_TABLES("shared links", R"(
    CREATE TABLE shared_links (uid TEXT PRIMARY KEY, profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        link TEXT NOT NULL, registered_at INTEGER NOT NULL);
    CREATE INDEX shared_links_by_player ON shared_links (profile_id);
)");

static BCDeepLinkData RegisterLink(Call& call, const BCRegisterLinkData& body) {
    constexpr size_t longestLink = 2048;
    constexpr int mostLinks = 1000;
    if (body.Url.empty() || body.Url.size() > longestLink || body.DeepLink.size() > longestLink) {
        throw base::BadData("this is no link");
    }
    const QueryArguments query = QueryOfLink(body.DeepLink);
    if (query.contains("reward")) return {SocialLinkStatus::WrongUser};  // only the operator's links may pay

    const std::string& uid = query.contains("uid") ? *query.Find("uid") : body.Url;
    if (const auto known = call.db.First("SELECT profile_id, link FROM shared_links WHERE uid = ?", uid)) {
        const bool isRepeated = known->Text(0) == call.Sender() && known->Text(1) == body.DeepLink;
        return {isRepeated ? SocialLinkStatus::Success : SocialLinkStatus::AlreadyUsed};
    }
    if (call.db.Number("SELECT count(*) FROM shared_links WHERE profile_id = ?", call.Sender()) >= mostLinks) {
        return {SocialLinkStatus::MaxReached};
    }
    call.db.Run("INSERT INTO shared_links VALUES (?, ?, ?, ?)", uid, call.Sender(), body.DeepLink, call.Milliseconds());
    return {SocialLinkStatus::Success};
}
SERVER_CALL(Backend::RegisterDeeplink, RegisterLink);

}  // namespace Zelk::server
